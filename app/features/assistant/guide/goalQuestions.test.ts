import { expect, test } from 'vitest'
import { type AssistantQANode, areNodesEqual, guideOptionHashCode, textOfNode } from './AssistantQANode'
import { firstBranchDepth, goalQuestions, guideProgressFor } from './goalQuestions'

/** The nodes that somebody passes who gives these answers. */
function walk(...answers: string[]): AssistantQANode[] {
  const passed: AssistantQANode[] = []
  let question: AssistantQANode | undefined = goalQuestions
  for (const text of answers) {
    const chosen: AssistantQANode | undefined = question?.options.find(({ anwer }) => anwer === text)
    if (!question || !chosen) throw new Error(`"${question?.question}" can't be answered with "${text}"`)
    passed.push(question, chosen)
    question = chosen.options[0]
    if (question?.transition) {
      passed.push(question)
      question = question.options[0]
    }
  }
  return question ? [...passed, question] : passed
}

const end = ['希望，我很难长期坚持', '知道', '我不想和搭子一起记账']

test.each([
  [
    ['我要合理安排消费计划', '每周偶尔记几下', '尝试用过，但没有坚持下来'],
    '22',
    '管钱记账潜力股',
    '记账达人 潜力股',
  ],
  [['我要努力攒下一笔钱', '想攒就攒', '我要攒10000块'], '44', '硬核攒钱达人', '随性攒钱 攒￥10000'],
  [['我要努力攒下一笔钱', '每天都攒', '我每天要攒30块'], '11', '攒钱自律王者', '攒钱王者 每天攒￥30'],
  [['我要记录有趣的生活', '敲字记录', '刚开始尝试，不太确定'], '23', '记账敲字小能手', '敲字达人 随性记账'],
  [['我要养成记账的习惯', '每天都能记一下', '持续用过很久'], '13', '记账自律达人', '记账王者 成熟老练'],
])('%j leads to the end with choices %s', (answers, choices, title, labels) => {
  const passed = walk(...answers, ...end)
  const all = (key: 'choice1' | 'choice2' | 'title' | 'label') => passed.flatMap((node) => node[key] ?? [])
  expect([...all('choice1'), ...all('choice2')].join('')).toBe(choices)
  expect([all('title').join(' '), all('label').join(' ')]).toEqual([title, labels])
  expect(passed.at(-1)).toMatchObject({ experienceChoice: '1', options: [] })
})

test('the bar grows with each question, whatever the goal', () => {
  const passed = walk('我要努力攒下一笔钱', '每天都攒', '我每天要攒30块', ...end)
  const steps = passed
    .filter(({ question }) => question)
    .map((node) => Math.round(guideProgressFor(node) * 13))
  expect([firstBranchDepth(goalQuestions), steps]).toEqual([13, [1, 2, 4, 6, 8, 9, 11]])
  expect(guideProgressFor(null)).toBe(1)
})

test('no two questions share a choice, also where they read alike', () => {
  const questions = new Set<AssistantQANode>()
  const gather = (node: AssistantQANode) => {
    if (node.question) questions.add(node)
    node.options.forEach(gather)
  }
  gather(goalQuestions)
  expect([questions.size, new Set([...questions].map(guideOptionHashCode)).size]).toEqual([18, 18])
  const [first, other] = ['我要合理安排消费计划', '我要养成记账的习惯'].map((goal) => walk(goal).at(-1))
  expect(first).toBe(other)
})

test('nodes are equal by what they ask and answer, not by their title', () => {
  const node: AssistantQANode = { anwer: '每天', options: [{ anwer: 'a', options: [] }] }
  expect(
    areNodesEqual(node, {
      ...node,
      title: '王者',
      transition: false,
      options: [{ anwer: 'a', options: [] }],
    }),
  ).toBe(true)
  expect(areNodesEqual(node, { ...node, options: [{ anwer: 'a', choice1: '1', options: [] }] })).toBe(false)
  expect(textOfNode(node)).toBe(
    'AssistantQANode{question: null, anwer: 每天, goal: null, transition: false, options: [AssistantQANode{question: null, anwer: a, goal: null, transition: false, options: [], label: null, type: null}], label: null, type: null}',
  )
})
