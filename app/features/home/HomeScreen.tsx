import { Activity, type ReactNode } from 'react'
import { classes } from '../../ui/classes'
import plus from '../../ui/icons/plus.svg'
import chart from '../../ui/icons/tab-chart.svg'
import chartOff from '../../ui/icons/tab-chart-off.svg'
import home from '../../ui/icons/tab-home.svg'
import homeOff from '../../ui/icons/tab-home-off.svg'
import mine from '../../ui/icons/tab-mine.svg'
import mineOff from '../../ui/icons/tab-mine-off.svg'
import save from '../../ui/icons/tab-save.svg'
import saveOff from '../../ui/icons/tab-save-off.svg'
import { TapGuard } from '../../ui/TapGuard'
import { useObservable } from '../../ui/useObservable'
import { MineTab } from '../mine/MineTab'
import { BottomNavigatorType } from './BottomNavigatorType'
import { ComingTab } from './ComingTab'
import { HomePage } from './HomePage'
import styles from './HomeScreen.module.css'
import type { HomeScreenVM } from './HomeScreenVM'

const tabs = [
  { tab: BottomNavigatorType.home, on: home, off: homeOff },
  { tab: BottomNavigatorType.wish, on: save, off: saveOff },
  { tab: BottomNavigatorType.chart, on: chart, off: chartOff },
  { tab: BottomNavigatorType.mine, on: mine, off: mineOff },
]

export function HomeScreen({ viewModel }: { viewModel: HomeScreenVM }) {
  const shown = useObservable(viewModel.tab)
  const page = (tab: BottomNavigatorType, content: ReactNode) => (
    <Activity mode={shown === tab ? 'visible' : 'hidden'}>
      <main className={styles.page} aria-label={tab.label}>
        {content}
      </main>
    </Activity>
  )
  return (
    <div className={styles.screen}>
      {page(BottomNavigatorType.home, <HomePage viewModel={viewModel.home} />)}
      {page(
        BottomNavigatorType.wish,
        <ComingTab title="攒钱" text="小口袋正在准备存钱罐，很快就能一起攒钱啦" />,
      )}
      {page(
        BottomNavigatorType.chart,
        <ComingTab title="报表" text="等账单再多一点，这里会画出你们的每个月" />,
      )}
      {page(BottomNavigatorType.mine, <MineTab viewModel={viewModel.mine} />)}
      <nav className={styles.bar}>
        {tabs.map(({ tab, on, off }, index) => (
          <TapGuard
            key={tab.name}
            className={classes(styles.tab, shown === tab && styles.shown)}
            style={{ order: index < 2 ? 0 : 2 }}
            aria-current={shown === tab ? 'page' : undefined}
            onTap={() => viewModel.tapTab(tab)}
          >
            <img key={String(shown === tab)} src={shown === tab ? on : off} alt="" width={28} height={28} />
            {tab.label}
          </TapGuard>
        ))}
        <TapGuard className={styles.add} aria-label="记一笔" onTap={() => viewModel.addBill()}>
          <img src={plus} alt="" width={28} height={28} />
        </TapGuard>
      </nav>
    </div>
  )
}
