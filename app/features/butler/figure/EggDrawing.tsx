import { useId } from 'react'
import { BearHead, type BearHeadPart, Flower } from './BearHead'
import { Part } from './Part'

export type EggPart =
  | BearHeadPart
  | 'shadow'
  | 'all'
  | 'glow'
  | 'whole'
  | 'crackMiddle'
  | 'crackRight'
  | 'crackLeft'
  | 'inside'
  | 'bear'
  | 'cup'
  | 'paws'
  | 'lid'
  | 'confetti'

/** Where it breaks, from the left to the right. */
const edge = 'L-58-92-40-72-20-94 0-74 20-96 40-74 58-92 76-78'

/** It stands on y = 286 like the bear, which sits in it. */
export function EggDrawing() {
  const id = useId()
  return (
    <>
      <clipPath id={`${id}cup`}>
        <path d={`M-90-78${edge}H90V10H-90Z`} />
      </clipPath>
      <clipPath id={`${id}lid`}>
        <path d={`M-90-78${edge}H90V-230H-90Z`} />
      </clipPath>
      <Part<EggPart> name="glow" x={100} y={190} isHidden>
        <circle r="122" fill="#fff1c4" opacity=".55" />
        <circle r="100" fill="#ffe9a0" opacity=".55" />
      </Part>
      <Part<EggPart> name="shadow" x={100} y={287}>
        <ellipse rx="54" ry="7" fill="#5b4636" opacity=".09" />
      </Part>
      <Part<EggPart> name="all" x={100} y={286}>
        <Part<EggPart> name="inside" isHidden>
          <path fill="#e0a63a" d="M-75-80C-50-100 50-100 75-80L60-40H-60Z" />
        </Part>
        <Part<EggPart> name="bear" y={-60} isHidden>
          <g transform="scale(.9)">
            <BearHead />
          </g>
        </Part>
        <Part<EggPart> name="cup" isHidden>
          <g clipPath={`url(#${id}cup)`}>
            <Shell />
          </g>
        </Part>
        <Part<EggPart> name="paws" y={-80} isHidden>
          {[-41, 41].map((x) => (
            <g key={x} transform={`translate(${x} 0)`}>
              <ellipse rx="13" ry="11" fill="#d59b57" />
              <ellipse cx="-1" cy="-1" rx="11" ry="9" fill="#ecb877" />
            </g>
          ))}
        </Part>
        <Part<EggPart> name="whole">
          <Shell />
        </Part>
        <g fill="none" stroke="#a9742a" strokeLinecap="round" strokeLinejoin="round" strokeWidth="3">
          <Part<EggPart> name="crackMiddle" isHidden>
            <path d="M-20-94 0-74 20-96M0-74l-3 14" />
          </Part>
          <Part<EggPart> name="crackRight" isHidden>
            <path d="M20-96 40-74 58-92M40-74l5 11" />
          </Part>
          <Part<EggPart> name="crackLeft" isHidden>
            <path d="M-20-94-40-72-58-92M-40-72l-2 13" />
          </Part>
        </g>
        <Part<EggPart> name="lid" y={-130} isHidden>
          <g transform="translate(0 130)" clipPath={`url(#${id}lid)`}>
            <Shell />
          </g>
        </Part>
        <Part<EggPart> name="confetti" y={-130} isHidden>
          <Confetti />
        </Part>
      </Part>
    </>
  )
}

function Shell() {
  return (
    <>
      <path fill="#f5c24b" d="M0-192c42 0 77 66 77 115C77-30 44 0 0 0s-77-30-77-77c0-49 35-115 77-115" />
      <path fill="#ffe48c" d="M-4-191c38 0 71 64 71 112 0 43-30 69-71 69s-72-24-72-67c0-48 32-114 72-114" />
      <g fill="#fff6d8">
        <ellipse cx="-38" cy="-50" rx="15" ry="13" />
        <ellipse cx="32" cy="-128" rx="14" ry="15" />
        <ellipse cx="22" cy="-32" rx="11" ry="9" />
        <ellipse cx="-14" cy="-100" rx="10" ry="10" />
        <ellipse cx="52" cy="-74" rx="8" ry="10" />
        <ellipse cx="-58" cy="-90" rx="6" ry="9" />
      </g>
      <path
        fill="none"
        stroke="#fffbeb"
        strokeLinecap="round"
        strokeWidth="9"
        d="M-49-126c5-14 12-26 21-36"
      />
      <g transform="translate(2 -192)">
        <Flower />
      </g>
    </>
  )
}

const colors = ['#ee7782', '#5ea1f6', '#fbde73', '#68bf4d']
const pieces = Array.from({ length: 14 }, (_, index) => ({
  angle: index * 26 - 8,
  distance: 74 + 22 * (index % 3),
  color: colors[index % colors.length],
}))

function Confetti() {
  return pieces.map(({ angle, distance, color }) => (
    <rect
      key={angle}
      x="-4"
      y={-distance}
      width="8"
      height="5"
      rx="2"
      fill={color}
      transform={`rotate(${angle})`}
    />
  ))
}
