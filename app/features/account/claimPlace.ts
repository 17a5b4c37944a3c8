import { hasStoreValue, type StoreBox } from '../../core/StoreBox'
import { claimForWindow } from '../../host/claimForWindow'

const mostAtOnce = 9

const placesOf = (name: string) =>
  Array.from({ length: mostAtOnce }, (_, index) => (index > 0 ? `${name} ${index + 1}` : name))

export const filledPlaces = (name: string, box: StoreBox) =>
  placesOf(name).filter((place) => hasStoreValue(place, box))

/**
 * Several windows of the phone can have the same kind of thing open, each its own. This is where one of them keeps it,
 * until it lets go: a key of the box, if possible one with something that was left there. Null when too many are open.
 */
export async function claimPlace(
  name: string,
  box: StoreBox,
): Promise<{ place: string; letGo: () => void } | null> {
  // The page that this one replaces lets go first.
  await new Promise((resolve) => setTimeout(resolve))
  for (const place of new Set([...filledPlaces(name, box), ...placesOf(name)])) {
    const letGo = await claimForWindow(`${box.name}/${place}`)
    if (letGo) return { place, letGo }
  }
  return null
}
