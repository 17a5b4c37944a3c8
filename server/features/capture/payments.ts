import { groupBy } from '../../../shared/groupBy'
import { surnames } from '../../core/words'
import { anyDay, monthOf, toldIn } from './moments'
import { foreignNames } from './money'
import { oneOf } from './oneOf'

/* What files and screenshots tell of payments, in the same words. */

/** The order never came about, or its money has come back. */
export const neverPaid = oneOf('i', [
  /(交易|订单|已)(关闭|取消|撤销|撤单|解冻|冻结)|(支付|交易|付款|扣[款费]|缴费|充值|转账|汇款|出票|预订|发放)失败|支付超时|拼[单团](失败|未成)|未成[团单]/,
  /已退[票费号保]|(^|\s)(等?待(对方|好友)?(确认)?(收款?|接收)|待结算|托管中)(?=\s|$)|运费托管中|待\S{0,4}确认付款|(已|对方)拒收|(对方|朋友|好友|过期|超时|未领取?)(已|自动){0,2}退[还回]|^已(全部|原路)?退还$/,
  /待(付款|支付|缴费)|未缴|去缴费|请(于.{1,12}前|及时)(缴|支付)|等待\S{0,6}付款|未付款|未支付/,
  /^(失败|关闭|取消|作废|还?[未没待](付款?|到账|收款|结清?|[缴扣交])|还?没有?|还?[未没][收给买转]到?|否|[×✗✘❌])$|\b(unpaid|cancell?ed|closed|failed|declined|reverted|payment pending)\b/,
])
/** What somebody owes is called so by whoever has lent it. */
const credit =
  '(([信贷][用记]|公务)卡|花呗|借呗|白条|[月分]付|金条|(微粒|网商|新一|闪电|快|消费|信用|生意|网|滴水|惠民|[a-z])贷|[拿借]去花|有钱花|度小满|放心借|美团借钱|融e借|借条|分期乐|小鹅花钱|橙分期|任性付|安逸花|(小额|农户)贷款?|唯品花|豆豆钱|拍拍贷|好期贷|还呗)'
/** A bank says no more of what was paid for it. */
export const creditAlone = new RegExp(
  `^(京东|美团|抖音|微信|支付宝|蚂蚁|\\S{2,6}银行|[工农中建交招](行|银)|广发|平安|浦发|中信|光大|民生|兴业|华夏|邮储)?${credit}(中心)?([(（](尾号)?\\d{4}[)）])?$`,
)
/** In an app, from which one pays or puts money aside. */
const purse = '零钱通?|余利宝|余额宝?|小金库|小招?荷包|[存攒]?钱罐|钱包|心愿储蓄|星愿|安心存|灵活取'
/** Where own money lies. */
const place = `([工农中建交招]行|(?<!手机|网上|掌上)银行卡?|卡\\d?|现金|支付宝|微信(零钱)?|${purse}|存折|(股票|证券|理财)账户)`
const moneyFund =
  '(朝朝宝|朝朝盈|日日宝|添利宝|零钱宝|随享存|龙钱宝|快e宝|活期宝|薪金煲|掌柜钱包|如意宝|速盈|快溢[通宝]|[天日][天添][利盈益])'
/** The list of one has own money that went in and out, and what was paid from there. */
export const ofMoneyFund = new RegExp(
  `^(零钱通|余[额利]宝|(京东)?小金库|(住房)?公积金|\\S{0,4}荷包|理财|基金|股票|${moneyFund})((收支|交易|资金|转入转出)?(明细|记录|账单))?$`,
)
/** Or out of it. */
export const intoFund =
  /^([自手]动)?(转[入出]|[汇补]缴|提取|[申认]?购(?!物)|买入|卖出|赎回|收益发放)|(存入|转[入出])(?=\s|$)/
/** What is left of a card's earlier bill, or was taken from it in cash, and is paid back month by month. */
const cardDebt = '(账单|现金|[备万]用金|圆梦金)分期'
/** Before "提现" it tells of a purse of one's own, or of how it was done. */
const withdrawnFrom =
  '微信|支付(机构|平台|公司)?|财付通|零钱|余额|钱包|账户|余利|金库|荷包|银行|[工农中建交招]行|[宝卡]|京东|苏宁|qq|atm|理财|基金|证券|股票|现金|本人|自己|快捷|快速|实时|普通|[自手]动|[单每]笔|申请|发起|成功|已'
const moves = [
  // What was owed.
  new RegExp(
    `(${credit}|卡卡)([-－—\\s]?(20\\d{2}年?)?\\d{1,2}月份?)?.{0,4}(还(款(?!手续|服务费|返现|奖励|立减|红包)|[本贷])|归还)|(还[款贷]|还本(付息)?|贷款本金)\\s+([一-龥]{1,4}行)?${credit}|${credit}\\s贷款本金|还(?![有没是要想])\\S{0,4}${credit}(?!\\S{0,4}[费息包])`,
  ),
  // Beside it may stand a sign of a round picture, and the card; but "账单分期 MacBook Air" is a purchase.
  new RegExp(`${cardDebt}[每第期共\\d/()（）\\s-]*(本金|还款|(\\S\\s)?(尾号\\s?\\d{4})?$)`),
  /还款\s?[-－—]\s?([工农中建交招]行|[一-龥]{2,4}银行|尾号)\S{0,4}\d{4}/,
  // A bank tells only that a lender has taken it: "微粒贷扣款"
  /([借还]呗|金条|小贷|(微粒|网商|新一|闪电|快|生意)贷)\s?([自主]动|批量|委托)?(扣款|代扣|扣[收划还])/,
  // What a wallet has lent, as a bank names it.
  /(支付宝|财付通|微信支付|(京东|美团|抖音)(支付)?)([-－—](信用|账单|主动|自动)?还款(?!返现|奖励|立减|红包)|\s还款(?=\s|$))/,
  /信用卡[扣欠]款|代扣信用卡|自动扣还|(信用卡|花呗|借呗|白条)(\S?还[了清完最]|套现)|信用卡中心 \S{0,2}扣款|(扣款|转账) \S{0,6}信用卡中心|付款 ?(多谢|谢谢)|感谢您的?[付还]款|还款(到账|入账|成功)(提醒|通知)/,
  /(?<!贷款?)(([工农中建交招]行|浦发|中信|广发|平安|光大|民生|兴业|华夏|邮储)(银行)?卡?|(牡丹|金穗|长城|太平洋|阳光|龙)卡|约定|主动|自动|提前|一键|手机银行|支付宝|微信|代扣|自扣|关联|银联|云闪付|跨行|他行|柜[台面]|网银)(转[帐账入])?还款(?!返现|奖励|立减|违约金)|payment( received)?\W{1,3}thank you|credit\s?card\s?((re)?payment|auto\s?pay)|card\s?repayment|\b(payment|transfer) to (\w+ ){0,2}card\b/,
  /^(?!.*([费息奖薪]|费用|工资)(\s|$)).*(小额贷款\S{0,4}公司|消费金融|平安普惠)/,
  // What was lent.
  /^\s*借款(成功|到账)\s*$|借款到(银行卡|余额)|贷款?批?下来|[贷借]\S{0,2}(发放|放款|支用|[入到]账)|发放\S{0,4}贷款|分期(放款|入账)|(微粒贷|借呗|金条|网商贷|分付)\S{0,2}\s?(借款|放款|提款)|放款 \S{0,2}金条/,
  // Into a wallet or onto a card, and out of it; but what "米画师-提现" brings was earned there.
  new RegExp(`提现(?!手续费|服务费)((?<![一-龥a-z][-－—]?提现)|(?<=(${withdrawnFrom})[-－—]?提现))`),
  // With the owner's name between them.
  new RegExp(
    `(^|\\s)(支付宝|财付通|微信(支付)?)[-－—]([${surnames}*][一-龥*·]{1,3}|[一-龥]\\*[一-龥*]{0,2})[-－—](余额|零钱)?提现(?!手续费|服务费)`,
  ),
  /圈存|兑[入出回](?!错)|([银他]行卡|从零钱)转[入出]|withdraw/,
  /(零钱|支付宝)(\s+|[-－—])充值(?=\s|$)|(^|\s|微信)充值\s*((微信)?(零钱|钱包)|支付宝([-－—]余额)?)(\s|$)|([翼包]支付账户|零钱|微信|支付宝(余额)?|财付通|龙支付|(电子|数字|多多|e|云闪付|银联|手机|[工农中建交招]行\S{0,2})钱包|(?<![一-龥]|(steam|epic|psn|playstation|xbox|eshop|switch)[\s-－—]?)(余额|账户|钱包))充值(?!\S*[费卡券币码]|流量|会员)|充钱包/,
  // But not "已存入零钱", which tells what became of a payment.
  new RegExp(
    `(${purse})[-－—\\s]?(自动|单次|定时)?(转[入出]|存入|取出)|(?<!已)([转存]入|转出到?|取出|存[进到])(${purse})`,
  ),
  /数字人民币\s?钱包|(兑换|充值)\s?数字人民币|数(字人民)?币(钱包)?(充值|兑|提现)/,
  // "CTM TOP UP" pays for a phone.
  /((?<![a-z]\W?)|\b((?<!(steam|epic|psn|playstation|xbox|eshop|game)\s)e?-?wallet|\w*pay(pal|me|hk)?|revolut|wise|account|balance|auto|bank|cash)\W)top.?up\b|\btopped up (account|balance)/,
  /小招?荷包.{0,12}([转存]入|转出|取出)/,
  // Money funds, which pay like a wallet.
  /网商银行\s?[-－—]\s?转[入出]|余[额利]宝(.*转(?!账)|.?充值)|零钱通.{0,2}(转|存|取)|小金库[-－—\s]?(充值|提现)|(余[额利]宝|小金库|零钱通).*收益发放/,
  /(^|\s)来自((微信)?零钱通?|余额宝?|\S{2,6}银行\s?[(（]\d{4}[)）])(?=\s|$)|(^|\s)(余[额利]宝|零钱通)[-－—](?!\S*([收利]益|利息|红包))[一-龥*]{2,3}(?=\s|$)/,
  /(支付宝|财付通|微信支付|京东支付).{0,2}(余额宝|零钱通|理财通|小金库)|(天天|蚂蚁)基金(?=\s|$)|蚂蚁财富(?!.*([收利]益|红包|赚))|(^|\s)(腾讯|微信)?理财通(?=\s|$)|^(余额宝|零钱通) (转账|(快捷)?支付|消费)/,
  new RegExp(
    `${moneyFund}.{0,4}(转|购买|买入|充值|提现|快取)|(转[入出到进]?[至到自]?|存[入到进]|购买|买入)\\s?${moneyFund}|农银时时付`,
  ),
  /(?<!支付|宝)([宝盈煲利]|掌柜)[-－—\s]?(转[入出]|存入|支取|到期)|(?<!支付|充电|[珠元宝])[宝盈煲](购买|买入|卖出)|活期\+(?!.*收益)/,
  // What is put aside.
  /笔笔攒|自动攒|([定活]期|定存|理财|存单|存款|国债|储蓄)\S{0,2}到期(?!.{0,2}(收益|利息))|活转定|定转活|钞汇互转|转入?本人|(^|\s)(本人([跨他]行)?|自己\S{0,4}卡)转[入来出]|定活(互转|转换)|智能存款|溢缴款|教育储蓄|积存.{0,3}(买入|卖出)/,
  /(申购|赎回|快赎|逆回购|新股\S{0,4}缴款|从(证券|股票|股市)\S{0,2}[转取提])(?!\S{0,2}费|.{0,3}(赚|盈利|盈余))|(购买|买入).{0,4}(基金|理财)|(^|\s)(理财|投资)\s买(?!\S*[课书])/,
  /(基金(?!会)|理财|股票).{0,4}(购买|买入|认购|确认|转[入出存]|存入|卖出|支取|取出)(?!.{0,3}[赚盈])|([定活]期|定存|存单)\S{0,4}\s?(转[入出存]|存入|[开销]户|支取|取出)|定期(存款|一本通)(?!.{0,3}[利结]息)/,
  /(?<!保险?|维修)(基金|理财|国债)(扣款|返还|还本|退款|兑付|本息|到账|撤单)|((?<!固)定投(?!影)|定期定额|[加减补]仓(?![库鼠位]))(?!.{0,3}[赚盈亏收])|个人养老金\s?(账户|缴存?|存入|转入)|养老金账户(缴存?|存入|转入)/,
  /^(?!.*(工资|薪|奖金|手续费)).*(基金(销售|管理(?!局|中心|处|委))|天弘基金|[一-龥]银理财(?!经理))/,
  /(买入|卖出).*\d股|积存金(?!利息)|金条?积存|外汇买卖|(贵金属|外汇|纸?黄金(账户)?)(买入|卖出)|[买购卖](纸黄金|贵金属)|证券保证金|保证金转[出入]|存管(?!理)|银转证|证转银|归集/,
  /(?<![网团代选采兑抢])([购换]汇|结售?汇)(?![总源仁]|手续费)|\b(fx|currency) (conversion|exchange)(?! fee)|\bexchanged to [A-Z]{3}\b|\bATM cash\b|\bcash wd\b|\bcash advance\b(?! fee)/,
  new RegExp(`(外币|货币|${foreignNames})兑换`),
  /(ETF|联接|指数|混合|债券?)[A-E]?\s?[-－—]\s?(买入|卖出)/,
  /^(?!.*(利[息钱]|结息|收益)).*(存单(?!车)|结构性存款|通知存款|[整零]存[整零]取|[整零]整[续销]|存本取息|定活两便|国债|(理财|定期)\S{0,4}到期)/,
  /(^|\s)(买了?\S{0,4}(基金|股票|理财)(?![书课])|存了?(钱(?!罐)|定期|死期)|[一二两三五六半\d]个?[年月]定期|[存攒][了点些进到入]?\S{0,4}(首付|买?房子?钱|买车钱|(?<!维修)基金|嫁妆|彩礼|老婆本)|转[到进入]\S{0,4}(首付|买房)的?(卡|账户|基金|钱)|定存(?=\s|$))(?!.{0,3}[赚赔亏])/,
  /^(?!.*(手续费|盈利|[赚亏]))(买入|卖出.*(ETF|基金|股份|银行|证券|中证|沪深|创业板|纳斯达克|标普|混合[A-E]?(\s|$)))|证券(买入|卖出)|(期货|证券|股票|券商)(账户)?\s?[入出]金|[-－—]买入(?=\s|$)|理财通.{0,6}转入/,
  /(银[证期]|[证期]银)转[账入出]|转入\S{0,2}(证券|股票|理财(?!.{0,2}[收利]))|银行转[存取]|(^|\s)银行转[入出]|证券转(银行|[入出])|转证券(?!公司)|转[存入]?([定活]期|定存)|\b(to|from) savings\b|\b(time|fixed|term) deposit(?! interest)|\bown account\b|\bfund (subscription|redemption|purchase)/,
  // From one account to another.
  /(自动|约定|到期)转存|(理财|定期)本金|不计入?收支|资金划转|内部转[账帐]|(账户|活期|定期|他户|本人|卡)互转|资金(上划|下拨)|[一二三]类户?转[一二三]类|^\s*(收益|(自动|单次|定时)转入)\s*$/,
  /转[账帐出]?\s?到\s?(支付宝(?!账户)|微信|零钱|余额)|转[账帐]?[到给进]自己|转[入出][-－—]?(来自|到)(零钱|余额|\S{2,4}银行)/,
  /转[出入到](至|到|自|\s?[-－—][到至]?)?\s?((银行|储蓄|借记|信用)卡|\S{2,6}银行\s?[(（]\d{4}|(?<=[-－—])\S{2,4}银行(?=\s|$)|(\S{0,4}信用社|[工农中建交招]行卡?)(?=\s|$))|转[账帐出入存].{0,12}本人([跨他]行|[)）\s]|$)|本人.{0,4}(账户|[定活]期|转账|支付宝|微信|零钱|银行|[工农中建交招]行|(?<![保交通园餐饭])卡(?!费))|\btransfer\s?:/,
  new RegExp(
    `${place}\\s*(→|->|转(?![账帐])[到给入至]?|提到)\\s*\\S{0,2}${place}|${place}到${place}|从([工农中建交招]行|\\S{0,4}卡)转`,
  ),
  /(^|\s)充了?微信(?=\s|$)|(^|[\s/])[转存放充]值?[到入进]?了?(余额宝|(微信)?零钱通?|支付宝|存折|银行|(股票|证券|理财)账户)(?=[\s里]|$)|(余额宝|零钱通|股市|(?<!手机|网上|掌上)银行)[取拿转提]了?[出的\d]/,
  // As cash.
  /(^|\s)(ATM[取存]|卡[取存]|现[支取存])(?=[\s－—-]|$)/,
  /(^|\s)[取提]了?出来|从(存折|银行|卡|支付宝|余额宝|零钱通?)里?[取拿提]|(基金|股票|理财)\S{0,8}(卖|赎回?)了(?!.{0,3}[赚赔亏])|ATM\S{0,2}取了|存钱罐里?存|存银行|去(银行|信用社|邮[政储局])\S{0,2}存|到期本金|(ATM|CRS|柜员机|取款机|存[取款]*机|现金|柜[台面]|自助|无[卡折])[^转]{0,2}(取款|取现|支取|[缴续]存|存[款入现]|取\d)(?!手续|服务|费|利息)|预借现金(?!手续|费)/,
  /([境海]外|跨境|异地|[跨他]行)(ATM)?支取(?!手续|服务|费)|[代本]他取|他代取|(?<![领收存]|公积金|转[账帐])取[款现](?!手续|服务|费|利息|项|机)|(^|\s)(取钱(?=\s|$|备|用)|(提取?|取)备用金|存[到进]?了?(银行|卡里|[建工农中交招]行))/,
  /(?<![收领自])取[的了]?[\d元块]*现(?=金?([\s\d(（过备用]|$))/,
  /(^|\s)(自己|本人)\S{0,14}账户(?=\s|$)/,
  // What an account holds.
  /(^|\s)((期初|初始)(余额|资金)|平账(?=\s|$)|(starting|opening|initial) balance|(reconciliation )?balance adjustment)|余额(校[准正]|调整|修正)/,
]
const few = '[\\d.一二两俩三四五六七八九十几百千万半]+[块元]?'
/** Where a town has no other bank. */
const counter = '(银行|信用社|农信社?|农商行?|邮储|邮局)'
const own = `((自己|另一张|别的|工资|储蓄|银行|农信|[工农中建交招邮]行的?|我的?)卡|卡[里上]|微信|支付宝|零钱通?|余额宝|存折|${counter}|定期|活期|理财|股市)`
/** As people tell it in sentences of their own. */
const sentences = [
  // "给支付宝充了五百", "工资卡里转了点到微信" and "存我自己卡上"
  `[给往向](微信|支付宝|零钱通?|余额宝)里?面?[充转存打放]`,
  `${own}里?的?钱?[转挪提划倒]\\S{0,6}[到进去回]${own}`,
  `(?<![内储库缓])[转挪存提划](了|点|些|钱|个?[年月]|${few})*[到进去入回在]?(我|自己)?的?${own}(?!\\S*([给红付发]|收益|[利结]息|存钱罐))`,
  `转给${own}(?=\\s|$)|(^|\\s)(工资卡|[工农中建交招邮]行卡?)转(过来|[来入])(?=\\s|$)`,
  `${own}里?的?钱?[转提取拿](了|点|些|${few})*出来|(^|\\s|[去又])[买卖]了?(点|些|${few})*的?(基金|股票|理财|国债|黄金ETF)(?![^\\s\\d]|.*[赚亏])`,
  `(^|\\s)((ATM|柜员机)取[了款钱现]|取了?${few}(现金|钱|出来|备用|(?=\\s|$)))`,
  `(${counter}卡?|[卡折])[里上]?([存取]钱(?!罐)|取了?(${few}|(?=\\s|$)))|(^|\\s)(拿?去存|存了?${few})(?=\\s|$)`,
  // "两人各放500"
  `(^|\\s)([两俩]人?|我们[俩两]?|我[和跟与]\\S{1,3}|双方)?(各自?|每人)[再又都]?[放存投](入|进去?|了)*(?=${few}(\\s|$)|\\s|$)`,
  `(^|\\s)定存(?=\\s|$|了|[一两三半\\d])(?!\\S*[利收][益息])`,
  // "还了招行的卡", "白条还掉" and "微粒贷借了一万"
  `还了?(掉|完|清|上)?[工农中建交招]行(的?(信用)?卡|(?=\\s|$))`,
  `${credit}\\S{0,3}(还(掉|第|上了)|借[了的])`,
  `换了?(点|些|${few})*(${foreignNames}|美金|澳元|外币)`,
]
/** Own money that goes from one place to another, also where the list has a sign before it. */
export const ownMoney = oneOf('i', [...moves, ...sentences.map((form) => new RegExp(form))])

/** What a flat, a car or a degree costs each month. What goes "还房贷用", "存房贷" or onto its "房贷卡" is only put there before. */
export const isOfHome =
  /(?<!备[用付还]?|[存留攒])(([房车]贷|按揭|(房|车|公积金|助学)\S{0,6}贷款)(?!款?[卡用备])|月供(?![卡用备]))/

/** What was bought, or a loan, is paid for month by month. Of a credit card or its like the purchases count. */
export const isInstalment = new RegExp(
  `^(?!.*([信贷][用记]卡|[花借还]呗|白条|[月分]付|金条|(微粒|网商|新一|闪电|快|[a-z])贷|${cardDebt})).*(分期(?!乐)|贷款|[费用]贷|第\\d+期)`,
)

/** What moving or owing it has cost counts. */
export const isFee =
  /([手服][续务]费|银行手续|利息(支出)?|[年罚]费|罚息|违约金|滞纳金|工本费|\bfees?)([\s(（]*第?\d+(期?[/／]共?\d+)?期?[)）]?)?$|^手续费\s\D/i

/** Beside nobody's name, in a passbook. */
export const cashAlone =
  /^([又再]?[存取]了?([点些]|一些)?[钱现]?金?|(开户)?存入|支取|([本他跨]行)?ATM|自动取款机|转存|放款|[出入]金|(?!公积金)\S{0,10}((?<![领收存]|转[账帐])[存取提]款|[存取]现|现金?[存取支]|续存|通存|[卡折][存取]|[卡折]支取)|(柜[面台])?现金(收入|[支付]出|提取)|(\S{2,4}银行|[工农中建交招]行|信用社)卡?转[入来])(冲正)?$/
/** Where it has none, as lists show what is neither income nor expense. */
export const unsignedOwnMoney =
  /(^|\s)还款(?=[-－\s]|$|成功|账单)|(主动|自动).*还款|(单次|自动)转入|收款到余额宝|零钱通|理财通|(余额宝|小金库).*收益|转出到|账户存取|(?<=\S\s)(投资理财|信用借还)(?=\s|$)|(^|\s)(冻结|解冻)成功/
/** Also what somebody has earned goes out so. */
export const withdrawn = /提现(?!手续费|服务费)/
/** With a plus, on the list of a card. What members pay ahead is earned by whoever lists it. */
export const toppedUp = /((?<!(会员|储值)\S{0,2})充值|自动增值)(?!.*([退返奖]|(?<!\s)送))/
export const isRefund =
  /退\s?[票货费]?[款汇]|冲正|(POS|支付|消费)撤销|撤销消费|(?<!无理由)退货(?!运?费|[险仓组部点]|中心|地址)|\brefund(ed)?\b/i
export const isIncome = oneOf('i', [
  /收入|进账|收益|所得(?!税)|转[账帐]存入|薪|奖金|[终度勤]奖|来自|(转[账帐]|行)汇入|汇入汇款|(?<![一-龥])兼职(?=\s|$)|兼职(费|的?钱)|转入|收到(?!货|\S*付|\S{0,2}(发票|收据))|发放|(红包|现金)奖励|(签到|领)红包|养老金(?!.{0,2}缴)|(?<!预计.{0,8})到账(?!号|短信|提醒)|(?<!对方|待\S{1,8}|[一-龥](?<![你您])已)收款(?!方|商户|人|账[户号]|户名|银行|单位)/,
  /退款|(?<!无理由)退货(?!运?费|[险仓组部点]|中心|地址)|(?<![非未不可待已])报销(?!不)/,
  /(^|\s)红包 (?!发给)\S+(红包|奖励|活动)(?=$|\s)/,
  /[挣赚](的\S{0,2}|了?钱|了)(?=$|[\s\d])|挣(?=$|[\s\d])|(^|\s)报了(?=$|[\s\d])|(^|\s)进账|(?<![只不])收了?现金?(?=$|\s)|卖的钱|捡[到了]{1,2}(钱|(?=\s?\d))/,
  /(奖学|助学|失业|抚恤|低保|补偿)金(?!计划)|补偿款|(?<![付给画])稿[费酬]|津贴|(?<!百亿|国家?|平台|官方|手机|换新|家电|修)(?<=\S)补[贴助](?=$|\s)|公积金[提支]取|理赔款?(?=$|\s)|(医保|社保|农合|公司|单位)\S{0,2}报了?(?=\s\d)|报回来了?(?=$|\s)|保险\S{0,3}赔|赔的\S{0,4}钱/,
  /(^|\s)收(份子|礼|[会队班学球]费|[货尾]款|\S{0,4}(红包|压岁钱)(?=$|\s)|(?![纳藏拾割])\S{0,4}(房?租(?!车)|[押定订]金|水电))|收礼(?=$|\s)|(^|\s)收[我你他她]?\S{0,2}[爸妈公婆爷奶叔姨姑舅伯婶哥姐弟妹](?=$|\s|\S{0,3}[的钱])|收回(来的|(?=$|[\s\d]))|出租(车位|房)(?=$|\s)|(?<!房)租给(?!我)/,
  /(?<!(^|\s)[给替帮退]\S{0,2})(租[客户]|房客)(?!\S{0,2}退)\S{0,3}(房?租|押金|水电|[水电]费|[交付给补转赔]\S{0,6}[租金费钱])(?=$|\s)/,
  /(^|\s)退(?![休伍役热烧货]|\S*手续|票费|改签?费|\S*给(?!我)|(租[客户]|房客|[小老阿]\S)[押定租]金)|(?<!给(?!我)\S{1,4})退(了|回(来了?)?|费|卡|[押定]金)(?=$|\s)|(?<!不)退的(?!.*费)|出院退(?=$|\s)|返[现还](?=$|\s)/,
  /(?<!([花借]呗|贷款?|信用卡|分期|[还付])\S?|分期(付款)?[\s\d第/共期]+|本金.?)[利结]息|(股息|红利|分红)(?!.{0,3}[税险])/,
  // Others get them from whoever keeps the list.
  /(?<!(^|\s)给(?!我)\S{0,6}|阿姨|保姆|师傅|月嫂|护工|工人|[员瓦木漆杂小]工|店员|伙计|服务员|厨师)工资(?!卡|.{0,3}[请吃买])/,
  /(?<!(^|\s)给(?!我)\S{0,6})(提成|绩效|(加|夜|值)班费|[高防]温费|全勤|过[节年]费|慰问金|福利金|降温费|烤火费|餐补费?|安家费|(失业|生育)\S{0,2}金|独生子女费|拆迁[款费]|退[役伍][金费]|优待金|助研费|离职补偿|劳务报酬|版税)(?=$|\s)/,
  // What somebody has sold, done for others, won or been given.
  /(^|\s)((闲鱼|转转)[卖出]|转?卖(?![场家萌]|\S*的))|(?<![买购]\S{0,6})卖([掉了]|给(?!我)\S+)(?=$|\s|\S{1,3}$)/,
  /(^|\s)帮(人|邻居|老乡|同学)(?![带买拿取付垫交充寄])\S|(麻将|牌|棋|^|\s)赢(?=$|\s)|赢[了的]|(?<![未没不])中奖|(^|\s)中了?彩票|(?<![看选相考没])中了(刮刮乐|[一二三五十百]+[块元]|\S{0,4}(红包|奖)(?=$|\s)|(?=$|[\s\d]))|刮刮乐中/,
  /([转还发打]给?|给)了?我(?=$|[的了钱饭车房\s\d]|[转发打])|(?<=\S)[还转]我(?![爸妈哥姐弟妹])\S{1,6}[钱费款](?=$|\s)/,
  /(?<!(^|\s)给\S{0,4})(?<=\S)[给发打转]的(红包|钱|过节费|福利|生活费|压岁钱|零花钱)|(朋友|同[事学]|邻居|亲戚|[哥姐弟妹])还了?钱(?=\s|$)/,
  /(?<!(^|\s)[给替帮]\S{0,4}|我|亲)(?<=\S)([给发塞]|[转打寄送]来)的(?=$|\s|(?!士)\S{0,5}(红包|钱|费|礼金?|福利|金)(?=$|\s))/,
  /(^|\s)(外?[公婆]|爷爷|奶奶|姥[姥爷]|[大二三四小老]?[舅姨姑叔伯婶][舅姨姑叔伯婶妈父母]?|岳[父母]|公公|婆婆|[大二三四五小老]?[哥姐弟妹][哥姐弟妹夫]?|儿子|女[儿婿]|儿?媳妇?|[闺孙侄]女|姑娘|我?[爸妈][爸妈]?)([转打]了?(?=$|\s)|[给塞]了?($|\s|给?(孩子|娃|儿子|女儿|[大二小]?宝宝?)?个?大?(红包|压岁钱|见面礼)|\S{1,5}的(?=$|\s|压岁|红包|见面礼|学费|零花|\S{0,3}钱))|[转打]来?了?(生活费|零花|钱|红包))/,
  /(?<=\S)转来(?!转去)|(?<=\S)还的\S{0,4}钱|抢[的到]*\S{0,3}红包|群里?抢的|(?<=\S\S)退(掉|差价)(?=$|\s)|提取公积金|客人\S{0,2}小费/,
  /(公司|单位|学校|工会|村里|社区|厂里|队里)\S{0,2}发(?![票快货])\S{0,6}(费|钱|金|礼|福利|红包|卡|券)(?=$|\s)/,
  /\b(received?|from|refund(ed)?|salary)\b/,
])
/** "卖车前洗干净" and "退租的时候请的阿姨" tell when something was paid, not that anything has come. */
const whenPaid =
  /(?<=^|\s)[^\s，,。]{1,5}?(?<![了掉到回])(([之以]前|前(?![任台妻夫男女年天几面]))(?!的)|的?时候)/g
export const withoutWhen = (text: string) => text.replace(whenPaid, '')
/** A minus before it tells no more than one before what has come back. */
export const wasSold = /(?:^|\s)(?:闲鱼|转转)?转?卖(?![场家萌])/
/** On the list of a credit card a minus stands before what was paid for it, and what has come back. */
export const cardPayment = /还款(?!返现|奖励|立减)|\b(re)?payment/i
const paidBack = new RegExp(
  `${cardPayment.source}|退\\s?款|退货|退了|退\\S?[押定]金|退[费票卡]|(?:^|\\s)退(?![休伍役热烧]|\\S*手续)|[退返][回还]|返现|奖励|立减|减免|抵现|冲[销回]|退税|\\brefund|回收(?!站)|${wasSold.source}`,
  'i',
)

/** Accounts call it the payment of a credit card. */
const ownPayment = /(?<!(信用卡|花呗|借呗|白条|贷).{0,4})还款/

const spentNothing = [isIncome, ownMoney, unsignedOwnMoney, neverPaid]

type Signed = { sign: number; words: string }[]

function bySign(list: Signed) {
  const [negative, plain] = [list.filter(({ sign }) => sign < 0), list.filter(({ sign }) => sign === 0)]
  const spent = plain.filter(({ words }) => !spentNothing.some((form) => form.test(words)))
  return { negative, plain, spent, unclear: negative.filter(({ words }) => !paidBack.test(words)) }
}

/** Whether a credit card lists what was bought with it, and has a minus before what was paid for it. */
export function isOfCard(list: Signed, isOfCredit = false): boolean {
  const { negative, plain, spent, unclear } = bySign(list)
  const isWhole = plain.length + negative.length === list.length
  const isSpentPlain = spent.length > (isOfCredit ? 0 : unclear.length)
  const paid = isOfCredit ? cardPayment : ownPayment
  return isWhole && isSpentPlain && negative.some(({ words }) => paid.test(words))
}

/** Whether a minus stands before what was spent. On the list of a credit card interest is, too. */
export function spendsByMinus(list: Signed, isOfCredit = false): boolean {
  const { negative, plain, spent, unclear } = bySign(list)
  if (negative.length === 0 || plain.length === 0)
    return negative.length > 0 && !(isOfCredit && unclear.length === 0)
  if (plain.length + negative.length < list.length) return true
  if (isOfCard(list, isOfCredit)) return false
  const isCard =
    unclear.length === 0 &&
    (isOfCredit || !plain.some(({ words }) => isIncome.test(words) && !paidBack.test(words)))
  const isRepaid = negative.every(({ words }) => cardPayment.test(words))
  // Whoever writes purchases without a sign has few with a minus: what has come back, in any words.
  return !isCard && (isRepaid || spent.length <= 4 * unclear.length)
}

/** Of others that stand there too. */
export const isSum =
  /^(\S{0,6}(合计|总计|小计|共计|累计|总额|总金额|总和)\s?(金额|支出|收入|消费)?|总(数|花费|支出|收入|费用)?|本([周月年]|[年月周期](收入|支出|结余))|([当今本每][天日周月年])?[总一合]?共(花(了|费)?|用了?|支出|收入)|[总一合]共|加起来|([承接]?上个?(半年|[月期年季周次]度?)|[月期年]初|去年|原有|手头)(结余|结转|结存|[剩余留][下余]?|转来|现金)的?零?[余额款钱]*(转[入来])?|期初|[承接][上前][月期页年]|过次页|余|\S{0,5}剩下?了?|(\S{0,4}月|本周)?预算|剩余|结余|[本上当]期(账单|应还|待还|欠)(总?金额|款额?|总?额)?|最低(应?还款|应还)(金?额)?|total( balance)?)([:：]?\s*[¥￥]?[\d,.]+元?)?[:：]?$/i
const sum = '[¥￥]?\\s*[\\d,，]+(?:\\.\\d+)?'
const balance = new RegExp(
  `(?:账户|可用|当前|日终|期末|卡内)?(?:(?<![到至]\\S{0,2}|[转存]入|转出|退款[-－—]\\S{1,8})余额(?!(?<=[宝团][-－—]?余额)\\s?[-+])|(?<![\\u4e00-\\u9fff])余|^可分期(?:金额)?|可分期金额|(?:剩余|可用)(?:额度|预算)?|已用|预算|积分|(?<![转存]入?)活期(?!\\s?[-+])|(?<!withdraw )balance)[:：\\s]*(?:人民币元?|CNY|RMB)?\\s*[+-]?${sum}(?![-/:：月\\d])元?`,
  'gi',
)
export const refundNote = new RegExp(
  `[(（]?(?:(?<!对方)已(全额|部分)?退[款货还]|部分退款|退款中|refunded)[\\s:：]*[(（]?(?:(${sum}(?![\\d/月:：-]))元?)?[)）]?`,
  'i',
)
/** What a credit card asks for stands above its payments. */
const billOfMonth = new RegExp(`^((?:20\\d{2}年)?\\d{1,2}月)份?账单\\s*${sum}$`)
const labelled = new RegExp(
  `[(（]?(?<![^\\P{L}件元笔])[本当今共总]?[年月日]?[共总]?(支出?|收(?:入|款(?!\\s?\\d+\\s?笔))?|[共总](?:消费|退款)|出|入|借|贷|总额|结余(?:[:：\\s]*[-−–—])?|[合共总小]计(?:[:：\\s]*[-+−–—])?|spent|received|expenses?|income|total)(?:[(（]元[)）])?[:：\\s]*(?!\\s*20\\d{2}\\.(?:0[1-9]|1[0-2])$)(${sum})(?![\\d.]|[-/:：]\\d|月|-?[a-z]|[度号]\\p{L}|元店)元?[)）]?`,
  'giu',
)

const dateWith = (mark: string) => `(?:20\\d{2}[年./-])?(?:1[0-2]|0?[1-9])${mark}(?:[12]\\d|3[01]|0?[1-9])日?`
/** A week, whose payments stand below; "12/19 -15.00" is none. */
export const period = new RegExp(
  `^[本上这]个?[周月](?=$|[\\s支收])(\\s?[支收][出入]\\s*${sum})*$|^(第\\d{1,2}周|.{0,4}(?:日期|账期)[:：]?)?\\s*${dateWith('(?<mark>[./月-])')}(?:[-~—–至]|\\s+[-~—–至]\\s+)${dateWith('\\k<mark>')}(\\s*[-+]?${sum}|\\s*筛选)?$`,
)

/** The bar at the lower edge of a phone's screen hides the minutes of "12-19 09:15". */
const cutTime = /^((?:20\d{2}[-/.])?\d{1,2}[-/]\d{1,2}|\d{1,2}月\d{1,2}日|今天|昨天)\s+([01]\d|2[0-3])[:：]?$/

/** Below an order, whose things have prices of their own. */
export const paidInAll =
  /(([实应需]|在线)付(款|金额|总额)?|[实应]收款|成交(价格?|金额)|总票价|票价合计|(?<=^(下单|支付|付款)时间.{10,24})合计|共\s?\d+\s?件\D{0,10})([(（][免含]运费[)）])?[:：\s]*[¥￥]\s*[\d,，]+(\.\d+)?(\s*[(（].{0,20})?$/
/** "棉袜 实付款" has no gap where the name had no room. */
export const paidLabel = /(?<=\S)\s*(([实应需]|在线)付(款|金额|总额)?|[实应]收款|成交(价格?|金额))[:：]?$/
const shipping = /\s*[(（][免含]运费.*$/
const discount = /(已?(优惠|立减|抵扣|节省)了?|含手续费)[:：\s]*-?[¥￥]?\s?\d+(\.\d+)?元?$/
/** "壹仟伍佰元整" */
const inLetters = /^(人民币)?[零壹贰叁肆伍陆柒捌玖拾佰仟万亿]+[元圆][零壹贰叁肆伍陆柒捌玖角分整正]*$/
/** What somebody has or owes. */
export const isStock =
  /[本当]期(账单)?应还|应还(金额|款|[(（]元)|最低还款|本期待还|\d月消费[，,]|剩余预算|还款日|账单日|[未已]出账单|[Cc]redit limit|^全选|本期(已?消费)?\s*$|共\s?\d+笔|可用余额|剩余本金|已还清|[总净]资产|((?<!\S)|[本当]|20\d{2}年\d{1,2})月[总共]?(支出|收入|消费|结余)|(?<!\S)\d{1,2}月\s(结余|预算)/
/** Above its payments stands how much it holds. */
export const accountAlone =
  /^(?!\S{0,6}[到至转存取])(\S{0,6}\s?)?(储蓄|借记|信用|银行|工资|活期|[一二三]类)(卡|账?户)\s?([(（]?(尾号)?[\s*]*\d{4}[)）]?)?$/
/** "尾号4417 活期", "工商银行(4417)", "日常账本": beside it may stand what was spent in a month. */
export const accountOrBook =
  /^(\S{0,6}(银行|尾号)\s?[(（]?(尾号)?[\s*]*\d{4}[)）]?(\s?\p{Script=Han}{2,4})?|全部账户|\S{0,4}账本)$/u
/** "¥582.70 退款", as a month's sums stand above its payments. */
export const sumsAlone =
  /^\S?月(\s?\/\s?20\d{2})?$|^(?=.*\p{Script=Han})([共总]?(支出|收入|消费|预算|花费|已[花用]|实付|退款|优惠|节?省)|共?\s?\d+\s?笔|[¥￥\d.,，、|\s:：])+$/u
/** What a card asks for, above its payments. */
export const monthAlone = /^(20\d{2}年)?\d{1,2}月(\s?(人民币)?账单)?(\s?(剩余)?[待应]还)?$/
/** What a phone shows above all, or the ways to filter a list: nothing above it is a payment. */
export const frame =
  /^(\S*近[一三六半\d]{1,2}个?[月年天]\W?\s*(筛选)?|(我的)?(订单|账单)(\s*全部[^\d]*)?|(?!查看)\p{Script=Han}{2,4}(记录)?(?:详情|结果)(\s\D{2,6})?|全部(订单|账单|账户)?([\s▼▾→·•]|待)(\D|卡\d{4})*|((信用|储蓄|借记|银行)卡|历史|近期|最近|个人)?(消费|零钱|[账收交]\S{1,3})(明细|记录)(\s*(筛选|全部|按时间)\W?|\s*共\s?\d+笔)?|(\S{1,4}\s){0,2}(待\p{Script=Han}{2}[\s·•]*){2}.*)$/iu
/** What shops write behind the name of an order. */
export const orderState =
  /\s*[>›＞〉]?\s*(拼单成功[，,]?\s*)?((?:[·•|｜]\s*)?(?:((^|[\s·•|｜])(已|待(?!产)|未(?![来名]))\p{Script=Han}{2,3})+|(交易|订单|(?<![信宝团东音联翼包])支付)?(已?完成|成功|关闭)|([买卖商]家|平台|仓库|骑手|包裹|快[递件]|订单|交易)?已(付款|送达|签收|发货|出库|揽[收件]|接单|取消|关闭|完成)|(配送|制作|运输|派送|退货|备货)中|制作完成|(^|\s)(自提|外送|堂食)|(^|\s)等待\p{Script=Han}{2,6}|等?待(对方|[买卖商]家|平台|骑手|货主)?(评价|确认付款|(确认)?收货|发货|出库|揽[收件]|取[件货餐]|接单|配送|使用)))?\s*[>›＞〉]?$/u
/** A purchase paid with "零钱通" is one. */
export const wayOfPaying =
  /^([支付]?付|[扣退]款|扣费)(方式|账户)|^[\s·•|｜]*(零钱通?|余额宝|小金库|花呗|(京东)?白条|\S{0,2}月付)(\s(支出|收入))?$/
/** Below an order, perhaps several that were read as one text. */
export const button =
  /^(?=.{2,30}$)(?:(?:账单管理|标签和备注|计入收支|对此?订单有疑[问惑]|申请电子回单|发起群收款|查看往来记录|再(来|买)一单|再次\S{2}|(查看)?钱款去向|(写|去)?[点评]评|评价晒单|退改|[催提]\S{0,2}发货|延长收货|取消订单|修改地址|加入购物车|查看[一-龥]{2,4}|更多|联系[买卖]家|去?评价|确认收货|申请售后|退[换款]\/售后|删除订单|查看发票|卖了换钱|开发票|晒单|联系(商家|客服)|(退[款货]|售后|订单|物流)(详情|进度))[\s·•|｜>›》〉]*)+$/
/** A month with its income and its expense, whose names stand above them. */
const sumsOfMonth = new RegExp(`^(\\d{1,2}月)[^\\d¥￥]{0,3}${sum}\\s+${sum}$`)

/** "11月 支出￥312.70 退款￥18.00" */
const monthWithSums = new RegExp(
  `^((?:20\\d{2}年)?\\d{1,2}月)[^\\d¥￥\\p{L}]{0,3}支出\\s*${sum}\\s*退款\\s*${sum}$`,
  'u',
)
/** "6222 **** 7788" is no amount, nor is "户号 0041877". */
const cardNumber =
  /([户编卡单]号码?|(?<![卡行])尾号|末四位|[券销件证换]码)[:：\s]*[A-Z]{0,3}\d[\d\s]*$|((\d{3,4}\s|(?<![\d.,])\d+)?\*{2,}|(?<=[蓄记用]卡|银行卡))\s?\d{4}$/

/** "今日收款8笔" */
const countOfDay =
  /\s?((?<=\S\s?)[今当本][日天])?[共总]?(收款|付款|消费|交易|支出|收入)?\s?共?\s?\d{1,3}\s?笔$/

/** "腊月十五 晴6℃" beside a day. */
const almanac =
  /(?<=(周|星期)[一二三四五六日天].{0,12})\s?((农历)?(十[一二]|[正二三四五六七八九十冬腊])月(初|十|廿|二十|三十)[一二三四五六七八九十]?|(晴|多云|阴|[小中大]雨|雪)?\s?-?\d{1,2}\s?(℃|°C))/g

/** "12月3日 支 2037.12" and "利息 收入 2025.12" */
const sumLikeMonth =
  /(?<=(\d日|[今昨]天|(周|星期)[一二三四五六日天]|\d[-/]\d\d)\s.*|\S{2}(?<!全部|支出|收入)\s(支出|收入)\s?)20\d{2}\.(0[1-9]|1[0-2])$/

/** "收1,- 20" behind a weekday, where something lies on the sum of the day. */
const hiddenSum = /(?<=(周|星期)[一二三四五六日])\s?[收支][\d,]+(\.\d?)?(?![\d.])[-\s]+[\d,.\s-]*$/

/**
 * A line without what lists tell beside payments: what is left in an account, what has come back of a purchase, and the
 * sums of a day or month. Where "支出" stands before the amount of one payment, it gets a sign in its place.
 */
export function withoutNotes(line: string): string {
  const text = line
    .replace(sumLikeMonth, '$&元')
    // "17(三)" beside its payments.
    .replace(/^(\d{1,2}|\d{1,2}月\d{1,2}日)\s?[(（]([一二三四五六日天—–-])[)）](?=\s|$)/, '$1 周$2')
    .replace(/(?<=^\d{1,2}月\d{1,2}日)\s?[\d日](?=(周|星期)[一二三四五六日天])/, ' ')
    .replace(almanac, '')
    // The gap behind a month or a day may be lost.
    .replace(
      /^((20\d{2}年)?\d{1,2}月|.*(\d日|[今昨]天|(周|星期)[一二三四五六日天]))(?=(支出?|收入?|[合共总]计)[:：\s]*[¥￥\d])/,
      '$1 ',
    )
    .replace(/^已?退款?[至到]\s?\S+$/, '')
    .replace(/^第\d{1,2}天\s*(?=\d)/, '')
    // In a sheet the number of its row stands before it.
    .replace(/^\d{1,3}\s(?=[合总小共]计)/, '')
    // Before an amount its dash would pass for a minus.
    .replace(/(?<=周|星期)[-—–](?=\s|$)|(?<=^\d{1,2}[-/]\d{1,2}\s?(周|星期))(?=\s|$)/, '一')
    .replace(balance, '')
    .replace(hiddenSum, '')
    .replace(refundNote, '')
    .replace(shipping, '')
    .replace(/(资金)?已存入零钱\D*/, '到账 ')
    .replace(inLetters, '')
    .replace(discount, '')
    .replace(period, '')
    .trim()
    .replace(cutTime, '$1')
    .replace(billOfMonth, '$1')
    .replace(sumsOfMonth, '$1')
    .replace(monthWithSums, '$1')
    .replace(cardNumber, '')
  const others = text.replace(labelled, '').replace(/[\s/|｜]+$/, '')
  const head = others.replace(countOfDay, '')
  if (
    head !== others &&
    ((!toldIn(head, anyDay).rest && toldIn(head, anyDay).day) || monthOf(head, anyDay.today))
  )
    return head
  const { day, time, rest } = toldIn(others, anyDay)
  // What an order has brought may stand beside its moment.
  const isHead = (!rest && !(day && time)) || monthOf(others, anyDay.today) !== null
  if (isHead || (text.match(labelled) ?? []).length > 1) return others
  return text.replace(
    labelled,
    (_, label, amount) => `${/^(收|入|贷|rec|inc)/i.test(label) ? '+' : '-'}${amount}`,
  )
}

/** Why a payment of a day that is still to come isn't ticked. */
export const notYet = '日期未到'
/** "提前交了" and "出票成功" beside such a day: that of a journey, or of the next month. */
export const wasPaid = oneOf('', [
  /(?<![未没])(已经?|提前|预)(支付|[付交缴扣])/,
  /(?<![未没待])[付交缴扣][款费]?[了过清](?!定金)/,
  /(支付|交易|付款|缴费|扣款|出票|预[订定])(成功|完成)|已(出票|完成|到账)/,
])

/** A stay or a meal that was only booked costs nothing until somebody is there. */
export const paysThere = '到店付款'
export const isPaidThere = (words: string) =>
  /(^|\s)((到店|现场|前台|入住时?)(现?付款?|支付)|现付)(?=\s|$)/.test(words) &&
  !/(^|\s)(交易|订单)?已?(完成|离店|入住|消费|使用|核销)(?=\s|$)/.test(words)

/** What others have given beside what something has cost, which may be all of it or the rest. */
export const maybeTakenOff = '可能已扣除'
/** Of what friends have shared. */
export const paidByOthers = '别人付的'
/** Relatives have one from whoever pays for it: it is listed as neither income nor expense by those who buy with it. */
export const cardOfKin = /亲[属情]卡/

/** Why a payment makes no bill, as the person reads it behind a number. */
const reasons = {
  moved: '不是收支',
  unpaid: '没有成交',
  returned: '已全额退款',
  loneRefund: '退款没有找到原来的支出',
  foreign: '是其他币种',
  unknown: '没有写明收入或支出',
  sum: '是合计',
  noted: '退款只写在支出旁边',
  cut: '没有显示完整',
  unpriced: '没有写金额',
  nothing: '金额是0',
  parted: '改为分期付款',
  changed: '已改签',
  others: `是${paidByOthers}`,
}
export type Reason = keyof typeof reasons

export interface LeftOut {
  reason: Reason
  /** What it is called there, if anything. */
  name: string
}

/** Of one reason; a month has few more. */
const mostNames = 6

/** Beside a sum may stand of how many. */
const isCount = /^\d+[笔条]$/

/** "4笔不是收支（提现、信用卡还款、余额宝）" */
export const reasonsText = (leftOut: LeftOut[]) =>
  Array.from(
    groupBy(leftOut, ({ reason }) => reason),
    ([reason, some]) => {
      const names = [...new Set(some.map(({ name }) => name).filter((name) => name && !isCount.test(name)))]
      const more = names.length > mostNames ? '等' : ''
      const called = names.length > 0 ? `（${names.slice(0, mostNames).join('、')}${more}）` : ''
      return `${some.length}笔${reasons[reason]}${called}`
    },
  )
