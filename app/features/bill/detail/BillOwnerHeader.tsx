import { type BillFlowModel, FlowType, flowTypeFromValue } from '../../../../shared/records/bill'
import nobody from '../../../ui/icons/nobody.svg'
import { ProfileAvatar } from '../../../ui/pictures'
import { userService } from '../../account/UserService'
import styles from './BillDetailPage.module.css'

/** Whose bill it is, and how it came into the book. */
export function BillOwnerHeader({ bill }: { bill: BillFlowModel }) {
  const users = userService()
  const nameOf = (id: number | null) => users.profileForUserId(id)?.nickname ?? ''
  const { amount_user, action_uid } = bill
  const type = flowTypeFromValue(bill.flow_type)
  const isShared = amount_user === null
  const owner = isShared && type !== FlowType.store ? '我们共同' : nameOf(amount_user)
  const owners = isShared
    ? [users.getFriendInfo(), users.getUserInfo()]
    : [users.profileForUserId(amount_user)]
  return (
    <header className={styles.owner}>
      <div className={styles.faces}>
        {owners.map((profile, index) => (
          <ProfileAvatar
            key={profile?.id ?? index}
            profile={profile}
            size={36}
            borderWidth={2}
            borderColor="white"
          >
            <img src={nobody} alt="" width={36} height={36} />
          </ProfileAvatar>
        ))}
      </div>
      <h2 className={type === FlowType.store ? 'medium17_333333' : 'medium14_333333'}>
        {owner}的{type.label}
      </h2>
      <p className="regular13_999999">
        来源：{action_uid === null ? '历史数据' : `${nameOf(action_uid)}的${wayOf(bill, type)}`}
      </p>
    </header>
  )
}

function wayOf({ amount_user, action_uid, regular, auto }: BillFlowModel, type: FlowType): string {
  if (type === FlowType.store) return action_uid === amount_user ? '手动存入' : '帮存'
  if (amount_user !== null && action_uid !== amount_user) return '帮记'
  return regular ? '定时记账' : auto ? '自动记账' : '手动记账'
}
