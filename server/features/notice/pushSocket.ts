import type { Duplex } from 'node:stream'
import type { WebSocket } from 'ws'
import { type SentPush, signedOutCode } from '../../../shared/records/push'
import { type Api, type Services, userOfToken } from '../../core/Api'
import { pushKeptFor } from './push'

const signInWithin = 10_000

/**
 * A phone's own connection, which lasts while the app is closed. Its first message is the login token, each other one
 * the id of a push that it has got. Whatever else it sends ends it.
 */
export function pushSocket({ services }: Api): void {
  services.sockets.on('/push', (socket, request) => {
    const patience = setTimeout(() => socket.close(), signInWithin)
    socket.once('close', () => clearTimeout(patience))
    socket.once('message', (token) => {
      clearTimeout(patience)
      begin(services, socket, request.socket, String(token)).catch((error) => {
        services.log(`push: ${error}`)
        socket.close()
      })
    })
  })
}

async function begin(
  services: Services,
  socket: WebSocket,
  connection: Duplex,
  token: string,
): Promise<void> {
  const { db, keys, connections } = services
  const signOut = () => socket.close(signedOutCode)
  const user = await userOfToken(services, token)
  if (!user) return signOut()

  const pushes = db.selectFrom('push').selectAll().where('user_id', '=', user.id)
  const fail = (error: unknown) => {
    services.log(`the push connection of user ${user.id} ends: ${error}`)
    socket.close()
  }
  const unconfirmed = new Set<number>()
  socket.on('message', (text) => {
    const id = Number(text)
    if (!unconfirmed.delete(id)) return socket.terminate()
    db.deleteFrom('push').where('id', '=', id).execute().catch(fail)
  })
  let last = 0
  const leave = await connections.add({
    userId: user.id,
    tokenHash: keys.hash(token),
    socket: connection,
    async sendNew() {
      const waiting = pushes.where('id', '>', last).where('at', '>=', Date.now() - pushKeptFor)
      for (const { id, at, content } of await waiting.orderBy('id').execute()) {
        socket.send(JSON.stringify({ ...JSON.parse(content), id, at } satisfies SentPush))
        unconfirmed.add(id)
        last = id
      }
    },
    fail,
    end: () => socket.close(),
    signOut,
  })
  if (socket.readyState === socket.OPEN) socket.once('close', leave)
  else leave()
}
