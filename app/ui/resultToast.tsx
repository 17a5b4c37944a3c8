import { useEffect } from 'react'
import { dismissOverlay, showOverlay } from './overlay'
import { StatusPanel } from './StatusPanel'

type Result = 'succeed' | 'failed'

const shownFor = 1000

/** How something longer has ended, in the middle of the screen. It goes by itself. */
export function showResultToast(result: Result, text: string): void {
  const tag = `SmartDialogShowReult${result}`
  dismissOverlay(tag)
  void showOverlay((close) => <ResultToast result={result} text={text} close={close} />, {
    tag,
    animation: 'fade',
    maskColor: 'transparent',
    isNotice: true,
  })
}

function ResultToast({ result, text, close }: { result: Result; text: string; close(): void }) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: counted once, from its first showing
  useEffect(() => {
    const timer = setTimeout(close, shownFor)
    return () => clearTimeout(timer)
  }, [])
  return (
    <div role="status">
      <StatusPanel text={text} ring={result} />
    </div>
  )
}
