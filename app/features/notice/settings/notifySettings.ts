import type { JsonObject } from '../../../../shared/json'
import { type DailyReminderModel, NotifySettingsModel } from '../../../../shared/records/notifySettings'
import { appEventBus } from '../../../core/AppEventBus'
import { getLogger } from '../../../core/log'
import { single } from '../../../core/single'
import { getPushSwitchState } from '../../../host/push'
import type { ApiResponse } from '../../../net/ApiResponse'
import { apiGet, apiPut, type RequestOptions } from '../../../net/apiRequest'
import { bearerHeader } from '../../../net/NetHostAdapter'

export const notifyGuideLog = getLogger('NotifyGuideHelper')
/** Of a reminder whose time nobody has chosen. */
export const firstReminderTime = '20:00'

export const notifySettingsPath = '/api/settings/notify'
const put = (settings: JsonObject, options?: RequestOptions) =>
  apiPut(notifySettingsPath, settings, null, options)
/** Another window may have changed the rest meanwhile. */
const putChanged = (settings: NotifySettingsModel, changes: NotifyChanges, options?: RequestOptions) =>
  put({ ...NotifySettingsModel.toJson(settings), changed: touchedBy(changes) }, options)

/** The server has taken a change. */
export class NotifySetChangeEvent {}

export interface NotifyChanges extends Partial<Omit<NotifySettingsModel, 'daily'>> {
  daily?: Partial<DailyReminderModel>
}

function changed(settings: NotifySettingsModel, { daily, ...switches }: NotifyChanges): NotifySettingsModel {
  return { ...settings, ...switches, daily: { ...settings.daily, ...daily } }
}

function touchedBy({ daily = {}, ...switches }: NotifyChanges): string[] {
  return [...Object.keys(switches), ...Object.keys(daily).map((field) => `daily.${field}`)]
}

/**
 * The settings travel as a whole, and several pages change them. So everything that loads or saves them takes turns, and
 * a save names what was touched: none takes back another.
 */
class NotifySettings {
  private lastTurn: Promise<unknown> = Promise.resolve()
  private stored = NotifySettingsModel.fromJson({})
  private readonly waiting: NotifyChanges[] = []

  /** With the changes that are still on their way. */
  get current(): NotifySettingsModel {
    return this.waiting.reduce(changed, this.stored)
  }

  get isSaving(): boolean {
    return this.waiting.length > 0
  }

  /** Without the phone's permission nothing is on; with it the main switch may go on by itself. */
  load({ enableIfPermitted = false } = {}): Promise<boolean> {
    return this.inTurn(async () => {
      const settings = (await apiGet(notifySettingsPath, NotifySettingsModel)).dataOnSuccess
      if (!settings) return false
      const enable = (await getPushSwitchState()) && (settings.enable === true || enableIfPermitted)
      this.stored = changed(settings, {
        enable,
        every_time: enable && settings.every_time === true,
        daily: { enable: enable && settings.daily.enable === true },
      })
      return true
    })
  }

  /** True when the server has taken them. */
  save(changes: NotifyChanges, options?: RequestOptions): Promise<boolean> {
    const owner = bearerHeader()
    this.waiting.push(changes)
    return this.inTurn(async () => {
      const settings = changed(this.stored, changes)
      // Whoever has signed in meanwhile has settings of their own.
      const reply = owner === bearerHeader() ? await putChanged(settings, changes, options) : null
      this.waiting.shift()
      if (reply?.isSuccess) this.take(settings)
      return reply?.isSuccess ?? false
    })
  }

  /** Turns the main switch on, unless it is. */
  switchOn(): Promise<void> {
    return this.inTurn(async () => {
      const { code, data, dataOnSuccess: settings } = await apiGet(notifySettingsPath, NotifySettingsModel)
      const text = data && JSON.stringify(NotifySettingsModel.toJson(data))
      notifyGuideLog.info(`handleNotifySwitchAfterSettings: response = ${code}, data = ${text}`)
      if (!settings) throw new Error('Get notification setting error')
      if (settings.enable !== false) return
      const enabled = { ...settings, enable: true }
      const reply = await putChanged(enabled, { enable: true }, { isAsked: false })
      if (!reply.isSuccess)
        throw new Error(`Put notification setting error with code = ${reply.code}, msg = ${reply.msg}`)
      this.take(enabled)
    })
  }

  /** What a new account begins with. */
  begin(isPermitted: boolean): Promise<ApiResponse<unknown>> {
    const daily = { enable: isPermitted, time: firstReminderTime, content: '' }
    const settings = { enable: isPermitted, every_time: isPermitted, daily }
    return this.inTurn(() => put(settings, { isAsked: false }))
  }

  private take(settings: NotifySettingsModel): void {
    this.stored = settings
    appEventBus().fireEvent(new NotifySetChangeEvent())
  }

  private inTurn<Result>(work: () => Promise<Result>): Promise<Result> {
    const turn = this.lastTurn.then(work)
    this.lastTurn = turn.catch(() => {})
    return turn
  }
}

export const notifySettings = single(() => new NotifySettings())
