import { useState } from 'react'
import { isJsonObject } from '../../../../shared/json'
import {
  type BillFlowModel,
  BillFlowRequest,
  FlowType,
  flowTypeFromValue,
} from '../../../../shared/records/bill'
import type { AppTypesConfig } from '../../../../shared/records/category'
import { appRouter } from '../../../core/router'
import { classes } from '../../../ui/classes'
import checkOff from '../../../ui/icons/checkbox-off.svg'
import checkOn from '../../../ui/icons/checkbox-on.svg'
import edit from '../../../ui/icons/edit.svg'
import { SwipeRow } from '../../../ui/SwipeRow'
import { useLongPress } from '../../../ui/useLongPress'
import { useObservable } from '../../../ui/useObservable'
import { CategoryIcon } from '../../category/CategoryIcon'
import { hasUnreadNoticeForFlow, notificationStore } from '../../notice/notificationStore'
import { billEditExtra } from '../entry/billEditArguments'
import { trackManageManualShow } from '../entry/trackManageManualShow'
import { BillAmount } from './BillAmount'
import styles from './BillFlowRow.module.css'
import { BillTalk, type BillTalkActions } from './BillTalk'
import { BillTitle } from './BillTitle'
import { type SubtitleMode, subtitleOf, titleOf } from './billRowTexts'

interface Props {
  bill: BillFlowModel
  config: AppTypesConfig | null
  isLast: boolean
  subtitle?: SubtitleMode
  /** Whether the amount tells that money came or went. */
  hasSign?: boolean
  /** Without it a tap selects the bill. */
  onTap?(): void
  /** A swipe offers it. */
  onDelete?: (() => void) | undefined
  selection?: { isSelected: boolean; onChange(isSelected: boolean): void } | undefined
  /** Offers the editor, and is given what it changed: for bills that the server doesn't know yet. */
  onEdited?(bill: BillFlowRequest): void
  /** Shows what was said about the bill. */
  talk?: BillTalkActions
}

/** One bill in a list of them. */
export function BillFlowRow(props: Props) {
  const {
    bill,
    config,
    isLast,
    subtitle = 'owner',
    hasSign = true,
    onTap,
    onDelete,
    selection,
    onEdited,
    talk,
  } = props
  const type = flowTypeFromValue(bill.flow_type)
  const isSaving = type === FlowType.store
  const title = titleOf(bill)
  /** Against saving it, as long as it isn't. */
  const reasons = [bill.in_book ? '账本已有' : '', bill.maybe_in_book, bill.doubt].filter(Boolean)
  const select = selection && (() => selection.onChange(!selection.isSelected))
  // Most bills have no emoji, and need nothing that waits for one until somebody picks it.
  const [wasHeld, setHeld] = useState(false)
  const hold = (row: HTMLElement) => {
    setHeld(true)
    talk?.onHold(row)
  }
  const row = (
    <article
      className={classes(styles.card, isLast && styles.last, talk && styles.talking)}
      {...useLongPress(talk && hold)}
    >
      <div className={styles.line}>
        {selection && (
          <label className={styles.mark}>
            <input
              type="checkbox"
              aria-label={`选择 ${title}`}
              checked={selection.isSelected}
              onChange={select}
            />
            <img src={selection.isSelected ? checkOn : checkOff} alt="" width={16} height={16} />
          </label>
        )}
        <button type="button" className={styles.row} onClick={onTap ?? select}>
          <CategoryIcon bill={bill} config={config} size={24} />
          <span className={styles.words}>
            {talk ? (
              <BillTitle text={title}>
                <PictureMarker bill={bill} />
                {bill.asset_name && <i className={styles.hasAccount} role="img" aria-label="已关联账户" />}
                <NewCommentBadge bill={bill} />
              </BillTitle>
            ) : (
              <span className={classes(styles.title, reasons.length > 0 && styles.shortTitle)}>
                <span className="medium14_333333">{title}</span>
                <PictureMarker bill={bill} />
                {reasons.map((reason) => (
                  <span key={reason} className={styles.badge}>
                    {reason}
                  </span>
                ))}
              </span>
            )}
            <span className={classes(styles.subtitle, 'regular13_999999')}>{subtitleOf(bill, subtitle)}</span>
          </span>
          <BillAmount bill={bill} hasSign={hasSign} />
        </button>
        {onEdited && <EditButton bill={bill} title={title} onEdited={onEdited} />}
      </div>
      {talk && <BillTalk bill={bill} actions={talk} onMore={onTap} takesEmoji={wasHeld} />}
    </article>
  )
  if (!onDelete) return row
  return (
    <SwipeRow
      action={isSaving ? '取消\n存入' : '删除'}
      actionClass={classes(isSaving && styles.cancelSaving, isLast && styles.lastAction)}
      label={`${isSaving ? '取消存入' : '删除'} ${title}`}
      onAction={onDelete}
    >
      {row}
    </SwipeRow>
  )
}

function PictureMarker({ bill }: { bill: BillFlowModel }) {
  return bill.images.length > 0 && <i className={styles.hasPictures} role="img" aria-label="有图片" />
}

function NewCommentBadge({ bill: { id, comments } }: { bill: BillFlowModel }) {
  const isNew = hasUnreadNoticeForFlow(useObservable(notificationStore()), id)
  return isNew && comments.length > 0 && <span className={styles.badge}>新评论</span>
}

function EditButton({
  bill,
  title,
  onEdited,
}: {
  bill: BillFlowModel
  title: string
  onEdited(bill: BillFlowRequest): void
}) {
  const openEditor = async () => {
    trackManageManualShow('编辑')
    const extra = { ...billEditExtra(bill), billID: bill.tempId, fromOCR: true }
    const edited = await appRouter().push<unknown>('/bill', extra)
    if (isJsonObject(edited)) onEdited(BillFlowRequest.fromJson(edited))
  }
  return (
    <button type="button" className={styles.edit} aria-label={`编辑 ${title}`} onClick={openEditor}>
      <img src={edit} alt="" width={20} height={20} />
    </button>
  )
}
