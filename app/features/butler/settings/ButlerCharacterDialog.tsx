import { useState } from 'react'
import { type ButlerCharacter, customCharacterId } from '../../../../shared/records/butler'
import { PrimaryButton } from '../../../ui/buttons'
import { Carousel } from '../../../ui/Carousel'
import { CloseButton } from '../../../ui/CloseButton'
import next from '../../../ui/icons/next.svg'
import { showOverlay } from '../../../ui/overlay'
import { NetworkImage } from '../../../ui/pictures'
import { adaptHeight } from '../../../ui/screen'
import styles from './ButlerCharacterDialog.module.css'
import { CharacterTabs } from './CharacterTabs'
import { CustomCharacter, unsavedCharacter } from './CustomCharacter'

interface Options {
  title: string
  characters: readonly ButlerCharacter[]
  selectedId: number
  /** The sheet has gone by then. */
  onConfirm(character: ButlerCharacter): void
}

/** Chooses how a butler is and talks. */
export function showButlerCharacterDialog({ onConfirm, ...options }: Options): void {
  const sheet = (close: () => void) => {
    const confirm = (character: ButlerCharacter) => {
      close()
      if (character.character_id === customCharacterId) unsavedCharacter.forget()
      onConfirm(character)
    }
    return <ButlerCharacterDialog {...options} onConfirm={confirm} close={close} />
  }
  void showOverlay(sheet, {
    tag: 'ButlerCharacterDialog',
    align: 'bottom',
    maskColor: 'transparent',
    keepSingle: true,
  })
}

function ButlerCharacterDialog(props: Options & { close(): void }) {
  const { title, characters, selectedId, onConfirm, close } = props
  const selected = characters.findIndex(({ character_id }) => character_id === selectedId)
  /** The pages go round and round. */
  const [position, setPosition] = useState(Math.max(0, selected))
  /** What is looked at, as it is described by now. */
  const [current, setCurrent] = useState(characters[selected])
  const { length } = characters
  const index = ((position % length) + length) % length
  const own = characters.findIndex(({ character_id }) => character_id === customCharacterId)

  const turnTo = (next: number) => {
    // A tap on the tab that shows takes away nothing that was written there.
    if (next === position && current) return
    setPosition(next)
    setCurrent(characters.at(next % length))
  }
  const choose = (next: number) => turnTo(position + next - index)
  const describe = (character: ButlerCharacter) => (character_desc: string) =>
    setCurrent({ ...character, character_desc })
  return (
    <section className={styles.sheet} aria-label={title}>
      <header>
        <h2 className="medium14_333333">{title}</h2>
        <CloseButton className={styles.close} size={24} isPale onTap={close} />
      </header>
      <div className={styles.choice}>
        <button type="button" onClick={() => turnTo(position - 1)} aria-label="上一个">
          <img src={next} alt="" width={16} height={16} className={styles.left} />
        </button>
        <CharacterTabs
          characters={characters}
          index={index}
          currentId={current?.character_id}
          onChoose={choose}
        />
        <button type="button" onClick={() => turnTo(position + 1)} aria-label="下一个">
          <img src={next} alt="" width={16} height={16} />
        </button>
      </div>
      <div className={styles.box}>
        <Carousel
          items={characters}
          position={position}
          reach={length - 1}
          onTurn={turnTo}
          turnTime={300}
          hasButtons
          label={title}
          className={styles.pages}
        >
          {(character) => {
            if (character.character_id !== customCharacterId) return <ServerCharacter character={character} />
            const shown = current?.character_id === customCharacterId ? current : character
            return <CustomCharacter description={shown.character_desc} onDescribe={describe(shown)} />
          }}
        </Carousel>
      </div>
      <button
        type="button"
        className={styles.own}
        style={{ visibility: own < 0 || own === index ? 'hidden' : 'visible' }}
        onClick={() => choose(own)}
      >
        没有我想要的人设？<span>去自定义人设 &gt;</span>
      </button>
      <PrimaryButton
        onTap={current?.character_desc.replaceAll(' ', '') ? () => onConfirm(current) : undefined}
      >
        确认
      </PrimaryButton>
    </section>
  )
}

function ServerCharacter({ character }: { character: ButlerCharacter }) {
  return (
    <div className={styles.page}>
      <NetworkImage source={character.image} width={311} height={adaptHeight(144)} radius={8} />
      <div className={styles.card}>
        <h3 className="medium14_999999">人设描述</h3>
        <p className="regular13_333333">{character.character_desc}</p>
      </div>
    </div>
  )
}
