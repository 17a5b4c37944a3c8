import { type ReactNode, useRef } from 'react'
import { dottedDay } from '../../../../shared/dates'
import { saveTypeShortLabel } from '../../../../shared/records/plan'
import { amountText } from '../../../core/amounts'
import { commonStore } from '../../../core/stores'
import { ShadowCard } from '../../../ui/buttons'
import { classes } from '../../../ui/classes'
import next from '../../../ui/icons/next.svg'
import { SettingsRow } from '../../../ui/rows'
import styles from './SaveWayFormCard.module.css'
import type { BaseSaveWayFactory } from './saveWayForms'

/** What the chosen way asks for, and what follows from that. */
export function SaveWayFormCard({ form }: { form: BaseSaveWayFactory }) {
  const typed = useRef<HTMLSpanElement>(null)
  const [amount, start] = [form.amount.value, form.start.value]
  return (
    <>
      <ShadowCard className={styles.head}>
        <h2 className="medium17_333333">情侣存钱计划-{saveTypeShortLabel(form.type).replace('\n', '')}</h2>
        <p className="regular13_666666">{form.description}</p>
      </ShadowCard>
      <ShadowCard className={styles.rows}>
        <SettingsRow
          title={form.amountLabel}
          trailing={
            <Value isUnset={!amount}>
              <span ref={typed}>{amount ? `${commonStore().currencySymbol}${amount}` : '请输入金额'}</span>
            </Value>
          }
          hasArrow={false}
          onTap={() => form.openSaveWayAmountKeypad(typed.current)}
        />
        <SettingsRow
          title="开始日期"
          trailing={<Value isUnset={!start}>{dottedDay(start) || '请选择开始时间'}</Value>}
          hasArrow={false}
          onTap={() => form.pickWayFormStartDate()}
        />
        {form.hasCount && (
          <SettingsRow
            title="持续时间"
            trailing={
              <label>
                <Value>
                  <input
                    aria-label="持续时间"
                    inputMode="tel"
                    enterKeyHint="done"
                    value={form.count.value}
                    onChange={(event) => form.onPeriodCountInputChanged(event.target.value)}
                  />
                  {form.type.unitLabel}
                </Value>
              </label>
            }
          />
        )}
      </ShadowCard>
      <ShadowCard className={styles.rows}>
        <SettingsRow title={form.summaryLabel} value={amountText(100 * (form.summary ?? 0))} />
        <SettingsRow title="结束日期" value={dottedDay(form.lastDay)} />
      </ShadowCard>
    </>
  )
}

/** With the arrow that says that it can be changed. */
function Value({ isUnset, children }: { isUnset?: boolean; children: ReactNode }) {
  return (
    <span className={classes('medium14_333333', styles.value, isUnset && styles.unset)}>
      {children}
      <img src={next} alt="" width={16} height={16} />
    </span>
  )
}
