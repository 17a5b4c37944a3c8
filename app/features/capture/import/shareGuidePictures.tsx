import type { ReactNode } from 'react'
import file from '../../../ui/icons/bill-file.svg'
import mascot from '../../../ui/pictures/mascot-head.svg'

interface Props {
  /** Of the chat's app. */
  color: string
}

/** A piece of a phone's screen. */
function Screen({ color, children }: Props & { children: ReactNode }) {
  return (
    <svg viewBox="0 0 311 170" aria-hidden="true">
      <rect width="311" height="170" fill="#fffbeb" />
      <path d="M40 170V30a16 16 0 0 1 16-16h199a16 16 0 0 1 16 16v140z" fill="#5b4636" />
      <path d="M46 170V32a12 12 0 0 1 12-12h195a12 12 0 0 1 12 12v138z" fill="#f6f6f8" />
      <path d="M46 44V32a12 12 0 0 1 12-12h195a12 12 0 0 1 12 12v12z" fill={color} />
      {children}
    </svg>
  )
}

/** What has to be tapped. */
const Ring = (box: { x: number; y: number; width: number; height: number }) => (
  <rect {...box} rx="8" fill="none" stroke="#e26955" strokeWidth="2.500" />
)

export const SentFilePicture = ({ color }: Props) => (
  <Screen color={color}>
    <circle cx="70" cy="70" r="12" fill="#fcda66" />
    <rect x="90" y="60" width="84" height="20" rx="6" fill="#fff" />
    <circle cx="241" cy="112" r="12" fill="#ee7782" />
    <rect x="104" y="94" width="118" height="48" rx="8" fill="#fff" />
    <image href={file} x="182" y="102" width="32" height="32" />
    <text x="114" y="115" fontSize="11" fill="#333">
      账单.xlsx
    </text>
    <text x="114" y="131" fontSize="9" fill="#999">
      12 KB
    </text>
    <Ring x={101} y={91} width={124} height={54} />
  </Screen>
)

export const OpenedFilePicture = ({ color }: Props) => (
  <Screen color={color}>
    <image href={file} x="131" y="52" width="48" height="48" />
    <text x="155" y="116" fontSize="11" fill="#333" textAnchor="middle">
      账单.xlsx
    </text>
    <rect x="92" y="128" width="126" height="28" rx="14" fill={color} />
    <text x="155" y="146" fontSize="11" fill="#fff" textAnchor="middle">
      用其他应用打开
    </text>
    <Ring x={88} y={124} width={134} height={36} />
  </Screen>
)

export const AppChoicePicture = ({ color }: Props) => (
  <Screen color={color}>
    <path d="M46 170V80a10 10 0 0 1 10-10h199a10 10 0 0 1 10 10v90z" fill="#fff" />
    <text x="155" y="90" fontSize="11" fill="#999" textAnchor="middle">
      选择打开方式
    </text>
    {[82, 194].map((x) => (
      <rect key={x} x={x} y="102" width="34" height="34" rx="9" fill="#e8e8ee" />
    ))}
    <image href={mascot} x="138" y="102" width="34" height="34" style={{ clipPath: 'inset(0 round 9px)' }} />
    <text x="155" y="150" fontSize="10" fill="#333" textAnchor="middle">
      啾朵口袋
    </text>
    <Ring x={128} y={97} width={54} height={60} />
  </Screen>
)
