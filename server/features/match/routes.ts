import { z } from 'zod'
import { TMMessageBodyType } from '../../../shared/records/message'
import { fittingNickname } from '../../../shared/records/user'
import type { Api, Call } from '../../core/Api'
import { shownAddress } from '../../core/addresses'
import { withNeighbours } from '../../core/addressOf'
import { countAttempt, hasAttemptsLeft, recordAttempt } from '../../core/attempts'
import { bookOf, hasRealPartner } from '../../core/book'
import type { Database } from '../../core/database'
import { Refusal } from '../../core/Refusal'
import type { User } from '../../core/schema'
import { othersFirst } from '../../core/Turns'
import { lastingNameOf } from '../account/store'
import { countsOf, earlierPairings, earlierPairingsPage } from '../bill/earlierPairings'
import { push } from '../notice/push'
import { notify, notifyAnew } from '../notice/store'
import { bringRestOf } from './bringBills'
import { finishEndsOf, giveAccountsBack } from './giveAccountsBack'
import { weightOfMatch } from './ownThings'
import { bindMascot, createPair, endPair, resumeMascots } from './store'

type Seeker = Pick<Call<unknown, unknown>, 'caller' | 'address'>

const faceOf = ({ avatar, gender, nickname }: User) => ({ avatar, gender, nickname })

/** ms; by then the app has dealt with the end of the pairing. */
const mascotReturnsAfter = 1000

/** The new book is empty, and nobody would look for the way to the bills of the last one. */
async function tellOfEarlierBills(api: Api, user_id: number): Promise<void> {
  const { db } = api.services
  for (const pairing of await earlierPairings(db, user_id)) {
    await othersFirst()
    if ((await countsOf(db, pairing)).total_count === 0) continue
    const butler = await db
      .selectFrom('butler')
      .select('name')
      .where('pair_id', '=', pairing.id)
      .where('name', '<>', '')
      .executeTakeFirst()
    // The partner of a minute may have called it by a whole sentence.
    const stays = butler ? `小管家${fittingNickname(butler.name)}留在那里，你们可以一起再领养一只。` : ''
    const content = `和${pairing.ta.nickname}一起记的账，可以在“历史数据”里带到现在的账本。${stays}`
    const title = '之前的账单都还在'
    const notice = { user_id, kind: 'system' as const, title, content, route: earlierPairingsPage }
    return api.change((change, tell) => notifyAnew(change, tell, notice))
  }
}

export function matchRoutes(api: Api): void {
  const { db, live } = api.services
  const changeBook = (make: Parameters<typeof api.change<void>>[0]) => api.change(make)

  const wrongCode = new Refusal('匹配码不存在，请检查后重试')
  const tooManyMatches = new Refusal('今天匹配的次数太多了，请明天再试')

  /** Others, also behind the same address, may have used up all tries: whoever has mistyped little today is heard all the same. */
  async function requireTries(db: Database, { caller, address }: Seeker): Promise<void> {
    const person = await lastingNameOf(db, caller.id)
    if (!(await hasAttemptsLeft(db, 'wrong-match-code', person)))
      throw new Refusal('匹配码错误次数过多，请10分钟后再试')
    const areOthersFew =
      (!address || (await hasAttemptsLeft(db, 'wrong-match-code-from-address', withNeighbours(address)))) &&
      (await hasAttemptsLeft(db, 'wrong-match-code-of-all', ''))
    const hasTries = areOthersFew || (await hasAttemptsLeft(db, 'few-wrong-match-codes', person))
    if (!hasTries) throw new Refusal('匹配码错误次数过多，请明天再试')
  }

  /** Somebody whom the caller may match with. */
  async function ownerOf(db: Database, code: string, seeker: Seeker): Promise<User> {
    await requireTries(db, seeker)
    const { caller } = seeker
    if (code === caller.match_code) throw new Refusal('不能和自己匹配哦~')
    const owner = await db.selectFrom('user').selectAll().where('match_code', '=', code).executeTakeFirst()
    if (!owner) throw wrongCode
    if (hasRealPartner(await bookOf(db, caller.id))) throw new Refusal('你已经有搭子啦~')
    if (hasRealPartner(await bookOf(db, owner.id))) throw new Refusal('对方已经有搭子啦~')
    return owner
  }

  /** Wrong codes count also where the change that looked one up is undone. */
  async function countWrongCodes<Result>(
    { caller, address }: Seeker,
    lookUp: Promise<Result>,
  ): Promise<Result> {
    return lookUp.catch(async (error) => {
      if (error !== wrongCode) throw error
      const person = await lastingNameOf(db, caller.id)
      for (const kind of ['wrong-match-code', 'few-wrong-match-codes'] as const)
        await recordAttempt(db, kind, person)
      await recordAttempt(db, 'wrong-match-code-of-all', '')
      if (address) await recordAttempt(db, 'wrong-match-code-from-address', withNeighbours(address))
      throw error
    })
  }

  api.on('GET', '/api/match/code', {}, async ({ caller }) => ({ code: caller.match_code }))

  api.on('GET', '/api/user/profile/:code{[0-9]+}', {}, async (call) => {
    const face = faceOf(await countWrongCodes(call, ownerOf(db, call.param('code'), call)))
    return { ...face, avatar: shownAddress(face.avatar, call.origin) }
  })

  const match = z.object({ code: z.string('请输入匹配码').min(1, '请输入匹配码') })
  api.on('POST', '/api/match', { body: match }, async (call) => {
    const { caller, body } = call
    const owner = db.selectFrom('user').select('id').where('match_code', '=', body.code)
    const both = [caller, ...(await owner.execute())].map(({ id }) => id)
    await finishEndsOf(db, changeBook, both)
    let matched: User[] = []
    const matching = api.once(call, async (change, tell) => {
      const partner = await ownerOf(change, body.code, call)
      matched = [caller, partner]
      for (const { id } of matched)
        await countAttempt(change, 'match', String(id), tooManyMatches, await weightOfMatch(change, id))
      await createPair(change, caller.id, partner.id)
      await tell(partner.id, { type: TMMessageBodyType.match, data: { matched: true }, more: faceOf(caller) })
      // Whoever has the code reads the book from now on, also while the other one's app is closed.
      const text = '你们的账本从现在起是共同的'
      await push(change, partner.id, 'match', {
        title: `${caller.nickname}成为了你的搭子`,
        text,
        route: '/home',
      })
      // The caller's own phone too: it may never get this answer.
      await tell(caller.id, { type: TMMessageBodyType.state })
    })
    await countWrongCodes(call, matching)
    await bringRestOf(db, changeBook, [caller.id])
    for (const { id } of matched) await tellOfEarlierBills(api, id)
  })

  const wrongTerm = '体验天数不正确'
  const mascot = z
    .object({ days: z.int(wrongTerm).min(1, wrongTerm).max(30, wrongTerm).default(3) })
    .optional()
  api.on('POST', '/api/match/virtual', { body: mascot }, async (call) => {
    const { id } = call.caller
    const { pair } = await bookOf(db, id)
    await finishEndsOf(db, changeBook, [id])
    await api.once(call, (change) => bindMascot(change, id, call.body?.days ?? 3))
    await bringRestOf(db, changeBook, [id])
    if (!pair) await tellOfEarlierBills(api, id)
  })

  /** The match that the page has shown: the next one may have begun since. */
  const ended = z.object({ match_id: z.coerce.number().optional() })
  api.on('DELETE', '/api/match', { query: ended }, async (call) => {
    const { match_id } = call.query
    /** The mascot is back with them. When the call comes again they know it. */
    let accompanied: number[] = []
    let parted: number[] = [call.caller.id]
    const { pairId } = await api.once<{ pairId: number }>(call, async (change, tell) => {
      const book = await bookOf(change, call.caller.id)
      const { pair, partner } = book
      if (match_id && match_id !== pair?.id) throw new Refusal('你们的匹配已经解除啦~', 404)
      // The mascot may have come back since the other one has ended it.
      if (!pair || !partner || !hasRealPartner(book)) throw new Refusal('你还没有搭子哦~')
      parted = [call.caller.id, partner.id]
      await endPair(change, pair.id)
      await notify(change, tell, {
        user_id: partner.id,
        kind: 'system',
        title: '你们的匹配已解除',
        content: `和${call.caller.nickname}一起记的账都留在“历史数据”里，有了新的搭子就可以带过去。匹配期间新建的定时记账已停止。`,
        route: earlierPairingsPage,
      })
      // The caller's own phone too: it may never get this answer.
      await tell(call.caller.id, { type: TMMessageBodyType.state })
      await tell(partner.id, { type: TMMessageBodyType.match, data: { matched: false } })
      accompanied = await resumeMascots(change, pair.id)
      await change.insertInto('ended_match').values({ pair_id: pair.id }).execute()
      return { pairId: pair.id }
    })
    await giveAccountsBack(changeBook, pairId)
    await bringRestOf(db, changeBook, parted)
    for (const userId of accompanied) {
      live.writeLater(userId, { type: TMMessageBodyType.autoMatch }, mascotReturnsAfter)
      // The former partner has heard of it with the end.
      if (userId === call.caller.id) await tellOfEarlierBills(api, userId)
    }
    return null
  })
}
