import type { WithdrawCaseModel } from '../../../../shared/records/welfare'
import { cashText } from '../../../core/amounts'
import { ShadowCard } from '../../../ui/buttons'
import play from '../../../ui/icons/play.svg'
import question from '../../../ui/icons/question.svg'
import { CountingNumber } from '../../../ui/motion/CountingNumber'
import { Ticker } from '../../../ui/motion/Ticker'
import coins from '../../../ui/pictures/coin-pile.svg'
import { TapGuard } from '../../../ui/TapGuard'
import styles from './CashPoolPage.module.css'
import { CashPoolRanking } from './CashPoolRanking'
import type { NewWelfareCenterVM } from './NewWelfareCenterVM'
import { PoolCountdown } from './PoolCountdown'

/** The part of the welfare centre in which people share a pool of cash. */
export function CashPoolPage({ viewModel }: { viewModel: NewWelfareCenterVM }) {
  const pool = viewModel.home.value.cash_pool
  return (
    <>
      <section className={styles.pool} aria-label="当期已累计奖池">
        <Ticker
          height={28}
          rows={pool.latest_cases.map((one, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the cases have no ids, and are replaced as a whole
            <Winner key={index} {...one} />
          ))}
        />
        <div className={styles.total}>
          <p className="medium14_333333">当期已累计奖池</p>
          <CashPoolAmountCounter viewModel={viewModel} />
          <img src={coins} alt="" width={70} height={45} />
        </div>
        <PoolCountdown viewModel={viewModel} />
      </section>
      <ShadowCard className={styles.card}>
        <div className={styles.done}>
          <p>
            我的任务完成次数：<strong>{pool.view_count}</strong>
          </p>
          <TapGuard className="regular13_999999" onTap={() => viewModel.openCashPoolHistory()}>
            历史瓜分记录 &gt;
          </TapGuard>
        </div>
        <CashPoolRanking pool={pool} />
        <TapGuard className={styles.estimate} onTap={() => viewModel.explainEstimate()}>
          瓜分金额会受排名之类的影响波动
          <img src={question} alt="" width={14} height={14} />
        </TapGuard>
        <TapGuard className={styles.watch} onTap={() => viewModel.watchAdForPoolTask()}>
          <img src={play} alt="" width={20} height={20} />
          看广告 完成任务
        </TapGuard>
      </ShadowCard>
      <h2 className={styles.heading}>活动规则</h2>
      <ol className={styles.rules}>
        {viewModel.rules.map((rule) => (
          <li key={rule}>{rule}</li>
        ))}
      </ol>
    </>
  )
}

function Winner({ nickname, content }: WithdrawCaseModel) {
  return (
    <p className={styles.winner}>
      <span>{nickname}</span>
      <span>{content}</span>
    </p>
  )
}

/** Counts from what the person saw last to what lies in the pool now. */
function CashPoolAmountCounter({ viewModel }: { viewModel: NewWelfareCenterVM }) {
  return (
    <p className={styles.amount}>
      <CountingNumber
        value={viewModel.poolTotal.value}
        duration={800}
        onEnd={viewModel.onPoolAmountAnimationEnd}
      >
        {(cents) => {
          const [yuan, decimals] = cashText(cents).split('.')
          return (
            <>
              {yuan}
              <small>.</small>
              {decimals}
            </>
          )
        }}
      </CountingNumber>
    </p>
  )
}
