import type { EggAnimation } from './animationNames'
import type { EggPart } from './EggDrawing'
import { bump, type Movement, type Pose, rise, wave } from './Pose'

type PoseAt = (second: number) => Pose<EggPart>

const breathe: PoseAt = (second) => {
  const breath = wave(second, 2.4)
  return {
    all: { scaleX: 1 - 0.012 * breath, scaleY: 1 + 0.02 * breath },
    shadow: { scaleX: 1 - 0.03 * breath },
  }
}

const hop: PoseAt = (second) => {
  const height = bump(second, 0.2, 0.7) + 0.4 * bump(second, 0.8, 1.1)
  const squash = bump(second, 0, 0.25) + bump(second, 0.66, 0.84) + 0.5 * bump(second, 1.06, 1.25)
  return {
    all: {
      y: -34 * height,
      turn: 5 * wave(second, 0.8) * height,
      scaleX: 1 + 0.06 * squash,
      scaleY: 1 - 0.08 * squash,
    },
    shadow: { scaleX: 1 - 0.3 * height },
  }
}

/** Somebody inside turns over. */
const wobble: PoseAt = (second) => {
  const strength = bump(second, 0, 1.6)
  return { all: { turn: 9 * strength * wave(second, 0.4) } }
}

/** It arrives, with a shine around it. */
const arrive: PoseAt = (second) => {
  const size = rise(second, 0, 0.35) + 0.1 * bump(second, 0.25, 0.6)
  return {
    all: { scaleX: size, scaleY: size, turn: 5 * bump(second, 0.6, 2) * wave(second, 0.5) },
    shadow: { scaleX: size },
    glow: { opacity: bump(second, 0.1, 2.2), scaleX: 0.8 + 0.1 * second, scaleY: 0.8 + 0.1 * second },
    confetti: { opacity: bump(second, 0.1, 1.3), scaleX: 0.5 + 0.7 * second, scaleY: 0.5 + 0.7 * second },
  }
}

const knocks = [0, 0.45, 0.9]

/** Each knock leaves a crack. */
const crack: PoseAt = (second) => ({
  all: {
    turn: knocks.reduce((turn, at, index) => turn + (index % 2 ? -8 : 8) * bump(second, at, at + 0.3), 0),
    scaleY: 1 - 0.03 * knocks.reduce((squash, at) => squash + bump(second, at, at + 0.2), 0),
  },
  crackMiddle: { opacity: rise(second, 0.05, 0.1) },
  crackRight: { opacity: rise(second, 0.5, 0.55) },
  crackLeft: { opacity: rise(second, 0.95, 1) },
})

const opensAt = 1.6

/** The shell flies off, and somebody looks out. */
const hatch: PoseAt = (second) => {
  const after = second - opensAt
  if (after < 0) {
    const tension = rise(second, 1.2, opensAt)
    const { all, ...cracks } = crack(second)
    return {
      ...cracks,
      all: { ...all, x: 2 * tension * wave(second, 0.08), scaleX: 1 + 0.05 * tension },
      glow: { opacity: tension, scaleX: 0.7 + 0.2 * tension, scaleY: 0.7 + 0.2 * tension },
    }
  }
  const up = rise(after, 0, 0.3) + 0.16 * bump(after, 0.2, 0.5)
  const look = 4 * wave(after, 1.6)
  const isGlad = after > 0.9
  return {
    whole: { opacity: 0 },
    inside: { opacity: 1 },
    cup: { opacity: 1 },
    paws: { opacity: rise(after, 0.25, 0.4), y: 8 - 8 * rise(after, 0.25, 0.45) },
    bear: { opacity: 1, y: 44 - 44 * up },
    head: { turn: isGlad ? look : 0 },
    eyes: { opacity: isGlad ? 0 : 1, scaleY: 1 - 0.9 * (bump(after, 0.4, 0.52) + bump(after, 0.6, 0.72)) },
    eyesGlad: { opacity: isGlad ? 1 : 0 },
    smile: { opacity: isGlad ? 0 : 1 },
    mouth: { opacity: isGlad ? 1 : 0 },
    lid: {
      opacity: 1 - rise(after, 0.5, 0.8),
      x: 90 * after,
      y: -230 * after + 190 * after * after,
      turn: 130 * after,
    },
    glow: { opacity: 1 - 0.4 * rise(after, 0.6, 1.6), scaleX: 0.9 + 0.1 * up, scaleY: 0.9 + 0.1 * up },
    confetti: {
      opacity: 1 - rise(after, 0.7, 1.4),
      y: 24 * after * after,
      scaleX: 0.3 + rise(after, 0, 0.8),
      scaleY: 0.3 + rise(after, 0, 0.8),
    },
    all: { scaleY: 1 - 0.05 * bump(after, 0, 0.25) },
  }
}

export const eggMovements: Record<EggAnimation, Movement<EggPart>> = {
  'egg-huxi': { seconds: 2.4, poseAt: breathe, stillAt: 0 },
  'egg-tiaodong': { seconds: 1.6, poseAt: hop, stillAt: 0 },
  'egg-yao': { seconds: 1.6, poseAt: wobble, stillAt: 0 },
  'egg-lingyang': { seconds: 2.4, poseAt: arrive, stillAt: 1.2 },
  'egg-liewen': { seconds: 1.6, poseAt: crack, stillAt: 1.5 },
  'egg-poke': { seconds: 4, poseAt: hatch, stillAt: 3 },
}
