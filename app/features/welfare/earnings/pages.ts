import { jsonMapOf } from '../../../../shared/json'
import { definePage, type FeaturePages } from '../../../core/router'
import { activityRecordsIn } from './ActivityCommitRecord'
import { ActivityCommitRecordPage } from './ActivityCommitRecordPage'
import { ActivityCommitRecordViewModel } from './ActivityCommitRecordViewModel'
import { EarningRecordsPage } from './EarningRecordsPage'
import { EarningRecordsViewModel } from './EarningRecordsViewModel'
import { MyEarningsPage } from './MyEarningsPage'
import { PointDetailsPage } from './PointDetailsPage'
import { PointRecordsViewModel } from './PointRecordsViewModel'
import { WithdrawViewModel } from './WithdrawViewModel'

export const pages: FeaturePages = {
  '/welfare_center/my_earning': definePage({
    viewModel: () => new WithdrawViewModel(),
    view: MyEarningsPage,
  }),
  '/welfare_center/earning_history': definePage({
    viewModel: ({ extra }) => new EarningRecordsViewModel(jsonMapOf(extra)),
    view: EarningRecordsPage,
  }),
  '/point_details': definePage({ viewModel: () => new PointRecordsViewModel(), view: PointDetailsPage }),
  '/activity_commit_record': definePage({
    viewModel: ({ extra }) => new ActivityCommitRecordViewModel(activityRecordsIn(extra)),
    view: ActivityCommitRecordPage,
  }),
}
