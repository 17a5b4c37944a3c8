import { ValueNotifier } from '../../../core/Observable'

export interface FeatureSwiperItem {
  picture: string
  title: string
  subtitle: string
}

/** Pages that tell what the app can do. It remembers which of them somebody has seen. */
export class FeatureCarousel {
  /** Goes on beyond the last page. */
  readonly position: ValueNotifier<number>
  /** In the order in which they were first seen. */
  readonly viewedPages: FeatureSwiperItem[] = []

  constructor(
    readonly pages: readonly FeatureSwiperItem[],
    first = 0,
  ) {
    this.position = new ValueNotifier(first)
    this.turnTo(first)
  }

  readonly turnTo = (position: number): void => {
    const page = this.pages.at(position % this.pages.length)
    if (page && !this.viewedPages.includes(page)) this.viewedPages.push(page)
    this.position.value = position
  }
}
