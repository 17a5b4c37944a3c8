import { type ComponentType, useEffect, useState } from 'react'
import { launchSourceService } from '../core/launchSource'

/** Follows the reading of screenshots on every page. No start waits for its code. */
export function RecognitionProgressLayer() {
  const [{ Banner }, setLoaded] = useState<{ Banner?: ComponentType }>({})
  useEffect(() => {
    const load = async () => {
      await launchSourceService().homeRests
      const { AnalysisStatusBanner } = await import('../features/capture/progress/AnalysisStatusBanner')
      setLoaded({ Banner: AnalysisStatusBanner })
    }
    load().catch(() => {})
  }, [])
  return Banner && <Banner />
}
