import type { Updateable } from 'kysely'
import { z } from 'zod'
import { type NotifyKind, notifyKinds } from '../../../shared/records/notifySettings'
import type { Api } from '../../core/Api'
import { bookOf } from '../../core/book'
import type { NotifySettingsTable } from '../../core/schema'
import { notifySettingsOf, saveNotifySettings } from './notifySettings'

/** Missing or null it keeps its value. */
const kept = <Value>(type: z.ZodType<Value>) => type.nullish().transform((value) => value ?? undefined)
const flag = kept(z.boolean().transform(Number))

const switches = Object.fromEntries(notifyKinds.map((kind) => [kind, flag])) as Record<
  NotifyKind,
  typeof flag
>

const wrongTime = '提醒时间不正确'
const settingsBody = z.object({
  /** The fields that were touched, "daily.time" too: the others stay as another window has left them. */
  changed: z.array(z.string()).optional(),
  enable: flag,
  ...switches,
  daily: z
    .object({
      enable: flag,
      /** null for both partners */
      notify_user: z.int().nullish(),
      time: kept(z.string(wrongTime).regex(/^([01]\d|2[0-3]):[0-5]\d$/, wrongTime)),
      content: kept(z.string().max(30, '提醒文案最多30个字')),
    })
    .nullish(),
})

const reminderFields: Record<string, string> = {
  remind: 'daily.enable',
  remind_user_id: 'daily.notify_user',
  remind_at: 'daily.time',
  remind_text: 'daily.content',
}

function onlyChanged(columns: Updateable<NotifySettingsTable>, changed: string[] | undefined) {
  if (!changed) return columns
  const touched = Object.entries(columns).filter(([column]) =>
    changed.includes(reminderFields[column] ?? column),
  )
  return Object.fromEntries(touched)
}

/** What somebody wants to be told by the phone. */
export function notifySettingsRoutes(api: Api): void {
  const path = '/api/settings/notify'

  api.on('GET', path, {}, async ({ caller }) => {
    const settings = await notifySettingsOf(api.services.db, caller.id).executeTakeFirstOrThrow()
    return {
      ...Object.fromEntries((['enable', ...notifyKinds] as const).map((key) => [key, settings[key] === 1])),
      daily: {
        enable: settings.remind === 1,
        notify_user: settings.remind_user_id,
        time: settings.remind_at,
        content: settings.remind_text || null,
      },
    }
  })

  api.on('PUT', path, { body: settingsBody }, (call) =>
    api.once(call, async (change) => {
      const { partner } = await bookOf(change, call.caller.id)
      const { changed, daily, ...switches } = call.body
      const reminded = daily?.notify_user
      // The app may still name a former partner.
      const isInPair = reminded === call.caller.id || reminded === partner?.id
      const old = await notifySettingsOf(change, call.caller.id).executeTakeFirstOrThrow()
      const columns = {
        ...switches,
        remind: daily?.enable,
        remind_user_id: reminded === undefined || isInPair ? reminded : null,
        remind_at: daily?.time,
        remind_text: daily?.content,
      }
      await saveNotifySettings(change, old, onlyChanged(columns, changed))
    }),
  )
}
