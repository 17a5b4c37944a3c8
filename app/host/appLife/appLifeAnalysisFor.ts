import { getOnlineConfig } from '../../core/onlineConfig'
import { single } from '../../core/single'
import { AppLifeAnalysis } from './AppLifeAnalysis'
import { RecordedAppLifeAnalysis } from './RecordedAppLifeAnalysis'

/** Versions 208 and 209 measure in the same way. */
const versions = single(() => {
  const recorded = new RecordedAppLifeAnalysis()
  return new Map<number, AppLifeAnalysis>([
    [207, new AppLifeAnalysis()],
    [208, recorded],
    [209, recorded],
  ])
})

/** The way of measuring that the server has chosen. A change counts from the next start. */
export const baseAnalysisVersion = single(() => getOnlineConfig('p_base_version', 209))

export function appLifeAnalysisFor(version = baseAnalysisVersion()): AppLifeAnalysis {
  return versions().get(version) ?? new AppLifeAnalysis()
}
