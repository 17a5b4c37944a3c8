import type { ReactNode } from 'react'
import type { BaseViewModel } from '../../core/BaseViewModel'
import { Observable } from '../../core/Observable'

interface Content {
  viewModel: BaseViewModel
  page: ReactNode
}

/** A tab beside the first one. Its code and its figures come with `begin`, so that the start does without them. */
export class LaterTab {
  readonly page = new Observable<ReactNode>(null)
  private begun: Promise<boolean> | null = null
  private end: (() => void) | null = null
  private isOver = false

  constructor(private readonly load: () => Promise<Content>) {}

  /** False when its code can't be had. */
  begin(): Promise<boolean> {
    this.begun ??= this.load().then(
      (content) => this.show(content),
      () => {
        this.begun = null
        return false
      },
    )
    return this.begun
  }

  readonly dispose = (): void => {
    this.isOver = true
    this.end?.()
  }

  private show({ viewModel, page }: Content): boolean {
    if (this.isOver) return true
    viewModel.initViewModel()
    this.end = () => viewModel.disposeViewModel()
    this.page.value = page
    return true
  }
}

export const savingsTab = () =>
  new LaterTab(async () => {
    const [{ WishHomeViewModel }, { WishHomeTab }] = await Promise.all([
      import('../wish/WishHomeViewModel'),
      import('../wish/WishHomeTab'),
    ])
    const viewModel = new WishHomeViewModel()
    return { viewModel, page: <WishHomeTab viewModel={viewModel} /> }
  })

export const reportTab = () =>
  new LaterTab(async () => {
    const [{ ReportFormHomeViewModel }, { ReportViewPage }] = await Promise.all([
      import('../report/period/ReportFormHomeViewModel'),
      import('../report/period/ReportViewPage'),
    ])
    const viewModel = new ReportFormHomeViewModel()
    return { viewModel, page: <ReportViewPage viewModel={viewModel} /> }
  })

export const mineTab = () =>
  new LaterTab(async () => {
    const [{ MineViewModel }, { MineTab }] = await Promise.all([
      import('../mine/MineViewModel'),
      import('../mine/MineTab'),
    ])
    const viewModel = new MineViewModel()
    return { viewModel, page: <MineTab viewModel={viewModel} /> }
  })
