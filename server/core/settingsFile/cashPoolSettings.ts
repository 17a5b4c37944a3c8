import { z } from 'zod'

/** What a period brings. Sums are cents. */
export const cashPoolSettings = z.strictObject({
  days: z.number().positive().default(6),
  /** Until the next period begins. */
  pauseDays: z.number().min(0).default(1),
  firstSum: z.int().min(0).default(20_000),
  /** What each task adds. */
  perTask: z.int().min(0).default(5),
  /** Of one person. */
  tasksPerDay: z.int().positive().default(10),
  /** Between two videos of a person, whatever they pay: none is shorter. */
  secondsBetweenTasks: z.number().min(0).default(3),
})
export type CashPoolSettings = z.infer<typeof cashPoolSettings>
