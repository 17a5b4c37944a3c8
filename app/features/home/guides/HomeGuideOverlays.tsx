import { type PointerEvent, useEffect } from 'react'
import { BelongType } from '../../../../shared/records/bill'
import { plainText } from '../../../../shared/textForm'
import { appEventBus } from '../../../core/AppEventBus'
import { trackEvent } from '../../../core/analytics'
import { getLogger } from '../../../core/log'
import { appRouter } from '../../../core/router'
import { followSwipe } from '../../../ui/followSwipe'
import { GuideBubble, GuideHintWidget } from '../../../ui/GuideBubble'
import { overlayService } from '../../../ui/overlay'
import { useIsPageOnTop } from '../../../ui/PageContext'
import finger from '../../../ui/pictures/finger.svg'
import { pointsOf, type Rect, screenWidth } from '../../../ui/screen'
import { TouchVeil } from '../../../ui/TouchVeil'
import { useObservable } from '../../../ui/useObservable'
import { userService } from '../../account/UserService'
import { HomeCardScrollEvent } from '../events'
import type { HomeMainVM } from '../HomeMainVM'
import styles from './HomeGuideOverlays.module.css'
import { useDueHomeGuide } from './HomeGuideTarget'
import { assistantEntranceGuide, homeCardGuide } from './homeGuides'

const log = getLogger('AppLog')

/** What somebody new to the home page is shown, once its month is there and nothing lies over it. */
export function HomeGuideOverlays({ home }: { home: HomeMainVM }) {
  useObservable(home)
  const guide = useDueHomeGuide()
  const card = useObservable(homeCardGuide().target)
  const entrance = useObservable(assistantEntranceGuide().target)
  const isFree = useObservable(overlayService()).length === 0
  const isOnTop = useIsPageOnTop()
  if (!isFree || !isOnTop || home.loadState.value !== 'done') return null
  if (guide === homeCardGuide() && card) return <HomeCardHighLightOverlay card={card} />
  if (guide === assistantEntranceGuide() && entrance) return <HomeHighLightOverlay entrance={entrance} />
  return null
}

const isInside = ({ x, y, width, height }: Rect, left: number, top: number) =>
  left >= x && left <= x + width && top >= y && top <= y + height

/** A keyboard begins with what lies on top, and goes on where it was. */
function takeFocus(cover: HTMLElement | null) {
  const former = document.activeElement
  cover?.focus({ preventScroll: true })
  return () => {
    if (former instanceof HTMLElement) former.focus({ preventScroll: true })
  }
}

/** A swipe on the card that it speaks of does what it says. */
function HomeCardHighLightOverlay({ card }: { card: Rect }) {
  const highlight = { x: 8, y: card.y - 8, width: screenWidth() - 16, height: card.height + 16 }
  useEffect(() => {
    homeCardGuide().announce(() => log.info(`updateHomeCardRect: ${plainText(highlight)}`))
    log.info('HomeCardHighLightOverlay build')
  })
  const dismiss = () => homeCardGuide().dismiss()
  const press = ({ nativeEvent, currentTarget }: PointerEvent) =>
    followSwipe(nativeEvent, ({ clientX, clientY }, velocity) => {
      const { left, top } = currentTarget.getBoundingClientRect()
      const isOnCard = isInside(highlight, pointsOf(clientX - left), pointsOf(clientY - top))
      const target = userService().hasRealPartner() ? BelongType.me : BelongType.other
      if (isOnCard && velocity < -5) appEventBus().fireEvent(new HomeCardScrollEvent(target, true, false))
      dismiss()
    })
  return (
    <>
      <button type="button" ref={takeFocus} className={styles.cover} onClick={dismiss} onPointerDown={press}>
        <GuideHintWidget highlight={highlight} />
        <div className={styles.cardBubble} style={{ top: highlight.y + highlight.height + 8 }}>
          <GuideBubble tail="up" tailAt={80}>
            [<em>往左滑动</em>] 钱包卡片，{'\n'}查看双方各自的记账数据～
          </GuideBubble>
        </div>
        <img className={styles.finger} src={finger} alt="" />
      </button>
      <TouchVeil />
    </>
  )
}

const entranceSize = 76
const bubbleWidth = 214

function HomeHighLightOverlay({ entrance }: { entrance: Rect }) {
  const middle = entrance.x + entrance.width / 2
  const highlight = {
    x: middle - entranceSize / 2,
    y: entrance.y + (entrance.height - entranceSize) / 2,
    width: entranceSize,
    height: entranceSize,
  }
  useEffect(() => {
    assistantEntranceGuide().announce(() => {
      log.info(`updateAssistantEntranceRect: ${plainText(highlight)}`)
      trackEvent('home_assistant_mc_show')
    })
    log.info('HomeHighLightOverlay build')
  })
  const bubbleLeft = Math.max(16, Math.min(middle - 87, screenWidth() - 16 - bubbleWidth))
  const { x: left, y: top, width, height } = highlight
  const dismiss = () => assistantEntranceGuide().dismiss()
  const leave = (ck_function_name: string) => {
    trackEvent('home_assistant_mc_ck', { ck_function_name })
    dismiss()
  }
  const open = () => {
    dismiss()
    void appRouter().push('/assistant')
  }
  return (
    <>
      <button
        type="button"
        ref={takeFocus}
        className={styles.cover}
        aria-label="知道了"
        onClick={() => leave('蒙层')}
      >
        <GuideHintWidget highlight={highlight} />
      </button>
      <button
        type="button"
        className={styles.entrance}
        style={{ left, top, width, height }}
        aria-label="助手任务"
        onClick={() => {
          leave('助手任务')
          open()
        }}
      />
      <button
        type="button"
        className={styles.entranceBubble}
        style={{ left: bubbleLeft, bottom: `calc(100% - ${top - 8}px)`, width: bubbleWidth }}
        onClick={open}
      >
        <GuideBubble tail="down" tailAt={middle - bubbleLeft + 10}>
          点击[<em className="medium15_E8BC1B">助手任务</em>] ，{'\n'}来开启第一天的专属计划吧～
        </GuideBubble>
      </button>
      <TouchVeil />
    </>
  )
}
