import { enumeration, type MemberOf } from '../../../shared/enumeration'
import type { JsonObject } from '../../../shared/json'
import { plainText } from '../../../shared/textForm'

/** How a sign-in by the phone's own number ended. */
export const MXLResCode = enumeration('MXLResCode', {
  notInstall: { value: -1 },
  ok: { value: 200 },
  cancel: { value: 204 },
  notSupport: { value: 404 },
  other: { value: 700 },
  verifyCode: { value: 701 },
  phoneNumber: { value: 702 },
  sendCodeIntervalLimit: { value: 703 },
  sendCodeDayLimit: { value: 704 },
  authFail: { value: 705 },
  unKnow: { value: 500 },
})
export type MXLResCode = MemberOf<typeof MXLResCode>

interface MXLResult {
  code: MXLResCode
  msg: string
  data: unknown
  extra: JsonObject
}

/** For logs: of the data only what kind they are. */
export const resultText = ({ code, msg, data, extra }: MXLResult): string =>
  `code:${code.name}--msg:${msg}--data_type:${typeof data}--extra:${plainText(extra)}`

export function mxlResCodeOf(value: unknown): MXLResCode {
  return MXLResCode.members.find((code) => code.value === value) ?? MXLResCode.unKnow
}
