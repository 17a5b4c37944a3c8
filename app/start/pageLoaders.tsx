import type { FeaturePages, PageDefinition } from '../core/router'
import { isRoutePath, type RoutePath } from '../core/routes'
import { userService } from '../features/account/UserService'
import { placeholderPage } from './PlaceholderPage'
import { rootPage } from './RootPage'

const account = () => import('../features/account/pages')
const bill = () => import('../features/bill/pages')
const billMonth = () => import('../features/bill/month/pages')
const billSearch = () => import('../features/bill/search/pages')
const receipt = () => import('../features/bill/receipt/pages')
const scheduledBills = () => import('../features/bill/regular/pages')
const debug = () => import('../features/debug/pages')
const home = () => import('../features/home/pages')
const match = () => import('../features/match/pages')
const photos = () => import('../ui/photos/pages')
const login = () => import('../features/login/pages')
const mine = () => import('../features/mine/pages')
const samples = () => import('../features/samples/pages')
const web = () => import('../features/web/pages')

/** The feature that a page belongs to; its code comes when one of its pages is opened. */
const loaders: Partial<Record<RoutePath, () => Promise<{ pages: FeaturePages }>>> = {
  '/debug': debug,
  '/debug/ui': samples,
  '/proxy': debug,
  '/login_page': login,
  '/contact_customer': login,
  '/mxlogin': login,
  '/mxlogin/phoneinput': login,
  '/mxlogin/codeinput': login,
  '/mxlogin/account': login,
  '/mxlogin/bindphone': login,
  '/mxlogin/bindcode': login,
  '/mxlogin/privacyweb': login,
  '/newUser': account,
  '/home': home,
  '/home/match_with_friend': match,
  '/home/match_with_tm': match,
  '/mine/currency': mine,
  '/mine/userinfo': account,
  '/mine/friendinfo': account,
  '/mine/safe': account,
  '/mine/unbind': match,
  '/mine/unsubscribe': account,
  '/bill': bill,
  '/bill/select_transaction_details': bill,
  '/bill/remark_imgs': bill,
  '/bill/transcation': billMonth,
  '/bill/search': billSearch,
  '/bill/receipt': receipt,
  '/timer_bill': scheduledBills,
  '/timer_bill/edit': scheduledBills,
  '/web': web,
  '/photo_preview': photos,
}

const loaded = new Map<RoutePath, PageDefinition>([['/', rootPage]])

/** At once when the code is there. */
export function loadPage(path: RoutePath): PageDefinition | Promise<PageDefinition> {
  const known = loaded.get(path)
  const load = loaders[path]
  if (known) return known
  if (!load) return placeholderPage
  return load().then(({ pages }) => {
    for (const [location, page] of Object.entries(pages))
      if (isRoutePath(location)) loaded.set(location, page)
    return loaded.get(path) ?? placeholderPage
  })
}

/** While the start picture shows: the first taps find their pages ready. */
export function preloadPages(): void {
  const first = userService().isLoggedIn() ? [home, bill] : [login, account, match, home, bill]
  for (const load of first) load().catch(() => {})
}
