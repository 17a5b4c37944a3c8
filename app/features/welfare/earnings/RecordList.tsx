import { Children, type ReactNode } from 'react'
import { VList } from 'virtua'
import { formatDate, parseLocalDateTime } from '../../../../shared/dates'
import { ShadowCard } from '../../../ui/buttons'
import { EmptyStateView } from '../../../ui/PictureNotice'
import { TapGuard } from '../../../ui/TapGuard'
import styles from './RecordList.module.css'

interface Props {
  emptyText: string
  /** Below the last record. */
  ending?: string
  /** Between the two. */
  endingGap?: number
  children: ReactNode
}

/** A page of records, one card each. */
export function RecordList({ emptyText, ending, endingGap = 16, children }: Props) {
  if (Children.count(children) === 0) return <EmptyStateView text={emptyText} />
  return (
    <VList className={styles.list}>
      {children}
      {ending && (
        // Below the room that each record leaves.
        <p className={`${styles.ending} regular13_999999`} style={{ paddingTop: endingGap - 16 }}>
          {ending}
        </p>
      )}
    </VList>
  )
}

interface RecordCardProps {
  title: string
  details: string
  titleStyle?: string
  detailsStyle?: string
  onTap?: (() => unknown) | undefined
  /** At the right. */
  children: ReactNode
}

export function RecordCard({
  title,
  details,
  titleStyle = 'medium14_333333',
  detailsStyle = 'regular13_999999',
  onTap,
  children,
}: RecordCardProps) {
  const record = (
    <ShadowCard className={styles.record}>
      <div className={styles.what}>
        <p className={titleStyle}>{title}</p>
        <p className={detailsStyle}>{details}</p>
      </div>
      {children}
    </ShadowCard>
  )
  if (!onTap) return record
  return (
    <TapGuard className={styles.button} onTap={onTap}>
      {record}
    </TapGuard>
  )
}

/** In local time; of now when there is no such moment. */
export function momentText(text: string, pattern = 'yyyy年M月d日'): string {
  return formatDate(parseLocalDateTime(text) ?? new Date(), pattern)
}
