import { getLogger } from '../../core/log'
import {
  getStoreValue,
  readStoreJsonMap,
  removeStoreValue,
  StoreBox,
  tryStoreValue,
} from '../../core/StoreBox'
import { single } from '../../core/single'
import { MXAuthInfo } from './MXAuthInfo'

const log = getLogger('mxlogin日志')
const infoKey = 'mxMidLoginAuthInfo'
const tokenKey = 'mxMidLoginToken'

/** The credentials of the signed-in account. */
export class LoginAuthStore extends StoreBox {
  constructor() {
    super('mxlogin.store')
  }

  /** What a full storage doesn't take is missing at the next call, and the sign-in ends there. */
  storeAuthInfo(authInfo: MXAuthInfo): void {
    log.info('存 authInfo')
    if (!tryStoreValue({ ...authInfo }, infoKey, this)) log.warning('存 authInfo 失败')
    if (!tryStoreValue(authInfo.Token, tokenKey, this)) log.warning('存 token 失败')
  }

  readAuthInfo(): MXAuthInfo | null {
    if (!getStoreValue('', infoKey, this)) {
      log.info('取 authInfo null')
      return null
    }
    try {
      return MXAuthInfo.fromJson(readStoreJsonMap(this, infoKey))
    } catch (error) {
      log.warning(`取 authInfo error:${error}`)
      return null
    }
  }

  clearAuthInfo(): void {
    log.info('移除 authInfo')
    removeStoreValue(infoKey, this)
    removeStoreValue(tokenKey, this)
  }

  readStoredToken(): string {
    const token = getStoreValue('', tokenKey, this)
    if (!token) log.info('mxMidLoginToken nil')
    return token
  }
}

export const loginAuthStore = single(() => new LoginAuthStore())

/** Empty when nobody is signed in. */
export function currentLoginToken(): string {
  return loginAuthStore().readAuthInfo()?.Token ?? ''
}
