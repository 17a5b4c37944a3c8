import heart from '../../../ui/icons/heart.svg'
import nobody from '../../../ui/icons/nobody.svg'
import { ProfileAvatar } from '../../../ui/pictures'
import { userService } from '../../account/UserService'
import styles from './PlanPartners.module.css'

/** The two who save together. */
export function PlanPartners() {
  const users = userService()
  const partner = users.isMatched() ? users.getFriendInfo() : null
  return (
    <div className={styles.people}>
      <ProfileAvatar profile={users.getUserInfo()} size={32} borderWidth={2} borderColor="white" />
      <ProfileAvatar profile={partner} size={32} borderWidth={2} borderColor={partner ? 'white' : '#e1e1e1'}>
        <img src={nobody} alt="" width={32} height={32} />
      </ProfileAvatar>
      <img src={heart} alt="" width={20} height={20} />
    </div>
  )
}
