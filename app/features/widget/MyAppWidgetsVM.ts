import { generateCompactUuid } from '../../../shared/records/message'
import {
  AppWidgetListModel,
  AppWidgetModel,
  AppWidgetType,
  appWidgetTypeOf,
} from '../../../shared/records/widget'
import { AnswerOrder } from '../../core/AnswerOrder'
import { appEventBus } from '../../core/AppEventBus'
import { trackEvent } from '../../core/analytics'
import { BaseViewModel } from '../../core/BaseViewModel'
import { Observable } from '../../core/Observable'
import { appRouter } from '../../core/router'
import {
  addAppWidget,
  selectWidgetComponent,
  updateAppWidgets,
  updateAppWidgetTemplate,
} from '../../host/appWidgets'
import { apiGet } from '../../net/apiRequest'
import type { NetLoadState } from '../../ui/LoadStatePageScaffold'
import { whileOpening } from '../../ui/loading'
import { showToast } from '../../ui/toast'
import { HomeAppConfigDidChangedEvent } from '../category/events'
import { deleted } from './AppWidgetEditorVM'

export const appWidgetTabs = [
  { name: 'small', label: '小组件' },
  { name: 'middle', label: '中组件' },
] as const
export type AppWidgetTab = (typeof appWidgetTabs)[number]

/**
 * What the person has made for the home screen. With a size the page was opened by a widget there that was placed by
 * hand and is still empty; with a widget's id too, by one that shall show something else.
 */
export class MyAppWidgetsVM extends BaseViewModel {
  readonly tab: Observable<AppWidgetTab>
  readonly widgets = new Observable(AppWidgetListModel.fromJson({}))
  readonly loadState = new Observable<NetLoadState>('loading')
  private readonly loads = new AnswerOrder()

  constructor(
    private readonly size?: string,
    private readonly widgetId?: string,
  ) {
    super()
    const [small, middle] = appWidgetTabs
    this.tab = new Observable<AppWidgetTab>(size === 'middle' ? middle : small)
  }

  override initViewModel(): void {
    trackEvent('widget_mine_show')
    this.watchObservables([this.tab, this.widgets, this.loadState])
    if (this.size !== undefined && this.widgetId === undefined) this.keep(() => selectWidgetComponent(-1))
    // A category's new name and picture show on the widgets too.
    this.keep(
      appEventBus().subscribeEvent(
        HomeAppConfigDidChangedEvent,
        () => void this.load({ isAsked: false }),
        generateCompactUuid(),
      ),
    )
    void this.load()
  }

  /** An empty answer takes nothing away. */
  async load({ isAsked = true } = {}): Promise<void> {
    const ask = () => apiGet('/api/widgets', AppWidgetListModel, undefined, { isAsked })
    const answer = this.loads.ask()
    const reply = await (isAsked ? whileOpening(ask) : ask())
    if (answer.isLate()) return
    const list = reply.dataOnSuccess
    if (list) {
      answer.take()
      const { small_quick, middle_quick } = this.widgets.value
      this.widgets.value = {
        small_quick: list.small_quick.length ? list.small_quick : small_quick,
        middle_quick: list.middle_quick.length ? list.middle_quick : middle_quick,
      }
      this.loadState.value = 'done'
    } else if (this.loadState.value === 'loading') this.loadState.value = 'error'
  }

  widgetsOf({ name }: AppWidgetTab): AppWidgetModel[] {
    const { small_quick, middle_quick } = this.widgets.value
    return (name === 'middle' ? middle_quick : small_quick).filter(({ items }) => items?.length)
  }

  installAppWidget(widget: AppWidgetModel): void {
    trackEvent('widget_mine_ck', { action: '去安装' })
    const type = appWidgetTypeOf(widget)
    if (this.size === undefined) void addAppWidget(type.size, widget.id)
    else if (this.widgetId === undefined) selectWidgetComponent(widget.id)
    else if (this.size === 'small' && type === AppWidgetType.mid) showToast('请选择小组件中的模板~')
    else if (this.size === 'middle' && type !== AppWidgetType.mid) showToast('请选择中组件中的模板~')
    else {
      updateAppWidgetTemplate(widget.id, this.widgetId)
      showToast('更新成功！')
    }
  }

  async openAppWidgetEditor(widget: AppWidgetModel): Promise<void> {
    const result = await appRouter().push<AppWidgetModel>('/mine/appwidget/edit', {
      type: appWidgetTypeOf(widget),
      data: AppWidgetModel.toJson(widget),
    })
    if (!result) return
    // A list that was asked for before doesn't know of it.
    this.loads.ask().take()
    const change = (list: AppWidgetModel[]) =>
      list.flatMap((one) => (one.id !== result.id ? one : result.action === deleted ? [] : result))
    const { small_quick, middle_quick } = this.widgets.value
    this.widgets.value = { small_quick: change(small_quick), middle_quick: change(middle_quick) }
    updateAppWidgets()
  }

  async openGallery(): Promise<void> {
    await appRouter().push('/mine/appwidget/detail', { showMine: false })
    await this.load()
  }

  async showTutorial(): Promise<void> {
    trackEvent('widget_mine_ck', { action: '教程' })
    const { showAppWidgetTutorial } = await import('./AppWidgetTutorialSheet')
    showAppWidgetTutorial()
  }
}
