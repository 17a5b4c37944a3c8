import { appRouter } from '../../../core/router'
import { PillButton, PrimaryButton } from '../../../ui/buttons'
import { PictureNotice } from '../../../ui/PictureNotice'
import emptyMonth from '../../../ui/pictures/empty-month.svg'
import auto from '../../../ui/pictures/guide-auto.svg'
import screenshot from '../../../ui/pictures/guide-screenshot.svg'
import { userService } from '../../account/UserService'
import { openScreenshotEntry } from '../../capture/openScreenshotEntry'
import { runWhenMatched } from '../../match/openPartnerMatch'
import styles from './EmptyMonth.module.css'

/** In place of the bills of a month without any: the ways to the first one. */
export function EmptyMonth() {
  const user = userService().getUserInfo()
  if (!user || user.show_ocr) {
    return (
      <PictureNotice picture={emptyMonth} text="本月还没有账单哦~">
        <PrimaryButton onTap={() => runWhenMatched(() => appRouter().push('/bill'))}>去记账</PrimaryButton>
      </PictureNotice>
    )
  }
  const way = (title: string, picture: string, button: string, open: () => unknown) => (
    <section className={styles.way}>
      <h2 className="medium14_333333">{title}</h2>
      <img src={picture} alt="" width={120} height={96} />
      <PillButton className="medium13_333333" onTap={() => runWhenMatched(open)}>
        {button}
      </PillButton>
    </section>
  )
  return (
    <div className={styles.empty}>
      <p className="regular14_999999">{'本月暂无账单 \n试试这几种快捷记账方式呢~'}</p>
      {way('账单截图记账', screenshot, '账单截图一键导入', () => openScreenshotEntry('新用户引导'))}
      {way('自动记账', auto, '开启自动记账', () => appRouter().push('/bill/auto_record_setting'))}
    </div>
  )
}
