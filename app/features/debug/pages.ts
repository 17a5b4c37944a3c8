import { BaseViewModel } from '../../core/BaseViewModel'
import { definePage, type FeaturePages } from '../../core/router'
import { DebugPage } from './DebugPage'
import { ProxyPage } from './ProxyPage'
import { ProxyVM } from './ProxyVM'

export const pages: FeaturePages = {
  '/debug': definePage({ viewModel: () => new BaseViewModel(), view: DebugPage }),
  '/proxy': definePage({ viewModel: () => new ProxyVM(), view: ProxyPage }),
}
