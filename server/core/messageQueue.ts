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
import { bookOf } from './book'
import type { Database } from './database'

const biz = 'fenmo'

/**
 * The broker of the message queue, reached as a WebSocket. People follow what is meant for them and for their pair,
 * and nothing else. The returned function closes it.
 */
export async function openMessageQueue(services: Services): Promise<() => void> {
  const { db, keys, connections, sockets, log } = services
  const users = new WeakMap<Client, number>()
  const userOf = (client: Client | null) => (client && users.get(client)) ?? 0

  const broker = new Aedes({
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
      const userId = userOf(client)
      const isAllowed = await answered(isOwnTopic(db, userId, subscription.topic))
      if (!isAllowed) logRefusal(userId, 'follow', subscription.topic)
      done(null, isAllowed ? subscription : null)
    },
    async authorizePublish(client, packet, done) {
      const userId = userOf(client)
      if (!(await answered(mayPublish(db, userId, packet)))) {
        logRefusal(userId, 'publish on', packet.topic)
        // An error would close the connection, and the app would send the message again through the next one.
        Object.assign(packet, { topic: 'nobody', payload: '', retain: false })
      }
      done()
    },
  })

  /** The broker waits for ever when an answer fails. */
  function answered(isAllowed: Promise<boolean>): Promise<boolean> {
    return isAllowed.catch((error) => {
      log(`message queue: ${error}`)
      return false
    })
  }

  function logRefusal(userId: number, what: string, topic: string): void {
    log(`message queue: user ${userId} may not ${what} ${JSON.stringify(topic.slice(0, 100))}`)
  }

  async function signIn(client: Client, username = '', token = ''): Promise<boolean> {
    const user = await userOfToken(services, token)
    if (!user || username !== mqUserName(biz, user.id)) return false
    users.set(client, user.id)
    const end = () => client.close()
    const leave = await connections.add({
      userId: user.id,
      tokenHash: keys.hash(token),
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
  sockets.on('/mqtt', (socket) => broker.handle(createWebSocketStream(socket)))
  return () => broker.close()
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
  if (!isUnbindNotice(text)) return false
  const partners = [(await bookOf(db, userId)).partner?.id, await lastPartnerOf(db, userId)]
  return partners.some((partner) => partner && topic === userMqTopic(partner))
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
