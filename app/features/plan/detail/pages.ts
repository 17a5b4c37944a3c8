import { jsonMapOf, readJsonInt } from '../../../../shared/json'
import type { SavingsPlanDetail } from '../../../../shared/records/plan'
import { definePage, type FeaturePages } from '../../../core/router'
import { SavingsPlanDetailPage } from './SavingsPlanDetailPage'
import { SavingsPlanDetailVM } from './SavingsPlanDetailVM'

const hasDetail = (given: object): given is { detail?: SavingsPlanDetail } => 'detail' in given

export const pages: FeaturePages = {
  '/home/save_detail': definePage({
    // A push names the plan in its location.
    viewModel({ extra, query }) {
      const given = jsonMapOf(extra)
      return new SavingsPlanDetailVM(
        readJsonInt(given, 'planId') || Number(query.get('planId')),
        hasDetail(given) ? given.detail : undefined,
      )
    },
    view: SavingsPlanDetailPage,
  }),
}
