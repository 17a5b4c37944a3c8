import { openUrl } from '../../../host/urlLauncher'
import { showCustomMessageDialog } from '../../../ui/dialogs/CustomMessageDialog'
import { NetworkImage } from '../../../ui/pictures'
import { TapGuard } from '../../../ui/TapGuard'
import type { ActivityCommitRecord } from './ActivityCommitRecord'
import styles from './activityDialogs.module.css'
import { momentText } from './RecordList'

/** Empty when nobody has told the time. */
export const submitTime = ({ created_at }: ActivityCommitRecord) =>
  created_at && `提交时间：${momentText(created_at, 'yyyy.M.d HH:mm:ss')}`

/** Why a submission was refused. */
export function showRefusal(submission: ActivityCommitRecord): void {
  const { name, link, refuse_reason } = submission
  const content = (
    <div className={styles.refusal}>
      <p>提交活动：{name}</p>
      <p>{submitTime(submission)}</p>
      <p>
        提交链接：
        <TapGuard className={styles.link} onTap={() => openUrl(link)}>
          点击查看
        </TapGuard>
      </p>
      <p>审核失败原因：{refuse_reason}</p>
    </div>
  )
  void showCustomMessageDialog({ title: '审核记录', content, buttons: 'both' })
}

/** How it goes on for somebody who takes part. */
export function showContactCode({ qr_code }: ActivityCommitRecord): void {
  const content = (
    <div className={styles.contact}>
      <span className={styles.code}>
        <NetworkImage source={qr_code} width={146} height={146} />
      </span>
      <p>保存二维码图片，用微信扫一扫添加活动客服，TA会带你完成后面的步骤</p>
    </div>
  )
  void showCustomMessageDialog({ title: '报名成功', content, buttons: 'both' })
}
