import { useEffect, useState } from 'react'
import { formatDate } from '../../../../shared/dates'
import { isJsonObject, type JsonObject, readJsonString } from '../../../../shared/json'
import { CurrencyModel } from '../../../../shared/records/category'
import { AppWidgetListModel, type AppWidgetModel } from '../../../../shared/records/widget'
import { getStoreValue, StoreBox } from '../../../core/StoreBox'
import { plainFetch } from '../../network'
import { pushBanners } from '../push'
import { bookChanges } from './placedWidgets'

/** What the app's server tells its widgets. */
export interface WidgetContent {
  token: string
  /** On which this was so. */
  day: string
  currency: string
  widgets: AppWidgetModel[]
  /** By category: whether a bill of it is an expense. */
  flowTypes: Map<number, string>
}

/** The app leaves it where its widgets find it. */
const loginToken = () => getStoreValue('', 'mxMidLoginToken', new StoreBox('mxlogin.store'))

/** ms. A closed app doesn't say when the partner enters a bill, and at midnight a new day begins. */
const freshFor = 60_000

let last: WidgetContent | null = null

/** Read whenever the home screen appears, and when the app says so. What came last shows while there is no server. */
export function useAppWidgets(): WidgetContent | null {
  const [content, setContent] = useState(last)
  useEffect(() => {
    let isShown = true
    let asked = 0
    const load = async () => {
      asked += 1
      const number = asked
      const read = await readContent().catch(() => last && { ...last })
      if (number !== asked) return
      last = read
      if (isShown) setContent(read)
    }
    void load()
    const reload = () => void load()
    // What a push tells shall stand below it too.
    const ends = [bookChanges.subscribe(reload), pushBanners().subscribe(reload)]
    const timer = setInterval(reload, freshFor)
    return () => {
      isShown = false
      for (const end of ends) end()
      clearInterval(timer)
    }
  }, [])
  return content?.token === loginToken() ? content : null
}

async function readContent(): Promise<WidgetContent | null> {
  const [token, day] = [loginToken(), formatDate(new Date())]
  if (!token) return null
  const [data, currency] = await Promise.all([
    ask('/api/widgets', token),
    ask('/api/settings/currency', token),
  ])
  if (!data) return null
  const { small_quick, middle_quick } = AppWidgetListModel.fromJson(data)
  const items = [data.small_quick, data.middle_quick]
    .flat()
    .flatMap((widget) => (isJsonObject(widget) && Array.isArray(widget.items) ? widget.items : []))
    .filter(isJsonObject)
  return {
    token,
    day,
    currency: (currency && CurrencyModel.fromJson(currency).currency_symbol) || '¥',
    widgets: [...small_quick, ...middle_quick],
    flowTypes: new Map(items.map((item) => [Number(item.amount_type_id), readJsonString(item, 'flow_type')])),
  }
}

/** Nothing when the server refuses, as after a sign-in elsewhere. */
async function ask(path: string, token: string): Promise<JsonObject | null> {
  const headers = { Authorization: `Bearer ${token}` }
  const { code, data } = await (await plainFetch(path, { headers, cache: 'no-store' })).json()
  return code === 200 && isJsonObject(data) ? data : null
}
