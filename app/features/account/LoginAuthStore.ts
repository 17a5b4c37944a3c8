import { getLogger } from '../../core/log'
import { getStoreValue, removeStoreValue, StoreBox, setStoreValue } from '../../core/StoreBox'
import { single } from '../../core/single'
import { readStoredRecord } from '../../core/stores'
import { MXAuthInfo } from './MXAuthInfo'

const log = getLogger('mxlogin日志')
const infoKey = 'mxMidLoginAuthInfo'
const tokenKey = 'mxMidLoginToken'

/** The credentials of the signed-in account. */
export class LoginAuthStore extends StoreBox {
  constructor() {
    super('mxlogin.store')
  }

  storeAuthInfo(authInfo: MXAuthInfo): void {
    log.info('存 authInfo')
    setStoreValue({ ...authInfo }, infoKey, this)
    setStoreValue(authInfo.Token, tokenKey, this)
  }

  readAuthInfo(): MXAuthInfo | null {
    return readStoredRecord(this, infoKey, MXAuthInfo)
  }

  clearAuthInfo(): void {
    log.info('移除 authInfo')
    removeStoreValue(infoKey, this)
    removeStoreValue(tokenKey, this)
  }

  readStoredToken(): string {
    return getStoreValue('', tokenKey, this)
  }
}

export const loginAuthStore = single(() => new LoginAuthStore())

/** Empty when nobody is signed in. */
export function currentLoginToken(): string {
  return loginAuthStore().readAuthInfo()?.Token ?? ''
}
