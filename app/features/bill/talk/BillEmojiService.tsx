import { formatPlaceholders } from '../../../../shared/placeholders'
import { EmojiTextListModel, type EmojiTextModel } from '../../../../shared/records/bill'
import { trackEvent } from '../../../core/analytics'
import { getLogger } from '../../../core/log'
import { single } from '../../../core/single'
import { apiGet, apiPost, apiPut } from '../../../net/apiRequest'
import { showOverlay } from '../../../ui/overlay'
import type { BubbleFrom } from './BubbleFrom'
import { EmojiPopup } from './EmojiPopup'

interface PopupOptions {
  /** The pop-up stands above it. */
  anchor: HTMLElement | null
  /** Further room between the two; below 0 the pop-up covers the anchor's edge. */
  offset?: number
  onPick(emoji: string): void
}

/** Which emoji partners can answer a bill with, and how an answer reaches the server. */
export class BillEmojiService {
  private emojis: readonly EmojiTextModel[] | null = null

  /** Asked for once, and again only while there is none. */
  async fetchReactionEmojis(): Promise<readonly EmojiTextModel[]> {
    this.emojis ??=
      (await apiGet('/api/flows/reaction/emoji', EmojiTextListModel)).dataOnSuccess?.list ?? null
    return this.emojis ?? []
  }

  async showEmojiPopup({ anchor, offset = 0, onPick }: PopupOptions): Promise<void> {
    const emojis = await this.fetchReactionEmojis()
    if (emojis.length === 0) {
      getLogger('BillEmojiService').info('暂无emoji信息')
      return
    }
    trackEvent('emoji_float_show')
    const popup = (close: () => void) => (
      <EmojiPopup emojis={emojis} anchor={anchor} offset={offset} onPick={onPick} close={close} />
    )
    await showOverlay(popup, {
      tag: 'emoji_popup',
      align: 'bottom',
      animation: 'fade',
      maskColor: 'transparent',
    })
  }

  /** False when the server has refused it. */
  async postFlowReaction(emoji: string, billId: number, { value }: BubbleFrom): Promise<boolean> {
    return (await apiPost('/api/flows/reaction', { emoji, id: billId, from: value })).isSuccess
  }

  /** Joins those who chose this emoji, or leaves them. */
  async updateFlowReaction(billId: number, reactionId: string, { value }: BubbleFrom): Promise<boolean> {
    const path = formatPlaceholders('/api/flows/reaction/%1/%2/%3', [billId, reactionId, value])
    return (await apiPut(path)).isSuccess
  }
}

export const billEmojiService = single(() => new BillEmojiService())
