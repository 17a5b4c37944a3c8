import type { BaseViewModel } from '../core/BaseViewModel'
import { appRouter } from '../core/router'
import { overlayService } from './overlay'
import { showToast } from './toast'

/**
 * What the page of this view model is about is there no longer. `text` says so, but where a match has ended, which is
 * told for all at once. A sheet above the page goes along.
 */
export function closeGonePage(viewModel: BaseViewModel, text?: string): void {
  if (text) showToast(text)
  if (appRouter().top?.viewModel === viewModel) overlayService().putAside()
  appRouter().popPageOf(viewModel)
}
