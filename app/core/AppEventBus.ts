import { getLogger } from './log'
import { NewestByKey } from './NewestByKey'
import { single } from './single'

// biome-ignore lint/suspicious/noExplicitAny: a class with any constructor
export type EventClass<Event> = abstract new (...args: any[]) => Event

/** How features tell each other about changes: plain event objects, one class per kind. */
export class AppEventBus {
  private readonly log = getLogger('AppEventBus')
  private readonly subscriptions = new NewestByKey<{ deliver(event: object): void }>()

  fireEvent(event: object): void {
    for (const [, subscription] of this.subscriptions.entries()) {
      queueMicrotask(() => subscription.deliver(event))
    }
  }

  /**
   * One subscription hears under a key, the newest. The returned function ends this very subscription and leaves the
   * others alone.
   */
  subscribeEvent<Event extends object>(
    type: EventClass<Event>,
    handler: (event: Event) => void,
    key: string,
  ) {
    const subscription = {
      deliver: (event: object) => {
        if (this.subscriptions.get(key) !== subscription || !(event instanceof type)) return
        // The key names the event; the class has lost its name in a build. What it carries may be about people.
        this.log.info(`receive event: ${key}`)
        handler(event)
      },
    }
    return this.subscriptions.add(key, subscription)
  }
}

export const appEventBus = single(() => new AppEventBus())
