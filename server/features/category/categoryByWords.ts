import type { Category } from '../../core/schema'

/** What bills from elsewhere say, by the category that it means. The first line that fits counts. */
const words: Record<string, string> = {
  退款: '退款 退货 退费',
  工资: '工资 薪',
  奖金: '奖金 奖励 分红 年终奖',
  兼职: '兼职 稿费 劳务 外快',
  理财: '理财 利息 收益 基金 股票 投资',
  咖啡: '咖啡 拿铁 星巴克 瑞幸 库迪 coffee',
  水果: '水果 鲜果 果园 苹果(?!手机|电脑|耳机|充电|官|商店) 香蕉 橙子 橘子 葡萄 草莓 西瓜 樱桃 车厘子 芒果 榴莲 梨子 桃子 柚子',
  蔬菜: '蔬菜 买菜 菜市 菜场 生鲜 青菜 土豆 番茄 鸡蛋 [猪牛羊鸡]肉(?![面粉饭汤串煲锅]) 排骨 买[鱼肉虾] ^\\s*[菜肉鱼虾]\\s*$ 油盐 豆腐 大米 食用油 酱油',
  零食: `零食 奶茶 甜品 甜点 蛋糕 面包 饮料 糖果 冰淇淋 雪糕 冰棍 茶饮 可乐 果汁 矿泉水 牛奶 酸奶 薯片 饼干 巧克力 瓜子
    坚果 椰子水 柠檬[水茶] 果茶 奶昔 爆米花 辣条 布丁 泡芙 蛋挞 甜筒
    喜茶 奈雪 蜜雪 茶姬 茶百道 古茗 [红绿凉]茶 茶叶 雪碧 红牛 月饼`,
  餐饮: `餐 饭 外卖 美食 火锅 肉[面粉汤串煲锅] 烧烤 面馆 拉面 米线 小吃 早点 早饭 食堂 饺 包子 粥 烤肉 披萨 汉堡 寿司 饿了么 海底捞
    肯德基 麦当劳 串串 麻辣 早茶 下午茶 夜宵 宵夜 面条 米粉 炸鸡 烤鱼 小龙虾 盒饭 便当
    煎饼 手抓饼 油条 豆浆 馒头 馄饨 抄手 凉皮 肠粉 螺蛳粉 酸辣粉 炒[面粉菜饭] 泡面 方便面 三明治 沙拉 鸡排 鸭脖 卤味 大排档 撸串 [吃碗]面 肉夹馍 关东煮 粽子 汤圆 必胜客 kfc`,
  汽车: '加油 油[费钱] 修车 过路费 停车 洗车 石油 石化 车险 高速 爱车 充电桩 违章 罚款 驾校',
  旅行: '酒店 宾馆 民宿 旅行 旅游 景区 门票 航空 机票 携程',
  交通: '交通 地铁 公交 打车 打的 顺风车 滴滴 出租 出行 铁路 火车 高铁 动车 单车 车票 车费 路费',
  通讯: '话费 网费 流量 宽带 中国移动 中国联通 中国电信 手机充值 通信',
  住房: '房租 物业 水费 电费 水电 燃气 煤气 供电 电力 水务 暖气 房贷 住房 中介费 搬家 保洁 家政',
  医疗: '医 药 诊所 牙 体检 挂号 疫苗',
  运动: '健身 运动 球馆 羽毛球 篮球 游泳 瑜伽',
  学习: '学习 教育 培训 学费 课程 考试 文具 打印 复印',
  书籍: '书店 图书 书籍 电子书 买书 小说 漫画',
  宠物: '宠物 猫粮 狗粮 猫砂',
  孩子: '母婴 孩子 宝宝 奶粉 尿不湿 玩具',
  美容: '美容 美发 理发 剪发 剪头发 化妆 护肤 美甲 面膜 口红 防晒 香水',
  服饰: '服饰 服装 衣 鞋 裤 裙 箱包 包包 袜子 帽子 项链 戒指 耳环 手链 手表 眼镜 衬衫 外套 羽绒服 T恤',
  数码: '数码 电器 手机 电脑 耳机',
  娱乐: '娱乐 电影 影城 影院 KTV 唱K 爱奇艺 密室 游乐[园场] 动物园 游戏 视频 音乐 演出 休闲 唱歌 剧本杀 桌游 会员(?!店|价)',
  快递: '快递 运费 速运 邮政',
  彩票: '彩票 体彩 福彩',
  捐赠: '捐赠 公益 募捐',
  烟酒: '烟 酒',
  红包: '红包 压岁钱',
  礼金: '礼金 红包 份子',
  礼物: '礼物 鲜花 花店 买花 花束',
  居家: '家居 家装 家具 装修 床单 被子 枕头 碗筷 炒锅 灯泡 插座',
  维修: '维修 修理 修空调 修手机 [开换]锁',
  日用: `日用 百货 超市 便利 罗森 山姆 永辉 屈臣氏 名创优品 会员店 纸巾 湿巾 抽纸 口罩 卫生纸 洗衣 洗发 沐浴 洗洁精
    牙膏 牙刷 毛巾 垃圾袋 电池 雨伞`,
  购物: '购物 盒马 商城 淘宝 天猫 京东 拼多多 网购 商场',
  社交: '聚会 请客 转账',
}
const patterns = Object.entries(words).map(
  ([name, list]) => [name, new RegExp(list.trim().split(/\s+/).join('|'), 'i')] as const,
)

/** Whether a text names something that people pay for, or are paid. */
export const knowsWords = (text: string) => patterns.some(([, pattern]) => pattern.test(text))

const isSameWord = (one: string, other: string) => one.trim().toLowerCase() === other.trim().toLowerCase()

/**
 * Of the book's categories the one that a bill from elsewhere belongs to: that of the name, else what the texts tell,
 * the first one first, else "其他", else the first of its kind. None only when the book has none of that kind.
 */
export function categoryByWords(
  categories: readonly Category[],
  flowType: string,
  [name = '', ...others]: readonly string[],
): Category | undefined {
  const ofKind = categories.filter(({ flow_type }) => flow_type === flowType)
  const named = (text: string) => ofKind.find((category) => isSameWord(category.name, text))
  const other = named('其他')
  const told = (text: string) => {
    const own = ofKind.find((category) => category !== other && text.includes(category.name))
    if (own) return own
    for (const [meant, pattern] of patterns) {
      const category = pattern.test(text) && named(meant)
      if (category) return category
    }
    return undefined
  }
  const found = named(name)
  if (found) return found
  for (const text of [name, ...others]) {
    const category = text && told(text)
    if (category) return category
  }
  return other ?? ofKind[0]
}
