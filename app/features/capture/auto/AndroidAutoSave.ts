import { enumeration, type MemberOf } from '../../../../shared/enumeration'
import { deviceBrand } from '../../../host/device'

const channel = 'app.fenmo/commonChannel'

/** What an Android phone has to allow before it notes payments by itself. */
export const AndroidAutoSave = enumeration('AndroidAutoSave', {
  accessbility: { channel, label: '无障碍' },
  launchBackground: { channel, label: '后台启动' },
  savePower: { channel, label: '省电' },
  autoStart: { channel, label: '自启动' },
  backgroundPop: { channel, label: '后台弹窗' },
  none: { channel, label: '' },
})
export type AndroidAutoSave = MemberOf<typeof AndroidAutoSave>

const { accessbility, launchBackground, none, backgroundPop } = AndroidAutoSave
const { savePower: power, autoStart: start } = AndroidAutoSave

/** Four places for each family of makers. The tutorial counts the empty ones too. */
const steps: Partial<Record<string, AndroidAutoSave[]>> = {
  oppo: [accessbility, none, none, start],
  vivo: [accessbility, launchBackground, power, start],
  huawei: [accessbility, backgroundPop, power, start],
  honor: [accessbility, none, power, start],
  xiaomi: [accessbility, launchBackground, power, start],
}

const families: Partial<Record<string, string>> = {
  nova: 'huawei',
  redmi: 'xiaomi',
  oneplus: 'oppo',
  realme: 'oppo',
  iqoo: 'vivo',
}

/** Makers whose phones have the same settings. */
export function normalizedPhoneBrand(): string {
  const brand = deviceBrand().toLowerCase()
  return families[brand] ?? brand
}

/** What this phone has to allow, with its place in the tutorial. Nothing is known of other makers. */
export function autoSavePermissionSteps(): { step: AndroidAutoSave; place: number }[] {
  const places = steps[normalizedPhoneBrand()] ?? []
  return places.map((step, place) => ({ step, place })).filter(({ step }) => step !== none)
}

/** Named after the family of makers and what the phone has to allow. */
const films = import.meta.glob<string>('../videos/android-*-*.mp4', { eager: true, import: 'default' })

/** Where it stands in the phone's settings, which each family calls otherwise. */
export function guideVideoForStep({ name }: AndroidAutoSave): string | undefined {
  const family = normalizedPhoneBrand().replace('honor', 'huawei')
  return films[`../videos/android-${family}-${name}.mp4`] ?? films[`../videos/android-other-${name}.mp4`]
}
