import { isCity } from '../names'
import { bestPhrase } from './bestPhrase'
import { latinName } from './latinName'
import { learnedPhrases } from './learned'
import { littleByLittle } from './littleByLittle'
import { isMachine } from './paidFor'
import { phrasesIn } from './phrases'
import { isOfAnySeller } from './sellers'
import { beginsWith, goalOf, shortened } from './shortened'
import { behind, forPictures, hasRoom } from './width'
import { isBought, isThing, mainThing, type Word, wordsIn } from './wordsIn'

/** "绿联氮化镓充电器" of "绿联65W氮化镓充电器" */
const model =
  /(?<=\p{Script=Han})(?=\w*\d)(?=\w*[A-Za-z])\w+([条个件支张盒](?!\p{Script=Han})|(?=\p{Script=Han}))/gu
/** "兰州西→西安北" of "G2028兰州西→西安北" */
const numberOfTrain =
  /^[A-Z]{1,2}\d{1,4}次?\s?(?=\p{Script=Han})|(?<=\p{Script=Han})\s?[A-Z]{1,2}\d{1,4}次?$/gu
/** "AMAZON" of "AMAZON.CO.JP TOKYO" */
const domain = /(\.(com?|net|org)|\.[a-z]{2})+( .*)?$/i

/** "来来超级市场MACAU", "小皮LittleFreddie" */
const latinBehind = /(?<=\p{Script=Han}{2})\s*[A-Za-z][A-Za-z .&'-]{2,}$/u
const official = /\s*官方(海外)?(旗舰店|商城|店)$/

const twoScripts = /^([A-Za-z][\w.&'+ -]+?)\s*(\p{Script=Han}{2,}.*)$/u
/** "ChatGPT Plus代充" is no shop's name. */
const isShop = /^(?=.{11})(?!.*(\d|plus|pro|max|icloud))/i

/** "四(3)班家委-李" of "四(3)班家委-李妈妈" */
const isTornFrom = (name: string, text: string) =>
  (/\p{Script=Han}$/u.test(text) && /^\p{Script=Han}$/u.test(name.slice(text.length))) ||
  (/(\d月?|[^\p{Script=Han}\d+]\p{Script=Han}{1,2})$/u.test(text) &&
    /^\p{Script=Han}/u.test(name.slice(text.length)))

/** "微信红包-发给妈妈" and "孙磊-聚餐AA" tell more than whom it went to. */
const isBetweenFriends = /红包|群收款|AA/

/** What is paid in parts would seem to be bought twice: "预售定金-九阳破壁机" and, weeks later, "预售尾款-九阳破壁机" */
export const ofPart = /^[【[(（]?(?:预售|预付)?([定订]金|尾款|首付款?|押金)[】\])）\s:：\-－—]+(?=\S{2})/

/** "中国平安财产保险股份有" had no room for the rest. */
const halfCompany = /(?<=\p{Script=Han}{7})(股份)?有(限(责任)?公?)?$/u

/** What a picture's bill is called: as in a file, but of fewer signs. */
export function withinSigns(told: string): string {
  const whole = told.replace(halfCompany, '')
  const [begin = '', part] = ofPart.exec(whole) ?? []
  if (!part) return forPictures(() => shortNameOf(whole))
  const first = `${part} `
  return first + behind(first, () => shortNameOf(whole.slice(begin.length)))
}

/** "DJI Mini 4K 畅飞套装" and "Switch 2 马力欧套装", whose gaps may be lost */
const machineInSet = new RegExp(
  `^(?=${isMachine.source})([a-z][\\w\\s.+-]*?)\\s?\\p{Script=Han}{0,4}(套装|套机|套餐)$`,
  'iu',
)
/** "富士XF23mm" of "自用富士XF23mmF2WR银色" */
const modelAlone =
  /^(?:自用|二手|闲置)?\s?(\p{Script=Han}{2,3}\s?[a-z]+\d+(?:mm)?)[\w\s./-]*(?:\p{Script=Han}{1,2}色)?$/iu

/** "木马乐队 重庆站 看台580" */
const onTour = /^(.{4,}?)站\s?(看台|内场|池座|站席|早鸟|预售|VIP|\d+元|$)/u
function bandIn(whole: string): string {
  const [, before = ''] = onTour.exec(whole) ?? []
  const town = [2, 3].find((length) => isCity(before.slice(-length))) ?? 0
  return town > 0 ? before.slice(0, -town).trim() : ''
}

/** Who plays, or what is in the box, tells more than all that stands behind them. */
function firstTold(whole: string): string {
  const machine = machineInSet.exec(whole)?.at(-2) ?? ''
  const shorter = [machine, machine.replace(/\s(?=\d)/, ''), machine.replace(/^\S+\s/, '')]
  return [...shorter, bandIn(whole), modelAlone.exec(whole)?.[1]].find((name) => name && hasRoom(name)) ?? ''
}

/** "绍兴北-上海虹桥" of "火车票-绍兴北-上海虹桥" */
const wayOfTicket =
  /^(?:火车|高铁|动车|汽车|大巴|船|机)票[-－—:：\s]+(\p{Script=Han}{2,6}\s?[-－—→至到]\s?\p{Script=Han}{2,6})$/u
/** "绿城物业服务集团有限公司绍兴" had no room for the rest, and "中国石化销售股份有限公司浙江绍兴石油" is known without that. */
const branchOfCompany = /^(\p{Script=Han}{4,}?有限(?:责任)?公司)(\p{Script=Han}{2,})$/u
function companyIn(whole: string): string {
  const [, company = '', branch = ''] = branchOfCompany.exec(whole) ?? []
  const [town, ...others] = wordsIn(branch.replace(/(石油|[分支]公?司?)+$/, ''))
  return town?.kind === 'place' && others.every(({ kind }) => kind === 'place') ? company : ''
}

/** "宜家家居用品" of "宜家(中国)家居用品" */
const townWithin = /(?<=^\p{Script=Han}{2,})[(（](\p{Script=Han}{2,3})[)）](?=\p{Script=Han}{2})/u
function withoutTown(whole: string): string {
  const [, town = ''] = townWithin.exec(whole) ?? []
  return town === '中国' || isCity(town) ? whole.replace(townWithin, '') : whole
}

function shortNameOf(whole: string): string {
  const [, way = ''] = wayOfTicket.exec(whole) ?? []
  if (way && !hasRoom(whole) && hasRoom(way)) return way
  const company = companyIn(whole)
  if (company) return shortNameOf(company)
  const anywhere = withoutTown(whole)
  if (!hasRoom(whole) && hasRoom(anywhere)) return shortNameOf(anywhere)
  // What has no name is called by its moment.
  if (!/\p{L}/u.test(whole) || (hasRoom(whole) && isBetweenFriends.test(whole))) return whole
  const first = hasRoom(whole) ? '' : firstTold(whole)
  if (first) return first
  const whom = whole.replace(
    /^(\p{Script=Han}{2,6}[-－—]给|(\p{Script=Han}{2,6}[-－—])?(转给|发给|来自))\s?(?=[a-z]\P{Script=Han}*$)/iu,
    '',
  )
  if (whom !== whole && !hasRoom(whole)) return shortNameOf(whom)
  const where = goalOf(whole)
  const journey = where && whole.replace(numberOfTrain, '')
  if (hasRoom(whole) && where) return whole
  if (journey && hasRoom(journey)) return journey
  if (where && hasRoom(where)) return where
  // "babycare旗舰店" of "退款天猫-babycare旗舰店": that money has come back shows beside it.
  const told = whole.replace(/(?<=\S{2})[-－—]退款$/, '')
  const inFiles = shortened(
    hasRoom(told) ? told : told.replace(/^(退款[-－—:：\s]*|refund from )(?=.{2})/i, ''),
  )
  const name = hasRoom(inFiles) ? inFiles : inFiles.replace(/playstation/i, 'PS')
  if (hasRoom(name)) return name
  if (!/\p{Script=Han}/u.test(name)) return latinName(name, hasRoom)
  const [, latin = '', rest = ''] = twoScripts.exec(name) ?? []
  const isOfAny = isOfAnySeller(rest)
  const isNamed = !isOfAny && wordsIn(rest).some(isThing)
  // "AirTag" of "Apple AirTag 四件装", "Midjourney" of "Midjourney会员月卡", and "争鲜" of "Sushi Express争鲜"
  if (latin && !isNamed && (name.includes(` ${rest}`) || (isOfAny && !hasRoom(`${latin}会员`))))
    return latinName(latin, hasRoom)
  if (latin && !isNamed && hasRoom(rest) && isShop.test(latin)) return rest
  // Behind "豆腐猫砂" nothing is left out in the middle of "原味6L四包装".
  const withoutModel = name.replace(model, (found, _, place) =>
    wordsIn(name.slice(0, place)).some(isBought) ? found : '',
  )
  const details = [domain, latinBehind, official]
  const short = littleByLittle(
    details.reduce((rest, form) => rest.replace(form, ''), withoutModel).trim(),
    hasRoom,
  )
  if (hasRoom(short)) return short
  const phrases = phrasesIn(name).filter(({ text }) => hasRoom(text))
  if (phrases.length === 0) return name
  const beginnings = phrases
    .map(({ text }) => text)
    .filter((text) => text.length > 1 && beginsWith(name, text) && !isTornFrom(name, text))
  const begin = beginnings.findLast((text) => isThing(wordsIn(text).at(-1) as Word)) ?? beginnings.at(-1)
  // "手机充值" of "手机充值 移动100元"
  const [part = ''] = /^\p{Script=Han}+(?=[-－—\s])/u.exec(name) ?? []
  const isWhole =
    begin && part.startsWith(begin) && hasRoom(part) && !wordsIn(part).some(({ kind }) => kind === 'trait')
  const best = bestPhrase(name, phrases, learnedPhrases.scoreOf)
  const thing = mainThing(wordsIn(name))?.text ?? ''
  return (
    [isWhole ? part : '', begin ?? '', best, thing].find(
      (some) => some && hasRoom(some) && some.includes(thing),
    ) ?? name
  )
}
