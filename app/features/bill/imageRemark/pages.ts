import { definePage, type FeaturePages } from '../../../core/router'
import { isHttpUrl } from '../../../ui/pictures'
import { ImageRemarkPage } from './ImageRemarkPage'
import { ImageRemarkViewModel } from './ImageRemarkViewModel'

export const pages: FeaturePages = {
  '/bill/remark_imgs': definePage({
    viewModel: ({ extra }) => new ImageRemarkViewModel(Array.isArray(extra) ? extra.filter(isHttpUrl) : []),
    view: ImageRemarkPage,
  }),
}
