import { useEffect, useMemo, useRef, useState } from 'react'
import type { WordCloudWordModel } from '../../../../shared/records/monthlyReport'
import { getLogger } from '../../../core/log'
import { WordCloudFrame } from '../../../host/web/WordCloudFrame'
import { classes } from '../../../ui/classes'
import styles from './WordCloudView.module.css'
import {
  type Drawn,
  drawnCloud,
  keepCloud,
  type WordCloudStyle,
  wordCloudPage,
  wordsJson,
} from './wordCloudPage'

interface Props {
  words: readonly WordCloudWordModel[]
  style: WordCloudStyle
  width: number
  height: number
  /** The picture takes the place of the page that has drawn it. */
  snapshot?: boolean
  /** Under which the picture is kept for the next time. */
  cacheKey?: string
}

/** Of a view in sight; a scaled one is never quite 1. */
const whole = 0.99

/** What a month was about: the more bills, the larger the word. */
export function WordCloudView({ words, style, width, height, snapshot = false, cacheKey = '' }: Props) {
  const json = wordsJson(words)
  const page = useMemo(() => wordCloudPage(json, style, width, height), [json, style, width, height])
  const kept = useMemo(() => drawnCloud(cacheKey, json, style), [cacheKey, json, style])
  const [taken, setTaken] = useState<string | null>(null)
  const [drawn, setDrawn] = useState<Drawn | null>(null)
  const box = useRef<HTMLDivElement>(null)
  // Kept once it is drawn and all of it is in sight.
  useEffect(() => {
    if (!drawn || !box.current) return
    const keep = ([entry]: IntersectionObserverEntry[]) => {
      if (entry && entry.intersectionRatio >= whole) keepCloud(cacheKey, drawn)
    }
    const sight = new IntersectionObserver(keep, { threshold: whole })
    sight.observe(box.current)
    return () => sight.disconnect()
  }, [drawn, cacheKey])
  if (words.length === 0) return <div style={{ width, height }} />

  const hear = (message: string, picture: string) => {
    if (message === 'wordCloudAbort') {
      getLogger('AppLog').warning('词云 - 渲染超时或者取消')
      setTaken((before) => before ?? '')
    }
    if (message !== 'wordCloudFinish') return
    setTaken(picture)
    if (cacheKey && !snapshot) setDrawn({ json, style, picture })
  }
  /** None while it is still being drawn. */
  const picture = kept ?? (snapshot ? taken : '')
  return (
    <div
      ref={box}
      className={styles.box}
      style={{ width, height }}
      role="img"
      aria-busy={picture === null}
      aria-label={words.map(({ name }) => name).join('、')}
    >
      {!kept && (
        <div className={classes(styles.page, snapshot && !cacheKey && styles.unseen)}>
          <WordCloudFrame key={page} html={page} onMessage={hear} />
        </div>
      )}
      {picture && <img src={picture} alt="" draggable={false} width={width} height={height} />}
    </div>
  )
}
