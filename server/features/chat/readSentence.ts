import { addDays } from '../../../shared/dates'
import { knowsWords } from '../category/categoryByWords'
import { withFigures } from './withFigures'

/** A bill that somebody has mentioned. */
export interface SpokenBill {
  /** What it is for, in the person's words. */
  remark: string
  /** cents */
  amount: number
  flowType: 'expense' | 'income'
  /** Both have paid it. */
  isShared: boolean
  day: string
}

const sum = '(\\d+(?:\\.\\d{1,2})?)'
/** "8块5" is 8.5. */
const money = `[¥￥]?${sum}\\s*(?:(元|块钱|块|rmb)(\\d)?毛?)?`
/** Words, and an amount at their end. A time, a date or a code ends in figures too, and is none. */
const phrase = new RegExp(`(.*?)(?<![\\d./~*×+#第点时分月年号楼-]|\\d[:：])${money}(?=\\s|$)`, 'giu')
/** In "午饭25晚饭30" the first amount ends one bill; what is counted or measured, as "2杯", goes on. */
const innerAmount = /(?<![\da-z./第-]|\d[:：])\d+(?:\.\d{1,2})?(元|块钱|块)?(?=\p{Script=Han})/giu
const measured =
  /^(?!包子|米[粉线饭]|套餐|点[心外]|月饼|日用|年货|天然|路费|公[交园]|晚[饭餐上])(?:[元块毛个杯斤份张瓶盒件双条台部串袋只辆套本碗桶箱包人位次种节路号点分时天晚周月年日岁折寸克两吨米平公里楼层度码]|小时|手机)/
/** Some keyboards write "3 斤" for "3斤". */
const spaceBeforeMeasure = new RegExp(
  `(?<=\\d)\\s+(?=${measured.source.slice(1)}(?:[\\s\\d的，,。]|一?共|花|$))`,
  'g',
)
/** "花了30买奶茶" is "买奶茶30", and so is "买了30块钱的奶茶". "买了2块蛋糕" counts the cakes. */
const amountFirst =
  /花了(\d+(?:\.\d{1,2})?(?:元|块钱|块)?)((?:去|来)?[买吃喝打坐看请加充交]\D+)$|(?<=[买吃喝点看加充交付发]了)(\d+(?:\.\d{1,2})?(?:元|块钱|块(?=的)))的?(\D+)$/
const pauses = /[，,。；;、！!？?\n]+|\.(?=\s|$)|(?<=[\d元块钱])\s*[+＋/&]\s*(?=\p{Script=Han}[^\d，,。]*\d)/u
/** What people add to an amount, which says nothing about it: "午饭25啦😊", "午饭25（食堂）". */
const afterthoughts =
  /(?<=[\d元块钱])\s*(?:[（(][^）)]*[）)]|[~～]|\p{Extended_Pictographic}\ufe0f?|[了啦哦呀哈嘿]+(?=[\s，,。；;、！!~～\p{Extended_Pictographic}]|$))+/gu
/** It tells what the phrase before it has cost. */
const onlyCost = /^\s*(?:(?:一共|总共|共|花了|用了|付了)+\s*[¥￥]?\d|[¥￥]?\d+(?:\.\d{1,2})?(?:元|块))/
/** 1,200 is one amount. */
const thousands = /(?<=(?<!\d)\d{1,3}),(?=\d{3}(?!\d))/g

/** Behind other amounts it books nothing more. */
const total = /^\s*(?:加起来|一|总)?(?:共|计)(?:花了|是)?\s*$/
/** Of what isn't spent, or not yet. */
const notSpent =
  /明天|后天|不要|不能|不会|不想|不用|不超过|(?<![特分告离级类性])别(?![人的墅致])|没花|想买|想要|打算|预算|超过|以内|以下|如果|要是|可能|目标|计划|准备|多少|剩|(?<!出)差(?![旅价])|欠|给我[转发还退](?!了)/
/** The figures after these are no money, though the words may be about something that has a price. */
const notMoney =
  /单号|编号|号码|会员号|[房桌座牌]号|取件|尾号|[密验]证?码|鞋码|房间|包[间厢]|车厢|座位|电量|余额|体重|身高|血压|血糖|体温|温度|心率|评分|收益率|[涨降跌]|考了|(存了?|(?<!没)有|等了|减|(?<!配)送|人均|最[低高]|要|选|第|考试|放在|排队?到|便宜到|[早晚]上|下午|(便宜|优惠|省)了?)\s*$|(?<![a-z唱])[a-z]$/i
const incomes =
  /[转发还退打给]了我|给我[转发还退打]了|收了|中了|捡到|抢到|收到|收入|收款|入账|到账|工资|薪|奖金|年终奖|[抢领]了?个?红包|稿费|兼职|退款|退货|报销|收益|利息|分红|中奖/
const days = { 今天: 0, 昨天: -1, 昨晚: -1, 大前天: -3, 前天: -2 }
const dayWords = new RegExp(Object.keys(days).join('|'), 'g')
const fillers =
  /^(?:(?:帮我|你|请)*记(?:一?[笔下]|账)[:：]?|帮我记|我们|我|俩|和|又|还有|另外|然后|刚刚|刚才|刚|一起|在|去|了|的|\s)+|(?:一共|总共|共|花了(?:我们?)?|花费|用了|付了|(?<![买鲜米])花|是|[:：=\s])+$/gu

/** Above it the figures are a number of something, such as a phone. */
const mostDigits = 7

/**
 * The bills in a sentence such as "昨天午饭25，打车18.5元". A phrase is one when it ends with an amount and names
 * something that people pay for, or a currency. In doubt there is none.
 */
export function readSentence(sentence: string, today: string): SpokenBill[] {
  const bills: SpokenBill[] = []
  let day = today
  let isShared = false
  let unpriced = ''
  const parts = withFigures(sentence)
    .replace(thousands, '')
    .replace(afterthoughts, ' ')
    .replace(spaceBeforeMeasure, '')
    .split(pauses)
  for (const part of parts) {
    const text = onlyCost.test(part) ? `${unpriced}${part}` : part
    const phrases = [...separated(text).matchAll(phrase)]
    unpriced = phrases.length === 0 && knowsWords(part) && !notSpent.test(part) ? part : ''
    for (const [, words = '', figure = '', unit, tenths] of phrases) {
      const dayWord = words.match(dayWords)?.at(-1) as keyof typeof days | undefined
      if (dayWord) day = addDays(today, days[dayWord])
      if (/我/.test(words)) isShared = /我们/.test(words)
      const amount = Math.round(
        Number(`${figure}${tenths && !figure.includes('.') ? `.${tenths}` : ''}`) * 100,
      )
      const isNumber = /^0\d/.test(figure) || Number(figure) >= 10 ** mostDigits
      const isPaid = unit !== undefined || knowsWords(words)
      if (bills.length > 0 && total.test(words)) continue
      if (amount === 0 || isNumber || !isPaid || notSpent.test(words) || notMoney.test(words)) continue
      const remark = words.replace(dayWords, '').trim().replace(fillers, '').trim()
      bills.push({ remark, amount, flowType: incomes.test(words) ? 'income' : 'expense', isShared, day })
    }
  }
  return bills
}

/** With a space behind each amount after which something new begins. */
function separated(part: string): string {
  const text = part.replace(amountFirst, '$2$4$1$3')
  let start = 0
  return text.replace(innerAmount, (amount, unit: string | undefined, place: number) => {
    const rest = text.slice(place + amount.length)
    const [next = ''] = rest.match(/^\D*(?=\d)/) ?? []
    const isOver =
      next !== '' &&
      !measured.test(next) &&
      knowsWords(text.slice(start, place)) &&
      (unit !== undefined || knowsWords(next))
    if (isOver) start = place + amount.length
    return isOver ? `${amount} ` : amount
  })
}
