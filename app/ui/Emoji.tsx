import { useState } from 'react'

/** Named after the character's code: 1f44d.svg. */
const pictures = import.meta.glob<string>('./emoji/*.svg', {
  eager: true,
  import: 'default',
  query: '?no-inline',
})

function pictureOf(emoji: string): string | undefined {
  const codes = Array.from(emoji, (character) => character.codePointAt(0)?.toString(16))
  // It only asks for the coloured form.
  return pictures[`./emoji/${codes.filter((code) => code !== 'fe0f').join('-')}.svg`]
}

/** An emoji that looks the same on every phone. Without a picture of ours it is written as the phone has it. */
export function Emoji({ emoji, size }: { emoji: string; size: number }) {
  const [missing, setMissing] = useState('')
  const picture = pictureOf(emoji)
  if (picture && picture !== missing)
    return (
      <img
        src={picture}
        alt=""
        width={size}
        height={size}
        draggable={false}
        onError={() => setMissing(picture)}
      />
    )
  return <span style={{ fontSize: size, lineHeight: 1 }}>{emoji}</span>
}

/** A text whose emoji look the same on every phone, as far as there are pictures of them. */
export function EmojiText({ text, size }: { text: string; size: number }) {
  return Array.from(new Intl.Segmenter().segment(text), ({ segment, index }) => {
    const picture = pictureOf(segment)
    return picture ? <img key={index} src={picture} alt={segment} width={size} height={size} /> : segment
  })
}
