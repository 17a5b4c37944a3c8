import type { Change } from '../core/database'

/** How the assistant's tasks look: 安娜's turn over as cards, 小本's are compact rows. */
export async function chooseSampleLooks(change: Change, annaId: number, benId: number): Promise<void> {
  const looks = { fenmo_renwu1: benId, fenmo_renwu2: annaId }
  const rows = Object.entries(looks).flatMap(([experiment, inC]) =>
    ['new', 'old'].flatMap((members) =>
      [annaId, benId].map((user_id) => ({
        experiment: `${experiment}_${members}`,
        user_id,
        variant: user_id === inC ? 'C' : 'A',
      })),
    ),
  )
  await change.insertInto('experiment_variant').values(rows).execute()
}

/** Of today, as if nothing had been done yet. What was paid for it stays. */
export async function openTasksAgain(change: Change, userId: number, day: string): Promise<void> {
  for (const table of ['daily_task', 'task_video'] as const)
    await change.deleteFrom(table).where('user_id', '=', userId).where('day', '=', day).execute()
}
