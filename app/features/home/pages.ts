import { jsonMapOf, readJsonInt } from '../../../shared/json'
import { definePage, type FeaturePages } from '../../core/router'
import { HomeScreen } from './HomeScreen'
import { HomeScreenVM } from './HomeScreenVM'

export const pages: FeaturePages = {
  '/home': definePage({
    viewModel: ({ extra }) => new HomeScreenVM(readJsonInt(jsonMapOf(extra), 'tab')),
    view: HomeScreen,
  }),
}
