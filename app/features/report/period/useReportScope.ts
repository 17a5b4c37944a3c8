import { useState } from 'react'
import { FormBillEnum } from '../../../../shared/records/billChoices'
import { trackEvent } from '../../../core/analytics'

/** Whose figures a card shows. */
export function useReportScope() {
  const [scope, setScope] = useState<FormBillEnum>(FormBillEnum.all)
  const choose = (next: FormBillEnum) => {
    trackEvent('report_ck', { ck_function_name: next.label })
    setScope(next)
  }
  return [scope, choose] as const
}
