import { useState } from 'react'
import type { HomeBannerModel } from '../../../../shared/records/home'
import { Carousel } from '../../../ui/Carousel'
import { RoundedImage } from '../../../ui/pictures'
import { adaptHeight } from '../../../ui/screen'
import { TapGuard } from '../../../ui/TapGuard'
import styles from './BannerCarousel.module.css'

const turnEvery = 3000

interface Props {
  banners: readonly HomeBannerModel[]
  isPlaying: boolean
  onTap(banner: HomeBannerModel): unknown
}

export function BannerCarousel({ banners, isPlaying, onTap }: Props) {
  const [position, setPosition] = useState(0)
  const shown = banners.at(position % banners.length)
  return (
    <div className={styles.banners}>
      <Carousel
        items={banners}
        position={position}
        onTurn={setPosition}
        turnEvery={isPlaying ? turnEvery : undefined}
        label="活动"
        className={styles.carousel}
      >
        {(banner) => (
          <TapGuard aria-label={banner.name} onTap={() => onTap(banner)}>
            <RoundedImage source={banner.image} width={351} height={adaptHeight(134)} radius={12} />
          </TapGuard>
        )}
      </Carousel>
      <p className={styles.dots} aria-hidden>
        {banners.map((banner) => (
          <i key={banner.id} className={banner === shown ? styles.current : undefined} />
        ))}
      </p>
    </div>
  )
}
