import { ValueNotifier } from '../../../../core/Observable'

/** A part of a page that comes in when its turn is there: true from then on. */
export class Reveal extends ValueNotifier<boolean> {
  /** Filled by what is drawn. */
  readonly box: { current: HTMLDivElement | null } = { current: null }

  constructor(
    /** ms */
    readonly duration: number,
    readonly easing = 'ease-in',
  ) {
    super(false)
  }
}
