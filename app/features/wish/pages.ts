import { isJsonObject, jsonMapOf, readJsonInt } from '../../../shared/json'
import { PlanCoverModel } from '../../../shared/records/plan'
import { definePage, type FeaturePages } from '../../core/router'
import { SavingsPlanForm } from '../plan/SavingsPlanForm'
import { WishCompletePage } from './complete/WishCompletePage'
import { WishCompleteViewModel } from './complete/WishCompleteViewModel'
import { WishEditorPage } from './editor/WishEditorPage'
import { WishEditorViewModel } from './editor/WishEditorViewModel'
import { WishCoverPickerPage } from './WishCoverPickerPage'
import { WishCoverPickerViewModel } from './WishCoverPickerViewModel'

export const pages: FeaturePages = {
  '/home/wish_create': definePage({ viewModel: () => new WishEditorViewModel(), view: WishEditorPage }),
  '/home/wish_create/wish_complete': definePage({
    viewModel: ({ extra }) => new WishCompleteViewModel(SavingsPlanForm.fromExtra(extra)),
    view: WishCompletePage,
  }),
  '/home/wish_create/wish_create_cover': definePage({
    viewModel({ extra }) {
      const given = jsonMapOf(extra)
      const covers = Array.isArray(given.covers) ? given.covers.filter(isJsonObject) : []
      return new WishCoverPickerViewModel(
        covers.map(PlanCoverModel.fromJson),
        readJsonInt(given, 'selectIndex'),
      )
    },
    view: WishCoverPickerPage,
  }),
}
