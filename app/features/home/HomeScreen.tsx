import { lazy, type ReactNode, Suspense } from 'react'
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
import { stayPlayed } from '../../ui/motion/stayPlayed'
import { TapGuard } from '../../ui/TapGuard'
import { KeepAliveWrapper } from '../../ui/tabs'
import { useObservable } from '../../ui/useObservable'
import { BottomNavigatorType } from './BottomNavigatorType'
import { HomeMatchScope } from './bottomCards/HomeMatchScope'
import { useDueHomeGuide } from './guides/HomeGuideTarget'
import type { HomeMainVM } from './HomeMainVM'
import styles from './HomeScreen.module.css'
import type { HomeScreenVM } from './HomeScreenVM'
import { HomeTab } from './HomeTab'
import type { LaterTab } from './LaterTab'
import { tabIconRef } from './tabIcons'

/** People see it once. Without its code the page stands all the same. */
const HomeGuideOverlays = lazy(() =>
  import('./guides/HomeGuideOverlays').then(
    ({ HomeGuideOverlays }) => ({ default: HomeGuideOverlays }),
    () => ({ default: () => null }),
  ),
)

const tabs = [
  { tab: BottomNavigatorType.home, on: home, off: homeOff },
  { tab: BottomNavigatorType.wish, on: save, off: saveOff },
  { tab: BottomNavigatorType.chart, on: chart, off: chartOff },
  { tab: BottomNavigatorType.mine, on: mine, off: mineOff },
].map((one) => ({ ...one, ref: tabIconRef(one.tab) }))

export function HomeScreen({ viewModel }: { viewModel: HomeScreenVM }) {
  const shown = useObservable(viewModel.tab)
  const hasWishDot = useObservable(viewModel.showWishRedDot)
  const page = (tab: BottomNavigatorType, content: ReactNode) => (
    <KeepAliveWrapper key={tab.name} isShown={shown === tab}>
      <main ref={stayPlayed} className={styles.page} aria-label={tab.label}>
        {content}
      </main>
    </KeepAliveWrapper>
  )
  return (
    <section className={styles.screen} aria-label="啾朵口袋" tabIndex={-1}>
      <nav className={styles.bar}>
        {tabs.map(({ tab, on, off, ref }, index) => (
          <TapGuard
            key={tab.name}
            className={classes(styles.tab, shown === tab && styles.shown)}
            style={{ order: index < 2 ? 0 : 2 }}
            aria-current={shown === tab ? 'page' : undefined}
            aria-description={
              tab === BottomNavigatorType.wish && hasWishDot ? '有待确认的存钱计划' : undefined
            }
            onTap={() => viewModel.tapTab(tab)}
          >
            <img ref={ref} src={shown === tab ? on : off} alt="" width={28} height={28} />
            {tab.label}
            {tab === BottomNavigatorType.wish && hasWishDot && <i className={styles.dot} />}
          </TapGuard>
        ))}
        <TapGuard className={styles.add} aria-label="记一笔" onTap={() => viewModel.addBill()}>
          <img src={plus} alt="" width={28} height={28} />
        </TapGuard>
      </nav>
      {page(
        BottomNavigatorType.home,
        <HomeMatchScope viewModel={viewModel.home}>
          <HomeTab viewModel={viewModel.home} />
        </HomeMatchScope>,
      )}
      {[...viewModel.laterTabs].map(([tab, later]) => page(tab, <LaterPage tab={later} />))}
      <HomeGuides home={viewModel.home} />
    </section>
  )
}

function LaterPage({ tab }: { tab: LaterTab }) {
  return useObservable(tab.page)
}

function HomeGuides({ home }: { home: HomeMainVM }) {
  // It tells of a new partner.
  useObservable(home)
  if (!useDueHomeGuide()) return null
  return (
    <Suspense>
      <HomeGuideOverlays home={home} />
    </Suspense>
  )
}
