import type { ServerResponse } from 'node:http'
import type { Duplex } from 'node:stream'
import { setTimeout as sleep } from 'node:timers/promises'
import type { Context } from 'hono'
import type { ChatLine, ChatRefusal } from '../../../shared/records/chat'
import { type Api, tokenOf } from '../../core/Api'
import { calledAddress, connectionOf } from '../../core/addressOf'
import { nextRound } from '../../core/arrivals'
import type { Database } from '../../core/database'
import { lastWord } from '../../core/LiveMessages'
import { Turns } from '../../core/Turns'
import { type ChatSignIn, chatSignInOf } from './accounts'
import {
  isInGap,
  lastNumber,
  messagesAfter,
  messagesAtOnce,
  readMarksOf,
  readStateOf,
  shownMessages,
} from './store'

const heartbeat = 5000

/** Bytes that may wait for a phone before more is made ready, and ms for which it may let a backlog wait. */
const mostUnread = 100 * 1024
const patience = 60_000
/** ms */
const betweenLooks = 100

/** For whoever has a long backlog, in however many windows. */
const backlogs = new Turns({ waiting: 60 })

interface Start {
  /** The last command message and the last number of the chat that the window has got; none at its first start. */
  after: number | null
  chatAfter: number | null
  origin: string
  socket: Duplex
  answer: ServerResponse
}

/**
 * The one connection of a window to the chat service. It brings command messages, which tell the app about changes,
 * and the chat. Lines of JSON for `fetch`: the token travels in a header, which a browser's own event stream can't
 * send. An empty line now and then shows that the connection lives.
 */
export function chatConnection(api: Api) {
  const { services } = api
  return async (context: Context): Promise<Response> => {
    const numberOf = (name: string) => {
      const text = context.req.query(name)
      return text && Number.isSafeInteger(Number(text)) ? Number(text) : null
    }
    const signIn = await chatSignInOf(services, tokenOf(context))
    const lines =
      typeof signIn === 'string'
        ? farewell(signIn)
        : linesFor(api, signIn, tokenOf(context), {
            after: numberOf('after'),
            chatAfter: numberOf('chatAfter'),
            origin: calledAddress(context, services.network).origin,
            socket: connectionOf(context),
            answer: context.env.outgoing,
          })
    const headers = { 'Content-Type': 'application/x-ndjson', 'Cache-Control': 'no-store, no-transform' }
    return new Response(lines, { headers })
  }
}

/** Before the connection ends for good, the window is made to ask the server, and is signed out there. */
const farewell = (refusal: ChatRefusal) => `${lastWord}\n${lineOf({ refusal })}\n`

const lineOf = (line: ChatLine) => JSON.stringify(line)

function linesFor(
  { services, unread }: Api,
  { user, tokenHash }: ChatSignIn,
  credential: string,
  start: Start,
) {
  const { db, live, log } = services
  const utf8 = new TextEncoder()
  const { answer } = start
  const share = unread.begin(`user ${user.id}`, () => answer.destroy())
  answer.once('close', share.end)
  let isOver = false
  let stopTelling = () => {}
  /** Possible at any moment: a phone may leave before the stream has begun. */
  const close = () => {
    isOver = true
    stopTelling()
  }
  const lines: UnderlyingDefaultSource<Uint8Array> = {
    async start(controller) {
      let counted = 0
      const isBehind = () => {
        const waiting = answer.writableLength - (controller.desiredSize ?? 0)
        share.grow(waiting - counted)
        counted = waiting
        return waiting > mostUnread
      }
      const write = (line: string) => {
        if (isOver) return
        controller.enqueue(utf8.encode(`${line}\n`))
        isBehind()
      }
      const end = () => {
        if (isOver) return
        close()
        controller.close()
      }
      const fail = (error: unknown) => {
        log(`the chat connection of user ${user.id} ends: ${error}`)
        end()
      }
      const signOut = async () => {
        const signIn = await chatSignInOf(services, credential)
        write(farewell(signIn === 'kicked' ? signIn : 'signedOut').trim())
        end()
      }
      const keepsUp = async () => {
        const tooLate = Date.now() + patience
        while (!isOver && isBehind()) {
          if (Date.now() > tooLate) end()
          await sleep(betweenLooks)
        }
        await backlogs.take(user.id, nextRound)
        return !isOver
      }
      const sendNewChat = await chatSender(db, user.id, start, (line) => write(lineOf(line)), keepsUp)
      const stream = {
        isBehind,
        keepsUp,
        userId: user.id,
        tokenHash,
        socket: start.socket,
        write,
        end,
        fail,
        signOut: () => void signOut().catch(fail),
      }
      const leave = await live.open({ ...stream, sendMore: sendNewChat }, start.after)
      const beat = setInterval(() => write(''), heartbeat)
      stopTelling = () => {
        clearInterval(beat)
        leave()
      }
      if (isOver) stopTelling()
    },
    cancel: close,
  }
  return new ReadableStream(lines, new ByteLengthQueuingStrategy({ highWaterMark: 0 }))
}

/** Sends what the window doesn't have of the chat: messages, their changes, and how far both have read. */
async function chatSender(
  db: Database,
  userId: number,
  { chatAfter, origin }: Start,
  write: (line: ChatLine) => void,
  keepsUp: () => Promise<boolean>,
) {
  const newest = await lastNumber(db)
  const isLost = chatAfter !== null && (chatAfter > newest || (await isInGap(db, chatAfter)))
  let last = isLost ? newest : (chatAfter ?? newest)
  let seenMarks: string | undefined
  let sentState = ''
  let isSynced = false
  write({ chatFrom: last, isLost })
  return async () => {
    const reached = await lastNumber(db)
    let isMore = true
    while (isMore) {
      const news = await messagesAfter(db, userId, last)
      if (news.length > 0) {
        // Each may show hundreds of bills or plans, in dozens of windows.
        const messages = await backlogs.take(userId, () => shownMessages(db, userId, news, origin), {
          kind: 'cards of a chat',
        })
        write({ messages, isMissed: (news.at(-1)?.number ?? 0) <= newest })
      }
      last = news.at(-1)?.number ?? last
      isMore = news.length >= messagesAtOnce && (await keepsUp())
    }
    // What isn't for this person, or was cleared, needn't be looked through again.
    last = Math.max(last, reached)
    const marks = await readMarksOf(db, userId)
    if (marks !== seenMarks) {
      const readState = await readStateOf(db, userId)
      if (JSON.stringify(readState) !== sentState) write({ readState })
      sentState = JSON.stringify(readState)
      seenMarks = marks
    }
    if (!isSynced) write({ isSynced: true })
    isSynced = true
  }
}
