import { Fragment } from 'react'
import {
  type CashPoolRankingModel,
  type CashPoolRankModel,
  NextType,
} from '../../../../shared/records/welfare'
import { cashText } from '../../../core/amounts'
import { classes } from '../../../ui/classes'
import styles from './CashPoolRanking.module.css'

/** The first places, and the user among the neighbours. */
export function CashPoolRanking({ pool }: { pool: CashPoolRankingModel }) {
  const { ranks, self_rank } = pool
  return (
    <ol className={styles.ranking}>
      {ranks.map((row, index) => (
        <Fragment key={row.rank}>
          {index > 0 && ranks[index - 1]?.rank !== row.rank - 1 && <li className={styles.gap} aria-hidden />}
          {row.is_self ? <OwnRow pool={pool} /> : <OtherRow row={row} ownRank={self_rank} />}
        </Fragment>
      ))}
      {self_rank < 1 && <OwnRow pool={pool} />}
    </ol>
  )
}

function OtherRow({ row, ownRank }: { row: CashPoolRankModel; ownRank: number }) {
  const { rank, nickname, amount } = row
  const isNeighbour = ownRank > 0 && Math.abs(rank - ownRank) === 1
  return (
    <li className={classes(styles.row, isNeighbour && styles.neighbour)}>
      <Place rank={String(rank)} name={nickname} amount={cashText(amount)} />
    </li>
  )
}

function OwnRow({ pool }: { pool: CashPoolRankingModel }) {
  const { id, self_rank, self_amount, next_type, next_amount } = pool
  const isRanked = self_rank > 0
  return (
    <li className={styles.own}>
      {id > 0 && (
        <p className={styles.hint}>
          {next_type === NextType.rank ? '再超过1名' : '再完成3个任务'} 即可多瓜分
          <strong>{cashText(next_amount)}</strong>
        </p>
      )}
      <div className={styles.row}>
        <Place
          rank={isRanked ? String(self_rank) : '——'}
          name="我"
          amount={isRanked ? cashText(self_amount) : '¥??.??'}
        />
      </div>
    </li>
  )
}

function Place({ rank, name, amount }: { rank: string; name: string; amount: string }) {
  return (
    <>
      <span className={styles.rank}>No.{rank}</span>
      <span className={styles.name}>{name}</span>
      <span className="regular11_999999">预计可瓜分</span>
      <span className={styles.amount}>{amount}</span>
    </>
  )
}
