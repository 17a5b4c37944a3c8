import { addDays, formatDate, padTwoDigits, parseDate, weekdayLabel } from '../../../../shared/dates'

export interface Payment {
  /** How many days ago. */
  ago: number
  time: string
  name: string
  /** cents; an income is above 0 */
  amount: number
}

export interface PaymentApp {
  name: string
  title: string
  payments: Payment[]
  /** The head line above a payment; it stands where it differs from the one before. */
  headOf(day: string): string
  /** What stands below the name. */
  lineOf(payment: Payment, day: string): string
  amountOf(amount: number): string
}

const yuan = (cents: number) => (Math.abs(cents) / 100).toFixed(2)
const withSign = (cents: number) => `${cents > 0 ? '+' : '-'}${yuan(cents)}`
const withCommas = (cents: number) => withSign(cents).replace(/\B(?=(\d{3})+\.)/g, ',')
const partsOf = (day: string) => day.split('-').map(Number) as [number, number, number]

function monthOf(day: string): string {
  const [year, month] = partsOf(day)
  return `${year}年${month}月`
}

export const paymentApps = {
  wechat: {
    name: '微信',
    title: '账单',
    payments: [
      { ago: 0, time: '09:12', name: '瑞幸咖啡', amount: -1690 },
      { ago: 0, time: '08:05', name: '地铁出行', amount: -400 },
      { ago: 1, time: '20:31', name: '微信红包-来自小本', amount: 8800 },
      { ago: 1, time: '19:20', name: '海底捞火锅', amount: -32650 },
      { ago: 1, time: '12:08', name: '兰州拉面', amount: -2200 },
      { ago: 2, time: '21:47', name: '美团外卖', amount: -4130 },
      { ago: 2, time: '10:15', name: '永辉超市', amount: -12988 },
      { ago: 3, time: '18:30', name: '滴滴出行', amount: -2750 },
      { ago: 3, time: '15:02', name: '万达影城', amount: -7980 },
      { ago: 4, time: '11:26', name: '退款-优衣库', amount: 19900 },
      { ago: 5, time: '09:40', name: '老百姓大药房', amount: -3520 },
      { ago: 5, time: '07:55', name: '全家便利店', amount: -1250 },
    ],
    headOf: monthOf,
    lineOf({ time }, day) {
      const [, month, date] = partsOf(day)
      return `${month}月${date}日 ${time}`
    },
    amountOf: withSign,
  },
  alipay: {
    name: '支付宝',
    title: '账单',
    payments: [
      { ago: 0, time: '10:26', name: '盒马鲜生', amount: -8640 },
      { ago: 0, time: '07:48', name: '哈啰单车', amount: -150 },
      { ago: 1, time: '22:10', name: '淘宝购物-保温杯', amount: -5990 },
      { ago: 1, time: '13:33', name: '退款-天猫超市', amount: 3580 },
      { ago: 2, time: '18:05', name: '国家电网电费', amount: -20000 },
      { ago: 3, time: '16:44', name: '中国移动话费', amount: -5000 },
      { ago: 4, time: '12:00', name: '余额宝收益发放', amount: 123 },
    ],
    headOf: monthOf,
    lineOf({ ago, time }, day) {
      return `${['今天', '昨天'][ago] ?? day.slice(5)} ${time}`
    },
    // Income has no sign here.
    amountOf: (amount) => (amount > 0 ? yuan(amount) : withSign(amount)),
  },
  bank: {
    name: '银行',
    title: '收支明细',
    payments: [
      { ago: 0, time: '09:00', name: '工资收入', amount: 850000 },
      { ago: 1, time: '20:15', name: '房租转账', amount: -320000 },
      { ago: 1, time: '11:42', name: '山姆会员店', amount: -46810 },
      { ago: 3, time: '14:08', name: '中国石化加油', amount: -35000 },
      { ago: 4, time: '17:36', name: '新华书店', amount: -6800 },
    ],
    headOf: (day) =>
      `${day.replace('-', '年').replace('-', '月')}日 ${weekdayLabel(parseDate(day) ?? new Date())}`,
    lineOf: ({ time }) => time,
    amountOf: withCommas,
  },
} satisfies Record<string, PaymentApp>

const rowsOnScreen = 7
/** Whoever scrolls and captures once more gets some rows twice. */
const rowsSeenTwice = 2

interface ShownPayment extends Payment {
  day: string
}

/** What of the list is seen after scrolling so many times. */
export function paymentsOnScreen({ payments }: PaymentApp, screen: number): ShownPayment[] {
  const first = screen * (rowsOnScreen - rowsSeenTwice)
  const today = formatDate(new Date())
  return payments
    .slice(first, first + rowsOnScreen)
    .map((payment) => ({ ...payment, day: addDays(today, -payment.ago) }))
}

export const screensOf = ({ payments }: PaymentApp) =>
  Math.max(1, Math.ceil((payments.length - rowsSeenTwice) / (rowsOnScreen - rowsSeenTwice)))

/** Of the whole month, in the head line. */
export function sumsOf({ payments }: PaymentApp): { spent: string; got: string } {
  const sum = (sign: number) =>
    yuan(payments.reduce((all, { amount }) => all + (amount * sign > 0 ? amount : 0), 0))
  return { spent: sum(-1), got: sum(1) }
}

export function clockNow(): string {
  const now = new Date()
  return `${padTwoDigits(now.getHours())}:${padTwoDigits(now.getMinutes())}`
}
