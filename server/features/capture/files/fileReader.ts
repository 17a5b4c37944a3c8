import { answerQuestions } from '../../../core/answerQuestions'
import type { Category } from '../../../core/schema'
import { type BillsOfFile, billsOfSheets } from './billsOfSheets'
import { categoriesOf } from './categoriesOf'
import type { FileBill, Importer } from './filePayment'
import { LargeFile, sheetsOf, UnreadableFile } from './sheets'

export interface FileQuestion {
  file: Uint8Array
  categories: Category[]
  importer: Importer
  /** In bytes: a small file may hold ever so much. */
  mostUnpacked: number
}

/** With the category of the book that each bill belongs to. */
export type ReadFileBill = Omit<
  FileBill,
  'categories' | 'isOfApp' | 'note' | 'words' | 'subject' | 'hasName'
> & {
  category: Category | undefined
}

export type ReadFile = Omit<BillsOfFile, 'bills'> & { bills: ReadFileBill[] }
/** "large" for one that unpacks to more. */
export type FileAnswer = ReadFile | { problem: string } | 'large'

function withCategories(all: Category[], bills: FileBill[]): ReadFileBill[] {
  const found = categoriesOf(all, bills)
  return bills.map(
    ({ categories: _, isOfApp: __, words: ___, subject: ____, hasName: _____, note, ...bill }, at) => {
      const own = bill.ownership && ownCategory(all, bill.flow_type, bill.ownership.category)
      if (own) return { ...bill, category: own }
      const category = found[at]
      // Without a note a bill is called by its category, also once somebody has chosen another one.
      const remark = (bill.ownership ? [note] : [bill.remark, note]).find((text) => text !== category?.name)
      return { ...bill, remark: remark ?? '', category }
    },
  )
}

/** Of the app's own files, where this book has it too. */
const ownCategory = (all: Category[], kind: string, called: string) =>
  all.find(({ name, flow_type }) => flow_type === kind && name === called.replace(/^其它$/, '其他'))

function answerTo({ file, categories, importer, mostUnpacked }: FileQuestion): FileAnswer {
  if (file.length === 0) return { problem: '文件是空的' }
  try {
    // Words are remembered for the next files: as parts of this one's text they would keep all of it in memory.
    const sheets = structuredClone(sheetsOf(Buffer.from(file), mostUnpacked))
    if (!sheets) return { problem: '只支持Excel或CSV格式的账单文件' }
    const { bills, ...others } = billsOfSheets(sheets, importer)
    return { bills: withCategories(categories, bills), ...others }
  } catch (error) {
    if (error instanceof LargeFile) return 'large'
    return { problem: error instanceof UnreadableFile ? error.message : '文件已损坏或内容过大，无法读取' }
  }
}

/** A process of its own: gets a file that anybody may have made, gives its bills or what is wrong with it. */
answerQuestions(answerTo)
