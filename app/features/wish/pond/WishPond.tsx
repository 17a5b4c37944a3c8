import { useState } from 'react'
import { enumeration } from '../../../../shared/enumeration'
import { classes } from '../../../ui/classes'
import arrow from '../../../ui/icons/arrow-down-white.svg'
import { stayPlayed } from '../../../ui/motion/stayPlayed'
import empty from '../../../ui/pictures/wish-empty.svg'
import { TapGuard } from '../../../ui/TapGuard'
import { KeepAliveWrapper } from '../../../ui/tabs'
import { useObservable } from '../../../ui/useObservable'
import { BubbleField } from './BubbleField'
import styles from './WishPond.module.css'
import type { WishPondViewModel } from './WishPondViewModel'

const TabType = enumeration('TabType', { coming: { label: '进行中' }, completed: { label: '已完成' } })

/** Lies still while the plans are pulled over it. */
export function WishPond({ viewModel }: { viewModel: WishPondViewModel }) {
  const wishes = useObservable(viewModel.wishes)
  const isOpen = useObservable(viewModel.scroll.pondExpanded)
  const height = useObservable(viewModel.scroll.pondHeight)
  const isKnown = useObservable(viewModel.loadState) === 'done'
  const [chosen, choose] = useState<(typeof TabType.members)[number]>(TabType.coming)
  return (
    <section className={styles.pond} aria-label="心愿池">
      <i className={styles.ripple} />
      <i className={styles.ripple} />
      {TabType.members.map((tab) => {
        const shown = wishes.filter(({ completed }) => completed === (tab === TabType.completed))
        return (
          <KeepAliveWrapper key={tab.name} isShown={tab === chosen}>
            <div ref={stayPlayed}>
              {isKnown && shown.length === 0 && (
                <div
                  ref={viewModel.scroll.follow}
                  className={classes(styles.empty, tab === TabType.coming && styles.inviting)}
                  style={{ height }}
                >
                  <NoWishes isCompleted={tab === TabType.completed} />
                </div>
              )}
              <BubbleField viewModel={viewModel} wishes={shown} hasAddBubble={tab === TabType.coming} />
            </div>
          </KeepAliveWrapper>
        )
      })}
      <div ref={viewModel.scroll.follow} className={styles.tabs} role="tablist" inert={!isOpen}>
        {TabType.members.map((tab) => (
          <button
            key={tab.name}
            type="button"
            role="tab"
            aria-selected={tab === chosen}
            onClick={() => choose(tab)}
          >
            {tab.label}
          </button>
        ))}
      </div>
    </section>
  )
}

function NoWishes({ isCompleted }: { isCompleted: boolean }) {
  return (
    <>
      <img src={empty} alt="" width={180} height={150} />
      <p className={classes(isCompleted && styles.calm)}>
        {isCompleted ? '暂无已完成心愿' : '点击气泡\n开启心愿存钱计划'}
      </p>
    </>
  )
}

/** The edge of the page that is pulled over the pond. Its arrow opens and closes that, and calls when a wish comes. */
export function Shore({ viewModel: { scroll, wishes } }: { viewModel: WishPondViewModel }) {
  const isOpen = useObservable(scroll.pondExpanded)
  const hasNew = useObservable(wishes).some(({ isAppearing }) => isAppearing)
  return (
    <div className={styles.shore}>
      <i ref={scroll.follow} />
      <div ref={scroll.follow}>
        <TapGuard
          className={classes(hasNew && styles.calling)}
          aria-label={isOpen ? '收起心愿池' : '展开心愿池'}
          onTap={() => scroll.togglePond()}
        >
          <img src={arrow} alt="" width={30} height={30} />
        </TapGuard>
      </div>
    </div>
  )
}
