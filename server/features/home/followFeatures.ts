import { TMMessageBodyType } from '../../../shared/records/message'
import type { Api } from '../../core/Api'
import { othersFirst } from '../../core/Turns'

/** Whoever saves something meanwhile waits for no more people than these. */
const atOnce = 200

/** Nobody calls when the settings file changes. The returned function tells every signed-in app if it has. */
export function followFeatures(api: Api): () => Promise<void> {
  const current = () => JSON.stringify(api.services.settingsFile.read().features)
  let told = current()
  return async () => {
    const features = current()
    if (features === told) return
    const signedIn = await api.services.db
      .selectFrom('session')
      .select('user_id')
      .distinct()
      .where('ended_at', 'is', null)
      .execute()
    for (let first = 0; first < signedIn.length; first += atOnce) {
      await othersFirst()
      await api.change(async (_change, tell) => {
        for (const { user_id } of signedIn.slice(first, first + atOnce))
          await tell(user_id, { type: TMMessageBodyType.kingdom })
      })
    }
    told = features
  }
}
