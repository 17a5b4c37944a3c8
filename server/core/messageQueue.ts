import type { IncomingMessage } from 'node:http'
import { Aedes, type Client, type PublishPacket } from 'aedes'
import { createWebSocketStream } from 'ws'
import {
  isUnbindNotice,
  mqLogTopic,
  mqPairTopic,
  mqUserName,
  userMqTopic,
} from '../../shared/records/queueMessage'
import { type Services, userOfToken } from './Api'
import { callerOf, withNeighbours } from './addressOf'
import { hasAttemptsLeft, recordAttempt } from './attempts'
import { bookOf } from './book'
import type { Database } from './database'
import { inRound } from './rounds'
import { Turns } from './Turns'

const biz = 'fenmo'

/** Of one connection; an app that is out of date may ask in vain now and then. */
const mostRefusals = 10

/** Bytes of a packet: apps send a token, a topic or a notice. The library would take in hundreds of megabytes, from anybody. */
const longestPacket = 4096
/** Of them within ms. */
const [mostPackets, within] = [200, 10_000]
/** Bytes that wait for the library, which goes through all of them at once. */
const mostWaiting = 4096
/** Messages of which the sender never says that they have come whole are kept until the connection ends. Apps send none. */
const mostHalfSent = 10
/** Bytes that somebody may leave unread. The library has all others wait until they are read, or for `patience` (ms). */
const mostUnread = 64 * 1024
const patience = 1
/** Characters; the partner's phone keeps the id of each. */
const longestNotice = 200

/**
 * The broker of the message queue, reached as a WebSocket. People follow what is meant for them and for their pair,
 * and nothing else. The returned function closes it.
 */
export async function openMessageQueue(services: Services): Promise<() => void> {
  const { db, keys, connections, sockets, log } = services
  const users = new WeakMap<Client, { id: number; refusals: number }>()
  /** What an app sends in one go comes at once. */
  const turns = new Turns({ waiting: 20 })

  const broker = new Aedes({
    drainTimeout: patience,
    maxInflightInbound: mostHalfSent,
    preConnect(_client, packet, done) {
      // Whoever knows the id of somebody else's connection neither ends it nor gets what has waited for it.
      packet.clientId = `${packet.username} ${packet.clientId}`
      packet.clean = true
      done(null, true)
    },
    authenticate(client, username, password, done) {
      signIn(client, username, password?.toString()).then(
        (isKnown) => (isKnown ? done(null, true) : done(refusal('wrong user name or token', 4), false)),
        (error) => {
          log(`message queue: ${error}`)
          done(refusal('out of order', 3), false)
        },
      )
    },
    async authorizeSubscribe(client, subscription, done) {
      const { topic } = subscription
      const isAllowed = await mayDo(client, 'follow', topic, (userId) => isOwnTopic(db, userId, topic))
      done(null, isAllowed ? subscription : null)
    },
    async authorizePublish(client, packet, done) {
      const isAllowed = await mayDo(client, 'publish on', packet.topic, (userId) =>
        mayPublish(db, userId, packet),
      )
      // An error would close the connection, and the app would send the message again through the next one.
      if (!isAllowed) Object.assign(packet, { topic: 'nobody', payload: '', retain: false })
      done()
    },
  })

  /** Whoever goes on asking for what isn't allowed, or for too much at once, is cut off. */
  async function mayDo(
    client: Client | null,
    what: string,
    topic: string,
    isAllowed: (userId: number) => Promise<boolean>,
  ): Promise<boolean> {
    const user = client && users.get(client)
    if (!user || client.closed) return false
    // The broker waits for ever when an answer fails.
    const answer = await turns
      .take(user.id, () => isAllowed(user.id))
      .catch((error) => {
        if (!client.closed) log(`message queue: ${error}`)
        return false
      })
    if (answer || client.closed) return answer
    log(`message queue: user ${user.id} may not ${what} ${JSON.stringify(topic.slice(0, 100))}`)
    user.refusals += 1
    if (user.refusals >= mostRefusals) client.close()
    return false
  }

  async function signIn(client: Client, username = '', token = ''): Promise<boolean> {
    const user = await userOfToken(services, token)
    if (!user || username !== mqUserName(biz, user.id)) return false
    users.set(client, { id: user.id, refusals: 0 })
    const end = () => client.close()
    const leave = await connections.add({
      userId: user.id,
      tokenHash: keys.hash(token),
      socket: (client.req as IncomingMessage).socket,
      sendNew: logRequests(user.id),
      fail(error) {
        log(`the message queue of user ${user.id} ends: ${error}`)
        end()
      },
      end,
      signOut: end,
    })
    if (client.closed) leave()
    else client.conn.once('close', leave)
    return true
  }

  /**
   * Keeps on the user's log topic why logs are wanted, and nothing once they have come. Each new connection tells it
   * again: a phone takes the text away before its logs are here.
   */
  function logRequests(userId: number): () => Promise<void> {
    let told: number | null = null
    return async () => {
      const { id, reason } = (await openLogRequest(db, userId)) ?? { id: 0, reason: '' }
      if (id === told) return
      told = id
      await publish(mqLogTopic(userId), reason)
    }
  }

  function publish(topic: string, payload: string): Promise<void> {
    const packet: PublishPacket = { cmd: 'publish', topic, payload, qos: 1, retain: true, dup: false }
    return new Promise((done, fail) => broker.publish(packet, (error) => (error ? fail(error) : done())))
  }

  await broker.listen()
  sockets.on('/mqtt', (socket, request) => {
    const areUsual = packetWatch()
    const network = withNeighbours(callerOf(request, services.network.isBehindProxy))
    let pieces: Buffer[] = []
    const pass = () => {
      if (pieces.length > 0) stream.push(Buffer.concat(pieces))
      pieces = []
    }
    // The last words come before the end of the stream.
    socket.once('close', pass)
    const room = { readableHighWaterMark: mostWaiting, writableHighWaterMark: mostUnread }
    const stream = createWebSocketStream(socket, room)
    // Whatever somebody sends over dozens of connections waits for its turn, and no more is read until then.
    socket.removeAllListeners('message').on('message', (piece: Buffer) => {
      if (!areUsual(piece)) return socket.terminate()
      socket.pause()
      pieces.push(piece)
      if (pieces.length > 1) return
      const person = users.get(client)?.id
      inRound({ person: person ?? network, network, isStranger: !person, kind: 'message queue', goOn: pass })
    })
    const client = broker.handle(stream, request)
  })
  return () => broker.close()
}

/**
 * Follows the packets in the messages of a connection: false once one is too long, or there are too many. Behind its
 * first byte each tells its length, 7 bits in a byte, the lowest ones first; one that isn't the last has the eighth bit.
 */
function packetWatch(): (piece: Buffer) => boolean {
  let isLengthNext = false
  let [length, worth, left] = [0, 1, 0]
  let [packets, since] = [0, Date.now()]
  return (piece) => {
    if (Date.now() > since + within) [packets, since] = [0, Date.now()]
    for (let at = 0; at < piece.length; at += 1) {
      const byte = piece[at] ?? 0
      if (left > 0) {
        const passed = Math.min(left, piece.length - at)
        left -= passed
        at += passed - 1
      } else if (isLengthNext) {
        length += (byte & 127) * worth
        worth *= 128
        if (length > longestPacket || worth > longestPacket * 128) return false
        isLengthNext = byte > 127
        if (!isLengthNext) left = length
      } else {
        packets += 1
        ;[isLengthNext, length, worth] = [true, 0, 1]
      }
    }
    return packets <= mostPackets
  }
}

function refusal(message: string, returnCode: number) {
  return Object.assign(new Error(message), { returnCode })
}

async function isOwnTopic(db: Database, userId: number, topic: string): Promise<boolean> {
  if (topic === userMqTopic(userId) || topic === mqLogTopic(userId)) return true
  const { pair } = await bookOf(db, userId)
  return pair !== null && topic === mqPairTopic(pair.id)
}

/** The empty text takes away what was read. The notice of an end goes out when the pairing is over already. */
async function mayPublish(db: Database, userId: number, { topic, payload }: PublishPacket): Promise<boolean> {
  const text = payload.toString()
  if (text === '') return isOwnTopic(db, userId, topic)
  if (text.length > longestNotice || !isUnbindNotice(text)) return false
  const partners = [(await bookOf(db, userId)).partner?.id, await lastPartnerOf(db, userId)]
  if (!partners.some((partner) => partner && topic === userMqTopic(partner))) return false
  const hasEndsLeft = await hasAttemptsLeft(db, 'unbind-notice', String(userId))
  if (hasEndsLeft) await recordAttempt(db, 'unbind-notice', String(userId))
  return hasEndsLeft
}

async function lastPartnerOf(db: Database, userId: number): Promise<number | undefined> {
  const row = await db
    .selectFrom('pair_member as own')
    .innerJoin('pair_member as other', 'other.pair_id', 'own.pair_id')
    .select('other.user_id')
    .where('own.user_id', '=', userId)
    .where('own.ended_at', 'is not', null)
    .where('other.user_id', '!=', userId)
    .orderBy('own.ended_at', 'desc')
    .orderBy('own.pair_id', 'desc')
    .limit(1)
    .executeTakeFirst()
  return row?.user_id
}

/** It stays open until the logs have come, so that a phone that is off gets it at its next start. */
function openLogRequest(db: Database, userId: number) {
  return db
    .selectFrom('log_request')
    .select(['id', 'reason'])
    .where('user_id', '=', userId)
    .where('answered_at', 'is', null)
    .orderBy('id', 'desc')
    .executeTakeFirst()
}
