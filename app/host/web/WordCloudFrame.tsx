import { useEffect, useRef } from 'react'
import { isJsonObject, readJsonString } from '../../../shared/json'
import styles from './WordCloudFrame.module.css'
import { wordCloudEnd } from './webViewSettings'

interface Props {
  html: string
  /** `picture` is the address of what the page has drawn; empty when there is none. */
  onMessage(message: string, picture: string): void
}

/** A web view whose page is given as text. It reaches neither the app nor the network. */
export function WordCloudFrame({ html, onMessage }: Props) {
  const frame = useRef<HTMLIFrameElement>(null)
  const tell = useRef(onMessage)
  tell.current = onMessage
  useEffect(() => {
    const hear = ({ source, data }: MessageEvent<unknown>) => {
      const end = wordCloudEnd.value
      if (source !== frame.current?.contentWindow || !isJsonObject(data) || end === 'never') return
      if (end === 'aborted') return tell.current('wordCloudAbort', '')
      tell.current(readJsonString(data, 'message'), end === 'as drawn' ? readJsonString(data, 'picture') : '')
    }
    window.addEventListener('message', hear)
    return () => window.removeEventListener('message', hear)
  }, [])
  return (
    <iframe
      ref={frame}
      srcDoc={html}
      sandbox="allow-scripts"
      title="词云"
      tabIndex={-1}
      aria-hidden
      className={styles.frame}
    />
  )
}
