import { type ReactNode, useState } from 'react'
import type { AssetTypeModel } from '../../../shared/records/asset'
import { CloseButton } from '../../ui/CloseButton'
import next from '../../ui/icons/next.svg'
import searchIcon from '../../ui/icons/search.svg'
import { KeywordHighlightText } from '../../ui/marks'
import { dismissOverlay, showOverlay } from '../../ui/overlay'
import { RoundedImage } from '../../ui/pictures'
import { TapGuard } from '../../ui/TapGuard'
import styles from './AssetTypeDialog.module.css'

const typeTag = 'assetAccountDialog'
const bankTag = 'assetAccountBankDialog'
const longestKeyword = 20

/** Asks for a kind of account, and for the bank where there are several. */
export function showAssetTypeDialog(types: readonly AssetTypeModel[]): Promise<AssetTypeModel | undefined> {
  return showOverlay<AssetTypeModel>(<AssetTypeDialog types={types} />, { tag: typeTag, align: 'bottom' })
}

function AssetTypeDialog({ types }: { types: readonly AssetTypeModel[] }) {
  const choose = async (type: AssetTypeModel) => {
    const banks = <AssetBankDialog banks={type.child} />
    const chosen = type.child.length
      ? await showOverlay<AssetTypeModel>(banks, { tag: bankTag, align: 'bottom' })
      : type
    if (chosen) dismissOverlay(typeTag, chosen)
  }
  return (
    <AssetTypeSheet title="选择资产账户" types={types} onChoose={choose}>
      <h2 className="medium17_333333">选择资产账户</h2>
    </AssetTypeSheet>
  )
}

function AssetBankDialog({ banks }: { banks: readonly AssetTypeModel[] }) {
  const [keyword, setKeyword] = useState('')
  const found = banks.filter(({ name }) => name.includes(keyword))
  return (
    <AssetTypeSheet
      title="选择银行卡账户"
      types={found}
      keyword={keyword}
      onChoose={(bank) => dismissOverlay(bankTag, bank)}
    >
      <h2 className="medium17_333333">选择银行卡账户</h2>
      <CloseButton className={styles.close} onTap={() => dismissOverlay(bankTag)} />
      <label className={styles.search}>
        <img src={searchIcon} alt="" width={20} height={20} />
        <input
          className="medium15_333333"
          aria-label="搜索银行"
          placeholder="搜索"
          maxLength={longestKeyword}
          value={keyword}
          onChange={(event) => setKeyword(event.target.value)}
        />
      </label>
    </AssetTypeSheet>
  )
}

interface SheetProps {
  title: string
  types: readonly AssetTypeModel[]
  /** Marked wherever it stands in a name. */
  keyword?: string
  onChoose(type: AssetTypeModel): unknown
  /** Above the list. */
  children: ReactNode
}

function AssetTypeSheet({ title, types, keyword = '', onChoose, children }: SheetProps) {
  return (
    <section className={styles.sheet} aria-label={title}>
      <header>{children}</header>
      <div className={styles.types}>
        {types.map((type) => (
          <TapGuard key={type.name} className={styles.type} onTap={() => onChoose(type)}>
            <RoundedImage source={type.icon} width={24} />
            <span className="medium15_333333">
              <KeywordHighlightText text={type.name} keyword={keyword} />
            </span>
            <img src={next} alt="" width={16} height={16} />
          </TapGuard>
        ))}
      </div>
    </section>
  )
}
