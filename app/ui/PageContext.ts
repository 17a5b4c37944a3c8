import { createContext, useContext } from 'react'
import type { BaseViewModel } from '../core/BaseViewModel'
import { appRouter } from '../core/router'
import { useObservable } from './useObservable'

/** The page around a component, by its view model. None in a dialog. */
export const PageContext = createContext<BaseViewModel | null>(null)

/** False while another page lies above the one that shows this component. */
export function useIsPageOnTop(): boolean {
  const page = useContext(PageContext)
  return useObservable(appRouter()).at(-1)?.viewModel === page
}
