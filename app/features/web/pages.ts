import { definePage, type FeaturePages } from '../../core/router'
import { WebContainerPage } from './WebContainerPage'
import { WebPageVM } from './WebPageVM'
import { webPageArguments } from './webPageArguments'

export const pages: FeaturePages = {
  '/web': definePage({
    viewModel: (state) => new WebPageVM(webPageArguments(state)),
    view: WebContainerPage,
  }),
}
