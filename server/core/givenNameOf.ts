const surnames =
  '王李张刘陈杨黄赵吴周徐孙马朱胡郭何高林罗郑梁谢宋唐许韩冯邓曹彭曾肖田董袁潘于蒋蔡余杜叶程苏魏吕丁任沈姚卢姜崔钟谭陆汪范金石廖贾夏韦付傅方白邹孟熊秦邱江尹薛闫段雷侯龙史陶黎贺顾毛郝龚邵万钱严覃武戴莫孔向汤温康施文牛樊葛邢安齐易乔伍庞颜倪庄聂章鲁岳翟殷詹申欧耿关兰焦俞左柳甘祝包宁尚符舒阮柯纪梅童凌毕单季裴霍涂成苗谷盛曲翁冉骆蓝路游辛靳管柴蒙鲍华喻祁蒲房滕屈饶解牟艾尤阳时穆农司卓古吉缪简车项连芦麦褚娄窦戚岑景党宫费卜冷晏席卫米柏宗瞿桂全佟应臧闵苟邬边卞姬师和仇栾隋商刁沙荣巫寇桑郎甄丛仲虞敖巩明佘池查麻苑迟邝'

/** Of a name such as 陆一鸣 people say 一鸣. */
const withSurname = new RegExp(
  `^(?:欧阳|司马|上官|诸葛|夏侯|皇甫|令狐|慕容|[${surnames}])(\\p{Script=Han}{2})$`,
  'u',
)
/** "曾老师" and "李主任" have a title there, which others have too. */
const isOffice =
  /^(老[师板]|师[傅父母]|阿[姨婆公]|同学|教练|医[生师]|大[夫哥姐]|主任|经理|会计|律师|护士|[校队班店厂园所局]长|先生|女士|太太)$/
export function givenNameOf(name: string): string {
  const [, given = ''] = withSurname.exec(name) ?? []
  return isOffice.test(given) ? '' : given
}

/** Whether a text is one of somebody's names, or the full name to one of them. */
export const isCalled = (names: string[], text: string) =>
  names.includes(text) || names.includes(givenNameOf(text))

const isShort = /^\p{Script=Han}{1,4}$/u

/** "晴晴", "小晴", "航哥", "老周" and "川" for somebody whose name has that sign: only where a text names nothing but people. */
export function isPetNameOf(name: string, text: string): boolean {
  const called = text.replace(/^[小阿老大](?=.)|(?<=.)[儿子哥姐总仔]$/g, '')
  const [sign = ''] = called
  // "大姐" isn't 汤姐.
  const own = withoutTitles(name) || name
  return (
    isShort.test(name) && sign !== '' && own.includes(sign) && (called === sign || called === sign + sign)
  )
}

/** Whoever has the surname of 楚河 may be "老楚" or "楚姐", such as his father; "航哥" and "老周" may call themselves so. */
export const mayBeOfFamily = (name: string, text: string) =>
  /^\p{Script=Han}{2,3}$/u.test(name) &&
  !isTitle.test(name.slice(1)) &&
  !name.endsWith(name.charAt(0)) &&
  [`老${name.charAt(0)}`, ...['哥', '姐', '总'].map((rank) => name.charAt(0) + rank)].includes(text)

/** What people put behind a name. */
const title =
  '[爸妈爷奶公婆哥姐弟妹叔伯姨姑舅嫂婶总工仔儿子宝]|阿[姨婆公]|[大小][哥姐弟妹]|老[师板]|师[傅父]|同学|教练|医生'
const isTitle = new RegExp(`^(${title})$`)
const titles = new RegExp(`^[小阿老大](?=.)|(?<=.)(${title})$`, 'g')
const withoutTitles = (name: string) => name.replace(titles, '')
const isSurname = new RegExp(`^[${surnames}]$`)
/** Behind "*" stands a name without its surname. */
const wholeName = new RegExp(
  `^(欧阳|司马|上官|诸葛|夏侯|皇甫|令狐|慕容|[${surnames}]|\\*+)(\\p{Script=Han}{1,2})$`,
  'u',
)
/** "雯雯爱吃辣" calls herself so, but "雯雯妈妈" is somebody else. */
const twice = /^(\p{Script=Han})\1(?!.*[爸妈爹娘爷奶公婆姥舅姨姑叔伯])/u

/** Whether "雯雯", "阿峰" or "周阿姨" may be 何雯, 陆志峰 or 周玉兰. */
function mayBeNamed(petName: string, whole: string): boolean {
  const [, surname = '', given = ''] = wholeName.exec(whole) ?? []
  if (!given || isTitle.test(given)) return false
  const called = twice.exec(petName)?.[1] ?? withoutTitles(petName)
  return called !== '' && (given.includes(called) || (called === surname && called !== petName))
}

/** "老郑" and "周阿姨" tell no more, and their relatives are called so, too. */
export const isFamilyName = (name: string) => name.length > 1 && isSurname.test(withoutTitles(name))
const isOfWoman = /[妈婆姐妹姨姑嫂婶]$/
/** "老周" and "周哥" are relatives of 周阿姨. */
const areOfFamily = (one: string, other: string) =>
  withoutTitles(one) === withoutTitles(other) &&
  isSurname.test(withoutTitles(one)) &&
  isOfWoman.test(one) !== isOfWoman.test(other) &&
  [one, other].every((name) => name.length > 1 && !name.startsWith('小'))

/** Whether both texts may name the same person, whichever is the whole name. */
export const mayBeSame = (one: string, other: string) =>
  !areOfFamily(one, other) &&
  (isPetNameOf(one, other) || mayBeNamed(one, other) || (twice.test(other) && mayBeNamed(other, one)))
