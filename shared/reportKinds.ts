/** What phones tell the people who run the app. */
export const reportKinds = ['event', 'track', 'trackT', 'userSet', 'error', 'crash'] as const
export type ReportKind = (typeof reportKinds)[number]
