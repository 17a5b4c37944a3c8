import { PrimaryButton } from '../../../ui/buttons'
import { Carousel } from '../../../ui/Carousel'
import { useObservable } from '../../../ui/useObservable'
import { GuidePageDots } from './GuidePageDots'
import styles from './PreGuidancePage.module.css'
import { firstTurnTime, type PreGuidanceViewModel } from './PreGuidanceViewModel'

export function PreGuidancePage({ viewModel }: { viewModel: PreGuidanceViewModel }) {
  const { carousel } = viewModel
  const isPlaying = useObservable(viewModel.autoplay)
  return (
    <main className={styles.page} aria-label="功能介绍">
      <Carousel
        items={carousel.pages}
        position={useObservable(carousel.position)}
        onTurn={viewModel.turnTo}
        turnEvery={isPlaying ? 2000 : undefined}
        turnTime={isPlaying ? 800 : firstTurnTime}
        label="功能"
        className={styles.carousel}
      >
        {({ picture, title, subtitle }) => (
          <div className={styles.feature}>
            <img src={picture} alt="" />
            <h1>{title}</h1>
            <p>{subtitle}</p>
          </div>
        )}
      </Carousel>
      <GuidePageDots carousel={carousel} />
      <PrimaryButton className={styles.start} onTap={() => viewModel.start()}>
        开始体验
      </PrimaryButton>
    </main>
  )
}
