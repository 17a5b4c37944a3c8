import { z } from 'zod'
import { haveOwnIds } from './haveOwnIds'

/** What people watch videos for, besides the cash pool. */
export const rewardTasks = z
  .array(
    z.strictObject({
      id: z.int().positive(),
      title: z.string().min(1),
      videosPerDay: z.int().positive(),
      /** For each video: cents of cash, or hundredths of a coin. */
      kind: z.enum(['cash', 'coins']),
      amount: z.int().positive(),
      /** On the button that takes the reward. */
      tag: z.string().default(''),
    }),
  )
  .refine(haveOwnIds, 'each id once')

export const shippedRewardTasks: z.infer<typeof rewardTasks> = [
  { id: 1, title: '看视频领金币', videosPerDay: 2, kind: 'coins', amount: 500, tag: '' },
  { id: 2, title: '看视频领现金', videosPerDay: 1, kind: 'cash', amount: 5, tag: '每日一次' },
]
