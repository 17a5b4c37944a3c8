import type { AssistantGoalType } from '../../../../shared/records/assistant'

/** A question, an answer to one, or a statement between them. */
export interface AssistantQANode {
  /** What the first answer stands for. */
  goal?: AssistantGoalType
  question?: string
  anwer?: string
  /** For the plan: short words about the person, and the one above them. */
  label?: string
  title?: string
  /** Nothing to answer: what follows comes by itself. */
  transition?: boolean
  /** The answers to a question, or the one question that follows an answer. */
  options: readonly AssistantQANode[]
  type?: 'helpMe' | 'NothelpMe'
  choice1?: string
  choice2?: string
  experienceChoice?: string
  matchContent?: string
  helpContent?: string
  knownMatchContent?: string
  showEvent?: string
  clickEvent?: string
  /** For the event of a step back. */
  pageName?: string
}

/** Title, events and page name don't count. */
const compared = [
  'goal',
  'question',
  'anwer',
  'label',
  'type',
  'choice1',
  'choice2',
  'experienceChoice',
  'matchContent',
  'helpContent',
  'knownMatchContent',
] as const

export function areNodesEqual(one: AssistantQANode, other: AssistantQANode): boolean {
  if (one === other) return true
  return (
    compared.every((key) => one[key] === other[key]) &&
    Boolean(one.transition) === Boolean(other.transition) &&
    one.options.length === other.options.length &&
    one.options.every((option, index) => areNodesEqual(option, other.options[index] as AssistantQANode))
  )
}

const listNumbers = new WeakMap<object, number>()
let lastNumber = 0

/** Two lists with the same content have different numbers. */
function numberOf(list: object): number {
  const number = listNumbers.get(list) ?? ++lastNumber
  listNumbers.set(list, number)
  return number
}

const hashOfText = (text: string) => [...text].reduce((hash, sign) => (hash * 31 + sign.charCodeAt(0)) | 0, 7)

export function guideOptionHashCode(node: AssistantQANode): number {
  const hashes = compared.map((key) => (node[key] === undefined ? 0 : hashOfText(`${node[key]}`)))
  const all = [...hashes, node.transition ? 1231 : 1237, numberOf(node.options)]
  return all.reduce((sum, hash) => sum ^ hash, 0) & 0x7fffffff
}

/** For the log. */
export function textOfNode(node: AssistantQANode): string {
  const { question, anwer, goal, transition = false, options, label, type } = node
  const fields = { question, anwer, goal, transition, options: textOfNodes(options), label, type }
  const shown = Object.entries(fields).map(([key, value]) => `${key}: ${value ?? null}`)
  return `AssistantQANode{${shown.join(', ')}}`
}

export const textOfNodes = (nodes: readonly AssistantQANode[]) => `[${nodes.map(textOfNode).join(', ')}]`
