import { z } from 'zod'
import { haveOwnIds } from './haveOwnIds'

const number = (value: number) => z.number().min(0).default(value)
const text = z.string().min(1)
const id = z.int().positive()

/** The first one is what a butler begins with. Pictures are files of the folder "icons". */
const personalities = z
  .array(z.strictObject({ id, name: text, description: text, picture: text }))
  .min(1)
  .refine(haveOwnIds, 'each id once')
  .default([
    {
      id: 1,
      name: '暖心管家',
      description:
        '温柔又细心，把你们的每一笔都放在心上。花多了会轻轻提醒，攒下了会第一个夸你，晚安前还要问一句今天累不累。',
      picture: 'butler/warm.svg',
    },
    {
      id: 2,
      name: '元气宝宝',
      description:
        '永远活力满满，看到记账就想转圈圈！说话爱带感叹号，最喜欢给你们加油打气，攒一块钱也要放烟花！',
      picture: 'butler/lively.svg',
    },
    {
      id: 3,
      name: '毒舌损友',
      description:
        '嘴上不饶人，心里全是你们。奶茶喝多了要被念叨，乱买东西会被吐槽，可真遇到难处，它永远第一个站出来。',
      picture: 'butler/cheeky.svg',
    },
    {
      id: 4,
      name: '理财军师',
      description:
        '冷静、讲道理，句句离不开数字。一笔一笔记得清清楚楚，有话直说，从不说空话，也从不带语气词。',
      picture: 'butler/clever.svg',
    },
    {
      id: 5,
      name: '佛系懒熊',
      description: '慢悠悠的，觉得花了就花了，开心最重要。说话不超过两句，但总能让着急的人慢慢平静下来。',
      picture: 'butler/calm.svg',
    },
  ])

const relationships = z
  .array(z.strictObject({ id, name: text, description: text }))
  .min(1)
  .refine(haveOwnIds, 'each id once')
  .default([
    { id: 1, name: '管家', description: '认真打理你们的小账本' },
    { id: 2, name: '好朋友', description: '什么都可以跟它说' },
    { id: 3, name: '家人', description: '陪你们一起长大' },
  ])

/** What two people do for their butler each day. */
const tasks = z.strictObject({
  /** What a video brings: points of a meter, or so many hours less in the egg. */
  videoPoints: number(10),
  videoHours: number(2),
  /** So many bills count as one task. */
  bills: z.int().positive().default(3),
  billsPoints: number(20),
  billsHours: number(4),
})

/** Mood and satiety, from 0 to 100. */
const meters = z.strictObject({
  start: z.number().min(0).max(100).default(60),
  sinkPerHour: number(1),
  /** Below it the butler is sad or hungry. */
  low: number(30),
  /** From it on all is well. */
  high: number(70),
})

export const butlerSettings = z.strictObject({
  incubationHours: number(48),
  meters: meters.prefault({}),
  tasks: tasks.prefault({}),
  personalities,
  relationships,
})
export type ButlerSettings = z.infer<typeof butlerSettings>
