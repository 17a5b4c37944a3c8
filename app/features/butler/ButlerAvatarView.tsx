import { RoundedImage } from '../../ui/pictures'
import { useObservable } from '../../ui/useObservable'
import { butlerService } from './ButlerService'
import { BearHead } from './figure/BearHead'

/** The picture that the two have given their butler, or its face. */
export function ButlerAvatarView({ size, radius = size / 2 }: { size: number; radius?: number }) {
  const butler = useObservable(butlerService().butlerStateStream)
  return (
    <RoundedImage
      source={butler?.avatar}
      width={size}
      radius={radius}
      placeholder={<Face size={size} radius={radius} />}
    />
  )
}

const Face = ({ size, radius }: { size: number; radius: number }) => (
  <svg viewBox="-92 -150 184 184" width={size} height={size} aria-hidden>
    <rect x="-92" y="-150" width="184" height="184" fill="#fdf2c7" rx={(radius / size) * 184} />
    <BearHead />
  </svg>
)
