import { appRouter } from '../../../core/router'
import { ImageRemarkViewModel } from './ImageRemarkViewModel'

/** The addresses of a bill's pictures afterwards. Nothing when the person went back. */
export async function chooseRemarkImages(images: readonly string[]): Promise<string[] | undefined> {
  if (images.length > 0) return appRouter().push<string[]>('/bill/remark_imgs', images)
  // No panel is open that could keep a failed picture for another try.
  const viewModel = new ImageRemarkViewModel()
  await viewModel.pickRemarkImages()
  await viewModel.uploadPickedImages()
  viewModel.disposeViewModel()
  return viewModel.uploadedImages
}
