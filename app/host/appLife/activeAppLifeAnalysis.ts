import { getOnlineConfig } from '../../core/onlineConfig'
import { single } from '../../core/single'
import { AppLifeAnalysis } from './AppLifeAnalysis'
import { RecordedAppLifeAnalysis } from './RecordedAppLifeAnalysis'

/** The way of measuring that the server has chosen. A change counts from the next start. */
export const activeAppLifeAnalysis = single(() => {
  const isRecorded = [208, 209].includes(getOnlineConfig('p_base_version', 209))
  return isRecorded ? new RecordedAppLifeAnalysis() : new AppLifeAnalysis()
})
