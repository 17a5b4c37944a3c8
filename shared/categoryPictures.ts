/** What a category may have as its picture, in groups. Each is a file below /icons/, with what it shows. */
const groups = {
  餐饮: `
    food 美食 snacks 零食 coffee 咖啡 fruit 水果 vegetables 蔬菜 drinks 饮料 pizza 披萨 hamburger 汉堡
    french-fries 薯条 hot-dog 热狗 sandwich 三明治 taco 玉米卷饼 sushi 寿司 rice-ball 饭团 bento-box 便当
    cooked-rice 米饭 curry-rice 咖喱饭 spaghetti 意大利面 dumpling 饺子 pot-of-food 炖菜 pancakes 松饼
    bread 面包 croissant 牛角包 egg 鸡蛋 cooking 煎蛋 cheese-wedge 奶酪 meat-on-bone 带骨肉 poultry-leg 鸡腿
    shrimp 虾 fish 鱼 crab 螃蟹 soft-ice-cream 冰淇淋 doughnut 甜甜圈 birthday-cake 生日蛋糕
    shortcake 小蛋糕 chocolate-bar 巧克力 candy 糖果 lollipop 棒棒糖 popcorn 爆米花 bubble-tea 奶茶
    cup-with-straw 冷饮 teapot 茶壶 glass-of-milk 牛奶 beer-mug 啤酒 cocktail-glass 鸡尾酒 strawberry 草莓
    grapes 葡萄 watermelon 西瓜 banana 香蕉 peach 桃子 tangerine 橘子 carrot 胡萝卜 tomato 番茄
    ear-of-corn 玉米`,
  购物: `
    shopping 购物 clothes 衣服 beauty 美妆 daily 日用品 digital 数码 gift 礼物 delivery 快递
    shopping-cart 购物车 dress 连衣裙 jeans 牛仔裤 coat 外套 running-shoe 运动鞋 high-heeled-shoe 高跟鞋
    socks 袜子 scarf 围巾 handbag 手提包 backpack 双肩包 billed-cap 帽子 glasses 眼镜 sunglasses 太阳镜
    ring 戒指 watch 手表 nail-polish 指甲油 mirror 镜子 mobile-phone 手机 headphone 耳机 camera 相机
    television 电视 teddy-bear 玩具熊 bouquet 花束 closed-umbrella 雨伞`,
  居家: `
    home 家 housing 住房 repair 维修 other 其他 bed 床 shower 淋浴 toilet 马桶 soap 肥皂 broom 扫帚
    light-bulb 灯泡 high-voltage 电 droplet 水滴 key 钥匙 door 门 chair 椅子 potted-plant 盆栽 candle 蜡烛
    hammer 锤子 roll-of-paper 卷纸 sponge 海绵 basket 篮子 wastebasket 垃圾桶 thread 针线 scissors 剪刀`,
  出行: `
    transport 交通 car 汽车 travel 旅行 taxi 出租车 metro 地铁 high-speed-train 高铁 bicycle 自行车
    motor-scooter 电动车 fuel-pump 加油 ship 轮船 sailboat 帆船 luggage 行李箱 tent 帐篷
    beach-with-umbrella 海滩 hotel 酒店 world-map 地图 ferris-wheel 摩天轮 snow-capped-mountain 雪山
    camping 露营 compass 指南针`,
  娱乐: `
    fun 娱乐 sport 运动 lottery 彩票 clapper-board 电影 microphone 麦克风 guitar 吉他 musical-notes 音乐
    artist-palette 画画 performing-arts 演出 soccer-ball 足球 tennis 网球 badminton 羽毛球 ping-pong 乒乓球
    bowling 保龄球 goggles 泳镜 skis 滑雪 ice-skate 滑冰 fishing-pole 钓鱼 mahjong-red-dragon 麻将
    game-die 骰子 chess-pawn 棋子 kite 风筝 party-popper 派对 circus-tent 马戏团`,
  成长: `
    study 学习 books 书 office 办公 telephone 电话 medical 医疗 pencil 铅笔 notebook 笔记本 newspaper 报纸
    calendar 日历 stethoscope 听诊器 syringe 打针 thermometer 体温计 tooth 牙齿 toothbrush 牙刷
    adhesive-bandage 创可贴 hospital 医院 flexed-biceps 健身 boxing-glove 拳击 yarn 毛线 abacus 算盘
    globe-showing-asia-australia 地球`,
  人情: `
    social 社交 friends 朋友 child 孩子 elder 长辈 gift-money 礼金 donation 捐赠 pet 宠物 baby-bottle 奶瓶
    dog-face 小狗 rabbit-face 兔子 hamster 仓鼠 tropical-fish 热带鱼 bird 小鸟 paw-prints 爪印 rose 玫瑰
    red-heart 红心 two-hearts 两颗心 love-letter 情书 balloon 气球 moon-cake 月饼 firecracker 鞭炮
    red-paper-lantern 灯笼 christmas-tree 圣诞树 clinking-glasses 干杯`,
  收入: `
    salary 工资 part-time 兼职 investment 投资 red-packet 红包 bonus 奖金 refund 退款 other-income 其他收入
    saving 储蓄 money-bag 钱袋 dollar-banknote 钞票 money-with-wings 飞走的钱 bank 银行 credit-card 银行卡
    receipt 小票 gem-stone 宝石 crown 皇冠 star 星星 rocket 火箭 label 标签 chart-increasing 上涨`,
}

export const pictureGroups = Object.entries(groups).map(([type, text]) => ({
  type,
  pictures: [...text.matchAll(/(\S+) (\S+)/g)].map(([, name, label]) => ({ file: `${name}.svg`, label })),
}))
