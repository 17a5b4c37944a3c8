import { type Completer, completer } from '../core/completer'
import { getLogger } from '../core/log'

type Method = (argument: never) => unknown

/** What one channel of the phone can do, by method name. */
export type ChannelMethods = Record<string, Method>

/** By name; some phones lack one. */
export type HostChannels = Record<string, ChannelMethods | undefined>

const log = getLogger('Host')

/**
 * The only way to what a phone or an outside company does, but for the network (`network.ts`) and views that the phone
 * draws. The app calls the host with `invoke`; the host calls the app through what the app has set with `handle`. Both
 * ends name a channel and a method.
 */
class HostBridge {
  private readonly hostSide = new Map<string, ChannelMethods>()
  private loadRest: (() => Promise<HostChannels>) | null = null
  private readonly appSide = new Map<string, (method: string, argument: unknown) => unknown>()
  private readonly listening = new Map<string, Completer<void>>()

  /** Host side: plays a channel. */
  provide(channel: string, methods: ChannelMethods): void {
    this.hostSide.set(channel, methods)
  }

  /** Host side: plays all else, also of channels whose first methods are there. Its code comes with the first such call. */
  provideRest(load: () => Promise<HostChannels>): void {
    this.loadRest = load
  }

  /** App side. Not every phone has all channels. */
  async hasChannel(channel: string): Promise<boolean> {
    return Boolean(this.hostSide.get(channel) ?? (await this.loadRest?.())?.[channel])
  }

  /** App side. Fails when the channel or the method doesn't exist, or when the host says so. */
  async invoke<Answer = unknown>(channel: string, method: string, argument?: unknown): Promise<Answer> {
    // Without a rest it fails at once: the log notices so that it is its own channel that is missing.
    const run =
      this.hostSide.get(channel)?.[method] ?? (this.loadRest && (await this.loadRest())[channel]?.[method])
    if (!run) throw missing(`the host has no method "${method}" on the channel "${channel}"`)
    return (await run(argument as never)) as Answer
  }

  /** App side: takes the calls that the host makes on a channel. */
  handle(channel: string, handler: (method: string, argument: unknown) => unknown): void {
    this.appSide.set(channel, handler)
    this.listeningOn(channel).complete()
  }

  /** Host side: until then the app would miss a call. */
  whenAppListens(channel: string): Promise<void> {
    return this.listeningOn(channel).promise
  }

  /** Host side. */
  async call(channel: string, method: string, argument?: unknown): Promise<unknown> {
    const handler = this.appSide.get(channel)
    if (!handler) throw missing(`the app takes no calls on the channel "${channel}"`)
    return handler(method, argument)
  }

  private listeningOn(channel: string): Completer<void> {
    const known = this.listening.get(channel) ?? completer()
    this.listening.set(channel, known)
    return known
  }
}

function missing(message: string): Error {
  log.severe(message)
  return new Error(message)
}

export const host = new HostBridge()
