import { classes } from '../../../ui/classes'
import { useObservable } from '../../../ui/useObservable'
import type { FeatureCarousel } from './FeatureCarousel'
import styles from './GuidePageDots.module.css'

export function GuidePageDots({ carousel: { pages, position } }: { carousel: FeatureCarousel }) {
  const shown = pages.at(useObservable(position) % pages.length)
  return (
    <p className={styles.dots} aria-hidden>
      {pages.map((page) => (
        <i key={page.title} className={classes(page === shown && styles.current)} />
      ))}
    </p>
  )
}
