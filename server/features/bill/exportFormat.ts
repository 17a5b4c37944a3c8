/** Of the app's own bill file, which can be imported again. The last two came later: older files lack them. */
export const exportColumns = [
  '时间',
  '收支类型',
  '类别',
  '金额',
  '归属',
  '账户',
  '备注',
  '账户归属',
  '自己、对方',
]

/** Seen by whoever has exported the file. */
export type Side = '自己' | '对方' | '共同'

interface Person {
  id: number
  nickname: string
}

/** "安娜、小本（1、2）": names may change, and aren't the only ones of their kind. */
export const peopleCell = (people: Person[]) =>
  `${people.map(({ nickname }) => nickname).join('、')}（${people.map(({ id }) => id).join('、')}）`

/** Those of a cell, first the one who has exported it. Nobody for a file that doesn't tell. */
export const idsOfPeople = (cell: string): number[] =>
  /（([\d、]+)）$/.exec(cell)?.[1]?.split('、').map(Number) ?? []
