import type { BaseViewModel } from '../core/BaseViewModel'
import { appRouter } from '../core/router'
import { overlayService } from './overlay'
import { showToast } from './toast'

/** What the page of this view model is about is there no longer. `text` says so; a sheet above the page goes along. */
export function closeGonePage(viewModel: BaseViewModel, text: string): void {
  showToast(text)
  if (appRouter().top?.viewModel === viewModel) overlayService().putAside()
  appRouter().popPageOf(viewModel)
}
