import { z } from 'zod'
import { longestDescription, SopFileType, SubmitType } from '../../../shared/records/feedback'
import type { Api, Call } from '../../core/Api'
import { longestAddress } from '../../core/addresses'
import { countAttempt } from '../../core/attempts'
import { now } from '../../core/moments'
import { Refusal } from '../../core/Refusal'
import { hideAttachments } from './hideAttachments'
import { business, countUnreadReplies, feedbackOf, markRepliesRead, shownFeedback } from './store'

const mostAttachments = 9

const namesOf = <Name extends string>(members: readonly { name: Name }[]) => members.map(({ name }) => name)
const biz = z.literal(business, '未知的业务')
const text = (longest: number) => z.string().max(longest, '文字过长')
const shortText = text(200).default('')

const submission = z.object({
  biz,
  user_id: z.string(),
  desc: text(longestDescription).min(1, '请输入描述'),
  feedback_type: z.enum(namesOf(SubmitType.members), '未知的反馈类型'),
  resources: z
    .array(z.object({ url: z.string().max(longestAddress), type: z.enum(namesOf(SopFileType.members)) }))
    .max(mostAttachments, `最多上传${mostAttachments}个文件`)
    .default([]),
  date: shortText,
  category: shortText,
  version: shortText,
  mobile: shortText,
})

const inOrder = <Item extends { sort: number }>(items: Item[]) => items.toSorted((a, b) => a.sort - b.sort)

function checkBusiness({ param }: Pick<Call<unknown, unknown>, 'param'>): void {
  if (param('biz') !== business) throw new Refusal('未知的业务')
}

/** What somebody writes is only for that person and for the makers. */
function checkUser(userId: string, caller: { id: number }): void {
  if (userId !== String(caller.id)) throw new Refusal('只能使用自己的账号反馈', 403)
}

/** Questions with their answers, and what people report to the makers. */
export function feedbackRoutes(api: Api): void {
  const { db, settingsFile, site, log } = api.services
  hideAttachments(api.services).catch((error) => log(`attachments of reports can be guessed: ${error}`))

  api.on('GET', '/feedback/question', { query: z.object({ biz }) }, async () => ({
    list: inOrder(settingsFile.read().questions).map(({ questions, name, sort }, index) => ({
      id: index + 1,
      biz: business,
      name,
      sort,
      questions: inOrder(questions.filter(({ active }) => active)).map((question, place) => ({
        ...question,
        id: place + 1,
        biz: business,
        link: question.link.startsWith('/tumo_app/') ? site.url + question.link : question.link,
      })),
    })),
  }))

  api.on('GET', '/bug/:biz/category', {}, async (call) => {
    checkBusiness(call)
    return settingsFile.read().feedbackCategories.map((name) => ({ biz: business, name }))
  })

  api.on('POST', '/bug/submit', { body: submission }, async (call) => {
    const { caller, body, stored } = call
    checkUser(body.user_id, caller)
    const attachments = body.resources
      .map(({ url, type }) => ({ url: stored(url), type }))
      .filter(({ url }) => url.startsWith('/files/'))
    const sent = {
      kind: body.feedback_type,
      description: body.desc,
      category: body.category,
      happened_at: body.date,
      attachments: JSON.stringify(attachments),
      app_version: body.version,
      phone: body.mobile,
    }
    await api.once<number>(call, async (change, _tell, made) => {
      const corrected = await change
        .updateTable('feedback')
        .set(sent)
        .where('id', '=', made ?? 0)
        .where('user_id', '=', caller.id)
        .returning('id')
        .executeTakeFirst()
      if (corrected) return corrected.id
      const tooOften = new Refusal('今天已经反馈很多次啦，请明天再来~')
      await countAttempt(change, 'feedback', String(caller.id), tooOften)
      const { id } = await change
        .insertInto('feedback')
        .values({ ...sent, user_id: caller.id, created_at: now() })
        .returning('id')
        .executeTakeFirstOrThrow()
      return id
    })
    return null
  })

  const ofUser = '/bug/:biz/:user{[^/]*}'

  api.on('GET', `${ofUser}/record`, {}, async (call) => {
    const { caller, param, origin } = call
    checkBusiness(call)
    checkUser(param('user'), caller)
    return api.change(async (change, tell) => {
      const sent = await feedbackOf(change, caller.id)
      await markRepliesRead(change, tell, caller.id)
      return sent.map((feedback) => shownFeedback(feedback, origin))
    })
  })

  api.on('GET', `${ofUser}/reply/remind`, {}, async (call) => {
    const { caller, param } = call
    checkBusiness(call)
    checkUser(param('user'), caller)
    return countUnreadReplies(db, caller.id)
  })
}
