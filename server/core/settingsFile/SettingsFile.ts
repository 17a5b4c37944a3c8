import { existsSync, readFileSync, statSync } from 'node:fs'
import { join } from 'node:path'
import { z } from 'zod'
import { writeWhole } from '../dataFolder'
import { butlerSettings } from './butlerSettings'
import { cashPoolSettings } from './cashPoolSettings'
import { chatRules } from './chatRules'
import { dailyTasks, shippedDailyTasks } from './dailyTasks'
import { experiments, shippedExperiments } from './experiments'
import {
  feedbackCategories,
  questionGroups,
  shippedFeedbackCategories,
  shippedQuestions,
} from './helpContent'
import { banners, coupons, features, shippedBanners, shippedFeatures } from './homeContent'
import { promotions, shippedPromotions } from './promotions'
import { rewardTasks, shippedRewardTasks } from './rewardTasks'
import { upgradeOffer } from './upgradeOffer'
import { vendorKeys } from './vendorKeys'
import { shippedWithdrawChoices, withdrawChoices } from './withdrawChoices'

const shape = z.strictObject({
  /** What `getOnlineConfig` reads in the app. An app that got none would forget all it has. */
  onlineParameters: z
    .record(z.string(), z.json())
    .refine((all) => Object.keys(all).length > 0, 'one parameter at least'),
  /** How often an event ("track") or a property of a user ("user_set") may be sent. */
  frequencyRules: z.strictObject({
    default_track_rule: z.string(),
    default_user_set_rule: z.string(),
    list: z.array(
      z.strictObject({ poke_type: z.enum(['track', 'user_set']), name: z.string(), rule: z.string() }),
    ),
  }),
  experiments,
  /** What an install report is answered; "activated" ends the reports of that phone. */
  installStatus: z.string(),
  /** The chat bot that hears of uploaded logs. Its address holds a token. Empty for none. */
  botAddress: z.union([z.literal(''), z.url({ protocol: /^https?$/ })]),
  /** The user of the chat whom its notices mention: a number. Empty for nobody. */
  botMention: z.string().regex(/^\d{0,19}$/),
  /** How long the report of a month takes, and whether the next one fails. */
  monthlyReport: z.strictObject({
    seconds: z.number().min(0).default(5),
    fails: z.boolean().default(false),
  }),
  features,
  banners,
  coupons,
  cashPool: cashPoolSettings,
  /** What a year of check-ins brings, in cents. It is paid by hand. */
  habitChallenge: z.strictObject({ reward: z.int().min(0) }),
  /** The newest version of the app; null while every phone has it. */
  upgrade: upgradeOffer.nullable(),
  withdrawChoices,
  rewardTasks,
  dailyTasks,
  butler: butlerSettings,
  chatRules,
  questions: questionGroups,
  feedbackCategories,
  promotions,
  vendorKeys,
})

export type OperatorSettings = z.infer<typeof shape>

/** What a new file begins with. The lists of the app's pages stay out of it, so that they can grow with the server. */
const firstSettings: Omit<
  OperatorSettings,
  | 'features'
  | 'banners'
  | 'withdrawChoices'
  | 'rewardTasks'
  | 'dailyTasks'
  | 'questions'
  | 'feedbackCategories'
  | 'butler'
  | 'chatRules'
  | 'promotions'
  | 'vendorKeys'
> = {
  onlineParameters: {
    intercept_cmgo_event_switch: 0,
    p_base_version: 209,
    oaid_certificate: 'development certificate',
    'net.dns.config': { enable_httpdns: false },
    auto_bind_tumo_quiely: true,
  },
  frequencyRules: { default_track_rule: 'always', default_user_set_rule: 'once_change', list: [] },
  experiments: {},
  installStatus: '',
  botAddress: '',
  botMention: '',
  monthlyReport: { seconds: 5, fails: false },
  coupons: [],
  cashPool: cashPoolSettings.parse({}),
  habitChallenge: { reward: 36_500 },
  upgrade: null,
}
const shippedSettings: OperatorSettings = {
  ...firstSettings,
  features: shippedFeatures,
  banners: shippedBanners,
  withdrawChoices: shippedWithdrawChoices,
  rewardTasks: shippedRewardTasks,
  experiments: shippedExperiments,
  dailyTasks: shippedDailyTasks,
  butler: butlerSettings.parse({}),
  chatRules: chatRules.parse({}),
  questions: shippedQuestions,
  feedbackCategories: shippedFeedbackCategories,
  promotions: shippedPromotions,
  vendorKeys: vendorKeys.parse({}),
}

/** A copy for the next start: until then somebody may have broken the file. */
const lastGoodOf = (path: string) => `${path}.last-good`

/**
 * What the people who run the app change while it runs: one file, read anew at each use. A part that it leaves out is
 * as shipped.
 */
export class SettingsFile {
  private readonly path: string | null
  private text = ''
  private settings = shippedSettings
  private problem = ''
  private changedAt = Date.now()

  constructor(
    folder: string | null,
    private readonly log: (line: string) => void,
  ) {
    this.path = folder && join(folder, 'settings.json')
    if (!this.path) return
    if (!existsSync(this.path)) writeWhole(this.path, JSON.stringify(firstSettings, null, 2))
    try {
      this.load(lastGoodOf(this.path))
    } catch {
      // There is none yet, or it was good for an older server.
    }
  }

  /** A broken file changes nothing: the last good settings stay. Each problem is told once. */
  read(): OperatorSettings & { changedAt: number } {
    let problem = ''
    try {
      if (this.path && this.load(this.path)) writeWhole(lastGoodOf(this.path), this.text)
    } catch (error) {
      problem = problemOf(error)
      const holding = this.text ? 'the last good settings stay' : 'all is as shipped'
      if (problem !== this.problem) this.log(`${this.path} can't be used, ${holding}: ${problem}`)
    }
    this.problem = problem
    return { ...this.settings, changedAt: this.changedAt }
  }

  /** False when nothing has changed. */
  private load(path: string): boolean {
    // Some editors put an invisible mark before the text.
    const text = readFileSync(path, 'utf8').replace(/^\ufeff/, '')
    if (text === this.text) return false
    const told = shape.partial().parse(JSON.parse(text))
    this.settings = {
      ...shippedSettings,
      ...told,
      // An older file names only what there was then.
      experiments: { ...shippedExperiments, ...told.experiments },
      dailyTasks: { ...shippedDailyTasks, ...told.dailyTasks },
      promotions: { ...shippedPromotions, ...told.promotions },
    }
    this.text = text
    this.changedAt = Math.trunc(statSync(path).mtimeMs)
    return true
  }
}

function problemOf(error: unknown): string {
  return error instanceof z.ZodError ? z.prettifyError(error) : String(error)
}
