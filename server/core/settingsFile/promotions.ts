import { z } from 'zod'

/** As the app reads a bill; what is missing is empty. */
const bill = z.record(z.string(), z.json())

const line = z
  .strictObject({
    /** Words, or the address of a picture. */
    content: z.string(),
    /** seconds that it waits for after the one before */
    duration: z.int().min(0),
    type: z.enum(['text', 'image', 'flow']),
    flow: bill,
  })
  .partial()

/** Scripts of chats and comments by their numbers: the app plays them, to be filmed. */
export const promotions = z.record(
  z.string(),
  z.strictObject({
    name: z.string().default(''),
    type: z.enum(['chat', 'comment']),
    /** The day whose bills are commented. */
    flow: z
      .strictObject({ date: z.string(), list: z.array(bill) })
      .partial()
      .loose()
      .optional(),
    /** Plays by itself. */
    pre_msg: z.array(line).default([]),
    /** What follows when exactly that is typed. */
    msg: z
      .array(z.strictObject({ input: line, reply: z.array(line) }))
      .nullable()
      .default(null),
  }),
)

const lunch = {
  id: 1,
  amount: 2500,
  amount_type: '餐饮',
  flow_type: 'expense',
  remark: '午饭',
  datetime: '2027-01-02',
  flow_time: '2027-01-02 12:10',
}
const milkTea = { ...lunch, id: 2, amount: 3600, remark: '两杯奶茶', flow_time: '2027-01-02 15:30' }

export const shippedPromotions: z.infer<typeof promotions> = {
  1: {
    name: '周末的账单',
    type: 'chat',
    pre_msg: [
      { type: 'text', content: '周末好呀～\\n今天花了什么，说一声我就记好。', duration: 1 },
      { type: 'image', content: '/icons/camping.svg', duration: 2 },
    ],
    msg: [
      {
        input: { content: '午饭25' },
        reply: [
          { type: 'text', content: '记好啦，辛苦啦～', duration: 1 },
          { type: 'flow', flow: lunch, duration: 1 },
        ],
      },
      {
        input: { content: '这个月花多了吗？' },
        reply: [{ type: 'text', content: '比上个月少花了120元，给你们点个赞！', duration: 2 }],
      },
    ],
  },
  2: {
    name: '奶茶的评论',
    type: 'comment',
    flow: { date: '2027-01-02', expense: 6100, list: [lunch, milkTea] },
    pre_msg: [
      { type: 'text', content: '又喝奶茶！', duration: 1 },
      { type: 'text', content: '下次记得叫上我～', duration: 2 },
    ],
    msg: [
      { input: { content: '有一杯是给你的' }, reply: [{ type: 'text', content: '那没事了！', duration: 2 }] },
    ],
  },
  3: { name: '还没写好', type: 'chat', pre_msg: [], msg: null },
}
