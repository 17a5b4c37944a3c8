import type { ReactNode } from 'react'
import type { ReceiptDetailModel, ReceiptModel } from '../../../../shared/records/receipt'
import { amountText, formatSignedAmount } from '../../../core/amounts'
import { classes } from '../../../ui/classes'
import { DashedLinePainter } from '../../../ui/drawings/lines'
import { LoadFailedNotice } from '../../../ui/PictureNotice'
import emptyPicture from '../../../ui/pictures/receipt-empty.svg'
import headingPicture from '../../../ui/pictures/receipt-heading.svg'
import { useObservable } from '../../../ui/useObservable'
import { userService } from '../../account/UserService'
import type { DayReceiptViewModel } from './DayReceiptViewModel'
import { ReceiptHeader } from './ReceiptHeader'
import styles from './ReceiptView.module.css'

interface Props {
  viewModel: DayReceiptViewModel
  /** As it comes out of a printer: one piece of paper from its heading on. */
  framed?: boolean
}

/** A day as a shop would print it. */
export function ReceiptView({ viewModel, framed = false }: Props) {
  useObservable(viewModel)
  const receipt = viewModel.receipt.valueOrNull
  return (
    <article className={classes(framed && styles.framed)} aria-label="小票">
      {framed && <Heading />}
      <ReceiptHeader receipt={receipt} mood={viewModel.mood.value} day={viewModel.day} compact={framed} />
      {receipt && (
        <div className={styles.body}>
          {/* Only for the picture of the receipt, which begins with it. */}
          <div ref={viewModel.headerPart} className={styles.hidden} aria-hidden>
            <Heading />
          </div>
          <ReceiptBody ref={viewModel.bodyPart} receipt={receipt} />
        </div>
      )}
      {viewModel.loadState.value === 'error' && <LoadFailedNotice onRetry={() => viewModel.loadReceipt()} />}
    </article>
  )
}

function Heading() {
  return (
    <div className={styles.heading}>
      <img src={headingPicture} alt="" width={200} height={52} />
    </div>
  )
}

function ReceiptBody({ ref, receipt }: { ref: DayReceiptViewModel['bodyPart']; receipt: ReceiptModel }) {
  const users = userService()
  const sides = [
    { side: 'match', owner: '我们共同', detail: receipt.match_detail },
    { side: 'self', owner: users.getUserInfo()?.nickname ?? '', detail: receipt.self_detail },
    { side: 'other', owner: users.getFriendInfo()?.nickname ?? '', detail: receipt.other_detail },
  ].filter(({ detail }) => detail.amounts?.length)
  return (
    <div ref={ref}>
      <div className={styles.paper}>
        <dl>
          <Row title="消费日期：">{receipt.date.replaceAll('-', '.')}</Row>
          <Row title="小票单号：">{receipt.receipt_number}</Row>
          <Row title="开票员：">{receipt.waiter}</Row>
        </dl>
        {sides.length === 0 && (
          <div className={styles.empty}>
            <img src={emptyPicture} alt="" width={154} height={120} />
            <p className="regular14_999999">今天还没有账单哦，快去记一笔吧</p>
          </div>
        )}
        {sides.map(({ side, owner, detail }) => (
          <Side key={side} title={`${owner}的收支`} detail={detail} />
        ))}
      </div>
      <TornEdge />
    </div>
  )
}

function Side({ title, detail }: { title: string; detail: ReceiptDetailModel }) {
  return (
    <section className={styles.side} aria-label={title}>
      <h3 className="medium15_333333">
        {title}
        <i />
      </h3>
      <table>
        <thead className="regular13_999999">
          <tr>
            <th>类目</th>
            <th>数量</th>
            <th>小记</th>
          </tr>
          <tr aria-hidden>
            <td colSpan={3}>
              <DashedLinePainter />
            </td>
          </tr>
        </thead>
        <tbody className="regular14_333333">
          {detail.amounts?.map(({ amount_type, count, sub_total }) => (
            <tr key={`${amount_type} ${sub_total < 0}`}>
              <td>{amount_type}</td>
              <td>*{count}</td>
              <td>{formatSignedAmount(sub_total, { showPlus: false })}</td>
            </tr>
          ))}
        </tbody>
      </table>
      <DashedLinePainter />
      <dl>
        <Row title="收入合计：">{amountText(detail.income ?? 0)}</Row>
        <Row title="支出合计：">{amountText(detail.expense ?? 0)}</Row>
        <Row title="当日结余：" className={styles.balance}>
          {formatSignedAmount(detail.balance ?? 0, { showPlus: false })}
        </Row>
      </dl>
    </section>
  )
}

function Row({ title, className, children }: { title: string; className?: string; children: ReactNode }) {
  return (
    <div className={classes(styles.row, className)}>
      <dt>{title}</dt>
      <dd>{children}</dd>
    </div>
  )
}

/** Where the printer has torn the paper off. */
function TornEdge() {
  return (
    <svg className={styles.edge} width="100%" height={8} aria-hidden>
      <pattern id="receipt-teeth" width={12} height={8} patternUnits="userSpaceOnUse">
        <path d="M0 0H12L6 7Z" fill="white" />
      </pattern>
      <rect width="100%" height={8} fill="url(#receipt-teeth)" />
    </svg>
  )
}
