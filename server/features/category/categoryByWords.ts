import { remembered } from '../../core/Latest'
import type { Category } from '../../core/schema'
import { shopIn } from '../../core/shops'
import { simplified } from '../../core/simplified'
import { categoryOfThing, longestThingIn } from '../../core/things'
import {
  categoryHints,
  categoryWords,
  entryWords,
  marketWords,
  paymentWords,
  surnames,
} from '../../core/words'

/** Longer words first, so that they are found where a shorter one begins alike. */
const patterns = [categoryWords, categoryHints].flatMap((lists) =>
  Object.entries(lists).map(([name, list]) => {
    const words = list.trim().split(/\s+/)
    const pattern = new RegExp(words.sort((one, other) => other.length - one.length).join('|'), 'giu')
    return { name, pattern, isHint: lists === categoryHints }
  }),
)

/** What is heavier tells what was paid for. */
const weakest = 1
const maker = 0.95
const entry = 0.75

/** What is called behind them was bought there. */
const supermarket =
  /^(沃尔玛|大润发|家乐福|华润万家|屈臣氏|名创优品|美宜佳|胖东来|丹尼斯|开市客|京客隆|会员店|超级市场|supermarket)$/i

/** "健身月卡" and "房贷还款" belong to what was paid for, as "拼多多 雨鞋" does. */
function weightOf(word: string): number {
  if (marketWords.test(word)) return 0.5 + word.length / 100
  if (entryWords.test(word)) return entry
  if (supermarket.test(word)) return 2
  // "采耳师傅" mends nothing, and the "租金" of a tent pays for no flat.
  if (word === '师傅' || word === '租金') return weakest
  // What they are stuck on tells more.
  if (word === '贴纸') return maker
  return paymentWords.test(word) ? 1.5 : word.length
}

const teaShops = '喜茶|奈雪|古茗|茶百道|沪上阿姨|一点点|蜜雪冰城|茶姬|益禾堂|书亦|茉莉奶白|甜啦啦'
const teaShop = new RegExp(teaShops)

const fruitPlace =
  '(苹果|橘子?|橙子?|桃|梨|枣|杏|李子|樱桃|葡萄|荔枝|杨梅|榴莲|芒果|香蕉|柠檬|石榴|菠萝|椰子?|枇杷|龙眼)([岛沟谷湾坑洲坪岭寨坝]|[古小]镇|公园|景区|园(?=革命|景区|\\S?[路街站]))'

/** "丹东草莓5斤 顺丰" */
const sentWith =
  /(?<=[\d半](斤|k?g|[箱盒袋件只个枚罐瓶包])装?\s?)(顺丰|京东|德邦|邮政|[中圆申]通|韵达)(快递)?(?=\s|$)/gi

/** Of "超市（菜、牛奶、猫条）" the first thing tells most. */
const alsoBought = /(?<=[（(][^（()）、]{1,8})、[^（()）]+(?=[）)])/g

const fruit =
  '苹果|橘子?|桔子?|橙子?|桃子?|梨子?|枣子?|柿子?|李子|樱桃|葡萄|荔枝|杨梅|芒果|香蕉|柠檬|石榴|草莓|西瓜|蓝莓|枇杷|水果'

/** What texts say beside what was paid for, and what stands there instead. */
const misleading: [RegExp, string][] = [
  // Who sits at "3号桌" or wants "不要香菜" tells a cook so, and has bought none of it.
  [/\d+号桌(?!子)|靠窗\S?桌/g, '堂食'],
  [/(不[吃放]|不要(?![了的])|别[放加]|[多少免]放)\p{Script=Han}{1,3}(?=[\s，,。、！!~]|$)/gu, ''],
  // What fruit grows in, is wrapped in or flies with is none, nor is whom somebody pays for picking it.
  [
    new RegExp(
      `(${fruit})(?=专用|纸箱|泡沫|网套|套袋|种植|修剪|冷库)|(?<=行李\\S{0,2}[-－—·\\s])(${fruit})|(?<=[姐哥嫂叔姨婶])[摘采](${fruit})`,
      'g',
    ),
    '',
  ],
  [/(?<!\p{Script=Han})大?枣山(?=[\s，,]|$)|(?<=[个对只])大?枣山(?=[\s，,]|$)/gu, '馍'],
  [/银耳[钩钉环圈坠饰夹线]/g, '耳环'],
  // Tickets tell for which age they are, and nobody's birthday.
  [/老人(?=票)|(?<=票\S{0,10})\d+周岁|\d+周岁(?=以[上下])/g, ''],
  [/孝敬(?=晚辈)/g, ''],
  // Shops are called "木作笔记".
  [/(?<=^\p{Script=Han}{2})笔记(?=\s\p{Script=Han}{3})/gu, ''],
  // Where goods go tells less than what they are, and so does where they may be used or taken.
  [
    /(?<=\p{Script=Han}\S*\s)寄(北京|上海|广州|深圳|天津|重庆|成都|杭州|南京|武汉|西安|长沙|苏州|郑州|青岛|厦门)(?=\s|$)/gu,
    '',
  ],
  [/(?<=[^\s\-－—·]{2})(?<!美团|京东|达达|顺丰|闪送)同城配送/g, ''],
  [/查看物流|免运费/g, ''],
  // "汤圆 湾仔海鲜街" and "糖水 水产市场店" tell where they are sold.
  [/(?<=\p{Script=Han}{2}\s\p{Script=Han}{0,4})(海鲜|水产|菜场)(?=街|市场店|口)/gu, ''],
  [/(酒店|宾馆|民宿|客栈|旅馆)+(?=专?用|同款)|农家乐(?=种子|农具|农资)/g, ''],
  [/(航空|民航)(?=可[携带用]|食品|飞行学院|大学|学院)|(?<=可[上带])飞机|飞机(?=可[携带用上])/g, ''],
  // A phone is called by its number, and a canteen's "IC卡" is no device.
  [/手机(?=尾号|号)|(?<![a-z])ic卡(?=充值|缴费)/gi, ''],
  // "瑞幸咖啡(火车站店)" and "快剪（杨家湾地铁站）" sell no journeys, nor does "全季酒店济南火车站店", and
  // "家润多超市雨花店" no flowers.
  [
    /(?<=[(（])[^()（）]{0,30}(?:[站场院学校园寓舍心路街道城区楼口山桥湾坝坪谷里巷门港河江湖]|(?<!鲜)花|高铁|万达|银泰)店(?=[)）])|(?<=[(（])[^()（）]{0,30}(?:地铁|公交|火车|高铁)站(?=[)）])|(?<=酒店|宾馆|超市|百货|商场|华润万家|屈臣氏|沃尔玛|大润发|名创优品|药房|餐厅|面馆|奶茶|咖啡|火锅|烧烤)\p{Script=Han}{2,12}店(?!\p{L})|(?<=\p{Script=Han}{2})\p{Script=Han}{2}[街路]店(?!\p{L})/gu,
    '',
  ],
  // Nor does "汉庭长沙火车站店", and fuel comes from "中石化森林动物园站".
  [
    /(火车|高铁|[汽动客]车|地铁|机场|医院|大学城?|公园|动物园|植物园|博物馆|(奥体|体育)中心|体育[场馆])站?店(?=$|[\s)）])/g,
    '店',
  ],
  [/(?<=石化|石油|壳牌|充电|超充).{2,12}(?<!加油|充电)站/g, ''],
  // Nor does "优衣库丹尼斯店" sell what others do in the same house.
  [/(?<=\p{Script=Han}{2})(丹尼斯|天虹|大洋|国贸|银泰|万达|万象城|大悦城|百货|广场)店(?=$|\s)/gu, '店'],
  // "全家福州路店" takes no pictures.
  [/全家(?=福[州建鼎清田])/g, '全家便利 '],
  // "邻居家超市" has nothing to do with "居家", nor has "携程旅行-高铁票" with a stay.
  [/邻居|(?<=携程|飞猪|同程|途牛)旅行网?/g, ''],
  // Who charges a car at a "体育馆充电站" or leaves it at a hospital pays for nothing else there.
  [/(?<!\p{Script=Han})\p{Script=Han}{0,30}([超快慢]充|充电|换电)[站桩棚]/gu, '充电站'],
  [/(?<!\p{Script=Han})\p{Script=Han}{1,30}(?=停车[场库楼])/gu, ''],
  // Whoever goes to "地铁-博物馆站" or "地铁乘车-动物园" pays for the way only.
  [/(?<=地铁|公交|乘车).{1,12}站|(?<=(地铁|公交|乘车|停车)\S{0,3}[-－—·]).+/g, ''],
  // Nor does a journey from "客运东站-少林寺" tell what is there.
  [/(?<=(客运|火车|汽车|高铁)[东南西北总]?站)\s?[-－—→至到]\s?\S+/g, ''],
  // "汽车票" pays for no car, nor does "长途汽车".
  [/(?<=长途|出租)汽车|汽车(?=票|客运|运输|影院|[东南西北]?客?运?站)/g, '客车'],
  // "交通罚款" is paid for a car, and "交通银行" carries nobody.
  [/交通(?=罚[款没]|违[法章]|银行|大学)|芝麻(?=信用)/g, ''],
  // Who sees a film may eat popcorn: "万达影城 2张+爆米花套餐"
  [/(?<=\d[张位]\S{0,3}|[大小]\d小|票|观影)[+＋]\S+/g, ''],
  // "水果茶" is a drink, "水果湖", "花果园" and "酒仙桥" are parts of a town, as "软件园" is of many.
  [/水(?=果[茶湖])|水果(?=\S{0,3}(蛋糕|糖))|月牙(?=[泉湾山])|花果园|酒仙桥|软件(?=园)/g, ''],
  // Who learns at "民航大学" doesn't fly there.
  [/(民用?|国际)?航[空天]*(?=\p{Script=Han}{0,4}(大学|学[院校]|职院|技校))/gu, ''],
  // Nobody eats what only may touch food, nor a "咖啡色皮鞋".
  [/食品级|食用级/g, ''],
  [
    /(咖啡|奶茶|奶油|牛油果|巧克力|抹茶|豆沙|葡萄酒?|柠檬|苹果|樱桃|西瓜|薄荷|橄榄|蜜?桃|橘子?|枣|杏|茶|米)色/g,
    '',
  ],
  // Nor is a "酒红" coat a wine, or an "奶油绿" one a sweet.
  [/[酒枣]红(?=色|$|\s)|(奶油|牛油果|抹茶|薄荷|橄榄|豆沙|燕麦|香芋|焦糖)[白绿紫蓝棕灰黄杏](?=色|$|\s)/g, ''],
  // Whoever orders a meal with somebody has bought none of what that one is called, and toys come from "机器人商店", too.
  [/(?<!\p{Script=Han})\p{Script=Han}{2,8}(?<![\d一二两三四五六七八九十早晚几])点的(?=\p{Script=Han})/gu, ''],
  [/机器人(?=商店|餐厅|咖啡|售)|钻石(?=沙滩|广场|大厦)/g, ''],
  // Nobody learns from what one sits on.
  [/学习椅/g, '椅子'],
  [/学习桌/g, '书桌'],
  // What is tried first may be anything, and so is what needs a locker.
  [/^((体验|试听)课|储物柜|寄存柜|更衣柜)$/g, ''],
  // Nobody takes what is given to animals, nor drives on what a fuel station's shop sells.
  [/[鸡鸭鹅猪牛羊蜂兽]药|(石化|石油|加油站)\S*(?=便利店)/g, ''],
  // "麦当劳&麦咖啡" sells more than coffee, and a tea shop's company no meals.
  [new RegExp(`(?<=麦当劳)\\s?[&＆+]?\\s?麦咖啡|(?<=${teaShops}).+`, 'g'), ''],
  // Who may come along, or what a garment is for, tells less than what was paid for: "宠物友好餐厅", "休闲双肩包".
  [
    /(宠物|狗狗|猫咪|亲子|儿童)友好型?|汽车(?=旅馆|营地)|休闲(?![裤鞋衣服装])(?=\p{Script=Han}{0,5}(包(?![间厢房场])|[裤鞋帽衣衫裙袜靴椅]|西装|外套|皮带|夹克|零食|食品))/gu,
    '',
  ],
  // So does an insurance that came with it, as in "租车3天+保险".
  [/(?<=\S{2})\s?[+＋含]\s?\p{Script=Han}{0,3}(保险|险)(?=\s|$)/gu, ''],
  // "榴莲岛" and "葡萄沟" are places to see, and nothing that is called after them is a fruit.
  [new RegExp(`${fruitPlace}(?=门票|\\s|$)`, 'g'), '景区'],
  [new RegExp(fruitPlace, 'g'), ''],
  // They are no children, though they have toys, and neither their snacks nor their haircuts are ours.
  [
    /毛孩子|[喵汪]星人|宠物\p{Script=Han}+|((?<![天熊])[猫狗][咪狗]?|鹦鹉|仓鼠)\S{0,2}(零食|玩具|罐头|体检|看病|医疗|爬架|围栏|美容|剪?指甲)/gu,
    '宠物',
  ],
  // Who eats there or keeps biscuits there pays for no road and no paper.
  [/高速(?=服务区)|车辆(?=段)|办公室(?=\p{Script=Han}*[的吃喝])/gu, ''],
  // "教育局旁早餐" and "早餐 教育局对面" teach nobody, and "狗年邮票" are for no dog.
  [
    /\S{2,6}(旁边?|对面|楼[上下])(?=\s?\p{Script=Han}{2})|(?<=\S\s)\S{2,6}(旁边|对面|楼[上下])(?=\s|$)|[鼠牛虎兔龙蛇马羊猴鸡狗猪]年(?!糕)|狗(?=尾[巴草])/gu,
    '',
  ],
  // "夜市买袜子", "火车上买水" and "酒店早餐": where something is bought tells less.
  [/\S{1,6}[上里场站市店口门馆园院](?=买(?!单)\S|停车(?!场)|[早午晚]餐|早点|吃饭)/g, ''],
  // Nor is a journey to a concert one.
  [/(演唱会|音乐节)(?=\S*(车票|机票|高铁|大巴|路费|酒店))/g, ''],
  // Who travels "无购物" is led into no shop.
  [/[无零]购物/g, ''],
  // Hotels are called by what stands near them, as "海水浴场假日酒店" and "动物园亚朵酒店" are.
  [
    /(?<!\p{Script=Han})(?!\S*[宠猫狗])\p{Script=Han}+[场园馆院](?=\p{Script=Han}{0,6}(酒店|宾馆|民宿|客栈)(?!\p{Script=Han}))/gu,
    '',
  ],
  // Who is cheered needs no fuel, nor does "晕车贴" stick on a car, or "开学车票" teach to drive one.
  [/(?<=为(?!\S*车)\S{1,8}|[主宝]播|宝宝|国队)加油|[高中]考加油/g, ''],
  [/晕车[贴药]?/g, '药'],
  [/(?<=[开入放上大中小])学(?=车)/g, '学 '],
  // Through this "猫眼" nobody sees a film.
  [/猫眼(?=显示|配件|门铃|盖|锁|摄像|监控|更换|安装)|(?<=智能|电子|可视|门镜|门上?的?)猫眼/g, '门铃'],
  // "量房费" pays for no room, and "赔偿罚款" is more than what drivers pay.
  [/[量验]房(?=费)/g, '装修'],
  [/赔偿罚款/g, ''],
  // Games have a "钱包", too, and who pays back "发工资后" employs nobody.
  [/钱包(?=充值)|[发等]了?工资(?=\S*还)/g, ''],
  // Nobody's face is washed there.
  [/(?<=[洗汽爱]车)美容/g, ''],
  // What a child is wished with a red packet, who has got one, and what somebody has given to nobody else.
  [/给自己的\S*礼物|好好(学习|吃饭)|学习进步|(快递|外卖)(小哥|员)|通讯员/g, ''],
  // "充值60钻石" buys no jewels, and "公牛排插3米线" neither steak nor noodles.
  [/\d+\s?钻石|(?<=\d)米(?=线)|公牛(?=排插)/g, ''],
  // Cream in a "旅行套装" is no journey, nor is a "乐谱夹" music, and nobody sleeps at a "婚宴酒店".
  [/旅行(?=\S{0,4}[套分]?装|款|洗漱|收纳)|[乐琴]谱(?=夹)|(?<=[婚寿喜]宴)酒店/g, ''],
  // What a bank takes for itself is for no card of paper, and what it is called carries no letters.
  [
    /(?:卡片?|银行|储蓄|[跨本同]行|转账|汇款|[取提]现|分期|挂失|保管箱|境外|外[币汇]|透支|账户)(?:(?!短信)\S){0,8}(?:手续|工本|管理|服务|年|月|租)费|邮政(?=储蓄)/g,
    '',
  ],
  // "月饼已寄" tells what was sent besides, and of "林师傅厨房群" nobody mends anything.
  [/\p{Script=Han}{2,4}(?=已寄|寄[出到]了|收到了)|\S?师傅(?=\p{Script=Han}{0,6}群(\s|$))/gu, ''],
  // Nor does a group that has got a red packet tell what that was for.
  [/(?<=发给)\S{2,12}群(?=\s|$)/g, ''],
  // How goods come, as "顺丰空运" behind "丹东草莓", is no postage.
  [/(顺丰|京东|德邦)?\s?(包邮|空运|冷链|直[发达]|发货|[当次隔]日达)(?!费)/g, ''],
  [sentWith, ''],
  // Nor is what a rolling pin of "枣木" is made of, and "帽盒" and "裤带面" are eaten.
  [/(苹果|樱?桃|核桃|梨|枣|杏|柿|橄榄|荔枝|龙眼)(?=木)/g, ''],
  [/帽盒(?=\s|\d|$)|裤带(?=面)|鞋底(?=烧?饼)/g, '烧饼'],
  [alsoBought, ''],
  // What was borrowed comes back to no friend.
  [/(?<=按揭)还款|(借呗|花呗|白条|[微网]\S贷|信用卡?|本期|最低|分期)\S{0,2}[借还]\S?款?/g, ''],
  // Pensions and what illness has cost are paid by "基金管理中心".
  [/(?<=保[险障])基金/g, ''],
  // A bank's ways: "手机银行" sells no phones, and "太原铁路支行" no journeys.
  [/手机(?=转账|支付|付款)|(手机|网上|掌上)银行|\p{Script=Han}{2,8}支行|(?<=集团|公司)工会(委员会)?/gu, ''],
]
const withoutMisleading = (text: string) =>
  misleading.reduce((rest, [form, instead]) => rest.replace(form, instead), withoutPetNames(text))

/** Pets are called after food, and nobody else's wash is noted so: "布丁洗澡". So are children: "芒果妈退货". */
const withoutPetNames = (text: string) =>
  text
    .replace(/(?<=^|\s)\p{Script=Han}{2,3}?(?=洗澡|洗护|[剃剪]毛|剪指甲|驱虫|绝育|寄养)/gu, (name) =>
      isFood(name) ? '宠物' : name,
    )
    .replace(
      /(?<=^|\s)小?(\p{Script=Han}{2})(妈妈?|爸爸?|奶奶|爷爷|家长)(?=[退还转送随]|\s|$)/gu,
      (whole, name) => (isFood(name) ? '' : whole),
    )

/**
 * Of "话剧《茶馆》门票" the title tells nothing, nor does the place of "必胜客(八佰伴店)" or "大润发-影城店", unless it
 * stands alone.
 */
const asides =
  /《[^《》]{1,30}》|(?<=[(（])[^()（）]{1,30}(?=店[)）])|(?<=\p{Script=Han}{2}[-－—·])\p{Script=Han}{2,12}(?=店(\s|$))/gu
function withoutAsides(text: string): string {
  const rest = text.replace(asides, '')
  return rest !== text && (meaningsOf(rest)[0]?.weight ?? 0) >= weakest ? rest : text
}

interface Meaning {
  word: string
  /** Of a category. */
  name: string
  weight: number
  place: number
  isHint: boolean
}

/** The categories that a text may mean: the longest word tells most, and of equal ones the last. */
const meaningsOf = remembered(meaningsIn)

function meaningsIn(whole: string): Meaning[] {
  const text = simplified(whole)
  return patterns
    .flatMap(({ name, pattern, isHint }) => {
      // Most texts have none.
      if (text.search(pattern) < 0) return []
      // A long text may have hundreds of them.
      let best: Meaning | undefined
      for (const { 0: word, index: place } of text.matchAll(pattern)) {
        // "老公的胃药" is a medicine.
        const isPerson = name === '亲友' && word.length === 2
        const weight = isPerson ? Math.min(weakest, weightOf(word)) : weightOf(word)
        if (!best || weight >= best.weight) best = { name, word, weight, place, isHint }
      }
      return best ?? []
    })
    .sort(tellingMostFirst)
}

function tellingMostFirst(one: Meaning, other: Meaning) {
  return other.weight - one.weight || other.place - one.place || Number(other.isHint) - Number(one.isHint)
}

/** They tell whom something was for, and not what it was. */
const ofPeople = ['长辈', '亲友', '社交']

const thingsIn = (text: string) =>
  meaningsOf(text).flatMap(({ name, isHint }) => (isHint || ofPeople.includes(name) ? [] : name))
export const knowsThing = (text: string) => thingsIn(text).length > 0
export const knowsKind = (text: string) => meaningsOf(text).some(({ name }) => !ofPeople.includes(name))

const eaten = ['咖啡', '零食', '餐饮']
const foods = [...eaten, '水果', '蔬菜', '烟酒']
const isFood = (thing: string) => foods.includes(categoryOfThing.get(thing) ?? '')
const usedWithTools = [...foods, '服饰', '交通', '美容', '数码', '医疗', '礼金', '宠物']

/** Whether two texts may be of one kind, as "猫" and "猫粮" are, or "排骨" and "夜宵", but not "空调" and "电费". */
export const areAlike = (one: string, other: string) => {
  const kindsIn = (text: string) => thingsIn(text).map((name) => (foods.includes(name) ? '餐饮' : name))
  const kinds = kindsIn(one)
  return kindsIn(other).some((kind) => kinds.includes(kind))
}

/** "奶茶" and "买菜" aren't. */
export const areOfOneKind = (one: string, other: string) => {
  const kinds = thingsIn(one)
  return thingsIn(other).some((kind) => kinds.includes(kind))
}

const plain = (name: string) => name.trim().toLowerCase()

const packet = /^(微信|拼手气|普通)红包/
const ofPackets = [...ofPeople, '孩子', '礼金', '红包', '其他']

/** Whatever else is said. */
const certain = [
  { kind: 'income expense', form: /捐|(腾讯|蚂蚁|支付宝)公益|慈善|(水滴|轻松)筹/, name: '捐赠' },
  // Whatever they were for, and whoever collects them.
  { kind: 'income', form: /(押金|保证金|工本费)\S{0,2}退[回还]?(?=\s|$)/, name: '退款' },
  { kind: 'income', form: /(购物|平台)津贴|(购物|消费)补贴|国补返/, name: '退款' },
  { kind: 'expense', form: /(^|\s|月)党费(?=\s|$)/, name: '其他' },
  // What came back of an own expense is no income of its kind, nor is what the household lives on.
  // Nor is what somebody collects for a group, unless they teach it.
  { kind: 'income', form: /^(?!.*(课|培训|学费|教练?|跟拍)).*(每人|人均|一人)\s?\d/, name: '其他' },
  { kind: 'income', form: /报销|^群收款$|AA制?$|一半$|[平分]摊$|(生活费|家用)$|^还\S+钱$/, name: '其他' },
  { kind: 'income', form: packet, name: '红包' },
  { kind: 'income', form: /保单(年金|红利|分红)|生存金|教育年金|满期金/, name: '理财' },
  { kind: 'expense', form: /先骑后付|^grab\s?(car|taxi|bike)/i, name: '交通' },
  // Nobody gives a wedding present to whom they have paid for one.
  {
    kind: 'income',
    form: /(婚礼?|新娘|满月|周岁)\S{0,3}([早晚跟试]?妆|跟拍|摄影|修图|统筹|策划|布置)|婚庆/,
    name: '兼职',
  },
  // A driver belongs to an app as to a trade, and a lorry is paid off as a home is.
  {
    kind: 'expense',
    form: /(司机|车主)\S{0,2}(会员|保证金)|接单保证金|搬家险|([一上广北]汽|汽车|东风|解放|重汽|福田|丰田|大众|奔驰|宝马)(通用)?(汽车)?金融/,
    name: '汽车',
  },
  // Whoever else has the meter.
  { kind: 'expense', form: /^([水电]|燃气|煤气|物业|暖气|[采取供]暖)费\s?[-－—]\s?\S/, name: '住房' },
  // Nobody's health is insured so, and whoever is paid for a loss has sold nothing.
  {
    kind: 'expense',
    form: /(账户|资金|支付|银行卡)\S{0,3}安全险|^(?![送赠含])\S{0,4}运费险(?=\s|$)|(^|\s)赔([您你他她]|\S+钱(?=\s|$))|丢件赔/,
    name: '其他',
  },
  {
    kind: 'expense',
    form: /(打车|[快专]车)[-－—]\s?(去|\S+[到至→])|^(滴滴|曹操|T3|高德|首汽|美团|享道|如祺|嘀嗒)(出行|打车|[专约]车)$|畅骑\S*卡/i,
    name: '交通',
  },
]

/** "韩雪梅" is no plum, "老猫" no cat, and "橙子妈妈" neither an orange nor one's own mother. */
const names = new RegExp(
  `(?<=^|\\s|给|^还)([${surnames}](?!师傅|[爸妈爷奶]{2}|阿姨)\\p{Script=Han}{2}|[老小阿](?![爸妈婆公爹娘姨孩])\\p{Script=Han}|(?![给和陪带帮送请跟我你他她咱])(小\\p{Script=Han}|\\p{Script=Han}(?![给你]))\\p{Script=Han}(妈妈|爸爸|家长))(?=\\s|$)`,
  'gu',
)
/** "郭子睿奶奶" and "家委会-高妈妈" are a pupil's. */
const ofPupils = new RegExp(
  `(?<=(^|\\s|[发转]给)[${surnames}]\\p{Script=Han}{2}|(班长|家委会?|同桌|同学)[-－—]?\\p{Script=Han}?)(妈妈|爸爸|爷爷|奶奶|外[公婆]|姥[姥爷])(?=\\s|$)`,
  'gu',
)
/** Where somebody works or lives tells nothing of what "仓库老罗" has got. */
const ofPlaces =
  /(?<=^|\s)(仓库|[车库]房|车[库间]|宿舍|公寓|工地|厂里|单位|物业|医院|学校|酒店|银行)(?=([老小阿]\p{Script=Han}|\p{Script=Han}[哥姐叔总]|组长|主任|队长|经理)(\s|$))/gu
const withoutNames = (text: string) =>
  text
    .replace(ofPlaces, '')
    .replace(ofPupils, '')
    .replace(/(?<=(?:^|\s)(?:[转发]?给|还))\p{Script=Han}{2,4}(?=\s|$)/gu, (name) =>
      isFood(name) ? '' : name,
    )
    .replace(names, (word) => (categoryOfThing.has(word) ? word : ''))
const thingIn = remembered((text) => longestThingIn(withoutNames(text)))
const partsTelling = remembered((text) => withoutMisleading(withoutAsides(text)))

/** "虎牙" cleans no teeth, and what "康师傅" cooks is told behind him. Before a kind of shop stands its name. */
const withShop = remembered((text) => {
  const shop = shopIn(text)
  if (!shop) return undefined
  const { name, category, place } = shop
  const [before, behind] = [text.slice(0, place), text.slice(place + name.length)]
  // "星巴克保温杯" and "红宝石面霜" are no food.
  const [thing] = /^\S/.test(behind) ? meaningsOf(behind) : []
  const isFood =
    eaten.includes(category) && !(thing && thing.weight >= weakest && /美容|居家|数码|服饰/.test(thing.name))
  const weight = isFood ? name.length : maker
  const kind = { name: category, word: name, weight, place, isHint: true }
  return { rest: `${before} ${behind}`, kind, isNamed: /\S$/.test(before) && !/^\S/.test(behind) }
})

/** The family's money for a lesson was earned by none, nor was what "买舞鞋和上课" is for. */
const given =
  /(^|\s)(老?[爸妈]妈?|爷爷|奶奶|外[公婆]|姥[姥爷]|公公|婆婆|老[公婆])(?=\s|$)|(^|\s)买(?![家单断])/

/** "8寸芋泥蛋糕" and "黄瓜30斤" were sold, but no suitcase of 24 inches, unless they were shared, used or brought along. */
const counted =
  /(\d|[一两二三四五六七八九十半])((?<!(1[7-9]|[2-9]\d))寸|斤|盒|箱|罐|束|[支枝]|份|条|篮|袋|瓶|饼|提|桶|棵|盆|筐|只|朵|笼|幅|车|次|节|趟|人|个(?!月))/
export const notSold =
  /(^|\s)[带捎](?![鱼货])|AA|等\d+人|还|钱|[一各]半|平摊|分摊|一人|拼|退|二手|旧|闲[置鱼]|成新|转让|(^|\s)出|报销|[代帮]|带的|给|垫|借|送|房租|费|抽|捡|奖|赢|全新|自提|[穿用戴][过了]?\S次/i
const byCode = /二维码收款|收钱码收款/
const employer = /(俱乐部|工作室|琴行|画室|培训(学校|中心|机构))(\s|$)/
/** What lasts was somebody's own before. */
const isMade = (text: string) =>
  /手工|花环|定[做制金]/.test(text) ||
  thingsIn(withoutNames(text)).some((name) => !/服饰|数码|孩子|居家|运动|书籍/.test(name))
const isSale = (texts: string[]) =>
  !texts.some((text) => notSold.test(text)) &&
  (texts.some((text) => counted.test(text) || employer.test(text)) ||
    (texts.some((text) => byCode.test(text)) && texts.some(isMade)))

/** "老爸茶店" is nobody's father. */
const atShop = /(^|\s)(商户消费|扫二维码付款|二维码收款|POS消费|商品消费)(?=\s|$)/
/** "过节费" from "于海涛" is no wage. */
const isOfPerson = (text: string) => text.includes('过节费') && withoutNames(text) !== text
const isOfFamily = (texts: string[]) =>
  texts.some((text) => text.includes('过节费')) &&
  texts.some((text) => given.test(text) || /[爸妈公婆爷奶姥]给/.test(text))
/** Who has got a red packet, as "合唱团", has sold no song. */
const mayBe = ({ name, flow_type }: Category, texts: string[]) =>
  !(name === '兼职' && texts.some((text) => given.test(text))) &&
  !(ofPeople.includes(name) && texts.some((text) => atShop.test(text))) &&
  !(/^(奖金|工资)$/.test(name) && (texts.some(isOfPerson) || isOfFamily(texts))) &&
  (flow_type === 'income' || ofPackets.includes(name) || !texts.some((text) => packet.test(text)))

/** To people, of whom one may be called like a shop. */
const sent = /转[账帐给]|红包|群收款|汇款|借出/
/** Whoever gets money for it is no friend, nor is a firm. */
const isOwed =
  /(?<!生活|[汇收消])[费款]$|(?<![还给].*)钱$|[集工]资$|(公司|集团|商[行店]|事务所|合作社|服务部|经营部)(?<!(支付|银行)\S{0,15})(?=[\s(（]|$)/
/** Whoever pays one has somebody work for them, if not at home, as those do who get "工钱". */
const wage = /^(?!.*工钱).*\S\s?工资(?!卡)/s

const carrier =
  /(^|\s)(闪送|顺丰(速运|快递|同城)?|[中圆申]通(快递)?|韵达(快递)?|极兔(速递)?|德邦(快递)?|菜鸟裹裹|丰巢|达达|货拉拉)(?=\s|$)/

/** Who is paid, or for whom it was: what a bill seems to be, what else is said, and what it is. */
const besides: [RegExp, RegExp, string][] = [
  // To parents and grandparents goes money, whatever they buy for it, as long as nobody is ill.
  [
    /餐饮|蔬菜|水果|零食|烟酒|居家|日用|服饰|数码|办公|维修|宠物/,
    /^(?=.*转[账帐])(?!.*([还垫借欠捎]|代买|AA)).*(^|\s)(老?[爸妈]|爸爸|妈妈|爸妈|爷爷|奶奶|外[公婆]|姥[姥爷]|公公|婆婆|岳[父母]|丈母娘)(?=[\s，,。！!]|$)/,
    '长辈',
  ],
  // Who borrows something is paid for no trade.
  [/维修|住房|汽车|医疗|美容|居家/, /^(?=.*转[账帐]).*(^|\s)先?借(我|你|一下|点|\d)/, '社交'],
  // Hospitals heal, cinemas show films and sights are seen, whatever else is called there.
  [
    /维修|办公|居家|日用|数码|学习/,
    /^(?!.*(停车|食堂|餐|超市|便利|打印|复印|充电|洗衣)).*((?<!宠物|动物|手机|电脑|汽车|家电|皮具|数码)医院|保健院|卫生院|体检中心|门诊部)(?=\s|$)/,
    '医疗',
  ],
  [/零食|餐饮|咖啡/, /^(?=.*票).*(影[城院都]|淘票票|猫眼)(?=\s|$)/, '娱乐'],
  // A film may be called after anything.
  [/水果|蔬菜|零食|餐饮|宠物|旅行|孩子|学习|汽车|居家/, /^(?=.*\d\s?张).*影[城院都](?=\s|$)/, '娱乐'],
  // Offices fine for more than driving, and permit what they don't sell.
  [
    /汽车/,
    /^(?!.*(停车|交通|交警|车辆)).*(占道|垃圾|养犬|市场监督|城管|城市\S{0,4}管理)\S*\s?.*罚|罚款\s\S*(城市\S{0,4}管理|市场监督|城管)/,
    '其他',
  ],
  [/餐饮|零食|蔬菜|旅行|医疗/, /(食品|餐饮|卫生)\S{0,4}许可|市场监督管理局(?!\S*([食饭]堂|餐厅))/, '办公'],
  // What is insured isn't bought.
  [
    /旅行|医疗|水果|蔬菜|餐饮|汽车/,
    /^(?!.*[车驾宠猫狗]).*((公众|雇主|产品)责任险|(种植|养殖|农业|大棚)保?险|(客栈|民宿|店铺)财产险)/,
    '其他',
  ],
  [/汽车/, /^(?!.*[车驾]).*(失能|重疾|医疗|意外)\S{0,2}险/, '医疗'],
  [/医疗|汽车/, /([春秋]游|[夏冬]令营|研学)\S*(保险|[车餐]费)/, '学习'],
  [/医疗|学习|汽车|办公/, /^(?=.*群收款).*(送别|欢送)/, '社交'],
  // Grown-ups need them, too.
  [/孩子/, /(成人|老人|老年人?)\S{0,2}(护理垫|拉拉裤|纸?尿)/, '医疗'],
  // A phone's number is rented, and who sits in an "网咖" has called nobody.
  [/住房/, /^(?=.*月租).*(移动通信|中国(移动|联通|电信)|手机|宽带|套餐|[副老人]卡)/, '通讯'],
  [/通讯/, /网[吧咖]|电竞/, '娱乐'],
  [/服饰/, /(黄金|钻石|[白铂]金)\S{0,2}(vip|会员)/i, '娱乐'],
  [/旅行|交通/, /(充电宝|(移动|行动)电源)(?!.*(租|机票))/, '数码'],
  [/住房/, /(仪|挖机|吊车|叉车|脚手架|设备)租[金赁]/, '办公'],
  // Who works for somebody's orchard or inn has sold neither, and what is bought for fields drives no car.
  [/水果|旅行/, /(^|\s)人工(?=\s|$)/, '办公'],
  [/汽车/, /(^|\s)(种地|农资|农业投入)(?=\s|$)/, '居家'],
  // Money for the household isn't spent at whom it goes to.
  [/服饰|美容|餐饮|水果|蔬菜|零食|维修/, /^(?=.*(^|\s)转账(\s|$)).*(^|\s)家用(?=\s|$)/, '亲友'],
  [/交通/, /站(饭堂|食堂|快餐|餐厅|面馆)(?=\s|$)/, '餐饮'],
  [
    /数码|居家|日用|交通|零食/,
    /^(?=.*([门人童生套]票|讲解)).*(景[区点]|名胜区?|石窟|故居|遗址|古[镇城]|博物[馆院])(?=\s|$)/,
    '旅行',
  ],
  [
    /数码|居家|日用/,
    /((?<!母婴|宠物|家居|建材)乐园|动物园|欢乐谷|欢乐世界|游乐[园场]|海洋馆|水世界)(?=\s|$)/,
    '娱乐',
  ],
  [/居家|日用/, /^(?=.*(二维码|收钱码)).*(气球|烟花|套圈)/, '娱乐'],
  [/居家|日用/, /(^|\s)洗车(?=[\s，,+＋]|$)/, '汽车'],
  [/日用|数码/, /换电(?=\s|$)/, '汽车'],
  [/运动/, /^(?=.*(美团|哈啰|青桔|滴滴|单车)).*(^|\s)骑行(费用?|\S{0,2}卡)?(?=\s|$)/, '交通'],
  [/汽车/, /(马术|滑雪|轮滑|滑板|攀岩|骑行)\S{0,2}头盔|^(?!.*停车).*迪卡侬/, '运动'],
  [/交通/, /(商[家户]|店铺|企业|门店)\S{0,2}(标注|认[证领]|推广|入驻)/, '办公'],
  // Who cooks what others have bought is paid for a meal.
  [/办公/, /([海河湖]鲜|[鱼虾蟹])\S{0,3}加工|加工费?\S*(米饭|打包)/, '餐饮'],
  [/居家/, /^(?=.*(二维码|收钱码|餐饮)).*骨粉/, '餐饮'],
  [/孩子|学习/, /随礼|份子/, '礼金'],
  [/孩子/, /拉坯|陶艺/, '娱乐'],
  // A shop beside a road sells no fuel, and cigarettes, too.
  [/汽车/, /^(?!.*(加油|停车|充电|洗车|[汽柴]油|玻璃水|\d号)).*便利店(?=\s|$)/, '日用'],
  [/日用/, /(^|\s)(香烟|红塔山|利群|玉溪|双喜|黄鹤楼|云烟|[软硬]中华)(?=\s|$)/, '烟酒'],
  // Lawyers and photographers subscribe to what they work with.
  [/娱乐/, /法信|adobe|creative\scloud/i, '办公'],
  [/数码|居家/, /[+＋]工费(?=\s|$)/, '维修'],
  // Who paints walls or puts in doors works for a home.
  [/办公/, /[装刷贴铺砌吊]\S{1,3}(工[钱费]|人工)/, '居家'],
  // At a theatre "胡桃夹子" is seen, and "茶馆", too.
  [
    /日用|居家|零食|餐饮|咖啡|水果|宠物|旅行|礼物/,
    /^(?!.*(停车|咖啡|餐厅|套餐|酒店|文创|书店)).*(剧[院场]|音乐厅|艺术中心)(?=\s|$)|选座购票|观众票/,
    '娱乐',
  ],
  [/医疗|学习|办公|旅行|运动/, /密室|剧本杀|狼人杀/, '娱乐'],
  // Whoever writes or draws may be called "橙子", and writes of anything.
  [/水果|零食|蔬菜|餐饮|宠物|学习|书籍|运动|旅行|汽车/, /(^|\s)赞赏码?(?=\s|$)/, '娱乐'],
  // Grown-ups collect them.
  [/孩子/, /labubu|molly|盲盒|手办|潮玩/i, '娱乐'],
  // What a class needs builds no house, and gas for a car heats none.
  [/住房|居家/, /^(?=.*材料费).*([大中小]班|幼儿园|亲子)/, '孩子'],
  [/住房|居家/, /(课|班|活动|体验|手工)\S{0,3}材料费/, '学习'],
  [/住房/, /加[气注]站|(^|\s|[lc]ng)加[气注](?=\s|$)/i, '汽车'],
  [/住房/, /(按揭|分期|贷).*\s([卡货轿]?车|解放\S*|重卡)(?=\s|$)/, '汽车'],
  // What is taught there is no drink and no haircut.
  [/咖啡|零食|美容|餐饮|礼物/, /(进阶|入门|基础|初级|高级|妆造|拉花|进修)\S{0,2}[课班](?=\s|$)/, '学习'],
  [/咖啡/, /西餐|[双四]人\S{0,4}套餐/, '餐饮'],
  [/学习/, /^(?!.*(培训|教练证|考试|学[校院])).*(瑜伽|普拉提|羽毛球|网球|游泳|私教)/, '运动'],
  [/礼金/, /(订婚|婚礼|新娘|[早跟试])妆/, '美容'],
  // Restaurants are called "绿茶" and "炉鱼".
  [/零食|水果|宠物/, /(餐厅|[饭菜]馆|酒楼|饭店)(?=[\s(（]|$)/, '餐饮'],
  [/水果|零食/, /[瓜梅莓果枝橙桃桔橘梨枣柿]子?酒(?![店楼精家馆])|圆米?酒/, '烟酒'],
  // Friends have shared a meal, unless it was weighed.
  [/蔬菜/, /^(?!.*(买菜|团购|[斤箱袋只条])).*群收款/, '餐饮'],
  // Alipay tells restaurants from markets, and a shop's "闪购" from a meal.
  [
    /蔬菜/,
    /^(?=.*餐饮美食)(?!.*([超菜]市|市场|批发|生鲜|水产|[菜肉鱼]店|[菜肉鱼]摊|盒马|[\d半]斤|\dk?g)).*([海河湖]鲜|[鱼鸡鸭鹅虾蟹蚝腩]|[牛羊]肉|(?<!\s)豆腐)([馆庄档(（\s]|农庄|$)/i,
    '餐饮',
  ],
  [/餐饮/, /^(?=.*闪购).*日用百货/, '日用'],
  // A school's card and a canteen's open no bus.
  [/交通/, /^(?=.*一卡通).*(校园|学校|学生|食堂|餐厅|大学|学院)/, '餐饮'],
  // What one's own wedding costs is no present.
  [/礼金/, /婚纱(照|摄影)|结婚照|旅拍|婚[礼庆]\S{0,2}(摄影|摄像|跟拍)/, '娱乐'],
  [/礼金/, /(婚宴|喜宴|酒席|酒店|饭店).*([订定]金|尾款|套餐|试菜|\d\s?桌)/, '餐饮'],
  [/礼金/, /喜糖(?!盒)/, '零食'],
  [/礼金/, /请[柬帖]|喜帖|喜糖盒|司仪|婚庆|婚车|婚礼(策划|布置|用品)/, '其他'],
  // No friend has lent what a bank has, and interest pays for a home only where that was bought so.
  [/亲友/, /个贷|房贷|住房|按揭/, '住房'],
  [/亲友/, /贷款/, '其他'],
  [/住房/, /^(?!.*(房|按揭|公积金)).*(利息|[商粒]贷(?=\s|$)|消费贷|农e?贷|农户贷)/, '其他'],
  [/维修/, /维修[资基]金/, '住房'],
  // Who washes at a machine or below a shower of a house has bought neither.
  [
    /数码|居家/,
    /(洗衣|烘干|洗鞋|吹风|饮水)机?(\s?[-－—]\s?\S*([洗烘]|脱水|分钟)|扫码(?!付|支付)|.*打热水)/,
    '日用',
  ],
  [/娱乐/, /水控|([栋楼舍校]|学生)\S{0,3}(浴室|澡堂)/, '日用'],
  // Not only what is broken needs somebody to come, and not only offices pay wages.
  [/维修/, /^(?=.*上门).*(催乳|通乳|月嫂)/, '孩子'],
  [/维修/, /^(?=.*上门).*(宠物|兽医)/, '宠物'],
  [/维修/, /^(?=.*上门).*(按摩|推拿|理疗|医生|护士)/, '医疗'],
  [/办公/, /^(?=.*(工[资钱]|薪)).*(育儿|月)嫂/, '孩子'],
  [/办公/, /^(?=.*(工[资钱]|薪)).*(保姆|钟点工|阿姨)/, '住房'],
  // To parents goes money, unless somebody carries it.
  [
    /快递/,
    /^(?!.*(顺丰|快递|速[运递]|邮|菜鸟|裹裹|运费|驿站|闪送)).*(^|\s)寄给?[我咱]?(爸爸?|妈妈?|爸妈|爷爷|奶奶|外[公婆])(?=\s|$)/,
    '长辈',
  ],
  // Who lets people in gets no donation, and what a tea shop's drink tastes of is no fruit.
  [/捐赠/, /门票|[成儿]\S票/, '旅行'],
  // Nor do places sell what they are called after, as "汤包小镇".
  [/水果|餐饮|蔬菜|零食|咖啡|烟酒/, /门票|印象\S*票|票.*景区/, '旅行'],
  // Nobody sleeps at so many tables.
  [/旅行/, /^(?=.*(酒店|宾馆)).*([\d一二两三四五六七八九十]\s?桌|婚宴|试菜)(?![游球子椅布])/, '餐饮'],
  // A trade's association sells nothing of it.
  [
    /餐饮|服饰|美容|汽车|零食|数码|居家|蔬菜|水果|烟酒|旅行/,
    /(商会|协会|联合会)(\S{0,2}[会年]费)?(?=\s|$)/,
    '社交',
  ],
  // A car's parts are called like a house's and a phone's.
  [
    /数码|居家|服饰|日用/,
    /^(?!.*(自行车|单车|骑行|玩具)).*((雾|尾|近光|远光|转向|倒车|日行|前大)灯|正时|车机|汽车(美容|服务|维修|用品|配件|装饰)|汽配|养车)/,
    '汽车',
  ],
  // What comes with rice, or in portions, was cooked.
  [
    /蔬菜|居家/,
    /^(?!.*(买菜|盒马|超市|生鲜|菜场|小象|朴朴)).*((^|[\s,，、+＋])白?米饭(?=\s?[x×*\d(（]|[\s,，、+＋]|$)|[大中小]份(?=[\s,，、x×*(（]|$))/,
    '餐饮',
  ],
  [/水果/, teaShop, '零食'],
  [/交通/, /^(?=.*船票).*(景区|门票|游船)/, '旅行'],
  // Who leaves a car at a shop has bought nothing there.
  [/购物|居家|日用/, /停车(?=缴?费|场|\s|$)/, '汽车'],
  [/汽车|日用/, /无人机|航拍|飞行电池/, '数码'],
  // A car may come along.
  [/汽车/, /船票|轮渡/, '交通'],
  [/汽车/, /(?<!电动)自行车|单车|潜水|气瓶/, '运动'],
  [/美容|日用|医疗/, /宠物/, '宠物'],
  // A pharmacy's "外卖" is no meal.
  [/餐饮/, /大药房|快药/, '医疗'],
  [
    /蔬菜/,
    /加工费?(?=\s|$)|卤[味菜]|熟食|[小菜饭]馆|餐厅|饭店|酒楼|大排档|麻辣烫|烧烤摊|豆[皮粉].*(二维码|收钱码)/,
    '餐饮',
  ],
  [
    /蔬菜/,
    /(?<![煮买挂和切煲炖做]|火锅)(饭|粥|煲|面|汤|饺|饼|串|堡|(?<=[腩肉肠杂鱼骨肚蹄])粉)(?=\s|$|[(（])/,
    '餐饮',
  ],
  [
    /运动|旅行|学习|医疗|娱乐/,
    /(([场校院馆园区]|大学)\S{0,2}(餐厅|食堂|饭堂|小吃店?|[饭面]馆)|菜馆)(?=\s|$|[(（])/,
    '餐饮',
  ],
  // Restaurants are called by what they cook: "老李家羊肉(北环店)", "陈大姐猪蹄".
  [
    /蔬菜/,
    /(?<!猪肉|生鲜|[鲜冻活]\S)(?<=[肉鱼虾蟹鸡鸭鹅羊牛骨腩蹄翅爪鲜蚝])(\s?[(（]\S+店[)）]|(?<=(^|\s)[^\s给和跟帮买]{0,2}([记婆姐嫂哥叔伯妹]|胖子)[^\s买的]{0,2})(?=\s|$))/u,
    '餐饮',
  ],
  // A book may be about anything, and a grave's flowers are no present.
  [
    /办公|医疗|汽车|宠物|旅行|居家|运动|娱乐|餐饮|蔬菜|零食|水果|美容|数码/,
    /图书(?![馆文音])|新华书店/,
    '书籍',
  ],
  // Whoever notes "中午海鲜" has cooked none of it.
  [/蔬菜/, /^(?!.*[买菜市超摊]).*(^|\s)(中午|[午晚][饭餐])\p{Script=Han}/u, '餐饮'],
  [/学习|运动/, /驾[校考照培]|驾驶培训|科目[一二三四]|(?<![文理学骨内外儿眼产])科[二三]|学车/, '汽车'],
  [/礼物|零食/, /上坟|扫墓|祭[祖祀拜]|清明\S*花(?!生)/, '日用'],
  [/旅行|住房/, /^(?=.*住宿费).*([中大]学(?!城)|学[校院]|((?<!途)中|大[一二三四])(\s|$))/, '学习'],
  [
    /学习/,
    /马拉松|[半全]马(?=\s|报名|$)|铁人三项|(越野|[骑滑]\S|球|跑步?|[游冬]泳|龙舟|划船)\S{0,2}赛(?=\S*\s?\S*报名)/,
    '运动',
  ],
  [/旅行/, /^(?=.*团费).*(合唱|[舞乐剧])团/, '娱乐'],
  [/餐饮|居家|日用|服饰|零食|水果/, /(幼儿园|托儿所|托管班?|[午晚]托)(?!\S{0,2}(旁|对面|门口))/, '孩子'],
  // Whoever puts it in is paid, and not the boiler.
  [/数码|居家|日用/, /(^|\s)(更?换|拆|装|安装|维?修)\S{2,8}(人工|工时|工钱)费?(\s|$)/, '维修'],
  [/蔬菜|零食|水果|餐饮/, /^(?=.*转[账帐])(?!.*([还垫借欠]|AA)).*(给[你您]买|买\S+的钱)/, '亲友'],
  [/服饰/, /儿童\S{0,4}手表/, '孩子'],
  // Grown-ups drink it too.
  [/孩子/, /(骆?驼|[老成]年?人?|女士|高钙)\S{0,4}奶粉|奶粉\S{0,2}(中?老年|老人|成人)/, '零食'],
  [/运动|日用|居家|服饰|学习/, /婴(幼?儿(?!房))|(?<!暖)宝宝|新生儿|安抚(摇椅|玩具|巾)/, '孩子'],
]

/** What is brought for a meal is no pot, and what somebody carries was not bought there. */
function soldThere(name: string, texts: string[]): string {
  const isCooked = (text: string) =>
    /外卖|堂食|((?<![宜老])家|[街巷口记姐哥嫂婆妈叔爷])子?([砂石铁汽吊]|朝天)锅(?=[\s(（]|$)|[锅煲].*套餐|[锅煲灶]\S{0,4}[(（]\S+店[)）]/.test(
      text,
    ) ||
    (/[锅碗罐煲]\S{0,4}(\s|$)/.test(text) &&
      (eaten.includes(shopIn(text)?.category ?? '') ||
        texts.some((way) => /二维码|收钱码|扫码|POS/.test(way))))
  if (/居家|数码/.test(name) && texts.some(isCooked)) return '餐饮'
  if (name !== '住房' && texts.some((text) => carrier.test(text.replace(sentWith, '')))) return '快递'
  const said = simplified(texts.join(' ')).replace(alsoBought, '')
  return besides.find(([seeming, form]) => seeming.test(name) && form.test(said))?.[2] ?? name
}

/** "便当盒", "汤桶" and "茶叶密封罐" are for food, and none: what a thing is stands last. "肯德基手机点餐" is a meal. */
function isUsedFor({ name, word }: Meaning, thing: string, kind: string, text: string): boolean {
  if (thing.endsWith(word)) return false
  // "果冻橙" and "奶油草莓" are called by what they are like.
  if (foods.includes(kind)) return kind === '水果' && thing.startsWith(word)
  if (/([费金款钱票券卡课]|充值)$/.test(thing) || (name === '礼金' && kind === '礼物')) return false
  const [, behind] = text.replace('买', '').split(word + thing)
  const isBehind = behind !== undefined && !/^\p{Script=Han}/u.test(behind)
  return thing.includes(word) || (isBehind && foods.includes(name) && kind !== '礼物')
}

/** What the book calls a category tells more than other words. */
function namedIn(text: string, name: string): Meaning[] {
  if (name === '其他' || !text.includes(name)) return []
  const weight = text === name ? Math.max(weakest, weightOf(name)) : weightOf(name) * 1.25
  return [{ name, word: name, weight, place: 0, isHint: false }]
}

/** "东街口→福州南站", unless something else tells that it was flown. */
const route = /^\p{Script=Han}{2,8}\s?→\s?\p{Script=Han}{2,8}$/u

/** Whatever it sells. */
const anyShop = /旗舰店|专[营卖]店|官方网?店|商贸|商场|劝业场|\b(amazon|ebay)\b/i

/**
 * Of the book's categories the one that a bill from elsewhere belongs to: that of the name, else what the texts tell,
 * the first one first, else "其他", else the first of its kind. None only when the book has none of that kind.
 */
export function categoryByWords(
  categories: readonly Category[],
  flowType: string,
  texts: readonly string[],
): Category | undefined {
  const ofKind = categories.filter(({ flow_type }) => flow_type === flowType)
  return categoryTold(categories, flowType, texts) ?? ofKind.find(({ name }) => name === '其他') ?? ofKind[0]
}

/** None where no text tells it. */
export function categoryTold(
  categories: readonly Category[],
  flowType: string,
  [name = '', ...others]: readonly string[],
): Category | undefined {
  const ofKind = categories.filter(
    (one) => one.flow_type === flowType && (one.name === name || mayBe(one, others)),
  )
  const byName = new Map(ofKind.toReversed().map((category) => [plain(category.name), category]))
  const named = (text: string) => byName.get(plain(text))
  const found = named(name)
  if (found) return found
  const all = [name, ...others]
  for (const { kind, form, name } of certain) {
    const found = kind.includes(flowType) && all.some((text) => form.test(text)) && named(name)
    if (found) return found
  }
  const isSent = all.some((text) => sent.test(text))
  const parts = all.filter(Boolean).map((text) => partsTelling(isSent ? withoutNames(text) : text))
  const shops = parts.map((text) => {
    const shop = withShop(text)
    return shop && named(shop.kind.name) ? shop : undefined
  })
  const texts = parts.map((text, at) => shops[at]?.rest ?? text)
  const meanings = texts.map((text, at) =>
    [
      ...(shops[at] ? [shops[at].kind] : []),
      ...ofKind.flatMap(({ name }) => namedIn(text, name)),
      ...meaningsOf(text).filter((meaning) => named(meaning.name)),
    ].sort(tellingMostFirst),
  )
  const told = (some: Meaning[], text: string) => {
    const [best] = some
    if (!best) return undefined
    // "骑行" may be a way to work or a sport, and "水果零食" are two, as "奶茶咖啡" are: other texts tell.
    const both = some.filter(
      ({ name, word }) =>
        foods.includes(name) &&
        foods.includes(best.name) &&
        [word + best.word, best.word + word].includes(text),
    )
    const equal = some.filter(({ weight, place }) => weight === best.weight && place === best.place)
    const isMeantToo = ({ name }: Meaning) =>
      !ofPeople.includes(name) &&
      meanings.some(
        ([first, second], at) =>
          !(both.length > 0 && texts[at]?.includes(text)) &&
          first?.name === name &&
          (name === second?.name || first.weight !== second?.weight),
      )
    return named(([...equal, ...both].find(isMeantToo) ?? best).name)
  }
  /** Of several things most tell what was bought: "油条,豆浆,咸菜". */
  const mostOf = (text: string) => {
    const things = text.split(/[,，、;；]/)
    if (flowType !== 'expense' || things.length < 3 || things.length > 8) return undefined
    const kinds = things.map((thing) => categoryTold(categories, flowType, ['', thing]))
    return kinds.find((kind) => kind && kinds.filter((other) => other === kind).length > things.length / 2)
  }
  const isStrong = ([best]: Meaning[]) => best !== undefined && best.weight >= weakest
  const elders = meanings.some((some) => isStrong(some) && some[0]?.name === '长辈') && named('长辈')
  const byThing = (text: string) => {
    const thing = thingIn(text)
    const kind = categoryOfThing.get(thing) ?? ''
    return kind === '其他' || marketWords.test(thing) ? undefined : named(kind)
  }
  const toolFor = (text: string, [best]: Meaning[]) => {
    if (flowType !== 'expense' || !best || !usedWithTools.includes(best.name)) return undefined
    const kind = byThing(text)
    return kind && isUsedFor(best, thingIn(text), kind.name, text) ? kind : undefined
  }
  for (const [at, text] of texts.entries()) {
    const some = meanings[at] ?? []
    const isName =
      some[0]?.weight === entry || shops[at]?.isNamed || (shops[at] && /会员$/.test(thingIn(text)))
    const found = isStrong(some)
      ? (mostOf(text) ?? toolFor(text, some) ?? told(some, text))
      : elders || (isName ? undefined : byThing(text))
    // "牛肉粒" from "棒约翰" is on a pizza.
    const isCooked = found?.name === '蔬菜' && shops.some((shop) => shop?.kind.name === '餐饮')
    if (found) return (isCooked && named('餐饮')) || (named(soldThere(found.name, all)) ?? found)
  }
  if (flowType === 'income' && isSale(all)) return named('兼职')
  const weightIn = ([best]: Meaning[]) => best?.weight ?? 0
  const heaviest = meanings.reduce((best, some) => (weightIn(some) > weightIn(best) + 0.1 ? some : best), [])
  const heaviestText = texts[meanings.indexOf(heaviest)] ?? ''
  const isOfNothing = !heaviest[0] || ofPeople.includes(heaviest[0].name)
  if (flowType === 'expense' && isOfNothing && wage.test(texts.join(' '))) return named('办公')
  if (heaviest[0]?.name === '社交' && texts.some((text) => isOwed.test(text))) return undefined
  const likely = told(heaviest, heaviestText)
  return (
    (likely && named(soldThere(likely.name, all))) ??
    likely ??
    (flowType === 'expense' && all.some((text) => route.test(text)) ? named('交通') : undefined) ??
    (texts.some((text) => anyShop.test(text)) ? named('购物') : undefined)
  )
}
