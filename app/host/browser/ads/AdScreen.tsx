import { useState } from 'react'
import { TouchVeil } from '../../../ui/TouchVeil'
import { useObservable } from '../../../ui/useObservable'
import type { AdPlay } from './AdPlay'
import styles from './AdScreen.module.css'
import type { Product } from './products'

interface Props {
  play: AdPlay
  product: Product
}

const labels = { splash: '开屏广告', interstitial: '插屏广告', rewarded: '激励视频' }

export function AdScreen({ play, product }: Props) {
  const { kind } = play
  return (
    <main className={styles[kind]} aria-label={labels[kind]}>
      <section className={styles.stage} style={{ background: product.color }}>
        <AdContent product={product} onClick={() => play.click()} />
        <CloseButton play={play} />
      </section>
      <TouchVeil />
    </main>
  )
}

function CloseButton({ play }: { play: AdPlay }) {
  const remaining = useObservable(play.remaining)
  const close = () => play.close()
  if (play.kind === 'splash') {
    return (
      <button type="button" className={styles.skip} onClick={close} aria-label="跳过">
        跳过 {remaining}
      </button>
    )
  }
  return (
    <>
      {play.kind === 'rewarded' && (
        <p className={styles.reward}>{remaining > 0 ? `${remaining} 秒后获得奖励` : '已获得奖励'}</p>
      )}
      <button type="button" className={styles.close} onClick={close} aria-label="关闭广告">
        ×
      </button>
    </>
  )
}

/** What every ad shows, also one among other things on a page. */
export function AdContent({ product, onClick }: { product: Product; onClick?: () => void }) {
  const [isOpen, setOpen] = useState(false)
  const open = () => {
    setOpen(true)
    onClick?.()
  }
  return (
    <div className={styles.content}>
      <span className={styles.mark}>广告</span>
      <img src={product.picture} alt="" width={240} height={240} />
      <h1>{product.name}</h1>
      <p>{isOpen ? '它只出现在广告里，哪里都买不到' : product.line}</p>
      <button type="button" className={styles.more} onClick={open}>
        了解一下
      </button>
    </div>
  )
}
