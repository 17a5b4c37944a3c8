import { useEffect, useEffectEvent, useRef, useState } from 'react'
import type { BaseViewModel } from '../core/BaseViewModel'

/**
 * The view model of a piece of a page, such as a row. React takes a piece up more than once, in strict mode and
 * whenever its page shows again: each time it gets a new one, and the old one is disposed.
 */
export function useOwnViewModel<ViewModel extends BaseViewModel>(make: () => ViewModel): ViewModel {
  const [viewModel, setViewModel] = useState(make)
  const unused = useRef<ViewModel | null>(viewModel)
  const makeNow = useEffectEvent(make)
  useEffect(() => {
    const own = unused.current ?? makeNow()
    unused.current = null
    own.initViewModel()
    setViewModel(own)
    return () => own.disposeViewModel()
  }, [])
  return viewModel
}
