import { launchSourceService } from '../../core/launchSource'

/** Comes after the first page: few have screenshots that are being read. */
async function service() {
  await launchSourceService().homeRests
  return (await import('./MultipleBillService')).multipleBillService()
}

/** Asks how far the reading of screenshots has come. */
export async function refreshOcrJobs(): Promise<void> {
  ;(await service()).refreshOcrJobs()
}

/** The home page stands: what waited for it opens now. */
export async function startMultipleBillQueue(): Promise<void> {
  await (await service()).startNavigation()
}
