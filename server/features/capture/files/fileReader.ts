import { answerQuestions } from '../../../core/answerQuestions'
import { billsOfSheets, type FileBill, UnreadableFile } from './billsOfSheets'
import { sheetsOf } from './sheets'

export type FileAnswer = { bills: FileBill[] } | { problem: string }

function answerTo(file: Uint8Array): FileAnswer {
  if (file.length === 0) return { problem: '文件是空的' }
  try {
    const sheets = sheetsOf(Buffer.from(file))
    return sheets ? { bills: billsOfSheets(sheets) } : { problem: '只支持Excel或CSV格式的账单文件' }
  } catch (error) {
    return { problem: error instanceof UnreadableFile ? error.message : '文件已损坏或内容过大，无法读取' }
  }
}

/** A process of its own: gets a file that anybody may have made, gives its bills or what is wrong with it. */
answerQuestions(answerTo)
