import { useEffect, useState } from 'react'
import { isJsonObject } from '../../shared/json'
import { type Completer, completer } from '../core/completer'
import { single } from '../core/single'

/** ms, in which others may join */
const gatherFor = 30
const own = /^(https?:\/\/[^/]+\/icons)\/((?:[a-z\d-]+\/)*[a-z\d-]+\.svg)$/

/** By their folder and name. */
const waiting = single(() => new Map<string, Map<string, Completer<string>>>())
const come = single(() => new Map<string, string>())

/** An installed phone keeps each picture by its address. The first start would have to ask for each of them. */
const isFirstStart = () => globalThis.navigator?.serviceWorker?.controller === null

/** What an image can show. Drawings of the server that are wanted at the same time come together. */
export function useGatheredPicture(source: string | null): string | null {
  const [, show] = useState(0)
  const isGathered = source !== null && own.test(source) && isFirstStart()
  const known = source === null ? undefined : come().get(source)
  useEffect(() => {
    if (!isGathered || known) return
    let isWanted = true
    void gatherPicture(source).then(() => isWanted && show((times) => times + 1))
    return () => {
      isWanted = false
    }
  }, [source, isGathered, known])
  return known ?? (isGathered ? null : source)
}

export async function gatherPicture(source: string): Promise<string> {
  const [, folder = '', name = ''] = own.exec(source) ?? []
  const names = waiting().get(folder) ?? startGathering(folder)
  const picture = names.get(name) ?? completer<string>()
  names.set(name, picture)
  const shown = await picture.promise
  come().set(source, shown)
  return shown
}

function startGathering(folder: string): Map<string, Completer<string>> {
  const names = new Map<string, Completer<string>>()
  waiting().set(folder, names)
  setTimeout(() => {
    waiting().delete(folder)
    void fetchTogether(folder, names)
  }, gatherFor)
  return names
}

/** One that isn't in the answer is asked for by its address. */
async function fetchTogether(folder: string, names: Map<string, Completer<string>>): Promise<void> {
  const reply = await fetch(`${folder}?names=${[...names.keys()]}`)
    .then((response) => response.json())
    .catch(() => null)
  const pictures = isJsonObject(reply) ? reply : {}
  for (const [name, picture] of names) {
    const drawing = pictures[name]
    const isThere = typeof drawing === 'string'
    // A short address: a browser reads that of a picture again for each place where it shows.
    const type = 'image/svg+xml'
    picture.complete(isThere ? URL.createObjectURL(new Blob([drawing], { type })) : `${folder}/${name}`)
  }
}
