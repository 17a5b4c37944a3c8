import { useState } from 'react'
import { AdContent } from './browser/ads/AdScreen'
import styles from './browser/ads/AdScreen.module.css'
import { nextProduct } from './browser/ads/products'

/** The phone's view "feed_ad_view": an ad among other things on a page. */
export function FeedAdView() {
  const [product] = useState(nextProduct)
  return (
    <section className={styles.feed} style={{ background: product.color }} aria-label="信息流广告">
      <AdContent product={product} />
    </section>
  )
}
