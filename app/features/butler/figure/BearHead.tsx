import { Part } from './Part'

export type BearHeadPart =
  | 'head'
  | 'earLeft'
  | 'earRight'
  | 'eyes'
  | 'eyesGlad'
  | 'eyesShut'
  | 'brows'
  | 'smile'
  | 'frown'
  | 'mouth'
  | 'cheeks'
  | 'tears'
  | 'flower'

const line = { fill: 'none', stroke: '#5b4636', strokeLinecap: 'round', strokeLinejoin: 'round' } as const

/** Drawn upwards from the neck. */
export function BearHead({ x = 0, y = 0 }: { x?: number; y?: number }) {
  return (
    <Part<BearHeadPart> name="head" x={x} y={y}>
      <Ear side={-1} />
      <Ear side={1} />
      <path fill="#d59b57" d="M0-106c42 0 69 24 69 56S43 2 0 2s-69-20-69-52 27-56 69-56" />
      <path fill="#ecb877" d="M-6-105c40 0 66 24 66 54S35-5-4-5s-64-16-64-46 24-54 62-54" />
      <path fill="none" stroke="#f8d3a1" strokeLinecap="round" strokeWidth="8" d="M-49-76c4-9 11-15 19-19" />
      <Part<BearHeadPart> name="cheeks">
        <ellipse cx="-46" cy="-34" rx="10" ry="7" fill="#f8937f" opacity=".75" />
        <ellipse cx="46" cy="-34" rx="10" ry="7" fill="#f8937f" opacity=".75" />
      </Part>
      <ellipse cy="-29" rx="24" ry="18" fill="#fff3dc" />
      <Eyes />
      <Part<BearHeadPart> name="smile" y={-27}>
        <path {...line} strokeWidth="3" d="M-9 0q4.500 6 9 0q4.500 6 9 0" />
      </Part>
      <Part<BearHeadPart> name="frown" y={-20} isHidden>
        <path {...line} strokeWidth="3" d="M-8 1q8-8 16 0" />
      </Part>
      <Part<BearHeadPart> name="mouth" y={-29} isHidden>
        <path fill="#b4483f" d="M-11 0q11-4 22 0c1 9-4 16-11 16S-12 9-11 0" />
        <path fill="#ee7782" d="M-7 11c3-4 11-4 14 0-3 6-11 6-14 0" />
      </Part>
      <path fill="#5b4636" d="M0-44c6 0 9 3 9 6 0 4-5 8-9 8s-9-4-9-8c0-3 3-6 9-6" />
      <ellipse cx="-3" cy="-40" rx="2.600" ry="1.500" fill="#fff" opacity=".7" />
      <Part<BearHeadPart> name="tears" y={-46} isHidden>
        <path
          fill="#cfe6ff"
          d="M-28 0c7 9 10 14 10 19a10 10 0 0 1-20 0c0-5 3-10 10-19M28 0c7 9 10 14 10 19a10 10 0 0 1-20 0c0-5 3-10 10-19"
        />
      </Part>
      <Part<BearHeadPart> name="flower" x={30} y={-98}>
        <Flower />
      </Part>
    </Part>
  )
}

function Ear({ side }: { side: -1 | 1 }) {
  return (
    <Part<BearHeadPart> name={side < 0 ? 'earLeft' : 'earRight'} x={side * 44} y={-84}>
      <circle cx={side * 7} cy="-10" r="21" fill="#d59b57" />
      <circle cx={side * 7 - 2} cy="-11" r="18.500" fill="#ecb877" />
      <circle cx={side * 6} cy="-8" r="11" fill="#f8bfa0" />
    </Part>
  )
}

function Eyes() {
  return (
    <>
      <Part<BearHeadPart> name="eyes" y={-52}>
        {[-28, 28].map((x) => (
          <g key={x} transform={`translate(${x} 0)`}>
            <ellipse rx="8.500" ry="10" fill="#5b4636" />
            <circle cx="2.800" cy="-4" r="3.300" fill="#fff" />
            <circle cx="-3" cy="4.200" r="1.600" fill="#fff" opacity=".7" />
          </g>
        ))}
      </Part>
      <Part<BearHeadPart> name="eyesGlad" y={-52} isHidden>
        <path {...line} strokeWidth="4.500" d="M-37 3q9-12 18 0M19 3q9-12 18 0" />
      </Part>
      <Part<BearHeadPart> name="eyesShut" y={-50} isHidden>
        <path {...line} strokeWidth="4.500" d="M-37-2q9 9 18 0M19-2q9 9 18 0" />
      </Part>
      <Part<BearHeadPart> name="brows" y={-68} isHidden>
        <path {...line} strokeWidth="4" d="M-38 3q8-2 14-8M38 3q-8-2-14-8" />
      </Part>
    </>
  )
}

const petals = [0, 72, 144, 216, 288]

/** The one that the mascot wears too. */
export function Flower() {
  return (
    <g transform="rotate(-8)">
      <path fill="#68bf4d" d="M8 4c9-11 21-10 26-4C27 9 17 11 8 4" />
      {petals.map((angle) => (
        <circle key={angle} cy="-9" r="7" fill="#ee7782" transform={`rotate(${angle})`} />
      ))}
      {petals.map((angle) => (
        <circle key={angle} cy="-8.600" r="4.300" fill="#f58e97" transform={`rotate(${angle})`} />
      ))}
      <circle r="5" fill="#ffe07a" />
    </g>
  )
}
