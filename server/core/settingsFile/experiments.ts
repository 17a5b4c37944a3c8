import { z } from 'zod'

/** By name: the variants, each with its weight and what the app gets as "result". */
export const experiments = z.record(
  z.string(),
  z.record(z.string(), z.strictObject({ weight: z.number().min(0), result: z.record(z.string(), z.json()) })),
)

/** "C" sees the other look. */
const either = (key: string) => ({
  A: { weight: 1, result: { [key]: 'A' } },
  C: { weight: 1, result: { [key]: 'C' } },
})

/** How the tasks of the assistant look, for new people and for older ones. */
export const shippedExperiments: z.infer<typeof experiments> = {
  fenmo_renwu1_new: either('renwu_kapian'),
  fenmo_renwu1_old: either('renwu_kapian_regular'),
  fenmo_renwu2_new: either('renwu_fanpai_new'),
  fenmo_renwu2_old: either('renwu_fanpai_old'),
}
