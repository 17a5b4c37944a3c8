import { useLayoutEffect, useRef, useState } from 'react'
import type { ButlerCharacter } from '../../../../shared/records/butler'
import { rectOnPhone } from '../../../ui/screen'
import styles from './CharacterTabs.module.css'

interface Props {
  characters: readonly ButlerCharacter[]
  /** Of the page below, at which the pointer points. */
  index: number
  currentId: number | undefined
  onChoose(index: number): void
}

export function CharacterTabs({ characters, index, currentId, onChoose }: Props) {
  const strip = useRef<HTMLDivElement>(null)
  const [middle, setMiddle] = useState<number>()
  useLayoutEffect(() => {
    const tab = strip.current?.children[index]
    if (!strip.current || !tab) return
    const [rect, frame] = [rectOnPhone(tab), rectOnPhone(strip.current)]
    const middle = rect.x + rect.width / 2 - frame.x + strip.current.scrollLeft
    setMiddle(middle)
    strip.current.scrollTo({ left: middle - frame.width / 2, behavior: 'smooth' })
  }, [index])
  return (
    <div ref={strip} className={styles.strip} role="tablist">
      {characters.map(({ character_id, character_name }, place) => (
        <button
          key={character_id}
          type="button"
          role="tab"
          aria-selected={place === index}
          className={styles.tab}
          data-chosen={character_id === currentId || undefined}
          onClick={() => onChoose(place)}
        >
          {character_name}
        </button>
      ))}
      {middle !== undefined && <i className={styles.pointer} style={{ translate: `${middle - 16}px 0` }} />}
    </div>
  )
}
