import { jsonMapOf } from '../../../shared/json'
import { BaseViewModel } from '../../core/BaseViewModel'
import { definePage, type FeaturePages } from '../../core/router'
import { ButlerMainPage } from './ButlerMainPage'
import { ButlerV2ViewModel } from './ButlerV2ViewModel'
import { ButlerAdoptPage } from './egg/ButlerAdoptPage'
import { ButlerEggPage } from './egg/ButlerEggPage'
import { ButlerEggViewModel } from './egg/ButlerEggViewModel'
import { ButlerIntroPage } from './egg/ButlerIntroPage'

const introduction = definePage({ viewModel: () => new BaseViewModel(), view: ButlerIntroPage })

export const pages: FeaturePages = {
  '/butler': introduction,
  '/butler/butler_intro_page': introduction,
  '/butler/butler_v2': definePage({
    viewModel: ({ extra }) => new ButlerV2ViewModel(jsonMapOf(extra).isShowScreenshot === true),
    view: ButlerMainPage,
  }),
  '/butler/butler_guide_page': definePage({ viewModel: () => new BaseViewModel(), view: ButlerAdoptPage }),
  '/butler/butler_egg_page': definePage({ viewModel: () => new ButlerEggViewModel(), view: ButlerEggPage }),
}
