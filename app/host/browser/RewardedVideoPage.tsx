import styles from './RewardedVideoPage.module.css'

const results = [
  [1, '看到最后'],
  [0, '提前关闭'],
  [2, '视频加载失败'],
] as const

/** Plays the advertising company. */
export function RewardedVideoPage({ scenario, onEnd }: { scenario: string; onEnd(result: number): void }) {
  return (
    <main className={styles.page} aria-label="激励视频">
      <h1>激励视频</h1>
      <p>{scenario}</p>
      {results.map(([result, name]) => (
        <button key={result} type="button" onClick={() => onEnd(result)}>
          {name}
        </button>
      ))}
    </main>
  )
}
