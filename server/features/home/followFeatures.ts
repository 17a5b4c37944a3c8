import { TMMessageBodyType } from '../../../shared/records/message'
import type { Api } from '../../core/Api'

/** Nobody calls when the settings file changes. The returned function tells every signed-in app if it has. */
export function followFeatures(api: Api): () => Promise<void> {
  const current = () => JSON.stringify(api.services.settingsFile.read().features)
  let told = current()
  return async () => {
    const features = current()
    if (features === told) return
    await api.change(async (change, tell) => {
      const signedIn = change.selectFrom('session').select('user_id').distinct().where('ended_at', 'is', null)
      for (const { user_id } of await signedIn.execute())
        await tell(user_id, { type: TMMessageBodyType.kingdom })
    })
    told = features
  }
}
