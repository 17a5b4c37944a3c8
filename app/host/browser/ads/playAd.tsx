import type { ReactNode } from 'react'
import type { JsonObject } from '../../../../shared/json'
import type { AdStatus } from '../../adSdk'
import { AdPlay, type FullScreenAd } from './AdPlay'
import { AdScreen } from './AdScreen'
import { nextProduct } from './products'

/** Begins an ad, which then lies over the app until it reports that it is closed. */
export function playAd(
  kind: FullScreenAd,
  report: (status: AdStatus, adInfo: JsonObject) => void,
): ReactNode {
  const product = nextProduct()
  const adInfo = { id: product.id, network_firm_id: 66, adsource_id: 'stand-in' }
  return <AdScreen product={product} play={new AdPlay(kind, (status) => report(status, adInfo))} />
}
