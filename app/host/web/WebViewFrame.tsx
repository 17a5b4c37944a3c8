import { useId } from 'react'
import networkLost from '../../ui/pictures/network-lost.svg'
import { useObservable } from '../../ui/useObservable'
import type { WebView } from './WebView'
import styles from './WebViewFrame.module.css'

export function WebViewFrame({ view }: { view: WebView }) {
  const name = useId()
  const key = useObservable(view.frameKey)
  const state = useObservable(view.state)
  return (
    <div className={styles.view} aria-busy={state === 'loading'}>
      <iframe key={key} ref={view.attach} name={`web${name}${key}`} title="网页" className={styles.frame} />
      {state === 'loading' && <div className={styles.progress} role="progressbar" aria-label="网页加载中" />}
      {state === 'failed' && (
        <div className={styles.failed}>
          <img src={networkLost} alt="" width={180} />
          <p>网页打不开</p>
          <p>请检查网络后重试</p>
          <button type="button" onClick={() => view.reload()}>
            重新加载
          </button>
        </div>
      )}
    </div>
  )
}
