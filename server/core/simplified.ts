/** As Hong Kong and Taiwan write what is often bought, and what columns are called. */
const traditional =
  '類別項額備註幣種帳賬戶時間對說內轉開終點車詳結餘稱鐵電視話門館廳飯麵雞魚鴨鵝豬蝦湯餅藥醫診療書學習機場飛運動環島灣龍樂園' +
  '畫劇戲寶飾錶襪褲襯裝髮護膚妝個級貨買賣購費錢銀員會業務訊網絡線輪纜橋單雙貓寵糧養蘋檸凍麥勞壽燒臘鍋撻餃雲絲氣燈嬰兒禮節賀' +
  '鮮關稅險貸維潔廚廁紙齒龐師親媽爺蘭記國東廣還銷調歸應債權'

const simple =
  '类别项额备注币种账账户时间对说内转开终点车详结余称铁电视话门馆厅饭面鸡鱼鸭鹅猪虾汤饼药医诊疗书学习机场飞运动环岛湾龙乐园' +
  '画剧戏宝饰表袜裤衬装发护肤妆个级货买卖购费钱银员会业务讯网络线轮缆桥单双猫宠粮养苹柠冻麦劳寿烧腊锅挞饺云丝气灯婴儿礼节贺' +
  '鲜关税险贷维洁厨厕纸齿庞师亲妈爷兰记国东广还销调归应债权'

const any = new RegExp(`[${traditional}]`, 'g')

/** Each sign stays where it is. */
export const simplified = (text: string) =>
  text.replace(any, (sign) => simple[traditional.indexOf(sign)] ?? sign)
