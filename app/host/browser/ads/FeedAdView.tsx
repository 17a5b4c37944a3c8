import { useState } from 'react'
import { AdContent } from './AdScreen'
import styles from './AdScreen.module.css'
import { nextProduct } from './products'

/** The phone's view "feed_ad_view": an ad among other things on a page. */
export function FeedAdView() {
  const [product] = useState(nextProduct)
  return (
    <section className={styles.feed} style={{ background: product.color }} aria-label="信息流广告">
      <AdContent product={product} />
    </section>
  )
}
