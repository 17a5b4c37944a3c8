import type { Api } from '../../core/Api'
import { withShownAddresses } from '../../core/addresses'
import type { ServerKeys } from '../../core/keys'
import { Refusal } from '../../core/Refusal'

/** "name:password", the same as long as the server keeps its keys. */
export const operatorCredential = (keys: ServerKeys) =>
  `operator:${keys.hash('credential of the operator').slice(0, 24)}`

/** What operators show of the app before anybody has written it. */
export function promotionRoutes(api: Api): void {
  const { keys, settingsFile } = api.services

  api.open('GET', '/admin/promotion/:id', {}, async ({ basicCredential, param, origin }) => {
    if (keys.hash(basicCredential) !== keys.hash(operatorCredential(keys)))
      throw new Refusal('运营凭证不正确', 403)
    const promotion = Object.entries(settingsFile.read().promotions).find(([id]) => id === param('id'))?.[1]
    if (!promotion) throw new Refusal('没有这个素材', 404)
    return withShownAddresses(promotion, origin)
  })
}
