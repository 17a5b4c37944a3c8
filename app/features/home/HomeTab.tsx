import { lazy, Suspense } from 'react'
import { useObservable } from '../../ui/useObservable'
import { userService } from '../account/UserService'
import type { HomeMainVM } from './HomeMainVM'
import { HomePage } from './HomePage'

/** Few people see it. */
const ClassicHomePage = lazy(async () => ({
  default: (await import('./classic/ClassicHomePage')).ClassicHomePage,
}))

/** The profile says which of the two home pages a person gets. */
export function HomeTab({ viewModel }: { viewModel: HomeMainVM }) {
  useObservable(viewModel)
  if (userService().getUserInfo()?.new_home_page !== false) return <HomePage viewModel={viewModel} />
  return (
    <Suspense>
      <ClassicHomePage viewModel={viewModel} />
    </Suspense>
  )
}
