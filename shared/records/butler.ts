import { enumeration, type MemberOf } from '../enumeration'
import { type Field, lenient, listOf, objectOf, record, strict, type ValueOf } from '../record'

/** The stages of a butler's life, each with the figure that is shown. */
export const ButlerPhase = enumeration('ButlerPhase', {
  unclaimed: { number: 0, figure: 'egg' },
  incubating: { number: 1, figure: 'egg' },
  /** The egg is ready and waits for somebody to knock. */
  unhatch: { number: 2, figure: 'egg' },
  hatched: { number: 3, figure: 'bear' },
})
export type ButlerPhase = MemberOf<typeof ButlerPhase>

export const ButlerMoodStatus = enumeration('ButlerMoodStatus', {
  low: { number: 0, color: '#E26955' },
  middle: { number: 1, color: '#B0DF96' },
  height: { number: 2, color: '#B0DF96' },
})
export type ButlerMoodStatus = MemberOf<typeof ButlerMoodStatus>

export const ButlerSatietyStatus = enumeration('ButlerSatietyStatus', {
  low: { number: 0, color: '#E26955' },
  middle: { number: 1, color: '#FBDE73' },
  height: { number: 2, color: '#FBDE73' },
})
export type ButlerSatietyStatus = MemberOf<typeof ButlerSatietyStatus>

/** With the words of the task's button. */
export const ButlerTaskStatus = enumeration('ButlerTaskStatus', {
  todo: { number: 0, label: '去完成' },
  reward: { number: 1, label: '领取奖励' },
  tomorrow: { number: 2, label: '明日再来' },
})
export type ButlerTaskStatus = MemberOf<typeof ButlerTaskStatus>

/** What a task is good for, with the events of the analytics for its tap and its reward. */
export const ButlerTaskType = enumeration('ButlerTaskType', {
  unknown: { value: '', label: '未知类型', clickEvent: '', doneEvent: '' },
  mood: { value: 'mood', label: '心情值任务', clickEvent: 'AI.XQ.Task.CK', doneEvent: 'AI.XQ.Task.SUC' },
  satiety: {
    value: 'satiety',
    label: '饱腹值任务',
    clickEvent: 'AI.BF.Task.CK',
    doneEvent: 'AI.BF.Task.SUC',
  },
  hatch: {
    value: 'hatch',
    label: '破壳任务',
    clickEvent: 'AI.Egg.Poke.Task.CK',
    doneEvent: 'AI.Egg.Poke.Task.SUC',
  },
  activity: { value: 'activity', label: '破壳安利活动', clickEvent: 'Poke.AnLi.ACT.CK', doneEvent: '' },
})
export type ButlerTaskType = MemberOf<typeof ButlerTaskType>

/** What a task asks for. */
export const ButlerTaskReqType = enumeration('ButlerTaskReqType', {
  unknown: { value: 'unknown', label: '未知类型' },
  account: { value: 'account', label: '记账', position: 2 },
  watch: { value: 'watch', label: '看视频', position: 3 },
})
export type ButlerTaskReqType = MemberOf<typeof ButlerTaskReqType>

function numbered<Type extends { number: number }>(members: readonly Type[], other: Type) {
  return (number: number): Type => members.find((member) => member.number === number) ?? other
}
function named<Type extends { value: string }>(members: readonly Type[], other: Type) {
  return (value: string): Type => members.find((member) => member.value === value) ?? other
}
export const butlerPhaseOf = numbered<ButlerPhase>(ButlerPhase.members, ButlerPhase.unclaimed)
export const butlerMoodStatusOf = numbered<ButlerMoodStatus>(
  ButlerMoodStatus.members,
  ButlerMoodStatus.middle,
)
export const butlerSatietyStatusOf = numbered<ButlerSatietyStatus>(
  ButlerSatietyStatus.members,
  ButlerSatietyStatus.middle,
)
export const butlerTaskStatusOf = numbered<ButlerTaskStatus>(ButlerTaskStatus.members, ButlerTaskStatus.todo)
export const butlerTaskTypeOf = named<ButlerTaskType>(ButlerTaskType.members, ButlerTaskType.unknown)
export const butlerTaskReqTypeOf = named<ButlerTaskReqType>(
  ButlerTaskReqType.members,
  ButlerTaskReqType.unknown,
)

/** A mark that only this phone sets. */
const ownFlag: Field<boolean> = { read: () => false, write: () => undefined }
/** On where nothing says that it is off. */
const onUnlessTold: Field<boolean> = {
  ...lenient.flag,
  read: (json, key) => lenient.optionalFlag.read(json, key) ?? true,
}
/** The phone keeps it no longer than it runs. */
const unsaved = <Value>(field: Field<Value>): Field<Value> => ({ ...field, write: () => undefined })

export const ButlerAnimationStep = record({
  identifier: strict.text,
  loop: strict.flag,
  /** seconds, after which a loop gives way to the next step */
  duration: strict.int,
  /** The pages that follow the butler's phase move on after this step. */
  refreshTabAfter: ownFlag,
})
export type ButlerAnimationStep = ValueOf<typeof ButlerAnimationStep>

/** One thing for the butler to say and do. */
export const ButlerBubbleAction = record({
  animation: listOf(ButlerAnimationStep, { refuseOther: true }),
  action_message: strict.text,
  /** The figure that it is meant for. */
  shape: strict.text,
  priority: strict.int,
})
export type ButlerBubbleAction = ValueOf<typeof ButlerBubbleAction>

/** What the butler does next, and why: it has hatched, or a meter was raised by ten times this. */
export const ButlerTaskList = record({
  list: listOf(ButlerBubbleAction, { refuseOther: true }),
  from_break: strict.flag,
  mood: strict.int,
  satiety: strict.int,
})
export type ButlerTaskList = ValueOf<typeof ButlerTaskList>

export const ButlerTask = record({
  desc: lenient.text,
  icon: lenient.text,
  /** So many times it is to be done, and was done. */
  limit: lenient.int,
  done: lenient.int,
  /** The number of a `ButlerTaskStatus`. */
  status: lenient.int,
  task_id: lenient.int,
  /** The value of a `ButlerTaskType`, and that of a `ButlerTaskReqType`. */
  task_type: lenient.text,
  task_req_type: lenient.text,
  title: lenient.text,
})
export type ButlerTask = ValueOf<typeof ButlerTask>

/** A personality. */
export const ButlerCharacter = record({
  character_desc: lenient.text,
  character_id: lenient.int,
  character_name: lenient.text,
  default_desc: lenient.text,
  icon: lenient.text,
  image: lenient.text,
  selected: ownFlag,
})
export type ButlerCharacter = ValueOf<typeof ButlerCharacter>

/** The one that two people describe themselves. */
export const customCharacterId = -200
export const longestCharacterDescription = 400
export const longestButlerName = 40

/** What the butler calls somebody. */
export const ButlerNickname = record({ nickname: lenient.text, user_id: lenient.int })
export type ButlerNickname = ValueOf<typeof ButlerNickname>

export const ButlerRelationship = record({
  relationship_id: lenient.int,
  relationship_name: lenient.text,
  relationship_desc: lenient.text,
})
export type ButlerRelationship = ValueOf<typeof ButlerRelationship>

/** The butler of two people, as one of them sees it. */
export const ButlerInfo = record({
  status: lenient.text,
  /** The last one is what the figure goes back to. */
  action: objectOf(ButlerTaskList),
  self_nickname: lenient.text,
  ta_nickname: lenient.text,
  avatar: lenient.text,
  shape: lenient.text,
  character_desc: lenient.text,
  character_id: lenient.int,
  character_list: listOf(ButlerCharacter),
  character_name: lenient.text,
  group_id: lenient.text,
  hatch_task_list: listOf(ButlerTask),
  /** Whether it answers in the chat, and at length. */
  reply: onUnlessTold,
  chatter: onUnlessTold,
  /** seconds until the egg is ready */
  hatch_time: lenient.int,
  keeper_id: lenient.text,
  keeper_name: lenient.text,
  mood: lenient.int,
  mood_desc: lenient.text,
  mood_status: lenient.int,
  mood_task_list: listOf(ButlerTask),
  nicknames: listOf(ButlerNickname),
  /** The number of a `ButlerPhase`; one without any has hatched. */
  phase: {
    ...lenient.int,
    read: (json, key) => lenient.optionalInt.read(json, key) ?? ButlerPhase.hatched.number,
  },
  satiety: lenient.int,
  satiety_desc: lenient.text,
  satiety_status: lenient.int,
  satiety_task_list: listOf(ButlerTask),
  relationship_id: unsaved(lenient.int),
  relationship_list: unsaved(listOf(ButlerRelationship)),
})
export type ButlerInfo = ValueOf<typeof ButlerInfo>

/** Of which nothing is known yet: its egg takes two days. */
export const newButlerInfo = (): ButlerInfo => ({ ...ButlerInfo.fromJson({}), hatch_time: 172_800 })

/** What the adoption is answered with. */
export const ButlerClaimResult = record({
  description: lenient.text,
  image: lenient.text,
  title: lenient.text,
})
export type ButlerClaimResult = ValueOf<typeof ButlerClaimResult>

export const ButlerStateDescriptionPage = record({ url: strict.text, desc: strict.text })
export type ButlerStateDescriptionPage = ValueOf<typeof ButlerStateDescriptionPage>

/** An online parameter that explains the two meters. */
export const ButlerStateDescription = record({
  mood: listOf(ButlerStateDescriptionPage, { refuseOther: true }),
  satiety: listOf(ButlerStateDescriptionPage, { refuseOther: true }),
})
export type ButlerStateDescription = ValueOf<typeof ButlerStateDescription>
