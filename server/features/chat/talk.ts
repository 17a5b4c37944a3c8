import { sql } from 'kysely'
import type { Change } from '../../core/database'
import type { Butler, ChatMessage } from '../../core/schema'
import { moodWords } from '../../core/words'
import { nicknamesOf } from '../butler/store'
import { textOf } from './store'
import { type Mood, toneOf } from './tones'

/** What the butler answers somebody who only talks. */
export async function talkAnswer(
  change: Change,
  butler: Butler,
  { sender_id }: ChatMessage,
  text: string,
): Promise<string> {
  const { talk, listening, more } = toneOf(butler)
  const [mood] = Object.entries(moodWords).find(([, words]) => words.test(text)) ?? []
  const names = await nicknamesOf(change, butler.pair_id)
  // Somebody may be called "$&".
  const say = (answer: string) =>
    answer
      .replace('{你}', () => names.get(sender_id ?? 0) ?? '')
      .replace('{我}', () => butler.name || '小管家')
  const answers = mood
    ? talk[mood as Mood].map(say)
    : listening.map((words, index) => (butler.is_chatty && index === 0 ? `${words}${more}` : words))
  return nextAnswer(change, butler.pair_id, answers)
}

/** Not the one that was said last. */
export async function nextAnswer(change: Change, pairId: number, answers: string[]): Promise<string> {
  const last = answers.indexOf(await lastWords(change, pairId))
  return answers[(last + 1) % answers.length] ?? ''
}

/** A chat may have hundreds of thousands of messages. What was said before these doesn't matter. */
const newestMessages = 100

async function lastWords(change: Change, pairId: number): Promise<string> {
  const ofPair = change.selectFrom('chat_message').selectAll().where('pair_id', '=', pairId)
  const newest = ofPair.orderBy('id', 'desc').limit(newestMessages)
  const last = await change
    .selectFrom(newest.as('newest'))
    .selectAll()
    .where('sender_id', 'is', null)
    .where(sql<boolean>`json_extract(body, '$.text') is not null`)
    .orderBy('id', 'desc')
    .limit(1)
    .executeTakeFirst()
  return last ? textOf(last) : ''
}
