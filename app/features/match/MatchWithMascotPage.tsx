import { BottomButtonBar, ShadowCard } from '../../ui/buttons'
import boy from '../../ui/pictures/avatar-boy.svg'
import mascot from '../../ui/pictures/mascot.svg'
import { MatchBackdrop } from './MatchBackdrop'
import styles from './MatchWithMascotPage.module.css'
import type { MatchWithMascotViewModel } from './MatchWithMascotViewModel'
import { mascotDays } from './mascotPartner'

const points = [
  { title: '一个人也有完整的账本', text: '首页、起始日和币种都和双人使用时一样' },
  { title: `先试${mascotDays}天`, text: '到期后账单都还在，再次绑定就能接着记' },
  { title: '随时换成真实的搭子', text: '匹配成功后会打开一本新账' },
]

/** The mascot offers to be the partner for some days. */
export function MatchWithMascotPage({ viewModel }: { viewModel: MatchWithMascotViewModel }) {
  return (
    <main className={styles.page} aria-label="和小啾朵绑定">
      <MatchBackdrop />
      <div className={styles.scroll}>
        <img src={mascot} alt="" width={190} height={190} className={styles.mascot} />
        <ShadowCard className={styles.card}>
          <img src={boy} alt="" width={64} height={64} />
          <h1 className="medium19_333333">和小啾朵绑定</h1>
          <p className="regular14_666666">单人也能体验情侣记账</p>
        </ShadowCard>
        <ol className={styles.points}>
          {points.map(({ title, text }) => (
            <li key={title}>
              <strong className="medium15_333333">{title}</strong>
              <span className="regular13_666666">{text}</span>
            </li>
          ))}
        </ol>
      </div>
      <BottomButtonBar onTap={() => viewModel.bindMascot()}>绑定小啾朵</BottomButtonBar>
    </main>
  )
}
