import { type ComponentType, useEffect, useState } from 'react'
import { BillAnalysisState } from '../../shared/records/billChoices'
import { launchSourceService } from '../core/launchSource'

/** Follows the reading of screenshots on every page. Its code comes with the first one that is being read. */
export function RecognitionProgressLayer() {
  const [{ Banner }, setLoaded] = useState<{ Banner?: ComponentType }>({})
  useEffect(() => {
    let endWatch = () => {}
    const show = async () => {
      const { AnalysisStatusBanner } = await import('../features/capture/progress/AnalysisStatusBanner')
      setLoaded({ Banner: AnalysisStatusBanner })
    }
    const watch = async () => {
      await launchSourceService().homeRests
      const { multipleBillService } = await import('../features/capture/MultipleBillService')
      const { analysisState } = multipleBillService()
      const look = () => {
        if (analysisState.value !== BillAnalysisState.nothing) show().catch(() => {})
      }
      endWatch = analysisState.subscribe(look)
      look()
    }
    watch().catch(() => {})
    return () => endWatch()
  }, [])
  return Banner && <Banner />
}
