import { isJsonObject, readJsonString } from '../../../shared/json'
import type { RouteState } from '../../core/router'
import type { WebPageArgs } from '../../core/webRoute'
import { wholeNumber } from '../../core/wholeNumber'
import { LayoutStyle } from '../../ui/LayoutStyle'

export interface WebPageArguments {
  path: string
  form?: Record<string, string> | undefined
  showBack: boolean
  title: string
  needPopControl: boolean
  layoutStyle: LayoutStyle
  /** The page may move the app. */
  isOpenRouter: boolean
}

export function webPageArguments({ extra, query }: Pick<RouteState, 'extra' | 'query'>): WebPageArguments {
  if (isWebPageArgs(extra)) {
    const { url: path, needPopControl = true, form } = extra
    const { fromTop: layoutStyle } = LayoutStyle
    return { path, form, showBack: false, title: '', needPopControl, layoutStyle, isOpenRouter: false }
  }
  const layout = wholeNumber(query.get('layoutStyle'))
  return {
    path: query.get('path') ?? '',
    showBack: query.get('showBack') === 'true',
    title: query.get('title') ?? '',
    needPopControl: query.get('needPopControll') !== 'false',
    layoutStyle: LayoutStyle.members.find(({ value }) => value === layout) ?? LayoutStyle.fromTop,
    isOpenRouter: query.get('isOpenRouter') === 'true',
  }
}

function isWebPageArgs(extra: unknown): extra is WebPageArgs {
  return isJsonObject(extra) && readJsonString(extra, 'url') !== ''
}

/** With the time in it no cache answers for the page. An address that has one of its own keeps it. */
export function stampedAddress(address: string, now: number): string {
  if (!URL.canParse(address)) return address
  const url = new URL(address)
  const stamp = `mxtimestamp=${Math.floor(now / 1000)}`
  if (!url.searchParams.has('mxtimestamp'))
    url.search = [stamp, url.search.slice(1)].filter(Boolean).join('&')
  // Takes a lone "#" away.
  if (!url.hash) url.hash = ''
  return url.href
}
