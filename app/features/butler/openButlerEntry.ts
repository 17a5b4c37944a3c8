import { appRouter } from '../../core/router'

/** The assistant, on wish with the part that reads screenshots. */
export async function openButlerEntry(showScreenshot = false): Promise<void> {
  await appRouter().push('/butler/butler_v2', { isShowScreenshot: showScreenshot })
}
