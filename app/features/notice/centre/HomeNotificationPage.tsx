import { VList } from 'virtua'
import { NotificationType } from '../../../../shared/records/notice'
import { LoadStatePageScaffold } from '../../../ui/LoadStatePageScaffold'
import { EmptyStateView, LoadFailedNotice } from '../../../ui/PictureNotice'
import { SwipedPages, TabHighlightBar } from '../../../ui/tabs'
import { useObservable } from '../../../ui/useObservable'
import { FeatureCountBadge } from '../../home/entries/FeatureCountBadge'
import { CommentNotifyGuide } from '../prompts/notifyGuides'
import styles from './HomeNotificationPage.module.css'
import type { HomeNotificationVM } from './HomeNotificationVM'
import { NoticeCard } from './NoticeCard'

export function HomeNotificationPage({ viewModel }: { viewModel: HomeNotificationVM }) {
  useObservable(viewModel)
  const tab = useObservable(viewModel.tab)
  const choose = (type: NotificationType) => {
    viewModel.tab.value = type
  }
  return (
    <LoadStatePageScaffold title="通知">
      <NoticeTabs viewModel={viewModel} />
      <SwipedPages tabs={NotificationType.members} chosen={tab} onChoose={choose}>
        {(type) => <NoticeList type={type} viewModel={viewModel} />}
      </SwipedPages>
    </LoadStatePageScaffold>
  )
}

function NoticeTabs({ viewModel }: { viewModel: HomeNotificationVM }) {
  const chosen = useObservable(viewModel.tab)
  return (
    <div className={styles.tabs} role="tablist">
      {NotificationType.members.map((type) => (
        <button
          key={type.name}
          type="button"
          role="tab"
          aria-selected={type === chosen}
          onClick={() => {
            viewModel.tab.value = type
          }}
        >
          {type === chosen && <TabHighlightBar color="var(--yellow)" />}
          <span>{type.label}</span>
          <FeatureCountBadge count={viewModel.summary.value[type.group].unread} className={styles.unread} />
        </button>
      ))}
    </div>
  )
}

function NoticeList({ type, viewModel }: { type: NotificationType; viewModel: HomeNotificationVM }) {
  const { notifications } = viewModel.summary.value[type.group]
  const { value: loadState } = viewModel.loadState
  if (loadState === 'error') return <LoadFailedNotice onRetry={() => viewModel.retry()} />
  if (notifications.length === 0) return loadState === 'done' && <EmptyStateView text="暂无新信息" />
  return (
    <VList keepMounted={[0]}>
      {/* The list takes away a row without a height, and the invitation may come later. */}
      <div className={styles.top}>
        {type === NotificationType.message && <CommentNotifyGuide viewModel={viewModel.notifySettings} />}
      </div>
      {notifications.map((notice) => (
        <NoticeCard
          key={notice.id}
          notice={notice}
          type={type}
          onTap={() => viewModel.openNotice(notice, type)}
        />
      ))}
    </VList>
  )
}
