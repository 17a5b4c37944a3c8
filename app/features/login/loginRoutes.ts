import type { RoutePath } from '../../../shared/routes'

const paths = {
  main: '/mxlogin',
  inputPhone: '/mxlogin/phoneinput',
  inputCode: '/mxlogin/codeinput',
  account: '/mxlogin/account',
  bindPhone: '/mxlogin/bindphone',
  bindCode: '/mxlogin/bindcode',
  privacy: '/mxlogin/privacyweb',
} as const satisfies Record<string, RoutePath>

/** The pages on the way into an account, and to its number. */
export type MXLoginRouteEnum = keyof typeof paths

export function loginRoutePath(page: MXLoginRouteEnum): RoutePath {
  return paths[page]
}
