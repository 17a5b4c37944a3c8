import { single } from '../core/single'

/** Pictures that will be wanted later, so that they show at once then. */
export class ImagePreloadRegistry {
  /** By name. The addresses of each are in the order in which they show: the first has to be there. */
  readonly providers = new Map<string, readonly string[]>()

  /** Which of them have come, for each name. */
  preloadRegistryImages(): Promise<boolean[][]> {
    return Promise.all(
      [...this.providers.values()].map(async ([first]) => [
        first !== undefined && (await preloadImage(first)),
      ]),
    )
  }
}

/** Whether it has come. */
export async function preloadImage(address: string): Promise<boolean> {
  const picture = new Image()
  picture.src = address
  return picture.decode().then(
    () => true,
    () => false,
  )
}

export const imagePreloadRegistry = single(() => new ImagePreloadRegistry())
