import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { BillCategoryModel } from '../../../shared/records/category'
import { AppWidgetModel, AppWidgetType } from '../../../shared/records/widget'
import { appEventBus } from '../../core/AppEventBus'
import { appRouter } from '../../core/router'
import { appWidgetsChannelName, selectWidgetComponent } from '../../host/appWidgets'
import { host } from '../../host/bridge'
import type { HttpRequest } from '../../net/HttpClient'
import { answerCalls } from '../../net/testing'
import { dismissOverlay, showOverlay } from '../../ui/overlay'
import * as toast from '../../ui/toast'
import { userService } from '../account/UserService'
import { userStore } from '../account/UserStore'
import { HomeAppConfigDidChangedEvent } from '../category/events'
import { AppWidgetEditorVM } from './AppWidgetEditorVM'
import { MyAppWidgetsVM } from './MyAppWidgetsVM'
import { registerWidgetChannel } from './registerWidgetChannel'

const { mid, small1, small2 } = AppWidgetType
const category = (id: number, name: string) => ({ id, name, icon: `http://a/${id}.svg` }) as BillCategoryModel
const [food, bus, shop] = [category(1, '餐饮'), category(2, '交通'), category(3, '购物')]
const saved = (id: number, { image }: AppWidgetType, ...categories: BillCategoryModel[]) =>
  AppWidgetModel.fromJson({
    id,
    image,
    name: `我的组件${id}`,
    items: categories.map(({ id, name, icon }) => ({
      amount_type_id: id,
      amount_type_name: name,
      amount_type_icon: icon,
    })),
  })

let calls: HttpRequest[]
let answers: Record<string, unknown>
const sent = () =>
  calls
    .filter(({ method }) => method !== 'GET')
    .map(({ method, path, body }) => [`${method} ${path}`, body as unknown])
const toldPhone = vi.fn()
const close = () => vi.spyOn(appRouter(), 'popPageOf')

beforeEach(() => {
  vi.useFakeTimers()
  toldPhone.mockReset()
  host.provide(
    appWidgetsChannelName,
    Object.fromEntries(
      ['updateWidget', 'addWidget', 'onComponentSelect', 'onUpdateWidgetTemplate'].map((method) => [
        method,
        (argument?: object) => toldPhone(method, argument),
      ]),
    ),
  )
  userStore().saveUserInfoJson({ id: 11 })
  answers = {}
  calls = answerCalls(answers)
})
afterEach(() => {
  vi.restoreAllMocks()
  vi.useRealTimers()
})

function edit(type: AppWidgetType, widget: AppWidgetModel | null = null) {
  // As it comes over the route.
  const page = new AppWidgetEditorVM(type, widget && AppWidgetModel.fromJson(AppWidgetModel.toJson(widget)))
  page.initViewModel()
  return page
}

test('a new widget has its first places filled, whichever was tapped, and is saved once', async () => {
  const page = edit(mid)
  page.placeSlotCategory(3, food)
  page.placeSlotCategory(3, bus)
  page.placeSlotCategory(0, shop)
  expect(page.slotIcons).toEqual([shop.icon, bus.icon, '', ''])
  page.placeSlotCategory(2, food)
  page.removeSlotCategory(0)
  expect(page.slotIcons).toEqual([bus.icon, food.icon, '', ''])

  const closed = close()
  // The first answer gets lost.
  const save = () => Promise.all([page.confirmAppWidgetEdit(), page.confirmAppWidgetEdit()])
  await save()
  expect(closed).not.toHaveBeenCalled()
  answers['POST /api/widget/quick/middle'] = { id: 5 }
  await save()
  const { items } = saved(0, mid, bus, food)
  const body = { amount: 0, name: '', image: mid.image, items }
  expect(sent()).toEqual(Array(2).fill(['POST /api/widget/quick/middle', body]))
  expect(calls[0]?.headers['X-Request-ID']).toBe(calls[1]?.headers['X-Request-ID'])
  expect(closed).toHaveBeenCalledExactlyOnceWith(page, undefined)
})

test('a saved widget is only sent when it has changed, and the list hears what became of it', async () => {
  const closed = close()
  const widget = saved(7, small2, food, bus)
  const page = edit(small2, widget)
  page.removeSlotCategory(0)
  page.placeSlotCategory(1, bus)
  page.placeSlotCategory(0, food)
  await page.confirmAppWidgetEdit()
  expect([sent(), closed.mock.lastCall?.[1]]).toEqual([[], undefined])

  answers['PUT /api/widget/quick/small/7'] = {}
  page.removeSlotCategory(1)
  await page.confirmAppWidgetEdit()
  expect(closed.mock.lastCall?.[1]).toEqual({ ...saved(7, small2, food), action: 3 })

  answers['DELETE /api/widget/7'] = { code: 201, data: null, msg: '' }
  await page.deleteAppWidget()
  expect(closed).toHaveBeenCalledTimes(2)
  answers['DELETE /api/widget/7'] = {}
  await page.deleteAppWidget()
  expect(closed.mock.lastCall?.[1]).toEqual({ ...widget, action: 2 })

  // Deleted in another window, it goes from the list here too.
  const other = edit(small2, widget)
  other.removeSlotCategory(0)
  answers['PUT /api/widget/quick/small/7'] = { code: 404, data: null, msg: '这个组件已不存在' }
  await other.confirmAppWidgetEdit()
  expect(closed.mock.lastCall).toEqual([other, { ...widget, action: 2 }])
})

async function list(...asked: ConstructorParameters<typeof MyAppWidgetsVM>) {
  answers['GET /api/widgets'] = {
    small_quick: [saved(1, small1, food), saved(2, small2)],
    middle_quick: [saved(3, mid, food, bus)],
  }
  const page = new MyAppWidgetsVM(...asked)
  page.initViewModel()
  await vi.advanceTimersByTimeAsync(50)
  const [small, middle] = ['small', 'middle'].map((name) => page.widgetsOf({ name } as never))
  // The second small one has no category left.
  expect([small, middle].map((widgets) => widgets?.map(({ id }) => id))).toEqual([[1], [3]])
  return { page, small: small?.[0] as AppWidgetModel, middle: middle?.[0] as AppWidgetModel }
}

test('what is chosen goes to the home screen: as a new widget, for an empty one, or for one that is there', async () => {
  const told = vi.spyOn(toast, 'showToast').mockReturnValue()
  const own = await list()
  expect(own.page.tab.value.name).toBe('small')
  own.page.installAppWidget(own.middle)
  own.page.disposeViewModel()
  expect(toldPhone.mock.calls).toEqual([['addWidget', { id: 3, size: 'middle' }]])
  toldPhone.mockReset()

  const empty = await list('middle')
  expect(empty.page.tab.value.name).toBe('middle')
  empty.page.installAppWidget(empty.small)
  empty.page.disposeViewModel()
  expect(toldPhone.mock.calls).toEqual([1, -1].map((id) => ['onComponentSelect', { id }]))
  toldPhone.mockReset()

  const placed = await list('small', 'w9')
  placed.page.installAppWidget(placed.middle)
  expect(toldPhone).not.toHaveBeenCalled()
  placed.page.installAppWidget(placed.small)
  placed.page.disposeViewModel()
  expect(toldPhone.mock.calls).toEqual([['onUpdateWidgetTemplate', { type: 'small', id: 1, widgetId: 'w9' }]])
  expect(told.mock.calls.map(([text]) => text)).toEqual(['请选择小组件中的模板~', '更新成功！'])
})

test('what was made in the gallery is listed when that closes, and the tab stays', async () => {
  answers['GET /api/widgets'] = {}
  const page = new MyAppWidgetsVM()
  page.initViewModel()
  await vi.advanceTimersByTimeAsync(50)
  vi.spyOn(appRouter(), 'push').mockImplementation(async () => {
    answers['GET /api/widgets'] = { middle_quick: [saved(3, mid, food)] }
  })
  await page.openGallery()
  expect([page.tab.value.name, page.widgets.value.middle_quick.length]).toEqual(['small', 1])
  page.disposeViewModel()
})

test('a list that fails to come is no empty one, an empty answer takes nothing away, and renamed categories show', async () => {
  const page = new MyAppWidgetsVM()
  page.initViewModel()
  await vi.advanceTimersByTimeAsync(50)
  expect(page.loadState.value).toBe('error')
  answers['GET /api/widgets'] = { small_quick: [saved(1, small1, food)] }
  await page.load()
  answers['GET /api/widgets'] = {}
  await page.load()
  const names = () =>
    page.widgetsOf({ name: 'small', label: '小组件' }).map(({ items }) => items?.[0]?.amount_type_name)
  expect([page.loadState.value, names()]).toEqual(['done', ['餐饮']])
  answers['GET /api/widgets'] = { small_quick: [saved(1, small1, category(1, '好吃的'))] }
  appEventBus().fireEvent(new HomeAppConfigDidChangedEvent())
  await vi.advanceTimersByTimeAsync(0)
  expect(names()).toEqual(['好吃的'])
  page.disposeViewModel()
})

test('a widget placed by hand has the list opened after ten seconds, unless nobody is signed in or it has been filled', async () => {
  host.provide('lifecycle', { watch() {}, current: () => 'resumed' })
  host.provide('keyboard', { watch() {}, current: () => ({ height: 0, covers: 0 }) })
  registerWidgetChannel()
  const push = vi.spyOn(appRouter(), 'push').mockResolvedValue(undefined)
  const place = () => host.call(appWidgetsChannelName, 'updateWidget', { size: 'small' })
  const isSignedIn = vi.spyOn(userService(), 'isLoggedIn').mockReturnValue(false)
  await place()
  await vi.advanceTimersByTimeAsync(10_000)
  expect(push).not.toHaveBeenCalled()
  isSignedIn.mockReturnValue(true)
  await place()
  await vi.advanceTimersByTimeAsync(9999)
  expect(push).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  expect(push).toHaveBeenCalledExactlyOnceWith('/mine/appwidget/me', { size: 'small' })

  await place()
  void showOverlay('', { tag: 'remark' })
  await vi.advanceTimersByTimeAsync(10_000)
  dismissOverlay('remark')
  expect(push).toHaveBeenCalledOnce()
  await vi.advanceTimersByTimeAsync(10_000)
  expect(push).toHaveBeenCalledTimes(2)

  await place()
  selectWidgetComponent(3)
  await vi.advanceTimersByTimeAsync(20_000)
  expect(push).toHaveBeenCalledTimes(2)
})
