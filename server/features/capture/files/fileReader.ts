import { answerQuestions } from '../../../core/answerQuestions'
import type { Category } from '../../../core/schema'
import { categoryByWords } from '../../category/categoryByWords'
import { billsOfSheets, type FileBill, type Importer, UnreadableFile } from './billsOfSheets'
import { sheetsOf } from './sheets'

export interface FileQuestion {
  file: Uint8Array
  categories: Category[]
  importer: Importer
}

/** With the category of the book that each bill belongs to. */
export type ReadFileBill = Omit<FileBill, 'category' | 'words'> & { category: Category | undefined }

export type FileAnswer = { bills: ReadFileBill[] } | { problem: string }

const withCategory =
  (categories: Category[]) =>
  ({ category, words, ...bill }: FileBill): ReadFileBill => ({
    ...bill,
    category: categoryByWords(categories, bill.flow_type, [category, words]),
  })

function answerTo({ file, categories, importer }: FileQuestion): FileAnswer {
  if (file.length === 0) return { problem: '文件是空的' }
  try {
    const sheets = sheetsOf(Buffer.from(file))
    if (!sheets) return { problem: '只支持Excel或CSV格式的账单文件' }
    return { bills: billsOfSheets(sheets, importer).map(withCategory(categories)) }
  } catch (error) {
    return { problem: error instanceof UnreadableFile ? error.message : '文件已损坏或内容过大，无法读取' }
  }
}

/** A process of its own: gets a file that anybody may have made, gives its bills or what is wrong with it. */
answerQuestions(answerTo)
