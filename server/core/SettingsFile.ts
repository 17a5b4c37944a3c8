import { existsSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { z } from 'zod'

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
  /** By name: the variants, each with its weight and what the app gets as "result". */
  experiments: z.record(
    z.string(),
    z.record(
      z.string(),
      z.strictObject({ weight: z.number().min(0), result: z.record(z.string(), z.json()) }),
    ),
  ),
  /** What an install report is answered; "activated" ends the reports of that phone. */
  installStatus: z.string(),
  /** The chat bot that hears of uploaded logs. Its address holds a token. Empty for none. */
  botAddress: z.union([z.literal(''), z.url({ protocol: /^https?$/ })]),
})

export type OperatorSettings = z.infer<typeof shape>

const firstSettings: OperatorSettings = {
  onlineParameters: {
    intercept_cmgo_event_switch: 0,
    p_base_version: 209,
    oaid_certificate: 'development certificate',
    'net.dns.config': { enable_httpdns: false },
  },
  frequencyRules: { default_track_rule: 'always', default_user_set_rule: 'once_change', list: [] },
  experiments: {},
  installStatus: '',
  botAddress: '',
}

/** What the people who run the app change while it runs: one file, read anew at each use. */
export class SettingsFile {
  private readonly path: string | null
  private text = ''
  private settings = firstSettings
  private changedAt = Date.now()

  constructor(
    folder: string | null,
    private readonly log: (line: string) => void,
  ) {
    this.path = folder && join(folder, 'settings.json')
    if (this.path && !existsSync(this.path))
      writeFileSync(this.path, JSON.stringify(firstSettings, null, 2), { mode: 0o600 })
  }

  /** A broken file changes nothing: the last good settings stay. */
  read(): OperatorSettings & { changedAt: number } {
    try {
      if (this.path) this.load(this.path)
    } catch (error) {
      this.log(`${this.path} can't be used, the last good settings stay: ${problemOf(error)}`)
    }
    return { ...this.settings, changedAt: this.changedAt }
  }

  private load(path: string): void {
    const text = readFileSync(path, 'utf8')
    if (text === this.text) return
    this.settings = shape.parse(JSON.parse(text))
    this.text = text
    this.changedAt = Math.trunc(statSync(path).mtimeMs)
  }
}

function problemOf(error: unknown): string {
  return error instanceof z.ZodError ? z.prettifyError(error) : String(error)
}
