const surnames =
  '王李张刘陈杨黄赵吴周徐孙马朱胡郭何高林罗郑梁谢宋唐许韩冯邓曹彭曾肖田董袁潘于蒋蔡余杜叶程苏魏吕丁任沈姚卢姜崔钟谭陆汪范金石廖贾夏韦付傅方白邹孟熊秦邱江尹薛闫段雷侯龙史陶黎贺顾毛郝龚邵万钱严覃武戴莫孔向汤温康施文牛樊葛邢安齐易乔伍庞颜倪庄聂章鲁岳翟殷詹申欧耿关兰焦俞左柳甘祝包宁尚符舒阮柯纪梅童凌毕单季裴霍涂成苗谷盛曲翁冉骆蓝路游辛靳管柴蒙鲍华喻祁蒲房滕屈饶解牟艾尤阳时穆农司卓古吉缪简车项连芦麦褚娄窦戚岑景党宫费卜冷晏席卫米柏宗瞿桂全佟应臧闵苟邬边卞姬师和仇栾隋商刁沙荣巫寇桑郎甄丛仲虞敖巩明佘池查麻苑迟邝'

/** Of a name such as 陆一鸣 people say 一鸣. */
const withSurname = new RegExp(
  `^(?:欧阳|司马|上官|诸葛|夏侯|皇甫|令狐|慕容|[${surnames}])(\\p{Script=Han}{2})$`,
  'u',
)
export const givenNameOf = (name: string) => withSurname.exec(name)?.[1] ?? ''

/** Whether a text is one of somebody's names, or the full name to one of them. */
export const isCalled = (names: string[], text: string) =>
  names.includes(text) || names.includes(givenNameOf(text))

const isShort = /^\p{Script=Han}{1,4}$/u

/** "晴晴", "小晴", "航哥", "老周" and "川" for somebody whose name has that sign: only where a text names nothing but people. */
export function isPetNameOf(name: string, text: string): boolean {
  const called = text.replace(/^[小阿老大](?=.)|(?<=.)[儿子哥姐总仔]$/g, '')
  const [sign = ''] = called
  return (
    isShort.test(name) && sign !== '' && name.includes(sign) && (called === sign || called === sign + sign)
  )
}
