import type { ReactNode } from 'react'
import { TitledPageScaffold } from '../../../ui/TitledPageScaffold'
import { useObservable } from '../../../ui/useObservable'
import type { NotifySetVM } from './NotifySetVM'

interface Props {
  title: string
  viewModel: NotifySetVM
  children: ReactNode
}

/** The frame of a page whose settings may still be on their way. */
export function NotifySettingsScaffold({ title, viewModel, children }: Props) {
  const loadState = useObservable(viewModel.loadState)
  return (
    <TitledPageScaffold title={title} loadState={loadState} onRetry={() => viewModel.retry()}>
      {children}
    </TitledPageScaffold>
  )
}
