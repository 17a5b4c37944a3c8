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
