/** Whoever is named behind the partner is somebody else, as in "小本的妈妈". */
const otherThanPartner = '(?!的?[他她]?(?:[妈爸姐哥弟妹爷奶姥姑舅姨叔婆]|外[公婆]|公司|单位|同事|朋友|老板))'
const otherThanMe = '(?![妈爸姐哥弟妹爷奶姥姑舅姨叔婆们俩]|外[公婆]|公司|同事|朋友|[买点充交付做带送订换报])'
const gift = '(?:[^，,\\s¤]{0,3}红包|[^，,\\s¤]{0,4}(?:零花|生活费|家用)|现金)'
const giver = `(?<![给往和跟与同帮替])Ｐ${otherThanPartner}`
/** "小本给我转了¤", "小本发的¤红包", "转给小本¤", "给小本¤零花钱" */
const between = [
  `${giver}[^，,\\s]{0,12}?[转发打汇还退][了账回过]*给?我${otherThanMe}`,
  `${giver}[^，,\\s¤要]{0,4}[给往]了?我(?:报销|${otherThanMe}[^，,\\s¤]{0,3}?(?:转|[发打汇还]了?¤|[了的]?(?:¤|${gift})))`,
  `${giver}[^，,\\s¤给]{0,3}(?:[转发打汇]来|转了?[账¤]|[发给]了?(?:[来的个]|¤的?)*${gift})`,
  `(?:转账?|发|打|汇|还|借)了?给?Ｐ${otherThanPartner}(?![买点充交付做带送订换报]|的(?!红包|钱|¤))`,
  `(?<![妈爸姐哥弟妹爷奶姑舅姨叔婆友事板户司])[给往]Ｐ${otherThanPartner}(?:¤|[^，,\\s¤买点充交付做带送订换报]{0,3}?(?:转|[发打汇]了?(?:¤|过去)|发?了?[个¤]*的?${gift}))`,
  `红包给了?Ｐ${otherThanPartner}`,
  `收到?了?Ｐ${otherThanPartner}[^，,\\s¤]{0,3}(?:¤|转账|红包)`,
].map((way) => new RegExp(way, 'u'))
/** "小本转了¤给房东" */
const toOthers = /(?:红包|转账|¤)给(?!了?[我Ｐ])/u

/**
 * Whether money goes from one of the two to the other: neither has spent or got it outside. In what is said "Ｐ" is the
 * partner and "¤" the amount.
 */
export const isBetween = (said: string) => !toOthers.test(said) && between.some((way) => way.test(said))
