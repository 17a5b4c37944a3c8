import { WishEnterWay } from '../../../../shared/records/plan'
import { definePage, type FeaturePages } from '../../../core/router'
import { SavingsPlanForm } from '../SavingsPlanForm'
import { WishPlanPage } from './WishPlanPage'
import { WishPlanViewModel } from './WishPlanViewModel'

const { wishCreate, createDirect } = WishEnterWay

export const pages: FeaturePages = {
  '/home/wish_create/wish_plan_state': definePage({
    viewModel: ({ extra, query }) =>
      new WishPlanViewModel(
        SavingsPlanForm.fromExtra(extra),
        query.get('fromWishPop') === 'true' ? wishCreate : createDirect,
      ),
    view: WishPlanPage,
  }),
}
