import { appWidgetTypeOf } from '../../../shared/records/widget'
import type { Api } from '../../core/Api'
import { bookOf, requirePair } from '../../core/book'
import type { Change } from '../../core/database'
import { Refusal } from '../../core/Refusal'
import { shownPicture } from '../category/store'
import { widgetOf } from './rules'
import { addWidget, changeWidget, deleteWidget, expenseOn, widgetsOf } from './store'

/** What people have on the widgets of their phone's home screen. The home screen reads it too. */
export function widgetRoutes(api: Api): void {
  const { db } = api.services

  api.on('GET', '/api/widgets', {}, async ({ caller, origin, today }) => {
    const expense_today = await expenseOn(db, await bookOf(db, caller.id), today)
    const widgets = (await widgetsOf(db, caller.id)).map(({ id, number, image, categories }) => ({
      id,
      name: `我的组件${number}`,
      image,
      expense_today,
      items: categories.map((category) => ({
        amount_type_id: category.id,
        amount_type_name: category.name,
        amount_type_icon: shownPicture(category, origin),
        flow_type: category.flow_type,
      })),
    }))
    const of = (family: string) => widgets.filter((widget) => appWidgetTypeOf(widget).family === family)
    return { small_quick: of('small'), middle_quick: of('middle') }
  })

  for (const family of ['middle', 'small'] as const) {
    const path = `/api/widget/quick/${family}`
    const body = widgetOf(family)

    api.on('POST', path, { body }, (call) =>
      api.once<{ id: number }>(call, async (change, _tell, made) => {
        const book = await writableBook(change, call.caller.id)
        if (made && (await changeWidget(change, book, made.id, call.body))) return made
        return { id: await addWidget(change, book, call.body) }
      }),
    )

    api.on('PUT', `${path}/:id{[0-9]+}`, { body }, (call) =>
      api.once(call, async (change) => {
        const book = await writableBook(change, call.caller.id)
        const isThere = await changeWidget(change, book, Number(call.param('id')), call.body)
        if (!isThere) throw new Refusal('这个组件已不存在', 404)
      }),
    )
  }

  api.on('DELETE', '/api/widget/:id{[0-9]+}', {}, (call) =>
    api.once(call, async (change) => {
      await writableBook(change, call.caller.id)
      await deleteWidget(change, call.caller.id, Number(call.param('id')))
    }),
  )
}

async function writableBook(change: Change, userId: number) {
  const book = await bookOf(change, userId)
  requirePair(book, '设置小组件')
  return book
}
