import { formatPlaceholders } from '../../../../shared/placeholders'
import { BillFlowModel, type FlowReactionModel } from '../../../../shared/records/bill'
import { generateCompactUuid } from '../../../../shared/records/message'
import { appEventBus } from '../../../core/AppEventBus'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { Observable } from '../../../core/Observable'
import { pause } from '../../../core/pause'
import { apiGet } from '../../../net/apiRequest'
import { speak } from '../../../ui/speak'
import { showToast } from '../../../ui/toast'
import { AddEmojiEvent, BottomCardAddEmojiEvent, HomeBillRefreshEvent } from '../events'
import { billEmojiService } from './BillEmojiService'
import { BubbleFrom } from './BubbleFrom'
import { areSameReactions, arrivalsOf, layOutReactions, noArrivals } from './reactions'
import { trackHomeCardClick } from './trackHomeCardClick'

/** A chip has unfolded before its owner draws anew. */
const animationTime = 240

export interface BubbleOptions {
  bill: BillFlowModel
  place: BubbleFrom
  /** Points that the chips may fill. */
  width: number
  popupOffset?: number | undefined
  /** The server has taken a new reaction, or the joining or leaving of one. Given the bill as it is now. */
  onReactionChanged?: ((bill: BillFlowModel) => void) | undefined
}

/** The reactions of one bill in one place: shows them, sends new ones and loads what became of them. */
export class BillEmojiBubbleVM extends BaseViewModel {
  readonly layout: Observable<ReturnType<typeof layOutReactions>>
  readonly arrivals = new Observable(noArrivals)
  readonly bar = { current: null as HTMLDivElement | null }
  /** The pop-up opens above it. */
  readonly addButton = { current: null as HTMLDivElement | null }
  private bill: BillFlowModel
  private readonly place: BubbleFrom

  constructor(private readonly options: BubbleOptions) {
    super()
    this.bill = options.bill
    this.place = options.place
    this.layout = new Observable(layOutReactions(options.bill.reactions, options.width))
  }

  override initViewModel(): void {
    this.watchObservables([this.layout, this.arrivals])
    const bus = appEventBus()
    // The same bill may stand in two lists: each bar has its own key.
    const own = `${this.bill.id}_${generateCompactUuid()}`
    const key = (event: string) => `BillEmojiBubbleVM_${this.place.name}_${event}_${own}`
    this.keep(
      bus.subscribeEvent(AddEmojiEvent, (event) => this.onAddEmoji(event), key('AddEmojiEvent')),
      bus.subscribeEvent(
        BottomCardAddEmojiEvent,
        ({ emoji, billId }) => {
          if (this.place === BubbleFrom.homeRemindCard) void this.sendFlowReaction(emoji, billId)
        },
        key('BottomCardAddEmojiEvent'),
      ),
      bus.subscribeEvent(
        HomeBillRefreshEvent,
        ({ billId }) => {
          if (this.place === BubbleFrom.detail && billId === this.bill.id)
            void this.reloadFlowReactions(billId)
        },
        key('HomeBillRefreshEvent'),
      ),
    )
  }

  /** The owner has loaded the bill anew. */
  showBill(bill: BillFlowModel): void {
    const shown = this.bill
    this.bill = bill
    if (areSameReactions(shown.reactions, bill.reactions)) return
    const layout = layOutReactions(bill.reactions, this.options.width)
    this.arrivals.value = arrivalsOf(this.layout.value, layout)
    this.layout.value = layout
  }

  openPicker(): void {
    // An add button on a row of its own isn't counted.
    if (this.layout.value.isAddInline) this.trackCardTap()
    this.showPicker()
  }

  private showPicker(offset = 0): void {
    void billEmojiService().showEmojiPopup({
      anchor: this.addButton.current,
      offset,
      onPick: (emoji) => void this.sendFlowReaction(emoji),
    })
  }

  async onReactionChipTap(reaction: FlowReactionModel): Promise<void> {
    this.trackCardTap()
    if (await billEmojiService().updateFlowReaction(this.bill.id, reaction, this.place)) {
      await this.afterChange()
    } else {
      showToast('更新表情失败,再试一试呢~', { replace: true })
      // It may be done all the same, or the reaction may be gone.
      await this.reloadFlowReactions(this.bill.id)
    }
  }

  private onAddEmoji({ opensPicker, emoji, billId, place }: AddEmojiEvent): void {
    if (billId !== this.bill.id || place !== this.place) return
    if (emoji && !opensPicker) void this.sendFlowReaction(emoji)
    else this.showPicker(this.options.popupOffset)
  }

  private async sendFlowReaction(emoji: string, billId = this.bill.id): Promise<void> {
    if (!(await billEmojiService().postFlowReaction(emoji, billId, this.place))) return
    speak(`已添加 ${emoji}`)
    await this.afterChange(billId)
    // On a bill's page they are picked below the part that scrolls.
    this.bar.current?.scrollIntoView({ behavior: 'smooth', block: 'nearest' })
  }

  private async afterChange(billId = this.bill.id): Promise<void> {
    await this.reloadFlowReactions(billId)
    await pause(animationTime)
    this.options.onReactionChanged?.(this.bill)
  }

  private async reloadFlowReactions(billId: number): Promise<void> {
    // A glance at the reactions isn't a look at the bill: what the partner wrote stays new.
    const path = formatPlaceholders('/api/flows/%1', [billId])
    const bill = (await apiGet(path, BillFlowModel, { glance: 1 })).dataOnSuccess
    if (bill && bill.id === this.bill.id) this.showBill(bill)
  }

  private trackCardTap(): void {
    if (this.place === BubbleFrom.homeRemindCard) trackHomeCardClick('emoji')
  }
}
