import { Carousel } from '../../../ui/Carousel'
import { useObservable } from '../../../ui/useObservable'
import type { FeatureCarousel } from '../carousel/FeatureCarousel'
import { GuidePageDots } from '../carousel/GuidePageDots'
import styles from './AssistantFeatureSwiper.module.css'

/** What the app can do, while somebody waits. */
export function AssistantFeatureSwiper({ carousel }: { carousel: FeatureCarousel }) {
  return (
    <div className={styles.swiper}>
      <Carousel
        items={carousel.pages}
        position={useObservable(carousel.position)}
        onTurn={carousel.turnTo}
        turnEvery={3000}
        label="功能"
        className={styles.carousel}
      >
        {({ picture, title, subtitle }) => (
          <div className={styles.feature}>
            <h2>{title}</h2>
            <p>{subtitle}</p>
            <img src={picture} alt="" />
          </div>
        )}
      </Carousel>
      <GuidePageDots carousel={carousel} />
    </div>
  )
}
