import type { ChatReadState, SentChatMessage } from '../../../../shared/records/chat'
import { done } from '../indexedDb'

interface Sync {
  owner: string
  /** Everything after this number has come to this phone; older messages only as far as somebody scrolled. */
  since: number
  /** The last that has come. */
  number: number
}

const everything = Number.MAX_SAFE_INTEGER

/** The chat on this phone, of one person. What it holds of a group has no gaps. */
export class ChatDatabase {
  private readonly database = open()

  /** Up to which number the phone has this person's chat. What it kept of somebody else goes. */
  async begin(owner: string): Promise<number | null> {
    const { notes } = await this.stores('readonly')
    const sync: Sync | undefined = await done(notes.get('sync'))
    if (sync?.owner === owner) return sync.number
    await this.clear()
    return null
  }

  /** Nothing when the phone knows more already. */
  async startSync(owner: string, number: number): Promise<void> {
    const { notes } = await this.stores('readwrite')
    if (!(await done(notes.get('sync'))))
      await done(notes.put({ owner, since: number, number } satisfies Sync, 'sync'))
  }

  /** New messages and changed ones. A changed one that nobody has scrolled to here comes with its page. */
  async takeNews(news: SentChatMessage[]): Promise<void> {
    const { messages, notes } = await this.stores('readwrite')
    const sync: Sync | undefined = await done(notes.get('sync'))
    if (!sync) return
    await eachWithKnown(messages, news, (message, known) => {
      if (known ? known.number <= message.number : message.id > sync.since) messages.put(message)
    })
    const number = Math.max(sync.number, ...news.slice(-1).map((message) => message.number))
    await done(notes.put({ ...sync, number }, 'sync'))
  }

  async keepHistory(page: SentChatMessage[]): Promise<void> {
    const { messages } = await this.stores('readwrite')
    await eachWithKnown(messages, page, (message, known) => {
      if (!known || known.number < message.number) messages.put(message)
    })
  }

  /** The newest below an id, in the order of time. */
  async pageBefore(group: string, id = everything, count = 1): Promise<SentChatMessage[]> {
    const { messages } = await this.stores('readonly')
    const older = IDBKeyRange.bound([group, 0], [group, id], false, true)
    const page: SentChatMessage[] = []
    const request = messages.openCursor(older, 'prev')
    for (let cursor = await done(request); cursor && page.length < count; cursor = await done(request)) {
      page.unshift(cursor.value)
      cursor.continue()
    }
    return page
  }

  /** Above one id, up to another. */
  async between(group: string, after: number, upTo: number): Promise<SentChatMessage[]> {
    const { messages } = await this.stores('readonly')
    return done(messages.getAll(IDBKeyRange.bound([group, after], [group, upTo], true)))
  }

  async readStates(): Promise<ChatReadState[]> {
    const { readStates } = await this.stores('readonly')
    return done(readStates.getAll())
  }

  async keepReadState(state: ChatReadState): Promise<void> {
    const { readStates } = await this.stores('readwrite')
    await done(readStates.clear())
    await done(readStates.put(state))
  }

  async clearReadStates(): Promise<void> {
    const { readStates } = await this.stores('readwrite')
    await done(readStates.clear())
  }

  /** What is asked for again comes from the server, page by page. News count from `knownUpTo`, or go on as they did. */
  async clearMessages(knownUpTo?: number): Promise<void> {
    const { messages, notes } = await this.stores('readwrite')
    await done(messages.clear())
    const sync: Sync | undefined = await done(notes.get('sync'))
    if (!sync) return
    const number = knownUpTo ?? sync.number
    await done(notes.put({ ...sync, since: number, number }, 'sync'))
  }

  async clear(): Promise<void> {
    const stores = await this.stores('readwrite')
    await Promise.all(Object.values(stores).map((store) => done(store.clear())))
  }

  private async stores(mode: IDBTransactionMode) {
    const transaction = (await this.database).transaction(storeNames, mode)
    return {
      messages: transaction.objectStore('messages'),
      readStates: transaction.objectStore('readStates'),
      notes: transaction.objectStore('notes'),
    }
  }
}

/** All at once: after a long absence there are thousands. */
async function eachWithKnown(
  messages: IDBObjectStore,
  news: SentChatMessage[],
  take: (message: SentChatMessage, known: SentChatMessage | undefined) => void,
): Promise<void> {
  await Promise.all(
    news.map(async (message) => take(message, await done(messages.get([message.group, message.id])))),
  )
}

const storeNames = ['messages', 'readStates', 'notes']

function open(): Promise<IDBDatabase> {
  const opening = indexedDB.open('phone.chat')
  opening.onupgradeneeded = () => {
    opening.result.createObjectStore('messages', { keyPath: ['group', 'id'] })
    opening.result.createObjectStore('readStates', { keyPath: 'group' })
    opening.result.createObjectStore('notes')
  }
  return done(opening)
}
