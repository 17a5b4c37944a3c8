import { givenNameOf, isCalled, mayBeSame } from '../../../core/givenNameOf'
import { partnerWords } from '../../../core/words'
import { isPerson } from '../names'
import { isAnyAccount } from '../ownBook'
import type { Importer } from './filePayment'
import type { Cell } from './heads'

/* Who has paid, as a column tells: of what others have paid the two who keep a book have spent nothing. */

const isOneself = /^(我|咱|自己|本人|一起|[两俩]人?|AA)/i
const isPartner = new RegExp(`^我?(${partnerWords})`, 'u')
const isParent = /^(孩子)?([爸妈])\2?$/
const areParents = /^(孩子)?(爸爸?[和跟、+]?妈妈?|妈妈?[和跟、+]?爸爸?|父母)$/
const isTogether = /^(一起|共同|[两俩]人?|AA|平摊|各一半)/i
/** Whose own parents stand beside them. */
const isOfCouple = /^(我|[公婆]{2}|岳|丈)/
const isOther =
  /([爸妈]|老[爹娘]|父母|[爷奶]|姥[姥爷]|[公婆]|岳[父母]|丈[人母]娘?|[哥姐弟妹嫂叔伯婶姑姨舅](夫|妈|父|子)?|亲戚|[娘婆]家|朋友|同[事学]|[室舍校]友|闺蜜|邻居|房东|公司|单位|老板|别人)们?([付出给送买]的?)?$/
/** But not "长行", which may be a bank. */
const isShortName = /^(\p{Script=Han}{2,4}|[a-z]{2,10})(?<![行卡宝])$/iu

const isNamed = (name: string, payer: string) =>
  name !== '' && payer !== '' && (isCalled([name], payer) || name.endsWith(payer) || mayBeSame(name, payer))

export const isOneOfTwo = (names: Importer['names'], payer: string) =>
  /^([我他她]|老[公婆])$/.test(payer) || names.some((name) => isNamed(name, payer))

/** Both have paid for some of it: they share what all of it has cost with others. */
export const areBothAmong = (payers: string[], names: Importer['names']) =>
  names.every((name, index) =>
    payers.some((payer) => isNamed(name, payer) || (index === 0 ? payer === '我' : isPartner.test(payer))),
  )

/** Those of them who aren't one of the two. */
export function othersAmong(payers: string[], names: Importer['names']): Set<string> {
  const unnamed = payers.filter(
    (payer) => !isPartner.test(payer) && !names.some((name) => isNamed(name, payer)),
  )
  // Beside what a child needs its parents are the two.
  const isOfChild =
    payers.some((payer) => isParent.test(payer)) &&
    payers.every((payer) => (isOther.test(payer) && !isOfCouple.test(payer)) || isTogether.test(payer))
  const areTheTwo = (payer: string) => isOfChild && (isParent.test(payer) || areParents.test(payer))
  const relatives = unnamed.filter((payer) => isOther.test(payer) && !areTheTwo(payer))
  const people = unnamed.filter(
    (payer) =>
      !isOther.test(payer) && !isOneself.test(payer) && isShortName.test(payer) && !isAnyAccount.test(payer),
  )
  // Any of them may be a pet name of one who isn't named, but not several.
  const areOthers = names.every(
    (name) => payers.some((payer) => isNamed(name, payer)) || (people.length > 1 && givenNameOf(name) !== ''),
  )
  return new Set([...relatives, ...(areOthers ? people : [])])
}

/** And not to a card. */
export const isToSomebody = (cell: Cell) =>
  (['subcategory', 'party', 'goods', 'remark'] as const).some(
    (column) =>
      (isPerson(cell(column)) && !isAnyAccount.test(cell(column))) ||
      /[舅叔姨姑伯哥姐弟妹爸妈爷奶婆嫂]|亲戚|朋友|同[学事]/.test(cell(column)),
  )
