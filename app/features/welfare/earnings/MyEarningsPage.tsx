import type { WithdrawCaseModel, WithdrawChoiceModel } from '../../../../shared/records/welfare'
import { cashText } from '../../../core/amounts'
import { PrimaryButton, ShadowCard } from '../../../ui/buttons'
import { classes } from '../../../ui/classes'
import alipay from '../../../ui/icons/alipay.svg'
import { whileLoading } from '../../../ui/loading'
import { UnderlinedText } from '../../../ui/marks'
import { CountingNumber } from '../../../ui/motion/CountingNumber'
import { Ticker } from '../../../ui/motion/Ticker'
import { ProfileAvatar } from '../../../ui/pictures'
import { TapGuard } from '../../../ui/TapGuard'
import { TitledPageScaffold } from '../../../ui/TitledPageScaffold'
import { useObservable } from '../../../ui/useObservable'
import { EarningHistoryTabType } from './earnings'
import styles from './MyEarningsPage.module.css'
import { TitleAction } from './TitleAction'
import type { WithdrawViewModel } from './WithdrawViewModel'

export function MyEarningsPage({ viewModel }: { viewModel: WithdrawViewModel }) {
  useObservable(viewModel)
  return (
    <TitledPageScaffold
      title="我的收益"
      actions={<TitleAction onTap={() => viewModel.explainRules()}>规则</TitleAction>}
      loadState={viewModel.hasFailed.value ? 'error' : 'done'}
      onRetry={() => whileLoading(() => viewModel.loadAll())}
    >
      <ShadowCard className={styles.balances}>
        <div className={styles.halves}>
          <Balance
            name="我的金币"
            amount={viewModel.coinBalanceWhole}
            text={String}
            onTap={() => viewModel.openEarningRecords(EarningHistoryTabType.coin)}
          />
          <Balance
            name="我的现金"
            amount={viewModel.cash.value}
            text={cashText}
            onTap={() => viewModel.openEarningRecords(EarningHistoryTabType.cash)}
          />
        </div>
        <div className={styles.cases}>
          <Ticker
            height={28}
            rows={viewModel.cases.items.map((one, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: the cases have no ids, and are replaced as a whole
              <WithdrawCase key={index} {...one} />
            ))}
          />
        </div>
      </ShadowCard>
      <WithdrawCard viewModel={viewModel} />
    </TitledPageScaffold>
  )
}

interface BalanceProps {
  name: string
  amount: number
  text(amount: number): string
  onTap(): void
}

function Balance({ name, amount, text, onTap }: BalanceProps) {
  return (
    <TapGuard onTap={onTap} aria-label={`${name} ${text(amount)}`}>
      <span className="regular13_666666">{name} &gt;</span>
      <span className={styles.figure}>
        <CountingNumber value={amount}>{text}</CountingNumber>
      </span>
    </TapGuard>
  )
}

function WithdrawCase({ avatar, nickname, content }: WithdrawCaseModel) {
  return (
    <div className={styles.case}>
      <ProfileAvatar profile={{ avatar, gender: 0 }} size={20} borderWidth={2} borderColor="white" />
      <span className={styles.nickname}>{nickname}</span>
      <span>{content}</span>
    </div>
  )
}

function WithdrawCard({ viewModel }: { viewModel: WithdrawViewModel }) {
  const { value: account } = viewModel.alipayAccount
  const { value: selected } = viewModel.selectedAmount
  return (
    <ShadowCard className={styles.withdraw}>
      <header>
        <img src={alipay} alt="" width={20} height={20} />
        <h2 className="medium14_333333">支付宝提现</h2>
        {account && (
          <p className="regular13_999999">
            已绑定：{account}
            <TapGuard onTap={() => viewModel.unbindAlipayAccount()}>
              <UnderlinedText gap={1}>解除</UnderlinedText>
            </TapGuard>
          </p>
        )}
      </header>
      <div className={styles.choices}>
        {viewModel.choices.items.map((choice) => (
          <AmountTile
            key={choice.amount}
            choice={choice}
            isChosen={choice.amount === selected}
            onTap={() => viewModel.selectAmount(choice.amount)}
          />
        ))}
      </div>
      <PrimaryButton
        style={{ minHeight: 36, fontSize: 14 }}
        onTap={selected === 0 ? undefined : () => viewModel.submitWithdrawal()}
      >
        立即提现
      </PrimaryButton>
    </ShadowCard>
  )
}

interface TileProps {
  choice: WithdrawChoiceModel
  isChosen: boolean
  onTap(): void
}

function AmountTile({ choice: { amount, tag, text }, isChosen, onTap }: TileProps) {
  return (
    <button
      type="button"
      className={classes(styles.tile, amount < 0 && styles.everything)}
      aria-pressed={isChosen}
      onClick={onTap}
    >
      {text}
      {tag && <span className={styles.tag}>{tag}</span>}
    </button>
  )
}
