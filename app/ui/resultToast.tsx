import { useEffect } from 'react'
import { enumeration, type MemberOf } from '../../shared/enumeration'
import { dismissOverlay, showOverlay } from './overlay'
import { StatusPanel } from './StatusPanel'

export const ShowReultTypeEnum = enumeration('ShowReultTypeEnum', {
  succeed: { label: '成功', ring: 'succeed' },
  failed: { label: '失败', ring: 'failed' },
})
export type ShowReultTypeEnum = MemberOf<typeof ShowReultTypeEnum>

const shownFor = 1000

/** How something longer has ended, in the middle of the screen. It goes by itself. */
export function showResultToast(result: ShowReultTypeEnum, text: string): void {
  const tag = `SmartDialogShowReult${result}`
  dismissOverlay(tag)
  void showOverlay((close) => <ResultToast result={result} text={text} close={close} />, {
    tag,
    animation: 'fade',
    maskColor: 'transparent',
    isNotice: true,
  })
}

interface Props {
  result: ShowReultTypeEnum
  text: string
  close(): void
}

function ResultToast({ result, text, close }: Props) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: counted once, from its first showing
  useEffect(() => {
    const timer = setTimeout(close, shownFor)
    return () => clearTimeout(timer)
  }, [])
  return (
    <div role="status">
      <StatusPanel text={text} ring={result.ring} />
    </div>
  )
}
