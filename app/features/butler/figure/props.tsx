import { Part } from './Part'

/** What the bear gets, and what it feels. */
export function Cookie() {
  return (
    <>
      <circle r="19" fill="#c98545" />
      <circle cx="-1" cy="-1.500" r="16.500" fill="#e5ab68" />
      <g fill="#7a4a2b">
        <circle cx="-7" cy="-6" r="3" />
        <circle cx="6" cy="-8" r="2.600" />
        <circle cx="0" cy="3" r="3" />
        <circle cx="9" cy="4" r="2.300" />
        <circle cx="-9" cy="7" r="2.300" />
      </g>
    </>
  )
}

export function Burger() {
  return (
    <>
      <path fill="#e39a4a" d="M-23 8h46c0 8-5 11-11 11h-24c-6 0-11-3-11-11" />
      <rect x="-25" y="1" width="50" height="8" rx="4" fill="#8a5233" />
      <path
        fill="#68bf4d"
        d="M-26-2c4-4 8 3 13 0s8-3 13 0 8 3 13 0 9-4 13 0c1 5-4 7-8 5s-9 2-14 0-9 2-14 0-14 3-16-5"
      />
      <path fill="#f0ae5c" d="M-24-4c0-12 11-18 24-18s24 6 24 18Z" />
      <path fill="#fff3dc" d="M-12-13h4v2h-4ZM-1-17h4v2h-4ZM9-12h4v2H9Z" />
    </>
  )
}

export function Car() {
  return (
    <>
      <path fill="#e2606c" d="M-34-10c0-9 4-12 12-13l7-12c2-4 5-5 9-5H9c4 0 7 2 9 5l5 11c7 1 11 5 11 14Z" />
      <path fill="#ee7782" d="M-34-15c1-6 5-8 12-8l7-12c2-4 5-5 9-5H9c4 0 7 2 9 5l5 11c6 1 9 3 10 9Z" />
      <path fill="#dcecff" d="M-13-24l5-8c1-2 2-2 4-2h4v10ZM4-34h4c2 0 4 1 5 3l3 7H4Z" />
      <circle cx="30" cy="-17" r="3.500" fill="#ffe07a" />
      {[-18, 18].map((x) => (
        <g key={x}>
          <circle cx={x} cy="-8" r="9" fill="#5b4636" />
          <circle cx={x} cy="-8" r="4" fill="#fff3dc" />
        </g>
      ))}
    </>
  )
}

/** Its vanes turn by themselves. */
export function Windmill() {
  return (
    <>
      <path stroke="#d99a55" strokeLinecap="round" strokeWidth="4" d="M0 30V-28" />
      <Part name="vanes" y={-30}>
        {['#5ea1f6', '#fbde73', '#ee7782', '#68bf4d'].map((color, index) => (
          <path
            key={color}
            fill={color}
            d="M0 0C-3-11 3-24 17-24c2 10-5 20-17 24"
            transform={`rotate(${index * 90})`}
          />
        ))}
        <circle r="4" fill="#fff" />
      </Part>
    </>
  )
}

/** A small cloud with rain. */
export function Gloom() {
  return (
    <>
      <path
        fill="#b9c6d8"
        d="M-30 14c-11 0-16-8-13-16 2-6 8-8 13-7 1-10 10-15 19-12C-6-30 12-30 17-20c10-3 19 3 19 12 8 0 12 6 11 12-1 7-7 10-14 10Z"
      />
      <path
        fill="#ccd7e6"
        d="M-30 9c-9 0-14-6-12-12 2-5 8-7 13-5 1-9 9-13 18-10C-5-27 11-27 15-18c10-3 18 2 18 11 7 0 11 4 10 9-1 5-6 7-12 7Z"
      />
      <Part name="rain" y={18}>
        <path
          stroke="#8abbf9"
          strokeLinecap="round"
          strokeWidth="3"
          d="M-24 0l-2 7M-8 4l-2 7M8 0l-2 7M24 4l-2 7"
        />
      </Part>
    </>
  )
}

export function Hearts() {
  return (
    <g fill="#ee7782">
      <path d="M-58 0c-5-8-17-2-12 7 3 5 9 8 12 11 3-3 9-6 12-11 5-9-7-15-12-7" />
      <path d="M62-18c-4-6-13-2-9 6 2 4 7 6 9 8 2-2 7-4 9-8 4-8-5-12-9-6" />
      <path d="M-30-30c-3-5-10-1-7 4 1 3 5 5 7 6 2-1 6-3 7-6 3-5-4-9-7-4" opacity=".7" />
    </g>
  )
}

/** What somebody hungry thinks of. */
export function Dream() {
  return (
    <>
      <circle cx="-26" cy="26" r="3.500" fill="#fff" />
      <circle cx="-19" cy="17" r="5" fill="#fff" />
      <path
        fill="#fff"
        stroke="#f5e6b8"
        strokeWidth="1.500"
        d="M-16 10c-11-2-13-15-3-19 0-11 14-15 21-8 9-6 21 1 19 11 9 4 7 17-4 17-5 8-17 7-20 1-4 2-9 1-13-2"
      />
      <g transform="translate(2 -5) scale(.62)">
        <Burger />
      </g>
    </>
  )
}
