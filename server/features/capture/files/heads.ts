const all = (words: string) => words.trim().split(/\s+/)

/** The columns by the names that they have in one file or another, the surest first. */
export const names = {
  kind: all(`
    收/支 收/支/其他 收支类型 收支 收入/支出 收/付 收付 借贷状态 借贷类型 借/贷 借贷 income/expense
    debit/credit 交易类型 类型 type transactiontype 业务类型 交易种类`),
  time: all(`
    交易日期 日期 交易日 消费日期 业务日期 发生日期 交易发生日期 记账日期 交易时间 交易创建时间 时间 付款时间
    扣款日 付款日 消费日 哪天 年月日 什么时候 啥时候 哪日 日子 几号 几月几号 哪一天 当天 何时 日 date transactiondate
    transdate postingdate bookingdate transactiontime datetime posteddate time`),
  /** Of a credit card, where that one is empty. */
  bookedTime: all('记账日期 记账日 入账日期 入账日'),
  /** Beside the day. */
  clock: all('交易时间 记账时间 时间 time'),
  amount: all(`
    自费 自付金额 我承担 我分摊 我的份额 我的部分 我那份 我出的 我付的 我该出 个人承担 实际花费 实际支出 实际
    实扣金额 实付金额 实付 结算金额 到账金额 实际到账 实际到账金额 实收金额 实收款 实收 实际收入 结算币/金额 结算币种/金额 清算币种/金额 清算金额 记账金额/币种
    入账金额/币种 入账币种/金额 入账金额 记账金额 人民币金额 折合人民币 人民币 折合rmb rmb cny 金额 交易金额
    收入/支出金额 支付金额 转账金额 汇款金额 买家实际支付金额 应缴金额 应付金额 成交价 到手价 活动价 券后价
    折后价 交易币种/金额 花费 总价 总额 交易额 消费额 发生额 交易发生额 通行费 钱 花钱 钱数 元 ¥ ￥ 块 块钱 几块钱 数目
    已付 礼金 随礼 上礼 份子钱 输赢 月供 报价 价 数 amount transactionamount cost fare money price spent total value howmuch`),
  // In place of a kind.
  expense: all(`
    支出 支取 支出金额 记账金额(支出) 取出金额 支取金额 取出 提取 转出 出账 送出 转出金额 花掉 花掉的 流出
    流出金额 花了 借方金额 借方发生额 借方 expense expenseamount outflow out moneyout paidout paid`),
  income: all(`
    收入 存入 收入金额 记账金额(收入) 存入金额 转入金额 转入 入账 收到 进账 挣了 流入 流入金额 赚了 到手
    到手的 中了 中奖 中奖金额 收益 利润 酬劳 报酬 贷方金额 贷方发生额 贷方 income incomeamount inflow in moneyin
    paidin received`),
  /** What another currency was worth in one's own. */
  converted: all(`
    本币金额 折合本币 折合金额 换算金额 convertedamount converted_amount ref_currency_amount baseamount
    amountinbasecurrency 入账金额 记账金额 结算金额 清算金额`),
  currency: all('结算币种 清算币种 入账币种 记账币种 币种 货币 币别 交易币种 currency'),
  category: all(`
    交易分类 类别 分类 一级分类 大类 支出大类 收入大类 车型 乘车方式 出行方式 用车类型 产品类型 category categoryname
    toaccount/tocategory 到账户/到类别`),
  subcategory: all('支出小类 餐别 餐次 subcategory'),
  /** Somebody's own words, such as "麻将" beside "玩". */
  label: all('标签 tag tags label labels'),
  remark: all('备注 备注信息 note notes remark remarks memo'),
  goods: all(`
    商品说明 商品名称 商品信息 商品 交易说明 交易描述 交易详情 附言 交易附言 客户摘要 交易地点/附言 交易备注
    线路 托寄物 托寄内容 寄件内容 交易用途 用途 摘要 交易摘要 项目 事 事儿 内容 说明 具体 款项 商品/服务 description details particulars
    narrative purpose comment title item product name`),
  // Where incomes stand beside expenses.
  expenseGoods: all('支出项目 支出项 支出事项 支出用途 支出说明 支出内容 支出明细'),
  incomeGoods: all('收入项目 收入项 收入事项 收入说明 收入内容 收入明细 收入来源 谁给的 卖什么 卖了什么'),
  party: all(`
    交易对方 对方 交易对手 借贷人 借贷对象 借贷账户 加油站 交易场所 商户名称/城市 店铺名称 店铺 门店名称 窗口 档口 在哪
    收件人 付给 payee merchant counterparty counterpartyname merchantname`),
  /** A bank names there who has carried the money, or whom it went to. */
  holder: all('对手信息 对方信息 交易方 顾客 顾客姓名 客人'),
  /** As a bank sums it up. */
  summary: all('摘要 交易摘要 交易名称 业务摘要 摘要代码 服务类型 故障'),
  way: all('交易类型 业务类型 业务种类 交易种类 业务 账务类型 交易方式 订单类型 交易渠道'),
  /** Of journeys. The first may have both ends. */
  from: all('发站 起 区间 乘车区间 起点 出发 入口站 入口收费站 进站 上车 pickup'),
  to: all('到站 止 终点 到达 出口站 出口收费站 出站 下车 drop-off dropoff'),
  /** What is left in an account each time: whoever lists that tells of all that has come and gone. */
  balance: all(`
    余额 账户余额 钱包余额 本次余额 当前余额 可用余额 联机余额 卡内余额 交易后余额 结余 balance
    closingbalance accountbalance`),
  state: all('交易状态 当前状态 订单状态 支付状态 状态 进度 status'),
  /** What has become of an order since. */
  afterSale: all('售后状态 退款状态 售后'),
  /** Of moving own money. */
  fee: all('服务费 手续费'),
  refunded: all('成功退款 退款金额 退款 已退款 应退票款 退票金额 退款到账 退了多少 已报销 报销金额'),
  refundedTime: all('退款日期 退款时间 退货日期 退回日期 报销日期'),
  order: all('交易订单号 交易单号 交易号 订单编号 订单号'),
  shopOrder: all('商家订单号 商户单号 商户订单号 商家单号'),
  /** "零钱" or "亲属卡(妈妈)", as payment apps tell it. */
  paidWith: all('支付方式 收/付款方式'),
  // Of the app's own files.
  side: all('归属'),
  account: all('账户'),
  /** Where own money went, and where it was before: other payments have only one of them. */
  movedTo: all('收款(转入) 转入账户 到账户 目标账户 收入账户 转账到 账户2 account(to)'),
  movedFrom: all('付款(转出) 转出账户 从账户 fromaccount 源账户 支出账户 账户 账户1 account'),
  /** Whoever kept the book didn't count it. */
  uncounted: all('账单标记 不计收支 不计入收支'),
  transfer: all('转账 是否转账 transfers transfer is_transfer'),
  counted: all('计入收支 是否计入收支'),
  accountSide: all('账户归属'),
  people: all('自己、对方'),
}

/** What an office has paid back, as apps call it. */
export const ofClaims = '报销金额'

export type Column = keyof typeof names

/** What stands there in a row. */
export type Cell = (column: Column) => string

export const longestHead = 100

/** "交易日期 Trans Date", in whatever order. */
export const translation =
  /(?<=^\p{Script=Han}[^a-z]*)\/?[a-z][a-z./]{3,}$|^[a-z][a-z./]{3,}(?=\p{Script=Han}[^a-z]*$)/u

/** What people call them in sheets of their own. */
export const likeNames: Partial<Record<Column, RegExp>> = {
  kind: /^(记录|账[单目]|流水|记账|入账|借贷|收还|费用|资金|变动|款项)类型$|^(资金|收支)?流向$|^借还$|^[收进存支出随送给充消].{0,2}[/／][收进存支出随送给充消].{0,2}$/,
  time: /^[^\d:：]{0,4}(日期|时间)[^\d:：]{0,3}$|^(到账|[收付结打借还]款|[缴交]费)日$|^每个?月(几[号日]|哪天)|^(几[号日]|哪天)[扣付交缴还]/,
  expense: /\(支出\)$|^(debits?|withdrawals?|dr)(amount)?$/,
  income: /\(收入\)$|^实?收到?的?(房租|租金|学费|货款)$|^收到钱$|^(credits?|deposits?|cr)(amount)?$/,
  category:
    /^(?!颜色|.{0,2}(二级|[子小次]分?类|明细))[^\d:：]{0,4}(分类|类别|大类|类目|科目)(名称?)?$|^(哪一?|什么|父|主)类$/,
  subcategory: /^(账[目单]|交易|收支|收入|支出)?(二级|[子小次细]|明细)(分?类|类别|类目|科目|目)$/,
  remark:
    /^[^\d:：]{0,4}备注(内容|说明|信息)?$|^(留言|附加信息|附注|注释|便[签笺]|记录|叨叨|说说|说的话|碎碎念|附记|备忘录?|详情|随记|补充)$/,
  holder:
    /^(交易)?(对[方手]|交易方|收付款[方人])(?!.*行).*(名称?|(?<!账号)信息)(\/.*)?$|^(交易)?对手方$|^(往来|他方|收付(款)?[方人]?)(户名|姓名|名称?)$|^对方单位$|^收[/／]?付款[人方]$|^收款[人方][/／]付款[人方]$/,
  party:
    /^(?!收单|受理|支付|发卡|开户|缴费|交易机构)[^\d:：]{0,4}(商[户家](名称?|全称|简称)?|店名?|地点|对象|给谁|机构)([/／或](收款[人方]|(交易)?对方)(名称?)?)?$|^(收款[人方]|交易对方)(名称?)?[/／或]商[户家](名称?)?$/,
  from: /^(出?发|始发?|起)\S{0,2}[-–—~→至到](到|终|目的|抵)\S{0,3}$|^(实际)?(进站|上车|装货|出发|始?发|起点|起飞)(站|站点|站名|车站|地点?|城市|港口?|机场|码头)$|^入口(收费)?站?(名称?)?$/,
  to: /^(实际)?(出站|下车|卸货|到达?|终点|目的|降落)(站|站点|站名|车站|地点?|城市|港口?|机场|码头)$|^出口(收费)?站?(名称?)?$/,
  state:
    /^(?!借贷|报销|同步)[^\d:：]{0,4}(状态|结果)$|^(付款|到账|收款|结算)情况$|^到账$|^(?<done>[付收给买交缴还结到订])没\k<done>到?了?$|^(payment|transaction)status$|^是否(付款|支付|缴费|[付结]清|到账|收[到款])$|^我?(收到?|到账|付款?|[交缴]费?|转我?|给|买|[付结]清?)了?(吗|没有?|没[收付给买结])$/,
  refunded: /^(已|实际?|成功)?退[款票货还回]?(总?金额|总额)$/,
  afterSale: /^(是否|有没有)退[货款掉了]?$|^退[货款掉]?了?(吗|没有?)$|^退没退$/,
  goods:
    /^transaction(details|description)$|^(?!账[本户]|用户|资产|成员|所属|标签|备注|对[方手]|.*(分类|类别|[么哪]类)$|(什么|啥)时[候段]|[门商]店|店铺|商户|终端|设备|分类|类别)[^\d:：]{0,4}(项目|用途|附言|内容|事项|险种|名称|明细|标题|花在|事[由情件]|场合|课程|说明|描述|什么|东西|物品|啥|干嘛)[^\d:：]{0,3}$/,
  amount:
    /^(?!应|还?[剩欠差]|一[天月]多少|.*[一每][个件斤份只瓶盒箱条包]$|买了?多少$|.{0,2}(优惠|[满立]减|折扣|抵扣)|促销|便宜|省|减|预|原|成员|[一每][^共天月]|.*([么啥月]|项目|内容|说明|描述|明细|用途|类型|类别|分类|方式|期间|时间|日期))[^\d:：]{0,4}(金额|花费|花了|价格|价钱|票价|(购[入买]|入手)价|工钱|数额|钱数|多少(?![升度斤件个张次公盒节本袋包瓶箱只条双份天])钱?|费用)[^\d:：]{0,3}$|^([一总]?共[花还付交]?|总花|掏了|小计|合计|总计)$/,
}
