import { remembered } from '../../core/Latest'
import { categoryWords } from '../../core/words'
import { knowsThing } from '../category/categoryByWords'
import { isTown } from './naming/latinName'
import { wordKinds } from './naming/words'

/*
 * What a bill from elsewhere is called: the shop, the person or the thing by which somebody knows it again. Words that
 * fit anybody's bill are taken out of a text; what is left of it tells how much it says.
 */

/** Longer words first, so that nothing is left of them. */
const anyOf = (words: string) => {
  const all = words.trim().split(/\s+/)
  return new RegExp(all.sort((one, other) => other.length - one.length).join('|'), 'giu')
}

/** Who has carried the money and how, what whoever sells or sends something writes, and where. */
const anybodys = `
  支付宝 财付通 微信 云闪付 (中国)?银联 商务 一网通 网银(互联)? apple\\s?pay pos 京东支付 美团支付 抖音支付 翼支付 和包 收钱吧 客如云 二维火 哗啦啦 美味不用等 银豹(收银)? (北京)?三快(在线)? (上海)?拉扎斯 网银在线([(（]北京[)）])? 钱袋宝 拉卡拉 通联 合众易宝 (上海)?付费通 聚合
  (online|card|mobile|bank)\\s?payment (bank\\s?)?transfer(\\s?(in|out))?
  (外币|[\\d,.]*\\s?\\b(usd|eur|gbp|jpy|hkd|mop|twd|krw|thb|sgd|myr|vnd|idr|php|aud|nzd|cad|chf)\\b[\\d\\s,.]*) ^(refund|withdrawal|payment|purchase|remittance)$ ^(payout|payment|transfer|settlement)\\s(?=\\S*\\d)[a-z\\d]{6,}$
  ^(jan(uary)?|feb(ruary)?|march|april|june?|july?|aug(ust)?|sept(ember)?|oct(ober)?|nov(ember)?|dec(ember)?)$
  第三方 (跨境|境外)(?!汇|电商) 网联 行内 实时 代收 (客户|顾客)(?=消费|支付|付款) 柜[台面] 总行 汇兑 (仅|极速|售后|缺货|少[件发]|破损|部分|差价)退款 渠道 冲正 退汇
  (市民|社保|医保|信用|会员|工会|校园|交通|工资|福利)卡(?=消费|支付) 一卡通(?=消费|支付) 代缴 批扣 定期(?=转[账出入]) (协议|委托|约定|签约)(?=支付|扣款|代扣|付款|转账) \\d天无理由(退[换货]+)? 个人(?=\\S{0,2}(转账|汇款)) 预授权(完成)? pos机 网付 ^龙支付$ 个账(?=支付) 分期(?=消费$)
  平台 (京东)?自营 电商 [(（](中国|北京|上海|杭州|深圳)[)）]
  有限责任 股份 有限 公司 科技 信息(?!费) 技术
  扫一扫 扫(二维)?码 二维码 [收付]款码 收钱码 经营码 乘车码 条码 被扫 主扫 小程序 支付分 当面付 闪付 刷卡 [无持]卡 储蓄卡 借记卡 尾号 免密 无感 快捷 在线 人民币
  线[上下] 网上 网络 手机(?!充值|\\s?第\\d) 掌上 移动支付 自动 自助(终端)? 统一 智慧 堂食 到店 跨行 他行 本行 人行 互联网? [贷借]记 [往来]账 小额 定时 ATM 电子 批处理 批量 业务 普通 单次 现金 便民 日常
  (经济|舒适|豪华|优享|特惠)型 ^([轻优尊惠]享|惠选|[快极]速|(惊喜)?特价|一口价)([快拼专]车)?(订单)?$ 市内 电子商务 \\S{2,4}银行清算户 代发(其[他它])?款项? 分期付款 天天低价 薄利多销 物美价廉 先(用|享|骑|乘车?|采)后付款? 进?货款 确认收货 路边 楼下 门口 我付的 原路(退回|返回)? 投保成功 小票[\\d\\s-]* 支付 [代应实预现后]付 我?先?垫[付了的钱]+ 代发 付[款费]? 收[款费银] 掌银 收银台 到账 扣款 代扣 扣[收划] 缴[费纳] 交易 消费 购[买物票] 销售 [点买埋]单 结[账算] [下订]单 订单(编?号|编码) 选座(?!费)
  ^[已未待]缴$ ^单位$ ^\\d{1,3}(分钟|小时|[天晚日年]|个月)$ \\d+(小时|分钟)场地? (实时|预约)单 核销 (医保)?结算自[付费] 应还 \\S{2,3}[通付]扫码 工资卡\\d* 店内 点餐([a-z]?\\d{1,3}号?桌?)? 用餐 预[订约定] 充值 储值 续费 提现 取现 [存取]款 转[账入出存支] 汇[款入出] 存入 取出 [现支]取 [现支]支 现存 提取 约定 退[款货票回] 撤销 收益 费用 金额
  账户 [账卡]号 类型 方式 状态 系统 对方 户名 时间 日期 提醒 通知 动账 变动 成功 不计入?收支 第?\\d+([/／]\\d+)?期 已还 \\d{1,2}[.]\\d{1,2}交易 (\\d{1,2}[-./]\\d{1,2})?[记入]账日? 于?\\s?\\d{1,2}[.]\\d{1,2}\\s?(购买|续[订费]|订[购阅]) 交易日期? 订单 [单编户桌序]号 桌号[a-z]?\\d{1,3} [a-z]?\\d{1,3}号?桌 桌台\\d* 子?钱包支付 运单号 编码 账单 明细 商[品家户] 店铺 门店 物品 用品 零售 服务费? 详情 收入 支出 其[他它] 公共 商业 生活(?!费) 亲友代付 亲[属情]卡 发(普通|拼手气|出)?红包
  出票 扣费 已从\\S{1,6}扣除 已退回?[至到]?(花呗|零钱通?|余额宝?|银行卡|支付宝) 取[餐件货]号 对公 实缴 缴款 号码 [(（]元[)）] 人民币元 [你您]?已支付 \\S{1,4}使用亲[属情]卡 行程(结束|完成)? 由\\S{1,4}(记录|记账|添加|创建) 共\\d+[件笔] 近[一三六半]个?[月年] 均码 默认 [x×*]\\s?\\d+ 付费 超级 黄金 白金 黑胶(?!唱片) 豪华 连续 包[月季年] ([月季年周次]|周期|\\d+日)卡 [月季年]度 成人 儿童 学生 [单双]人 [\\d一二两三]大[\\d一二两三]小 一日票 一对一 远程 报名 \\d+节课 ([x×*]\\s?)?\\d{1,4}[张件份单]
  卖给\\s?[^\\s的]+ 红包 拼手气 (我发起的)?群收款 [美团抖音]*月付 收到 [一这][笔个] [给向]你 [帮给]ta aa 备注 的 给 来自
  ^\\p{Script=Han}+(快乐|大吉|顺利|之喜|题名)(?!\\p{L}) (女神|妇女|母亲|父亲|情人|儿童|教师|元宵|重阳)节 七夕 除夕 周[一二三四五六日末] 星期[一二三四五六日天] 生日 新年 新春 春节 元旦 中秋 端午 国庆 圣诞 节日 新婚 快乐 恭喜 发财 大吉大利 百年好合 早生贵子 永结同心 白头偕老 生意兴隆 财源广进 前程似锦 福如东海 寿比南山 阖家幸福 身体健康 健康成长 万事如意 谢谢[你您啦了]? 感谢 辛苦[了啦]? 欢迎 光临 惠顾
  (20\\d{2}年)?(\\d{1,2}|[一二三四五六七八九十]{1,2})月(份|[上下]半?月?$)? [上下]半[月年] [上中下]旬 第?[一二三四1-4]季度 [a-z]*\\d{4,}[a-z\\d]* \\p{Script=Han}[a-z](?=[a-z]*\\d)[a-z\\d]{5,6} 双\\d{2} \\S*约定提取 门诊 诊疗 挂号 银行
  ^每个?[天日周月年]$ [这本上]个?(周|月|星期|礼拜) [今昨前当][天日] 前?[一两二三四五六八九十半]+(个半?月|天|周|月份|次(?!元)) 第[一二三四五]次 第[\\d一二三四五]+周 卖的 取消 剩下 同上 老样子 补[记录的] 头一笔 记不清了? 忘记?了 已结清?
  [还借]钱 学习进步 好好学习 天天向上 早日康复 一帆风顺 一路平安 步步高升 平平安安 岁岁平安 笑口常开 吉祥如意 心想事成 年年有余 大展宏图 鹏程万里 套餐 包邮 包顺丰 (顺丰)?到付 (同城|买家)?(自提|面交) [定订押]金 尾款 满\\d+[减送]\\d+(活动|优惠)? [\\d.]+折(优惠)? 自费 医保(?=\\S) 代 到 台 卡 版 款 费`

/** Where anybody buys anything. */
const markets =
  '(淘宝|闲鱼|转转)[买卖]家 klook(客路)? 客路 多抓鱼 孔夫子旧书网 网易云课堂 腾讯课堂 马蜂窝 途牛 爱彼迎 airbnb agoda booking\\.com trip\\.com kkday 穷游(网)? 秀动 票牛 (微信|抖音|快手|视频号)小店 淘宝 天猫(国际)?(?!精灵) 京东(到家|拍拍|国际)? jd(?![a-z]) 拼多多 多多(?!买菜) 美团(?!买菜) (大众)?点评 口碑 饿了么 快团团 群接龙 抖音 小红书 小鹅通 闲鱼 有赞 微店 阿里 唯品会 得物 转转 飞猪(旅行)? 携程(旅行网?)? 同程(旅行)? 去哪儿网? 淘票票 猫眼 格瓦拉(生活)? 大麦网? 快手 苏宁(易购)? 国美 当当网? 腾讯 网易(?!云音乐)'

/** What a book has categories for, and whoever sells it. */
const kinds = `
  网购 超市 便利店? 商[超场城] 会员 vip 保险 [门船车]?票
  外卖 酒旅 闪购 秒送 团购券? 同城 还款 地铁 轻轨 公交 单车 骑行(\\d+(分钟|小时))? 乘车 打车 [快专拼]车 顺风车 加油站? (自动)?售货机 爱心(?![早午晚]餐) 捐款 (单笔|分分|[日月])捐
  ${Object.keys(categoryWords)
    .filter((name) => name !== '工资' && name !== '奖金')
    .join(' ')}
  ^[衣食住行吃穿喝用玩学医]$ 三餐 饮食 聚餐 聚会 [早中午晚]+[餐饭] 夜宵 影院 药店 饭店 书报杂志 吃饭 买菜 买药 电影 宝宝 吃喝 餐 美食 食品 酒水 饮[品料] 生鲜 百货 日用品 出行 投资 信用 借还 装扮 家[居装]
  健康 文化 休闲 爱车 养车 电器 户外 美发 母婴 亲子 酒店 旅游 教育 培训 课程 公益 存取 人情(往来)? 资金(划转|往来)? 住房 子女`

/** No name is longer. */
const longest = 60

const ofStart = <Answer>(answer: (text: string) => Answer) => {
  const known = remembered(answer, 100)
  return (text: string) => known(text.slice(0, longest))
}

const without = (words: RegExp) => ofStart((text) => text.replace(words, '').replace(/[^\p{L}\p{N}]/gu, ''))
const withoutAnybodys = without(anyOf(anybodys))
const withoutKinds = without(anyOf(anybodys + kinds))
const withoutMarkets = without(anyOf(`${anybodys} ${kinds} ${markets}`))
const knowsStart = ofStart(knowsThing)

/** Banks and maps have it behind the name of a shop. */
const city =
  /^(北京|上海|天津|重庆|广州|深圳|杭州|南京|苏州|宁波|成都|武汉|西安|长沙|郑州|青岛|厦门|合肥|福州|济南|大连|沈阳|哈尔滨|长春|太原|石家庄|南昌|南宁|昆明|贵阳|兰州|西宁|银川|乌鲁木齐|拉萨|海口|三亚|呼和浩特|无锡|常州|温州|佛山|东莞|珠海|泉州|烟台)市?$|^\p{Script=Han}{2,3}市\p{Script=Han}{1,3}[区县]$/u

export const isCity = (text: string) => city.test(text) || isTown(text)
/** "肯德基 南京" and "苏果超市 江苏南京" */
export function withoutCity(name: string): string {
  const [, shop = '', place = ''] = /^(.*\S{2})\s(\S+)$/.exec(name) ?? []
  const isPlace = isCity(place) || (place.length === 4 && isCity(place.slice(2)))
  return isPlace && !isCity(shop) ? shop : name
}

/** Whether a text would fit anybody's bill, as "扫码付款" or "生日快乐" do. */
export const namesNothing = (text: string) => isCity(text) || !withoutAnybodys(text)

/** Whether a text says no more than a category does, as "餐饮美食" or "超市购物" do. */
export const namesKind = (text: string) => !withoutKinds(text)

/** Whether a text says more than a marketplace does. */
export const tells = (text: string) => !isCity(text) && withoutMarkets(text) !== ''
const market = new RegExp(markets.replaceAll(' ', '|'), 'u')
const everyMarket = new RegExp(`${market.source}|商城`, 'gu')
/** "打车" of "美团打车-订单2612" and "先骑后付" tell what it was, "美团订单" doesn't. */
export const soldAtMarket = (text: string) => !namesNothing(text.replace(everyMarket, ''))
export const namesMarket = (text: string) => market.test(text)

/** Nobody knows the companies behind these apps. */
const apps = {
  拉扎斯: '饿了么',
  猫眼: '猫眼电影',
  优酷: '优酷',
  爱奇艺: '爱奇艺',
  三快: '美团',
  网银在线: '京东',
  钱袋宝: '美团',
  合众易宝: '抖音',
  付费通: '拼多多',
  易付宝: '苏宁易购',
  东方汇融: '携程',
  一九付: '滴滴',
  寻梦: '拼多多',
  汉涛: '大众点评',
  腾讯计算机: '腾讯',
  康成投资: '大润发',
  行吟: '小红书',
  小桔: '滴滴',
  识装: '得物',
  宽娱: '哔哩哔哩',
  壹佰米: '叮咚买菜',
  昊超: '天猫超市',
  钧正: '哈啰',
  哈啰普惠: '哈啰',
  优行科技: '曹操出行',
  领行科技: 'T3出行',
  格物致品: '抖音商城',
  大麦文化: '大麦网',
  幻电: '哔哩哔哩',
  赫程: '携程',
  携程计算机: '携程',
  迅销: '优衣库',
  金拱门: '麦当劳',
  英特宜家: '宜家',
  华程西南: '携程',
  京东世纪: '京东',
  顺易通: '捷停车',
  赛壹: '7-Eleven',
  茶悦: '茶颜悦色',
  美西西: '喜茶',
  联合网络通信: '中国联通',
  嘀嘀: '滴滴',
  字跳: '抖音',
  微播视界: '抖音',
  天猫技术: '天猫',
  盒马网络: '盒马',
  朴朴电子: '朴朴超市',
  高德软件: '高德打车',
  首约: '首汽约车',
  宸祺: '如祺出行',
  赛可出行: '享道出行',
  京邦达: '京东物流',
  铁路网络: '铁路12306',
  中铁程: '铁路12306',
  摩拜: '美团单车',
  申通地铁: '上海地铁',
  中铁网络: '铁路12306',
  柒一拾壹: '7-Eleven',
  宜家贸易: '宜家',
  巴比食品: '巴比馒头',
  品道餐饮: '奈雪的茶',
  青奇科技: '青桔',
  挚想科技: '怪兽充电',
  微梦创科: '微博',
  智者天下: '知乎',
  度友科技: '百度网盘',
  思维造物: '得到',
  卡路里科技: 'Keep',
  趣拿: '去哪儿',
  同城必应: '闪送',
  华品博睿: 'BOSS直聘',
}
/** Banks write them also without "公司". */
const firms = '中铁网络|网银在线|钱袋宝|合众易宝|付费通|易付宝|东方汇融|一九付'
const companyOfApp = new RegExp(
  `^\\p{Script=Han}{0,3}(?:(${Object.keys(apps).join('|')})[^-－]*(?:公司|科技|技术|网络)(?:[(（]\\p{Script=Han}+[)）])?|(${firms}))$`,
  'u',
)

/** Beside the company may stand the app, or a shop that tells more. */
export const appOf = (name: string) => {
  const parts = name.split(/[-－—]/).map((part) => part.trim())
  const place = parts.findIndex((part) => companyOfApp.test(part))
  const [, registered, firm] = companyOfApp.exec(parts[place] ?? '') ?? []
  const company = registered ?? firm
  const others = parts.toSpliced(place, 1)
  return company && !others.some(tells) ? apps[company as keyof typeof apps] : ''
}

/** Whoever calls taxis also has drivers for one's own car: "代驾服务" and "停车缴费" of 高德. */
export function appBeside(party: string, goods: string): string {
  const app = appOf(party)
  const isOther = app.endsWith('打车') && /代驾|停车|加油|充电|洗车|租车/.test(goods)
  return isOther ? app.replace('打车', '') : app
}

/** "鸭腿饭" tells more than "吃饭" does, and "有点贵" only beside it. */
export function goodsAndNote(goods: string, note: string): string[] {
  if (!namesKind(goods) || namesKind(note)) return [goods, note]
  return namesNothing(goods) || knowsStart(note) ? [note, goods] : [`${goods} ${note}`]
}

/** The shop comes before "晚饭", and that before "付款". */
export const mostTellingFirst = (texts: string[]) => [
  ...texts.filter(tells),
  ...texts.filter((text) => !tells(text) && !namesNothing(text)),
  ...texts.filter((text) => !tells(text) && namesNothing(text)),
]

/** Whom something was for, or who has given it. */
export const isKin =
  /^[老大小]?[爸妈爹娘爷奶公婆哥嫂姐弟妹叔伯婶舅姑姨]{1,2}$|^(爷爷|奶奶|外[公婆]|姥[姥爷]|父母|[儿女][子儿])$/

const longestAside = 3
/** Where, when or for whom, but not what for: "泰国8天" of "旅行保险-泰国8天", and "女儿" of "早餐-女儿" */
const isAside = (text: string) =>
  isKin.test(text) ||
  /^(.|机场|车站|医院|公司|酒店|(?!.*[店馆宿栈房])\p{Script=Han}{2,5}\d+[天日晚])$/u.test(text) ||
  (text.length <= longestAside && !knowsThing(text) && wordKinds.get(text) !== 'shop')

/** "老盛昌汤包" of "饿了么外卖订单-老盛昌汤包", and "小象超市" of "小象超市-订单24120123456" */
export function withoutKind(name: string): string {
  // What has come back, was owed or given away is called by that, and a station alone tells no journey.
  if (
    /^退款|还[款钱]|^捐|(^|[-－—])(生日(红包|礼物)|维修$)|^维修[-－—]|^礼物|^腾讯公益|^(地铁|公交|轻轨)/.test(
      name,
    )
  )
    return name
  // What "100钻石" are for, only the app tells.
  if (/^\S{2,6}充值[-－—]\d+\p{Script=Han}{1,3}$/u.test(name)) return name
  // "5-6月" is one, and "D-3112".
  const parts = name.split(/((?<!\d月?|\b[A-Z]{1,2}(?=-\d))[-－—–:：]+\s*|[-－—–:：]+(?!\d)\s*)/)
  const isTold = (part: string) => city.test(part) || tells(part)
  const isKind = (part: string) =>
    !isTold(part) && !/\d/.test(part) && !namesNothing(part) && !namesMarket(part)
  // "婴儿餐椅-定金" is followed by "婴儿餐椅-尾款".
  const isPart = (part: string) =>
    isTold(part) || /^(预付)?([定订押]金|尾款|首付款?|会员[储充]值)$/.test(part)
  const [first, last] = [parts.findIndex(isPart), parts.findLastIndex(isPart)]
  // "打车-先享后付"
  if (first < 0) return parts.filter((part) => /\p{L}/u.test(part) && !namesNothing(part)).join('-') || name
  // "美团" of "美团-福州"
  const where = parts.slice(first, last + 1).join('')
  if (
    (isAside(where) || city.test(where) || (/[险费]$/.test(parts[0] ?? '') && !/[险费](?!人)/.test(where))) &&
    parts.some(isKind)
  )
    return name
  const told = (city.test(where) && parts.find(namesMarket)) || where
  // "电影票" tells more than "武汉CBD店2张".
  const kind = parts[first - 2] ?? ''
  // "酒店预订-香港佐敦" names no hotel.
  if (kind === '酒店预订' && !knowsThing(told)) return name
  if (/(票|酒店预订|住宿)$/.test(kind) && /店(\d+张)?$/.test(told) && !knowsThing(told)) return kind
  // "武商影城" of "猫眼电影票-武商影城2张"
  return kind.endsWith('票') ? told.replace(/(?<=[城院])\d+张$/, '') : told
}

/** "古丽·艾合买提" has a dot. */
export const isPerson = (name: string) =>
  /^(?!.*[站店馆]$)\p{Script=Han}[\p{Script=Han}*]{1,2}$|^\p{Script=Han}{2,8}[·•．]\p{Script=Han}{2,8}$/u.test(
    name,
  ) && !knowsThing(name)

/** How much of a text is left without such words. */
export const ownPart = (text: string) => withoutKinds(text).length
