import { optionalListOf, record, strict, type ValueOf } from '../record'

export const QaModel = record({ question: strict.text, answer: strict.text })
export type QaModel = ValueOf<typeof QaModel>

export const QaListModel = record({ qas: optionalListOf(QaModel) })
export type QaListModel = ValueOf<typeof QaListModel>
