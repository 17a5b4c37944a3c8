import { z } from 'zod'
import { longestAddress } from '../../core/addresses'
import { dayQuery, isMoment } from '../../core/dateQueries'

/** Bills of one day. */
export const mostLinked = 1000

export const changedEntry = z.object({
  title: z.string().trim().min(1, '关键词不能为空').max(6, '关键词不超过6个字哦~'),
  content: z.string().max(1000, '不超过1000字哦~').default(''),
  image: z.string().max(longestAddress),
  /** Perhaps of an earlier choice: picture and keyword count. */
  status_id: z.int().default(0),
  flow_ids: z.array(z.int()).max(mostLinked, `最多关联${mostLinked}笔账单哦~`).default([]),
})

export const newEntry = changedEntry.extend({ date: dayQuery.refine(isMoment, '日期不正确') })
