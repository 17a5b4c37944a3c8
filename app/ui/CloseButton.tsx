import close from './icons/close.svg'
import paleClose from './icons/sheet-close.svg'
import { TapGuard } from './TapGuard'

interface Props {
  onTap(): unknown
  /** Says where it lies. */
  className?: string
  size?: number
  isPale?: boolean
}

/** The cross that puts a sheet or card away. */
export function CloseButton({ onTap, className, size = 20, isPale }: Props) {
  return (
    <TapGuard className={className} aria-label="关闭" onTap={onTap}>
      <img src={isPale ? paleClose : close} alt="" width={size} height={size} />
    </TapGuard>
  )
}
