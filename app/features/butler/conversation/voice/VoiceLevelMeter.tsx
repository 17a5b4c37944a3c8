import { useEffect, useState } from 'react'
import { VoiceWavePainter } from '../../../../ui/drawings/VoiceWavePainter'
import { animateValue } from '../../../../ui/motion/animateValue'
import { isMotionReduced } from '../../../../ui/motion/isMotionReduced'

const wave = { duration: 500, easing: 'ease-in-out', isEndless: true }

/** Bars that move, and stand the higher the louder it is. */
export function VoiceLevelMeter({ level }: { level: number }) {
  const [phase, setPhase] = useState(0.3)
  useEffect(() => (isMotionReduced() ? undefined : animateValue(wave, setPhase)), [])
  return <VoiceWavePainter width={146} height={34} phase={phase} amplitude={level} />
}
