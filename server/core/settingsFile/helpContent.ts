import { z } from 'zod'

const needed = z.string().min(1)
const sort = z.int().default(0)

const areNamedOnce = (names: string[]) => new Set(names).size === names.length

/**
 * The frequent questions, in groups. A link is a web address, a page of the web site ("/tumo_app/…") or a route of the
 * app; without an order of their own they stay in that of the list.
 */
export const questionGroups = z
  .array(
    z.strictObject({
      name: needed,
      sort,
      questions: z.array(
        z.strictObject({
          title: needed,
          link: needed,
          version: z.string().default(''),
          sort,
          active: z.boolean().default(true),
        }),
      ),
    }),
  )
  .refine((groups) => areNamedOnce(groups.map(({ name }) => name)), 'each group once')

/** What a fault can be about. */
export const feedbackCategories = z.array(needed).refine(areNamedOnce, 'each category once')

/** One of the site's own answers. */
const answer = (title: string, name: string) => ({
  title,
  link: `/tumo_app/index.html?mxredirect=/help/${name}`,
})

export const shippedQuestions = questionGroups.parse([
  {
    name: '搭子',
    questions: [
      answer('怎么和搭子匹配？', 'match'),
      answer('匹配不成功怎么办？', 'no-match'),
      answer('解除匹配后账单还在吗？', 'unmatch'),
      answer('可以一个人记账吗？', 'alone'),
    ],
  },
  {
    name: '账单和攒钱',
    questions: [
      answer('账单不见了怎么办？', 'missing-bill'),
      answer('同一笔账单有两条？', 'double-bill'),
      answer('怎么导入别处的账单？', 'import'),
      answer('怎么导出账单？', 'export'),
      answer('小金库的钱在哪里？', 'vault'),
    ],
  },
  {
    name: '小管家',
    questions: [answer('怎么让小管家帮我记账？', 'butler'), answer('小管家记错了怎么办？', 'butler-mistake')],
  },
  {
    name: '手机和账号',
    questions: [
      answer('收不到通知怎么办？', 'notifications'),
      answer('换手机后账单还在吗？', 'new-phone'),
      { title: '在哪里改昵称、头像和其他设置？', link: '/home?tab=4' },
      { title: '没有找到答案，我要反馈问题', link: '/sop_home/sop_bug' },
      { title: '我有想法，想和你们聊聊', link: '/mine/feedback' },
    ],
  },
])

export const shippedFeedbackCategories = feedbackCategories.parse([
  '登录与匹配',
  '账单',
  '报表与预算',
  '攒钱与心愿',
  '小管家与小助手',
  '通知提醒',
  '导入导出',
  '其他',
])
