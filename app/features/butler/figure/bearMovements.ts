import type { BearAnimation } from './animationNames'
import type { BearPart } from './BearDrawing'
import { bump, type Movement, type Pose, rise, wave } from './Pose'

type BearPose = Pose<BearPart>
type PoseAt = (second: number) => BearPose

const glad: BearPose = { eyes: { opacity: 0 }, eyesGlad: { opacity: 1 } }
const openMouth: BearPose = { smile: { opacity: 0 }, mouth: { opacity: 1 } }
const sad: BearPose = { smile: { opacity: 0 }, frown: { opacity: 1 }, brows: { opacity: 1 } }

/** It breathes, rests, blinks and pricks its ears. */
const stand: PoseAt = (second) => {
  const breath = bump(second % 4, 0, 2.4)
  const blink = 1 - 0.92 * (bump(second, 1.1, 1.28) + bump(second, 3.2, 3.36) + bump(second, 3.42, 3.58))
  const ears = 7 * (bump(second, 2.3, 2.45) + bump(second, 2.5, 2.65))
  return {
    body: { scaleX: 1 - 0.012 * breath, scaleY: 1 + 0.022 * breath },
    head: { y: -1.6 * breath, turn: 1.6 * breath },
    eyes: { scaleY: blink },
    earRight: { turn: ears },
    armLeft: { turn: 4 * breath },
    armRight: { turn: -4 * breath },
  }
}

/** Up on its toes, arms in the air. */
const tiptoe: PoseAt = (second) => {
  const up = Math.max(0, wave(second, 0.8))
  return {
    ...glad,
    ...openMouth,
    shadow: { scaleX: 1 - 0.1 * up },
    body: { y: -7 * up, scaleY: 1 + 0.03 * up },
    head: { turn: 4 * wave(second, 1.6) },
    armLeft: { turn: 118 + 14 * wave(second, 0.4) },
    armRight: { turn: -118 - 14 * wave(second, 0.4) },
    hearts: { opacity: rise(second, 0.2, 0.6) - rise(second, 2, 2.4), y: -14 * second },
  }
}

const jump: PoseAt = (second) => {
  const inTurn = second % 0.8
  const height = bump(inTurn, 0.18, 0.66)
  const squash = bump(inTurn, 0, 0.22) + bump(inTurn, 0.62, 0.8)
  return {
    ...glad,
    ...openMouth,
    shadow: { scaleX: 1 - 0.35 * height, scaleY: 1 - 0.35 * height },
    all: { y: -42 * height, scaleX: 1 + 0.07 * squash, scaleY: 1 - 0.09 * squash + 0.04 * height },
    footLeft: { turn: 20 * height },
    footRight: { turn: -20 * height },
    armLeft: { turn: 20 + 100 * height },
    armRight: { turn: -20 - 100 * height },
    earLeft: { turn: -10 * height },
    earRight: { turn: 10 * height },
  }
}

const sway: PoseAt = (second) => {
  const side = wave(second, 1.6)
  return {
    ...glad,
    all: { turn: 4 * side },
    body: { scaleY: 1 - 0.02 * Math.abs(side) },
    head: { turn: 5 * side },
    armLeft: { turn: 32 + 26 * side },
    armRight: { turn: -32 + 26 * side },
    footLeft: { y: -5 * Math.max(0, side) },
    footRight: { y: -5 * Math.max(0, -side) },
    hearts: { opacity: 0.9 * bump(second, 0, 3.2), y: -8 * second },
  }
}

/** Both paws at the eyes, and big tears. */
const cry: PoseAt = (second) => {
  const sob = Math.abs(wave(second, 0.8))
  const fall = (second % 0.8) / 0.8
  return {
    ...sad,
    frown: { opacity: 0 },
    eyes: { opacity: 0 },
    eyesShut: { opacity: 1 },
    mouth: { opacity: 1, y: 13, scaleX: 0.85, scaleY: -0.6 - 0.25 * sob },
    body: { scaleY: 0.97 + 0.02 * sob },
    head: { y: 3, turn: 2 * wave(second, 1.6) },
    tears: { opacity: 1 - rise(fall, 0.7, 1), y: 4 + 26 * fall },
    armLeft: { turn: 10 + 6 * sob },
    armRight: { turn: -10 - 6 * sob },
    earLeft: { turn: -14 },
    earRight: { turn: 14 },
  }
}

/** Its own small cloud rains on it. */
const mope: PoseAt = (second) => {
  const sigh = wave(second, 3.2)
  const fall = (second % 0.8) / 0.8
  return {
    ...sad,
    eyes: { scaleY: 0.72 - 0.62 * bump(second, 1.7, 1.95) },
    body: { scaleY: 0.96 + 0.012 * sigh },
    head: { y: 5 - sigh, turn: -5 },
    armLeft: { turn: -6 },
    armRight: { turn: 6 },
    earLeft: { turn: -18 },
    earRight: { turn: 18 },
    gloom: { opacity: 1, scaleX: 0.9, scaleY: 0.9, x: 5 * wave(second, 3.2) },
    rain: { opacity: bump(fall, 0, 1), y: 12 * fall },
  }
}

/** A paw rubs the empty belly. */
const hungry: PoseAt = (second) => {
  const rub = wave(second, 0.8)
  return {
    ...sad,
    eyes: { scaleY: 0.85 - 0.75 * bump(second, 1.8, 2) },
    body: { scaleY: 0.98 },
    head: { y: 3, turn: 4 + wave(second, 3.2) },
    armLeft: { turn: -52 + 9 * rub, y: 6 },
    armRight: { turn: 4 },
    earLeft: { turn: -10 },
    earRight: { turn: 10 },
  }
}

/** It sees food before it, and its mouth waters. */
const dream: PoseAt = (second) => ({
  ...hungry(second),
  brows: { opacity: 0 },
  frown: { opacity: 0 },
  mouth: { opacity: 1, scaleX: 0.8, scaleY: 0.6 + 0.12 * wave(second, 0.8) },
  head: { x: -5, turn: 7 },
  eyes: { y: -2 },
  dream: { opacity: 1, y: 4 * wave(second, 1.6) },
})

/** Bite by bite; the crumbs fly. */
const eat =
  (food: 'cookie' | 'burger'): PoseAt =>
  (second) => {
    const arrival = rise(second, 0, 0.5)
    const bites = Math.floor(Math.max(0, second - 0.7) / 0.6)
    const chewing = second > 0.7 && second < 3.1 ? Math.abs(wave(second - 0.7, 0.6)) : 0
    const rest = bites > 3 ? 0 : 1 - 0.24 * bites
    const isDone = second > 2.9
    return {
      ...(isDone || chewing < 0.5 ? glad : {}),
      ...openMouth,
      mouth: { opacity: 1, scaleY: 0.35 + 0.75 * chewing },
      [food]: {
        opacity: isDone ? 0 : arrival,
        y: -14 - 4 * bites + 46 * (1 - arrival),
        scaleX: rest,
        scaleY: rest,
      },
      crumbs: { opacity: chewing, y: 22 * (((second - 0.7) / 0.6) % 1) },
      cheeks: { scaleY: 1 + 0.25 * chewing },
      head: { y: 2 * chewing },
      armLeft: { turn: -128 * arrival + 128 * rise(second, 2.9, 3.4), scaleY: 0.92 },
      armRight: { turn: 128 * arrival - 128 * rise(second, 2.9, 3.4), scaleY: 0.92 },
      hearts: { opacity: bump(second, 2.8, 4), y: -14 * (second - 2.8) },
    }
  }

/** It pats its full belly. */
const full: PoseAt = (second) => {
  const pat = Math.abs(wave(second, 0.8))
  return {
    ...glad,
    body: { scaleX: 1.04 + 0.012 * pat },
    head: { turn: 3 * wave(second, 1.6) },
    armLeft: { turn: -44 + 14 * pat },
    armRight: { turn: 44 - 14 * pat },
    hearts: { opacity: bump(second, 0.2, 2.4), y: -12 * second },
  }
}

/** A toy car drives around its feet. */
const playCar: PoseAt = (second) => {
  const side = wave(second, 3.2)
  const isGoingRight = Math.cos((second / 3.2) * 2 * Math.PI) > 0
  return {
    ...openMouth,
    car: { opacity: 1, x: 48 * side, y: 10, scaleX: isGoingRight ? 0.9 : -0.9, scaleY: 0.9 },
    head: { turn: 7 * side, y: 2 },
    eyes: { x: 3 * side, y: 3 },
    armLeft: { turn: 20 + 12 * wave(second, 0.8) },
    armRight: { turn: -20 - 12 * wave(second, 0.8) },
  }
}

const playWindmill: PoseAt = (second) => ({
  ...openMouth,
  windmill: { opacity: 1, turn: 8 + 5 * wave(second, 1.6) },
  vanes: { turn: 225 * second },
  armRight: { turn: -58 + 5 * wave(second, 1.6) },
  armLeft: { turn: 10 + 8 * wave(second, 1.6) },
  head: { turn: 5 + 2 * wave(second, 1.6) },
  eyes: { x: 2, y: -1 },
})

const going = (poseAt: PoseAt, seconds: number, stillAt = seconds / 4): Movement<BearPart> => ({
  seconds,
  poseAt,
  stillAt,
})

/** Into a mood, and out of it: the figure glides from one pose to the next by itself. */
const into = (poseAt: PoseAt) => going(poseAt, 0.8)
const outOf = () => going(stand, 0.8)

export const bearMovements: Record<BearAnimation, Movement<BearPart>> = {
  daiji: going(stand, 4),
  'a-happy-dianzhan': going(tiptoe, 2.4),
  'a-happy-tiao': going(jump, 2.4, 0.42),
  'a-happy-yaohuang-chixu': going(sway, 3.2),
  'b-unhappy-cry-on': into(cry),
  'b-unhappy-cry-chixu': going(cry, 3.2),
  'b-unhappy-cry-off': outOf(),
  'b-unhappy-emo-on': into(mope),
  'b-unhappy-emo-chixu': going(mope, 3.2),
  'b-unhappy-emo-off': outOf(),
  'c-hungry-a': going(hungry, 3.2),
  'c-hungry-b': going(dream, 3.2),
  'c-hungry-b-on': into(dream),
  'c-hungry-b-chixu': going(dream, 3.2),
  'c-hungry-b-off': outOf(),
  'd-hungry-chixu': going(hungry, 3.2),
  'd-hungry-cry': going(cry, 3.2),
  'd-hungry-cry-on': into(cry),
  'd-hungry-cry-off': outOf(),
  'food-finnish': going(full, 2.4),
  'gift-food-ck': going(eat('cookie'), 4, 1.5),
  'gift-food-hb': going(eat('burger'), 4, 1.5),
  'gift-toy-car': going(playCar, 3.2),
  'gift-toy-car-on': into(playCar),
  'gift-toy-car-chixu': going(playCar, 3.2),
  'gift-toy-car-off': outOf(),
  'gift-toy-windmill': going(playWindmill, 3.2),
  'gift-toy-windmill-on': into(playWindmill),
  'gift-toy-windmill-chixu': going(playWindmill, 3.2),
  'gift-toy-windmill-off': outOf(),
}
