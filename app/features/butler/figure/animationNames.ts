import { enumeration, type MemberOf } from '../../../../shared/enumeration'

/** What the server may ask the figures to do. */
export const eggAnimations = [
  'egg-huxi',
  'egg-tiaodong',
  'egg-yao',
  'egg-lingyang',
  'egg-poke',
  'egg-liewen',
] as const
export type EggAnimation = (typeof eggAnimations)[number]

export const bearAnimations = [
  'a-happy-dianzhan',
  'a-happy-tiao',
  'a-happy-yaohuang-chixu',
  'b-unhappy-cry-chixu',
  'b-unhappy-cry-off',
  'b-unhappy-cry-on',
  'b-unhappy-emo-chixu',
  'b-unhappy-emo-off',
  'b-unhappy-emo-on',
  'c-hungry-a',
  'c-hungry-b',
  'c-hungry-b-chixu',
  'c-hungry-b-off',
  'c-hungry-b-on',
  'd-hungry-chixu',
  'd-hungry-cry',
  'd-hungry-cry-off',
  'd-hungry-cry-on',
  'daiji',
  'food-finnish',
  'gift-food-ck',
  'gift-food-hb',
  'gift-toy-car',
  'gift-toy-car-chixu',
  'gift-toy-car-off',
  'gift-toy-car-on',
  'gift-toy-windmill',
  'gift-toy-windmill-chixu',
  'gift-toy-windmill-off',
  'gift-toy-windmill-on',
] as const
export type BearAnimation = (typeof bearAnimations)[number]

/** What the egg does on its own page. */
export const ButlerEggPag = enumeration('ButlerEggPag', {
  huxi: { file: 'egg-huxi', width: 692, height: 1486, isLoop: true, folder: 'egg' },
  poke: { file: 'egg-poke', width: 692, height: 1486, isLoop: false, folder: 'egg' },
})
export type ButlerEggPag = MemberOf<typeof ButlerEggPag>

export const butlerEggPagOf = (name: string): ButlerEggPag | null =>
  ButlerEggPag.members.find(({ file }) => file === name) ?? null

/** By how much it is drawn smaller. */
export const ButlerEggPagScale = enumeration('ButlerEggPagScale', { scale45: { factor: 4.5 } })
