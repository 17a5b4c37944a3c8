import { BearHead, type BearHeadPart } from './BearHead'
import { Part } from './Part'
import { Burger, Car, Cookie, Dream, Gloom, Hearts, Windmill } from './props'

export type BearPart =
  | BearHeadPart
  | 'shadow'
  | 'all'
  | 'footLeft'
  | 'footRight'
  | 'body'
  | 'armLeft'
  | 'armRight'
  | 'cookie'
  | 'burger'
  | 'crumbs'
  | 'car'
  | 'windmill'
  | 'vanes'
  | 'gloom'
  | 'rain'
  | 'hearts'
  | 'dream'

/** It stands on y = 286 and is 200 wide. */
export function BearDrawing() {
  return (
    <>
      <Part<BearPart> name="shadow" x={100} y={287}>
        <ellipse rx="58" ry="7" fill="#5b4636" opacity=".09" />
      </Part>
      <Part<BearPart> name="all" x={100} y={286}>
        <Part<BearPart> name="gloom" y={-208} isHidden>
          <Gloom />
        </Part>
        <Foot side={-1} />
        <Foot side={1} />
        <Part<BearPart> name="body" y={-8}>
          <path fill="#d59b57" d="M0-92c32 0 51 25 51 52S31 4 0 4s-51-17-51-44 19-52 51-52" />
          <path fill="#ecb877" d="M-5-91c30 0 48 25 48 50S24-3-4-3s-46-13-46-38 17-50 45-50" />
          <ellipse cx="-1" cy="-36" rx="32" ry="30" fill="#fff3dc" />
          <Pocket />
          <BearHead y={-72} />
          <path
            fill="#4a8be0"
            d="M-3-70c-8-9-20-12-22-8-2 5-2 13 0 17 3 4 14 0 22-6Zm6 0c8-9 20-12 22-8 2 5 2 13 0 17-3 4-14 0-22-6Z"
          />
          <path
            fill="#6fadf8"
            d="M-4-70c-8-8-17-10-19-7-1 3-1 8 0 12 6 1 13 0 19-2Zm8 0c8-8 17-10 19-7 1 3 1 8 0 12-6 1-13 0-19-2Z"
          />
          <rect x="-6" y="-75" width="12" height="12" rx="5" fill="#3f7fd4" />
          <Part<BearPart> name="windmill" x={72} y={-66} isHidden>
            <Windmill />
          </Part>
          <Arm side={-1} />
          <Arm side={1} />
          <Part<BearPart> name="cookie" y={-66} isHidden>
            <Cookie />
          </Part>
          <Part<BearPart> name="burger" y={-66} isHidden>
            <Burger />
          </Part>
          <Part<BearPart> name="crumbs" y={-74} isHidden>
            <path fill="#c98545" d="M-26 2h5v5h-5ZM20-3h5v5h-5ZM-15 12h4v4h-4ZM12 13h4v4h-4ZM30 10h3v3h-3Z" />
          </Part>
        </Part>
        <Part<BearPart> name="car" isHidden>
          <Car />
        </Part>
        <Part<BearPart> name="hearts" y={-176} isHidden>
          <Hearts />
        </Part>
        <Part<BearPart> name="dream" x={70} y={-212} isHidden>
          <Dream />
        </Part>
      </Part>
    </>
  )
}

function Foot({ side }: { side: -1 | 1 }) {
  return (
    <Part<BearPart> name={side < 0 ? 'footLeft' : 'footRight'} x={side * 27} y={0}>
      <ellipse cy="-8" rx="19" ry="11" fill="#d59b57" />
      <ellipse cx="-1" cy="-9" rx="16" ry="8.500" fill="#ecb877" />
    </Part>
  )
}

function Arm({ side }: { side: -1 | 1 }) {
  return (
    <Part<BearPart> name={side < 0 ? 'armLeft' : 'armRight'} x={side * 40} y={-62}>
      <g transform={`scale(${side} 1)`}>
        <path fill="#d59b57" d="M-8-6C-2-14 10-12 16 0c7 13 12 28 5 36-6 7-17 4-22-5-5-10-12-28-7-37" />
        <path fill="#ecb877" d="M-6-7C0-13 9-11 14 1c6 12 10 24 5 30-5 6-13 2-17-6-5-10-12-24-8-32" />
      </g>
    </Part>
  )
}

/** As the mascot's, with the coin looking out. */
function Pocket() {
  return (
    <g transform="translate(0 -34)">
      <circle cx="6" cy="-4" r="11" fill="#e39a1f" />
      <circle cx="6" cy="-4" r="8" fill="#f9be34" />
      <path fill="#fbde73" d="M-23 0c0-2 2-4 4-4h38c2 0 4 2 4 4 0 16-9 25-23 25S-23 16-23 0" />
      <path
        fill="none"
        stroke="#e98f35"
        strokeDasharray="4 4"
        strokeLinecap="round"
        strokeWidth="2"
        d="M-18 3c1 11 7 17 18 17S17 14 18 3"
      />
    </g>
  )
}
