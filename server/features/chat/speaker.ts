import type { Tell } from '../../core/Api'
import type { Change } from '../../core/database'
import type { Butler, ChatMessage } from '../../core/schema'
import { hintAt, sayCard, sayText } from './say'

export type Speaker = ReturnType<typeof speakerOf>

/** All of them come to both phones again with each change of the bill. */
const mostCardsOfBill = 20

/** A butler that was told not to answer says no word, and still shows its cards. */
export function speakerOf(
  change: Change,
  tell: Tell,
  { pair_id, is_answering }: Butler,
  { sender_id }: ChatMessage,
) {
  return {
    text: async (text: string) => {
      if (is_answering) await sayText(change, tell, pair_id, text)
    },
    /** What somebody has to know who believes that something is booked. */
    needed: async (text: string) => {
      if (is_answering) await sayText(change, tell, pair_id, text)
      else if (sender_id !== null) await hintAt(change, tell, pair_id, sender_id, text)
    },
    /** The text before it tells phones the same. */
    card: async ({ content, ...card }: Parameters<typeof sayCard>[3]) => {
      const isQuiet = is_answering === 1 && !content
      await sayCard(change, tell, pair_id, { ...card, isQuiet, ...(is_answering && content && { content }) })
    },
    /** A bill that somebody has asked for. Without a word beside it the partner would take it for a new one. */
    foundBill: async (bill: number) => {
      const { count } = await change
        .selectFrom('chat_card')
        .select(({ fn }) => fn.countAll<number>().as('count'))
        .where('kind', '=', 'bill')
        .where('subject_id', '=', bill)
        .executeTakeFirstOrThrow()
      if (count >= mostCardsOfBill) return
      await sayCard(change, tell, pair_id, {
        kind: 'flow',
        bills: [bill],
        isQuiet: true,
        ...(!is_answering && sender_id !== null && { onlyFor: sender_id }),
      })
    },
  }
}
