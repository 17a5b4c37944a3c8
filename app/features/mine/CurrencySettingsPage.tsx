import { type CurrencyModel, isSameCurrency } from '../../../shared/records/category'
import { defaultCurrency } from '../../core/stores'
import { ShadowCard } from '../../ui/buttons'
import { classes } from '../../ui/classes'
import chosen from '../../ui/icons/check-gold.svg'
import next from '../../ui/icons/next.svg'
import question from '../../ui/icons/question.svg'
import { LoadFailedNotice } from '../../ui/PictureNotice'
import { RoundedImage } from '../../ui/pictures'
import yuanFlag from '../../ui/pictures/flag-cny.svg'
import { TapGuard } from '../../ui/TapGuard'
import { TitledPageScaffold } from '../../ui/TitledPageScaffold'
import { useObservable } from '../../ui/useObservable'
import styles from './CurrencySettingsPage.module.css'
import { type CurrencySettingViewModel, showCurrencyNotice } from './CurrencySettingViewModel'

export function CurrencySettingsPage({ viewModel }: { viewModel: CurrencySettingViewModel }) {
  const current = useObservable(viewModel.current)
  const currencies = useObservable(viewModel.currencies)
  const loadState = useObservable(viewModel.loadState)
  const help = (
    <TapGuard aria-label="币种说明" onTap={showCurrencyNotice}>
      <img src={question} alt="" width={24} height={24} />
    </TapGuard>
  )
  return (
    <TitledPageScaffold title="币种设置" actions={help}>
      <h2 className={styles.heading}>当前币种</h2>
      <ShadowCard className={styles.card}>
        <div className={styles.row}>
          <CurrencyName currency={current} />
        </div>
      </ShadowCard>
      {loadState === 'loading' && (
        <p className={classes(styles.loading, 'regular13_999999')} role="status">
          数据加载中
        </p>
      )}
      {loadState === 'error' && <LoadFailedNotice onRetry={() => viewModel.loadCurrencyList()} />}
      {currencies.length > 0 && (
        <>
          <h2 className={styles.heading}>币种选择</h2>
          <ShadowCard className={styles.card}>
            {currencies.map((currency) => {
              const isCurrent = isSameCurrency(currency, current)
              return (
                <TapGuard
                  key={currency.currency_code}
                  className={styles.row}
                  aria-current={isCurrent}
                  onTap={() => viewModel.chooseCurrency(currency)}
                >
                  <CurrencyName currency={currency} />
                  <img src={isCurrent ? chosen : next} alt="" width={isCurrent ? 20 : 16} />
                </TapGuard>
              )
            })}
          </ShadowCard>
        </>
      )}
    </TitledPageScaffold>
  )
}

function CurrencyName({ currency }: { currency: CurrencyModel }) {
  const { national_flag, currency_code, currency_symbol } = currency
  const isYuan = isSameCurrency(currency, defaultCurrency)
  const ownFlag = isYuan ? <img src={yuanFlag} alt="" width={36} height={22} /> : undefined
  return (
    <>
      <span className={styles.flag}>
        <RoundedImage source={national_flag} width={36} height={22} placeholder={ownFlag} />
      </span>
      <span className={styles.name}>
        {currency_code}
        {currency_symbol}
      </span>
    </>
  )
}
