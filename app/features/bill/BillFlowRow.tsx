import { type BillFlowModel, FlowType, flowTypeFromValue } from '../../../shared/records/bill'
import type { AppTypesConfig } from '../../../shared/records/category'
import { yuanText } from '../../core/amounts'
import { getLogger } from '../../core/log'
import { commonStore } from '../../core/stores'
import { classes } from '../../ui/classes'
import picture from '../../ui/icons/picture-marker.svg'
import { RoundedImage } from '../../ui/pictures'
import { SwipeRow } from '../../ui/SwipeRow'
import { userService } from '../account/UserService'
import { flowCategoryIcon } from '../category/categoryConfig'
import styles from './BillFlowRow.module.css'

interface Props {
  bill: BillFlowModel
  config: AppTypesConfig | null
  isLast: boolean
  canDelete: boolean
  onTap(): void
  onDelete(): void
}

/** One bill in a list of them. */
export function BillFlowRow({ bill, config, isLast, canDelete, onTap, onDelete }: Props) {
  const type = flowTypeFromValue(bill.flow_type)
  const isSaving = type === FlowType.store
  const icon = isSaving ? (config?.store_url ?? '') : flowCategoryIcon(bill, config)
  const row = (
    <button type="button" className={classes(styles.row, isLast && styles.last)} onClick={onTap}>
      <RoundedImage source={icon} width={28} />
      <span className={styles.words}>
        <span className={styles.title}>
          <span className="medium14_333333">{titleOf(bill, isSaving)}</span>
          {bill.images.length > 0 && <img src={picture} alt="有图片" width={16} height={16} />}
        </span>
        <span className={classes(styles.subtitle, 'regular13_999999')}>{subtitleOf(bill, type)}</span>
      </span>
      <span className={classes(styles.amount, styles[type.name], 'figure')}>{signedAmount(bill, type)}</span>
    </button>
  )
  if (!canDelete) return row
  return (
    <SwipeRow
      action={isSaving ? '取消\n存入' : '删除'}
      actionClass={isSaving ? styles.cancelSaving : undefined}
      label={`${isSaving ? '取消存入' : '删除'} ${titleOf(bill, isSaving)}`}
      onAction={onDelete}
    >
      {row}
    </SwipeRow>
  )
}

function titleOf({ plan_name, remark, amount_type }: BillFlowModel, isSaving: boolean): string {
  if (plan_name) return sanitizeUtf16(`${plan_name}攒钱计划`, 'remark')
  return isSaving ? '存钱计划' : sanitizeUtf16(remark || amount_type, 'remark')
}

/** Whose it is and what it is, and whether the other one entered it. */
function subtitleOf({ amount_user, action_uid }: BillFlowModel, type: FlowType): string {
  const nickname = userService().profileForUserId(amount_user)?.nickname || '共同'
  const isHelped = amount_user !== null && action_uid && action_uid !== amount_user
  return `${sanitizeUtf16(nickname, 'subtitle_nickname')} ${type.label} ${isHelped ? '(帮)' : ''}`.trimEnd()
}

/** A correction of a balance shows which way it went, any other kind has its own sign. */
function signedAmount({ amount }: BillFlowModel, type: FlowType): string {
  const sign = type === FlowType.record ? (amount < 0 ? '-' : '+') : type.sign
  return `${sign}${commonStore().currencySymbol}${yuanText(Math.abs(amount))}`
}

/** Half a character, left over from a cut text, would break the line. */
export function sanitizeUtf16(text: string, scene: string): string {
  if (text.isWellFormed()) return text
  getLogger('BillItemDetailWidget').warning(`sanitize invalid utf16, scene=${scene}`)
  return text.replace(/\p{Surrogate}/gu, '')
}
