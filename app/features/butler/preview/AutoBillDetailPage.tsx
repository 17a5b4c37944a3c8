import { CustomMessageType } from '../../../../shared/records/chat'
import comment from '../../../ui/icons/comment.svg'
import { NetworkImage, ProfileAvatar } from '../../../ui/pictures'
import { TapGuard } from '../../../ui/TapGuard'
import { useObservable } from '../../../ui/useObservable'
import { userService } from '../../account/UserService'
import { AutoBillItemDetailWidget } from '../../bill/detail/AutoBillItemDetailWidget'
import { DayBillsHeader } from '../../bill/list/DayFlowHeader'
import type { ImMessage } from '../../chat/imTypes'
import { kindOfMessage, textOfMessage } from '../conversation/keeperMessages'
import styles from './AutoBillDetailPage.module.css'
import type { AutoBillDetailViewModel } from './AutoBillDetailViewModel'
import { PreviewTopBar } from './PreviewTopBar'

/** Comments under the bills of a day that follow a script. */
export function AutoBillDetailPage({ viewModel }: { viewModel: AutoBillDetailViewModel }) {
  const messages = useObservable(viewModel.messages)
  const { flow: day } = viewModel.thread
  const bills = day.list ?? []
  return (
    <main className={styles.page} aria-label="评论详情">
      <PreviewTopBar />
      <div className={styles.body}>
        <DayBillsHeader day={day} />
        <div className={styles.bills} inert>
          {bills.map((bill) => (
            <AutoBillItemDetailWidget key={bill.id} bill={bill} onTap={() => {}} />
          ))}
        </div>
        {bills.length > 0 && messages.length > 0 && (
          <section className={styles.comments} aria-label="评论">
            <span className={styles.thread}>
              <img src={comment} alt="" width={16} height={16} />
            </span>
            <ul>
              {messages.map((message, index) => (
                // biome-ignore lint/suspicious/noArrayIndexKey: comments only join at the end
                <Comment key={index} message={message} />
              ))}
            </ul>
          </section>
        )}
      </div>
      <TapGuard className={styles.write} onTap={() => viewModel.comment()}>
        <span>说点什么吧</span>
        <b>评论</b>
      </TapGuard>
    </main>
  )
}

function Comment({ message }: { message: ImMessage }) {
  const users = userService()
  const writer = message.sentByMe ? users.getUserInfo() : users.getFriendInfo()
  const kind = kindOfMessage(message)
  const words = kind ? textOfMessage(message) : (message.body.text ?? 'err')
  return (
    <li>
      <span className={styles.avatar}>{writer && <ProfileAvatar profile={writer} size={20} />}</span>
      <span className={styles.writer}>{message.sentByMe ? '我：' : '对方：'}</span>
      {kind === CustomMessageType.image ? (
        <NetworkImage source={words} width={88} height={88} radius={4} />
      ) : (
        <p className="medium15_333333">{words}</p>
      )}
    </li>
  )
}
