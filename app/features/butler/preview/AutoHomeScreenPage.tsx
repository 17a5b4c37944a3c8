import { PromotionType } from '../../../../shared/records/promotion'
import { appRouter } from '../../../core/router'
import { PrimaryButton } from '../../../ui/buttons'
import { LoadStatePageScaffold } from '../../../ui/LoadStatePageScaffold'
import { useObservable } from '../../../ui/useObservable'
import type { AutoBillInputViewModel } from './AutoBillInputViewModel'
import styles from './AutoHomeScreenPage.module.css'

export function AutoHomeScreenPage({ viewModel }: { viewModel: AutoBillInputViewModel }) {
  useObservable(viewModel)
  const { id, credential, isKnown, thread } = viewModel
  const type = thread.valueOrNull?.type
  const play = (path: '/auto_home_screen/im' | '/auto_home_screen/bill_detail') =>
    appRouter().push(path, { config: thread.valueOrNull })
  return (
    <LoadStatePageScaffold title="自动评论入口" background="#fafafa">
      <div className={styles.page}>
        {!isKnown.value && (
          <label className={styles.row}>
            <span>运营凭证：</span>
            <input
              type="password"
              autoComplete="off"
              placeholder="输入运营凭证"
              value={credential.value}
              onChange={({ target }) => {
                credential.value = target.value
              }}
            />
          </label>
        )}
        <div className={styles.row}>
          <label htmlFor="promotion">cms配置的素材id：</label>
          <input
            id="promotion"
            placeholder="输入cms配置的素材id"
            value={id.value}
            onChange={({ target }) => viewModel.typeId(target.value)}
          />
          <PrimaryButton className={styles.confirm} onTap={() => viewModel.loadPromotionThread()}>
            确认
          </PrimaryButton>
        </div>
        {type === PromotionType.chat && (
          <PrimaryButton className={styles.play} onTap={() => play('/auto_home_screen/im')}>
            AI聊天
          </PrimaryButton>
        )}
        {type === PromotionType.comment && (
          <PrimaryButton className={styles.play} onTap={() => play('/auto_home_screen/bill_detail')}>
            账单详情
          </PrimaryButton>
        )}
      </div>
    </LoadStatePageScaffold>
  )
}
