import character from '../../../ui/pictures/butler-character.svg'
import record from '../../../ui/pictures/butler-record.svg'
import remind from '../../../ui/pictures/butler-remind.svg'
import { TitledPageScaffold } from '../../../ui/TitledPageScaffold'
import styles from './ButlerIntroPage.module.css'

const points = [
  { text: 'TA能识别记账消息自动帮你们记录每一笔支出', picture: record },
  { text: '设置AI回复性格角色,智能回复你的每条消息', picture: character },
  { text: '智能提醒记账、存钱,帮你养成财务管理的好习惯', picture: remind },
]

export function ButlerIntroPage() {
  return (
    <TitledPageScaffold title="AI财务小管家" bodyTop={0}>
      <div className={styles.content}>
        <p>破壳后会获得一个神秘财务小管家</p>
        {points.map(({ text, picture }) => (
          <section key={text}>
            <h2>{text}</h2>
            <img src={picture} alt="" width={303} height={180} />
          </section>
        ))}
      </div>
    </TitledPageScaffold>
  )
}
