import { formatPlaceholders } from '../../../../shared/placeholders'
import {
  EmojiTextListModel,
  type EmojiTextModel,
  type FlowReactionModel,
} from '../../../../shared/records/bill'
import { trackEvent } from '../../../core/analytics'
import { getLogger } from '../../../core/log'
import { single } from '../../../core/single'
import { apiGet, apiPost, apiPut } from '../../../net/apiRequest'
import { RequestIds } from '../../../net/RequestIds'
import { briefWait, runWithDelayedLoading } from '../../../ui/loading'
import { showOverlay } from '../../../ui/overlay'
import type { BubbleFrom } from './BubbleFrom'

const log = getLogger('BillEmojiService')
/** How many `pickReactionEmojis` picks. */
const picked = 3

interface PopupOptions {
  /** The pop-up stands above it. */
  anchor: HTMLElement | null
  /** Further room between the two; below 0 the pop-up covers the anchor's edge. */
  offset?: number
  onPick(emoji: string): void
  /** The pop-up closes, after a pick or a touch beside it. */
  onDismiss?(): void
}

/** Which emoji partners can answer a bill with, and how an answer reaches the server. */
export class BillEmojiService {
  private emojis: Promise<readonly EmojiTextModel[]> | null = null
  private readonly requestIds = new RequestIds()

  /** Asked for once, and again only while there is none. */
  fetchReactionEmojis(): Promise<readonly EmojiTextModel[]> {
    this.emojis ??= apiGet('/api/flows/reaction/emoji', EmojiTextListModel).then(({ dataOnSuccess }) => {
      if (!dataOnSuccess?.list) this.emojis = null
      return dataOnSuccess?.list ?? []
    })
    return this.emojis
  }

  /** Some to choose from without a pop-up. */
  async pickReactionEmojis(): Promise<readonly EmojiTextModel[]> {
    const left = [...(await this.fetchReactionEmojis())]
    if (left.length === 0) log.info('暂无emoji信息')
    else if (left.length < picked) log.info('请求的 emoji 数量超过了可用数量，将返回所有可用 emoji')
    if (left.length < picked) return left
    const draw = () => left.splice(Math.floor(Math.random() * left.length), 1)
    return Array.from({ length: picked }, draw).flat()
  }

  async showEmojiPopup({ anchor, offset = 4, onPick, onDismiss }: PopupOptions): Promise<void> {
    const emojis = await this.fetchReactionEmojis()
    if (emojis.length === 0) {
      log.info('暂无emoji信息')
      return
    }
    const { EmojiPopup } = await import('./EmojiPopup')
    trackEvent('emoji_float_show')
    const popup = (close: () => void) => (
      <EmojiPopup emojis={emojis} anchor={anchor} offset={offset} onPick={onPick} close={close} />
    )
    await showOverlay(popup, {
      tag: 'emoji_popup',
      align: 'bottom',
      animation: 'none',
      maskColor: 'transparent',
    })
    onDismiss?.()
  }

  /** False when the server has refused it. */
  async postFlowReaction(emoji: string, billId: number, { value }: BubbleFrom): Promise<boolean> {
    const body = { emoji, id: billId, from: value }
    return (await runWithDelayedLoading(briefWait, () => apiPost('/api/flows/reaction', body))).isSuccess
  }

  /** Joins those who chose this emoji, or leaves them. Tapped again after a lost answer it doesn't undo the first tap. */
  async updateFlowReaction(
    billId: number,
    { id, user_ids }: FlowReactionModel,
    { value }: BubbleFrom,
  ): Promise<boolean> {
    const path = formatPlaceholders('/api/flows/reaction/%1/%2/%3', [billId, id, value])
    // By what the chip shows.
    const requestId = this.requestIds.idFor(`${path} ${user_ids}`)
    const reply = await runWithDelayedLoading(briefWait, () => apiPut(path, undefined, null, { requestId }))
    if (reply.isAnswered) this.requestIds.forgetAll()
    return reply.isSuccess
  }
}

export const billEmojiService = single(() => new BillEmojiService())
