import type { Currency } from '../../match/currencies'
import type { Sent } from '../keptByThem'
import { moneyOf } from '../money'
import { neverPaid, type Reason } from '../payments'

export type Kind = 'income' | 'expense'

export interface FileBill {
  flow_type: Kind
  /** cents */
  amount: number
  /** "2026-12-05 09:07:30" */
  datetime: string
  /** As the file calls it, what tells most first. */
  categories: string[]
  /** A payment app has chosen them, and not the person. */
  isOfApp: boolean
  remark: string
  /**
   * What whoever keeps the list has written beside it, or who has paid it into a bank. Of the app's own files: what it is
   * called in a book without its category.
   */
  note: string
  sent: Sent
  /** What else the file tells of what it was for, what tells most first. */
  words: string[]
  /** What the list is about, as its title says. None where it isn't somebody's own. */
  subject: string | null
  /** That may be a cat's or a car's. */
  hasName: boolean
  /** Only the app's own files tell it. */
  ownership: Ownership | null
  /** What the file leaves open, as the person reads it. */
  doubt: string
  /** What the purchase may be called that this money comes back from. Without one in the book it doesn't count. */
  refundOf: string[] | null
  /** Which of the file's purchases that came back whole it belongs to. */
  returned: number | null
}

export interface Ownership {
  /** None for a shared bill. */
  owner_id: number | null
  account: string
  isOwnAccount: boolean
  /** As the book calls it that the file comes from. */
  category: string
}

/** Whoever imports a file, the partner, how they count, and the day. */
export interface Importer {
  userId: number
  partnerId: number | null
  /** What both are called, or nothing. */
  names: [own: string, partner: string]
  currency: Currency
  today: string
  /** It may tell the year where no sheet does. */
  fileName: string
}

/** A payment in a file, and what tells it from others. */
export interface Payment {
  /** Whether a refund counts depends on its purchase. */
  what: 'bill' | 'refund' | Reason
  /** None where the file counts it as neither. */
  kind: Kind | null
  bill: FileBill
  goods: string
  party: string
  order: string
  shopOrder: string
  /** How much of it has come back in a row of its own, as the state "已退款(￥12.40)" says, in cents. */
  partBack: number
  /** All of it has come back, as its state says. */
  isReturned: boolean
  /** Its state says so, whatever else the file lists. */
  isUndone: boolean
  /** It gives money back, as "退款 帽子" does. */
  isReturn: boolean
  /** The bank has taken a payment back soon after it, as "冲正" beside whatever that was called. */
  isReversal: boolean
  /** Sent to a friend who hasn't taken it, or the same money as it comes back. */
  isUntaken: boolean
  /** A red packet of a payment app, or what nobody has taken of one. */
  isPacket: boolean
  /** What has come back, as the row of its purchase says. */
  isNoted?: boolean
  /** By friends, who have paid their share. */
  isShared?: boolean
  /** By an office, which may have a row of its own for several. */
  isClaimed?: boolean
}

/** Beside the purchase, or in place of a negative one. */
export function moneyBack(payment: Payment, amount: number): Payment {
  const { bill } = payment
  const isIncome = bill.flow_type === 'expense'
  const flow_type = isIncome ? 'income' : 'expense'
  const categories = isIncome ? ['退款'] : bill.categories.filter((name) => name !== '退款')
  return { ...payment, bill: { ...bill, flow_type, amount, categories } }
}

export const wholeBack =
  /^((?!部分)\S{2,6}[，,/]\s?|[坏破错]了|取消了?|不合[适身脚]|不想?要了?)?([买卖商店]家|对方|钱)?(已(退货|全[额部])?退款?|已退货|(退货)?退款(成功|完成)|全退|(后来|最后|又|都|也|已经?)*全?退(([掉货款]|回来?)?了|掉))$/
/** As the state of an order tells it: "退货完成", "已过期自动退" and "拒收". */
const stateBack =
  /^(?!.*(部分|差价|[运邮]费|[未没不]退)).*((已|自动|全[额部]|过期|超时)退[货款还回]*|退[货款]+已?(成功|完成|完结|到账|结束)|(?<!已|对方)拒收(退[货款回])?)[)）]?$/
export const isWholeBack = (state: string) =>
  wholeBack.test(state) || (stateBack.test(state) && !neverPaid.test(state))
/** As people write beside it. */
export const notedBack = new RegExp(`${wholeBack.source}|^(后来|最后|又|都|也|已经?)*退[票课订]了?$`)

/** "没给", "欠着" and "下月给" beside what somebody has earned. */
export const neverCame =
  /^(?:\S{1,4}说)?((还|一直|都|暂时?)*[没未](有?收到|[收给付结发到转打])[账清]?(钱|款|工资)?|(还|先|都)*欠(着|款|我的?)?|(还|都)*待[收结付](款|账)?|(下个?[月周]|下次|[年月]底|[年节]后|过[几两]天|[明后]天|周末|做完|完工|到时)候?后?[再才一起]*[给结付转打](清|钱|款|账)?)$/

/** "小李转我70", "和小李吃的，她转了70给我" and "室友给了450" */
const paidByFriend =
  /(?<=^|[\s，,。；;])(?!红包|小费|另|[又还再多])[^\s我没未不欠该，,。；;]{1,4}(?:给报|[转给还])[了来]?(?:我了?\s?(?=(?:一半|[\d.]+)(?:$|[元块，,。\s]))|(?<=[了来])(?=(?:一半|[\d.]+元?)$)|(?=(?:一半|[\d.]+)[元块]?钱?给我))(一半|[\d.]+)/
/** Who has paid a part: "小李转我" of "小李转我70元". Behind "和小李吃的，" it may be no more than "她". */
export function giverIn(note: string): string {
  const giver = paidByFriend.exec(note)?.[0].replace(/(一半|[\d.]+).*$/, '') ?? ''
  return (/^[他她]/.test(giver) && /[和跟同与](.*)/.exec(note)?.[1]) || giver
}
const sum = String.raw`(?:\d{1,3}(?:,\d{3})+|\d+)(?:\.\d+)?`
/** "退了200差价" */
const whatCame = '[元块]?的?(?:差[价额]|.费|[押定订]金|国补|补贴)'
const end = String.raw`(?=$|[元块，,。；;)）\s]|${whatCame})`
const part = `(?:一半${end}|${sum}(?:[%％]|${end}))`
/** "退了20", "退一半", "退80%", "退小白菜¥3.20", "AA收回360" and "返现300" */
const givenBack = new RegExp(
  `(?<![不没未无可能])(?:退(?![休伍役]|改)(?:(?!票费|手续)[^\\d\\s，,。扣收]){0,6}?|(?:(?:收|[Aa]{2})回|返(?:[还现]|(?=了))|保险\\S{0,3}赔付?)来?了?)(?:[\\s¥￥:：-]|CNY|RMB|人民币)*(${part})`,
)
const backWithWhy = new RegExp(`${givenBack.source}(?:${whatCame}|[元块])?`)
/** What each of some has to pay, or all but one of them: the sum beside it is the whole one. */
export const isEvenShare = (part: number, whole: number) =>
  [1, 2, 3, 4, 5, 6].some((people) =>
    [whole / people, whole - whole / people].some((share) => Math.abs(share - part) <= 100),
  )

const charge = '(?:手续|退票|改签)费|违约金'
/** "手续费15", "扣首晚344" and "收20%手续费" */
const kept = `(?:(?:(?<!抵)扣(?!减)|${charge})[^\\d，,。；;]{0,6}(${part})|收?(${part})元?的?(?=${charge}))(?:${charge})?`
const keptAlone = new RegExp(kept)
const keptOfIt = new RegExp(`(?:退(?![休伍役])|取消).*?${kept}`)

/** "退款中", "退货退款处理中", "正在退款" and "申请退款了": it may come back. */
export const isComingBack =
  /(^|\s)((正在|等待?|待|已?申请)退[货款票钱]+了?|\S{0,4}退[货款票]\S{0,3}中)(?=\s|$)/

/** "药店退了一盒 实付25" and "防晒衣（退了一件，实际付64.45）" tell what it has cost in the end. */
const costAtLast = new RegExp(
  `[(（，,\\s]{0,2}退(?![休伍役])[^退]{0,12}?[，,\\s](?:实际?|最后)(?:支?付|花)款?了?[\\s¥￥]{0,2}(${sum})[元块]?[)）]?$`,
)

/** "20%" of it, "一半" or "20" */
function centsOf(told: string, paid: number): number {
  if (told === '一半') return Math.round(paid / 2)
  const cents = moneyOf(told.replace(/[%％]$/, ''))?.cents ?? 0
  return /[%％]$/.test(told) ? Math.round((paid * cents) / 100_00) : cents
}

/** How much of what was paid has come back, in cents, as is told beside it: a part, or all but what it has cost. */
export function backIn(text: string, paid: number): number {
  const [, cost] = costAtLast.exec(text) ?? []
  if (cost) return Math.max(paid - centsOf(cost, paid), 0)
  const [, back = ''] = givenBack.exec(text) ?? paidByFriend.exec(text) ?? []
  if (back) return centsOf(back, paid)
  const kept = keptOfIt.exec(text)?.slice(1).find(Boolean)
  return kept ? Math.max(paid - centsOf(kept, paid), 0) : 0
}

/** "原价399退了50" beside 349 tells how that came about: what has come back is taken off already. */
const isTakenOff = (note: string, back: number, paid: number) =>
  (note.match(/\d[\d,.]*/g) ?? []).some((whole) => moneyOf(whole)?.cents === paid + back)

export function partBack(note: string, paid: number): number {
  const back = backIn(note, paid)
  return back <= paid && !isTakenOff(note, back, paid) ? back : 0
}

/** Without "退了50", or "扣20%手续费" beside "已退票". */
export function withoutBack(note: string, state: string, paid: number): string {
  const bought = note.replace(costAtLast, '')
  if (bought && bought !== note) return bought
  if (partBack(`${state} ${note}`, paid) === 0) return note
  const others = note.split(/[\s，,。；;]+/).filter((clause) => partBack(`取消 ${clause}`, paid) === 0)
  return others.join(' ') || note.replace(backWithWhy, '').replace(keptAlone, '')
}

/** "扣了手续费" beside what has come back: nobody tells how much. */
const wasCharged = new RegExp(`(?<![不没未免无抵折])扣(?![减子])|(?<![不没未免无]收?)(?:${charge})`)
export const hidesCharge = (text: string) => !/\d/.test(text) && wasCharged.test(text)

/** "出院退", "退房时退" and "搬走能拿回来" beside a deposit tell when it is to come back. */
const comesBackLater =
  /(?<=押金.{0,60}\s)\S{0,6}([时候后]|出院|[退到]\S{1,2}|[能可会再要该]以?)[能可会再要该]?以?(退还?|还|[退拿要]回来?)(给?我)?的?(?=\s|$)/g
export const withoutLater = (text: string) => text.replace(comesBackLater, '')
