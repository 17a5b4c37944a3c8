import { getLogger } from '../core/log'
import { getStoreValue } from '../core/StoreBox'
import { getAllModules } from '../core/serviceRegistry'
import { single } from '../core/single'
import { appConfigBox } from '../core/stores'
import { host } from './bridge'

/** Whether the person has agreed to the privacy terms. Only the phone's own side writes this. */
export function isPrivacyAgreed(): boolean {
  return getStoreValue(false, 'privacy_agree', appConfigBox())
}

/** Runs what has to wait for the consent, once per start. */
export class PrivacyInitCoordinator {
  /** The app's own services, after the modules. Set before the first run. */
  postConsentCallback: () => Promise<void> = async () => {}
  /** Whether all of it has been set up. */
  privacyInitDone = false
  private running: Promise<void> | null = null

  /** Whoever comes while it runs, or later, waits for the same run. */
  runPrivacyGatedInit(): Promise<void> {
    console.debug(`_privacyCalled ${this.privacyInitDone}`)
    this.running ??= this.run()
    return this.running
  }

  async runPrivacyGatedInitIfAgreed(): Promise<void> {
    if (isPrivacyAgreed()) await this.runPrivacyGatedInit()
  }

  /** The person agrees. False when the phone could not keep that. */
  async agreePrivacy(): Promise<boolean> {
    await this.runPrivacyGatedInit()
    return host.invoke('fplugin.base/channel', 'agreePrivacy').then(
      (stored) => stored === true,
      () => false,
    )
  }

  private async run(): Promise<void> {
    const modules = getAllModules()
    for (const module of modules) await guarded('preparation', () => module.prepare())
    for (const module of modules) void guarded('first start hook', () => module.firstStartHook())
    for (const module of modules) void guarded('second start hook', () => module.secondStartHook())
    await guarded('services after consent', this.postConsentCallback)
    this.privacyInitDone = true
  }
}

export const privacyInitCoordinator = single(() => new PrivacyInitCoordinator())

/** One service that fails must not end the start: it is logged, and the next goes on. */
export async function guarded(name: string, step: () => unknown): Promise<void> {
  try {
    await step()
  } catch (error) {
    getLogger('AppLog').severe(`start step "${name}" failed: ${error}`, error)
  }
}
