import { appOf, namesMarket, tells } from '../names'
import { fits } from './width'
import { wordsIn } from './wordsIn'

/** "豪华大床房 1晚" behind a hotel, or "四人间4晚" right behind its name */
const room =
  /(?<=(酒店|民宿|宾馆|客栈|公寓|旅舍|青旅|度假村)(\S*店\S?)?)([-－—\s]+\S*[房间]([\s\d]+晚)?|\p{Script=Han}{2,8}(?<=[房间位])\d+晚)$/u
/** Which ticket, room or seat it was, and what came along with that: "拙政园 成人票2张 学生票1张", "万达影城 2张+爆米花套餐" */
const sort = [
  String.raw`[\d一二两三四]大[\d一二两三四]小`,
  String.raw`((成人|儿童|学生|老[人年]|家庭|亲子|情侣|优[惠待]|电子|往返|单程|标准|早鸟|[单双]人|[半全一二两三\d][天日]|[日夜早晚]场)+[门船联通套]?|[门联通套])票`,
  String.raw`\S*[大双]床(?![头垫单品板罩架])\S{0,6}|\S{0,6}([单双三四六]人|家庭|亲子|标准|高级|豪华|商务|行政|特[价惠]|景观?|榻榻米|套|客)[房间]|\S{0,3}([一两二三四]居室|床位)`,
  String.raw`(\S{0,3}\d+[张位]\S{0,3}|[单双]人\p{Script=Han}{0,2})(?=[+＋])|\S{0,3}\d座`,
].join('|')
const sortBehind = new RegExp(`(?<=\\p{Script=Han}{2}\\S{0,4})\\s+(${sort})(?!\\p{Script=Han}{2}).*$`, 'u')
/** "大连周水子机场 大众朗逸": where something was taken over tells less than what it was. */
const takenAt =
  /^\p{Script=Han}{2,}(机场|火车站|高铁站|汽车站|[东南西北]站)(T\d)?(\S{0,4}店)?\s+(?=\p{Script=Han}{2})(?!\S*[站票座])/u
/** "热熔胶枪手工用 送胶棒50根" and "书法培训硬笔20节送字帖" */
const gift =
  /(?<=.{4})([\s,，+]+|(?<=\d\p{Script=Han}))[送赠](?!\S*上门)\p{Script=Han}{1,4}(\d+\p{Script=Han})?$/u
/** Of "2026年中级会计职称冲刺班" */
const year =
  /(?<=^|\p{Script=Han}{3})20\d{2}([-—]20\d{2})?(年度?)?(第?[一二三四]季度|[上下]半年)?(?=(?![年级])\p{Script=Han}{2}|\d{1,2}月)/u
/** "松园3栋412寝室" of "松园3栋412寝室电费" */
const home = /^\S*\d(栋|幢|单元|号楼)\d*(室|寝室|宿舍)?(?=\p{Script=Han}{1,5}[费金]$)/u
/** "陈粒「洄游」巡回演唱会" */
const tour =
  /(?<=\p{Script=Han}{2})[「『“《][^「『“《」』”》]{1,12}[」』”》](?=\p{Script=Han}{0,6}演唱会)|(?<=\p{Script=Han}{2})[a-z]*\d+(?=\p{Script=Han}{0,6}演唱会)|([-－—\s]|(?<=演唱会)[(（]?)(\p{Script=Han}{2,3}站|看台|内场).*$|(世界|全国|中国)?巡回(?=演唱会)/giu
/** "黑龙江省" of "黑龙江省漠河市北极村旅游服务", but "安徽省图书馆" is known by its province. */
const province =
  /^(\p{Script=Han}{2,3}省|(广西|宁夏|新疆|西藏|内蒙古)(\p{Script=Han}*自治区)?)(?=\p{Script=Han}{2,5}[市州盟县]\p{Script=Han}{3})/u
/** "成都市汤圆之家宠物用品店" */
const city = /^(?!.{0,2}[超夜早门集菜花鱼股楼]市)\p{Script=Han}{2,3}市(?![场民政]|系列)(?=\p{Script=Han}{5})/u
/** Of "新疆医科大学第一附属医院" */
const ofHospital = /(医学院)?附属(?=第.{1,2}医院)/u
const regionOfHospital = /^\p{Script=Han}{2,3}(?=(医科|中医药)大学\S*医院$)/u
const ofHospitalBehind = /(?<=第.)附属(?=医院)/u
/** "快客大药房(盐场路店)" */
const branch = /(?<=.{4})[(（][^()（）]+店[)）]$|(?<=(套餐|体验|护理))[(（][^()（）]+[)）]$/
/** "(洗澡+美容)" of "叮叮宠物(洗澡+美容)小型犬", and "(含押金200)" */
const aside = /(?<=.{4})[(（]([^()（）]+[)）](?=\p{Script=Han})|不?[含送赠免附][^()（）]*[)）])/gu
/** "闲置转让 九成新Kindle" and "正版 模拟电子技术基础" */
const forSale =
  /^((个人|自用|搬家|毕业|民宿|出)*(闲置|二手|转让|出售|处理|甩卖|老物件|自用|旧书|二手书)+|(正版|现货|包邮|秒发|预[订售定]|电子版|\p{Script=Han}{2}发货)+)([\s-]+|(?=[a-z]))(?=.{2})/iu
/** "19:40 6排7座" */
const showtime = /(?<=.{2})\s+\d{1,2}:\d{2}(?!-).*$/
/** Before the title of a book. */
const publisher = /^(英文原版|\p{Script=Han}+出版社|外研社|the)\s+(?=.{4})/iu
/** "自动发货" behind "生理学思维导图", and "邮寄 3卷" behind what is done with films */
const termsOfSale =
  /(?<=.{4})\s+(\S{0,3}(发货|速发|包邮|客服|议价|预约|通用|直充)|邮寄(\s?\d+\p{Script=Han})?|\S{0,5}(另[付算计收]|自[理备付])|急单\S+|(数字)?(豪华|标准|典藏)版|秒到账|可小刀|不退不换)$/u
/** "PlayStation 5 Pro 光驱版" */
const version = /(?<=^[^\p{Script=Han}]{4,})\s+[^\s\d]{1,6}版$/u
/** Whatever it is for tells more: "定金" behind "雅思周末走读班" */
const owed =
  /(?<=.{4})[\s\-－—]+(\S{0,3}(学费|[定订押]金|尾款|房费|餐费|税费|报名费?|检测费|服务费|视频课|视频教程|证书费|体验课(\d+节)?)|[\d.]+元代金券|\S{0,2}证书|自助收银)$/u
/** "福州金牛山体育文化公司" */
const company = /(?<=.{5}(?<![去到回在]))公司$/u
/** "中国福利彩票发行管理中心", "普陀山风景名胜区管理委员会" */
const office =
  /(?<=.{6})(发行)?管理中心$|(?<=(景区|名胜区|度假区|保护区|公园))(管理(委员会|局|处|所)|管委会)$/u
/** "小妹饰品" of "螺蛳湾国际商贸城6楼小妹饰品" */
const inMarket = /^\S{2,}([市商卖]场|城|大厦|广场)([A-Z]?\d+[楼层区排号档铺])+(?=\p{Script=Han}{3})/u
/** "西门子洗衣机维修" of "西门子洗衣机上门维修-更换排水泵": nobody has bought a new one. */
const doneAtHome = /(?<=\p{Script=Han}{3})上门(维修|修理|检修|清洗|保养|回收).*(?<!费)$/u
/** Where it is done, and what else belongs to it: "床垫除螨上门服务1.8米", "故宫博物院门票预约讲解半日游", "PS教程零基础平面设计" */
const behindService =
  /(?<=\p{Script=Han}{4})(?<!人|师傅)上门.+(?<!费)$|(?<=^\S{2,8}教程)(?![书材班])\S{4,}$|(?<=\p{Script=Han}{3}(预约|代办|报名|办理))(?![费挂押定订入平网系的])\p{Script=Han}.*$/u
/** "四季青服装市场A座2103" */
const stall =
  /(?<=\p{Script=Han}{2}([市商卖]场|城|大厦|广场))(\S{0,2}区)?[A-Z\d][A-Z\d楼层区座排号档铺商位-]*$/u
/** "全钢胎12R22.5 一条含安装" */
const withWork = /(?<=.{4})\s\S{0,3}含(安装|工费|工时|上门|运费)$/u
/** "四川省教育考试院报名缴费平台" */
const portal = /(?<=\p{Script=Han}{4})(网上|在线|报名|缴费|收费|购票|预约)+平台$/u
/** "图书馆旁" of "大理州图书馆旁奶茶小屋" */
const beside = /^\p{Script=Han}{2,}(旁边|旁|附近|对面|隔壁)的?\s?(?=(?!的)\p{Script=Han}{3})/u
/** "滇小牛黄牛肉火锅双人餐", "胖哥俩肉蟹煲2-3人套餐" */
const mealOf =
  /(?<=.{2})([-－—]?团购|\s?[\d.]+元)?(经典|招牌|精选|精品|豪华|超值|人气|工作日|周末)*([单双两三四五六八十]|(?<!\d)\d{1,2}([-~至到]\d{1,2})?)人\p{Script=Han}{0,6}(?<=[人餐券票茶]|自助)$|(?<=.{4})(经典|招牌|精选|精品|豪华|超值|人气|优质)+套餐(\d+份)?$|(?<=\p{Script=Han}{2})\s?\d*元?(代金|抵用|兑换|优惠|团购)券$/u
/** "武汉东湖海洋世界亲子票", "江西庐山风景区观光车票", "西双版纳热带植物园 老年票2张" */
const ticketFor =
  /(?<=\p{Script=Han}{4})(?<![加和跟坐了的])\s?(成人|儿童|学生|老[人年]|亲子|家庭|优[惠待]|单人|双人|[半全一二两三][天日]|夜场|平日|往返|单程|观光车|区间车|自驾|游览|观光|导览)+(通|联|套|门|车)?票?$|(?<=\p{Script=Han}{4})(?<!的)(门|套|联|通)票$/u
/** How many tickets there were, and for whom and how long something was insured: "成人票2张", "运动险 2人1天" */
const howMany = /(?<=\p{Script=Han}{2}[票险])\s?(\d+[张份人位天日晚年])+$/u
/** "崇圣寺三塔文化旅游区-老年票2张" and "武隆天生三桥-门票+观光车", but not "南京南-合肥南高铁票" nor "国家大剧院-话剧票" */
const ticketTo =
  /(?<=^[^-－—]{3,})(?<!票)[-－—](?!\S*((火车|汽车|高铁|动车|大巴|机)票|[演赛剧展会乐《]))[^-－—至到→\s]*票[^-－—至到→]*$/
/** "镜泊湖国家级风景名胜区" */
const rank = /国家级(?=\p{Script=Han}{2,4}(区|公园))/u
/** "Premiere视频剪辑零基础课程", "考研政治全程班网课2027" */
const courseOf =
  /(?<=.{4})(?<![和与、的])((从?(零基础|入门)(到精通)?|基础|进阶|实战|精讲|辅导|培训|认证|线上|在线|网络|直播|系统|全程|专项|冲刺|强化|全套|视频|全流程)班?)*(课程|教程|网课|小班课|体验课|实战课|公开课|精品课|全程班)(\s?\d+[节次]|年卡|全年|单次|20\d{2})?$/u
/** "一级建造师市政实务历年真题必刷" */
const exams = /(?<=\S{6})(历年)?真题(必刷|详解|解析|精讲|试卷|汇编)?$/
/** "秋季学期" of "少儿围棋启蒙班秋季学期学费" */
const term = /(?<=.{4})(([春秋]季|[上下新])学[期年]|[春秋]季班)(?=.{2})/u
/** "秋季学期学费-软件工程" */
const behindFee =
  /(?<=^\S*(?<!服务|手续|材料|上门|安装|其他|维修|信息|缴|收)[费险])[-－—:：(（](?!.*[费险](?!人)).*$/u
/** "民宿-海边小院大床房1晚" */
const lodging = /^(酒店|宾馆|民宿|客栈|住宿)[-－—](?=\p{Script=Han}{4})/u
/** "跟团游 黄山+宏村+西递" */
const kindOfTour = /^(跟团游|自由行|私家团)[-－—\s]*(?=\p{Script=Han}{2})/u
/** "黄山+宏村+西递4日3晚跟团游" */
const daysOfTour =
  /(?<=^\p{Script=Han}{2,6}([+＋]\p{Script=Han}{2,6})+)(双飞|双卧|双动|高铁|自驾)?[\d一二三四五六七八九十]+[日天].*$/u
/** "乌鲁木齐-奇台 汽车票3张" */
const ticketBehind = /(?<=\p{Script=Han}[-－—→至到]\p{Script=Han}{2,6})\s\S{0,2}[车船机]票.*$/u
/** "黄果树瀑布景区门票+观光车票" */
const moreTickets = /(?<=\p{Script=Han}{2}票)\s?([+＋].*|[和及].*票)$/u
/** "创意儿童画班10月课时费", "晨晨12月上半月数学课" */
const month = /(?<=\p{Script=Han}{2}(?<!结))\d{1,2}月(份|[上下]半月)?(?=\p{Script=Han}{1,4}[费课]$|账单)/u
/** "普拉提工坊大器械一对一体验" */
const trial = /(?<=\p{Script=Han}{4})(一对[一多]|小班|单人|双人|单次|[半全]天)*体验$/u
/** "牛津高阶英汉双解词典第10版双色本" */
const edition =
  /(?<=\p{Script=Han}{3})(第[\d一二三四五六七八九十]+[版卷]|[中英]文原版|双色本|彩色本|精装|平装|典藏版|[全共]套?[\d一二三四五六七八九十]+册).*$/u
/** "饿了么 大秦小宴油泼面" and "拉扎斯网络 饿了么 新白鹿餐厅" */
function withoutMarket(text: string): string {
  const [, first = '', rest = ''] = /^(\S+)\s+(.+)$/.exec(text) ?? []
  return (namesMarket(first) || appOf(first)) && !tells(first) && tells(rest) ? rest : text
}

/** "Sam's Club山姆会员商店" has two names. */
function withoutTwin(text: string): string {
  const [, name = ''] = /^[\p{Script=Latin} .&'’-]{3,}(\p{Script=Han}{2,})$/u.exec(text) ?? []
  const [word, ...others] = wordsIn(name)
  return others.length === 0 && ['shop', 'maker'].includes(word?.kind ?? '') ? name : text
}

/** "深圳地铁-西丽-世界之窗" */
const ride = /(?<=^\S{0,3}(地铁|公交|轻轨|轨道交通))[-－—:：\s]+\S+[-－—至到]\S+$/

/** "中国人民财产保险 车险理赔", but not "灵活就业养老保险 烟台市税务局" */
const insurer =
  /^\p{Script=Han}{2,}(?<!居民|职工|就业|基本|社会)(人寿|财产|养老|健康)保险\s+(?=\p{Script=Han}{2})/u
/** "中国石化便利店" of "中国石化遵义加油站便利店" */
const station = /(?<=石[化油]|壳牌)\p{Script=Han}*加油站(?=便利店$)/u
/** "九江学院附属医院体检中心" */
const ward = /(?<=\p{Script=Han}{3}医院)(体检中心|住院部|\p{Script=Han}{0,3}门诊部?|(门诊)?收费处)$/u
/** "福建师范大学" of "福建师范大学后勤服务", which any school has */
const ofSchool =
  /(?<=\p{Script=Han}{3}(大学|学[院校]))(后勤|总务|校园|便民|生活)(服务|保障|管理)*(中心|公司|部|处)?$/u

/** What tells least stands first. */
const less: [RegExp, string][] = [
  [ride, ''],
  [lodging, ''],
  [/^退款[-－—:：]\s*/, ''],
  [/^账户变动(?=短信)/, ''],
  [/^(官方|正品|爆款|新款|热卖|特价|清仓|厂家直销)+\s*(?=[^\s旗专正直]\S{3})/u, ''],
  // "老李家兰州牛肉拉面" of "老李家正宗兰州牛肉拉面"
  [/(?<=\p{Script=Han}{2})(正宗|地道|老字号)+(?=\p{Script=Han}{3})/u, ''],
  [termsOfSale, ''],
  [termsOfSale, ''],
  [version, ''],
  [forSale, ''],
  [publisher, ''],
  [/(?<=\S{3})(正版|原著)+(?=\s)/u, ''],
  [owed, ''],
  [gift, ''],
  [withWork, ''],
  [showtime, ''],
  [year, ''],
  [home, ''],
  [inMarket, ''],
  [insurer, ''],
  [station, ''],
  [ward, ''],
  [ofSchool, ''],
  [stall, ''],
  [room, ''],
  [moreTickets, ''],
  [sortBehind, ''],
  [takenAt, ''],
  [tour, ''],
  [kindOfTour, ''],
  [daysOfTour, ''],
  [portal, ''],
  [/地下(?=停车[场库])/u, ''],
  [beside, ''],
  [mealOf, ''],
  [howMany, ''],
  [doneAtHome, '$1'],
  [behindService, ''],
  [/(?<=票)(电子|纸质|成人|儿童|学生)票$/, ''],
  [ticketTo, ''],
  [ticketFor, ''],
  [rank, ''],
  [courseOf, '课'],
  [exams, ''],
  [edition, ''],
  [term, ''],
  [trial, ''],
  [month, ''],
  [behindFee, ''],
  [ticketBehind, ''],
  // "鄞州区委组织部"
  [/^中(共|国共产党)(?=\p{Script=Han}{2,}委)/u, ''],
  // "海南省人民医院" of "海南省人民医院三亚医院"
  [
    /(?<=^\p{Script=Han}{2,3}[省市]\p{Script=Han}{0,5}医院)(医共体\p{Script=Han}{0,4}|\p{Script=Han}{2,3}(医院|分院))$/u,
    '',
  ],
  [province, ''],
  [city, ''],
  [/(?<=^(广西|宁夏|新疆|内蒙古|西藏))(壮族|回族|维吾尔)?自治区/u, ''],
  [ofHospital, ''],
  [regionOfHospital, ''],
  [ofHospitalBehind, ''],
  [branch, ''],
  [aside, ''],
  [company, ''],
  [office, ''],
  [/^(?:\p{Script=Han}{2,3}省)?(\p{Script=Han}{2,3}?)(?:\p{Script=Han}{1,3}族)+自治(?=[州县])/u, '$1'],
  [/^(中国|上海)(?=\p{Script=Han}{2,4}银行)/u, ''],
]

/** Takes away no more than what has no room. */
export function littleByLittle(told: string, hasRoom = fits): string {
  if (hasRoom(told)) return told
  return less.reduce(
    (rest, [what, instead]) =>
      hasRoom(rest) ? rest : rest.replace(what, instead).replace(/[\s\-－—|｜]+$/, ''),
    withoutTwin(withoutMarket(told).trim()),
  )
}
