import { AssistantGoalType } from '../../../../shared/records/assistant'
import type { AssistantQANode } from './AssistantQANode'

/** An answer, with the question that follows it. */
const answer = (anwer: string, data: Partial<AssistantQANode>, next?: AssistantQANode): AssistantQANode => ({
  ...data,
  anwer,
  options: next ? [next] : [],
})

function question(
  text: string,
  topic: string,
  options: AssistantQANode[],
  pageName?: string,
): AssistantQANode {
  return {
    question: text,
    options,
    showEvent: `assistant_guide_${topic}_show`,
    clickEvent: `assistant_guide_${topic}_ck`,
    ...(pageName && { pageName }),
  }
}
const firstQuestion = (text: string, options: AssistantQANode[]) =>
  question(text, 'mbwt1', options, '目标问题1')
const secondQuestion = (text: string, options: AssistantQANode[]) =>
  question(text, 'mbwt2', options, '目标问题2')

const superviseMe = { experienceChoice: '1', matchContent: '👁️监督我记账，养成好习惯' }
const experience = question('如果和搭子一起记账，\n你希望有怎样的体验?', 'dzty', [
  answer('监督我记账', superviseMe),
  answer('被我监督记账', { experienceChoice: '2', matchContent: '✌️被我监督记账，养成好习惯，嘻嘻' }),
  answer('通过记账分享彼此的生活', {
    experienceChoice: '3',
    matchContent: '💗通过记账分享彼此的日常生活',
  }),
  answer('我不想和搭子一起记账', superviseMe),
])

const partners = question('对了，你知道啾朵口袋可以和搭子一起记账吗？', 'zddz', [
  answer('知道', { knownMatchContent: '知道' }, experience),
  answer('不知道', { knownMatchContent: '不知道' }, experience),
])

const understood = {
  ...question('原来如此，我们已经理解了一切！', 'gd', [partners]),
  transition: true,
}

const helpAnswer = (text: string, type: 'helpMe' | 'NothelpMe') =>
  answer(text, { type, helpContent: text }, understood)
const help = question('你希望我们来帮助你达成你的目标吗？', 'help', [
  helpAnswer('希望，我很难长期坚持', 'helpMe'),
  helpAnswer('不希望，我是一个自律的人', 'NothelpMe'),
])

/** The answers to a second question, numbered in their order. */
const lastChoices = (choices: { anwer: string; label: string; title?: string }[]) =>
  choices.map(({ anwer, ...tags }, index) => answer(anwer, { ...tags, choice2: String(index + 1) }, help))

const howOften = [
  { anwer: '每天都能记一下', label: '记账王者' },
  { anwer: '每周偶尔记几下', label: '记账达人' },
  { anwer: '刚开始尝试，不太确定', label: '随性记账' },
]

const experiences = [
  { anwer: '我是小白，第一次用记账软件', label: '小萌新' },
  { anwer: '尝试用过，但没有坚持下来', label: '潜力股' },
  { anwer: '持续用过很久', label: '成熟老练' },
]
const experienceTitles = [
  ['管钱规划小萌新', '记账自律潜力股', '记账自律达人'],
  ['管钱规划小萌新', '管钱记账潜力股', '记账规划大师'],
  ['记账自律小萌新', '记账规划小能手', '记账规划达人'],
]

const withTitles = <Choice extends object>(choices: Choice[], titles: readonly string[] = []) =>
  choices.map((choice, index) => ({ ...choice, title: titles[index] ?? '' }))

const bookkeeping = firstQuestion(
  '你想要的记账频率是？',
  howOften.map(({ anwer, label }, index) => {
    const choices = lastChoices(withTitles(experiences, experienceTitles[index]))
    return answer(
      anwer,
      { choice1: String(index + 1), label },
      secondQuestion('你用过其他记账软件吗？', choices),
    )
  }),
)

const savingRhythms = [
  { anwer: '每天都攒', label: '攒钱王者', title: '攒钱自律王者', when: '每天', yuan: [30, 50, 100, 200] },
  { anwer: '每周攒', label: '攒钱宗师', title: '攒钱自律大师', when: '每周', yuan: [200, 300, 600, 1000] },
  { anwer: '每月攒', label: '攒钱达人', title: '攒钱规划达人', when: '每月', yuan: [500, 1000, 3000, 5000] },
  { anwer: '想攒就攒', label: '随性攒钱', title: '硬核攒钱达人', when: '', yuan: [1000, 2000, 5000, 10000] },
]
const saving = firstQuestion(
  '你希望的攒钱频率是？',
  savingRhythms.map(({ anwer, label, title, when, yuan }, index) => {
    const amounts = yuan.map((amount) => ({
      anwer: `我${when}要攒${amount}块`,
      label: `${when}攒￥${amount}`,
    }))
    const howMuch = secondQuestion(`你希望${when}能够攒下多少钱呢？`, lastChoices(amounts))
    return answer(anwer, { choice1: String(index + 1), label, title }, howMuch)
  }),
)

const waysToRecord = [
  { anwer: '拍照打卡留念', label: '拍照达人', word: '拍照' },
  { anwer: '敲字记录', label: '敲字达人', word: '敲字' },
  { anwer: '消费账单互相留言', label: '评论达人', word: '评论' },
]
const recording = firstQuestion(
  '你想怎样记录生活？',
  waysToRecord.map(({ anwer, label, word }, index) => {
    const titles = ['王者', '达人', '小能手'].map((rank) => `记账${word}${rank}`)
    const choices = lastChoices(withTitles(howOften, titles))
    return answer(
      anwer,
      { choice1: String(index + 1), label },
      secondQuestion('你想要的记账频率是？', choices),
    )
  }),
)

/** What the guide asks, from the goal to the partner. */
export const goalQuestions = question('你希望达成什么目标？', 'xzmb', [
  answer('我要合理安排消费计划', { goal: AssistantGoalType.planExpense }, bookkeeping),
  answer('我要努力攒下一笔钱', { goal: AssistantGoalType.deposit }, saving),
  answer('我要记录有趣的生活', { goal: AssistantGoalType.recordLife }, recording),
  answer('我要养成记账的习惯', { goal: AssistantGoalType.formHabit }, bookkeeping),
])

/** How many nodes lie from here to an end, always by the first option. */
export function firstBranchDepth(node: AssistantQANode | null): number {
  let depth = 0
  for (let next = node; next; next = next.options[0] ?? null) depth += 1
  return depth
}

const wholeDepth = firstBranchDepth(goalQuestions)

/** How far along the questions are there, of 1. */
export function guideProgressFor(node: AssistantQANode | null): number {
  return Math.max(1, wholeDepth - firstBranchDepth(node)) / wholeDepth
}
