import { ButlerPhase, customCharacterId } from '../../../shared/records/butler'
import { shownAddress } from '../../core/addresses'
import { type Book, hasRealPartner } from '../../core/book'
import type { Database } from '../../core/database'
import type { Butler } from '../../core/schema'
import type { ButlerSettings } from '../../core/settingsFile/butlerSettings'
import { groupIdOf } from '../chat/store'
import { bearStandby, eggStandby } from './actions'
import {
  dotsOf,
  metersOf,
  phaseOf,
  secondsToHatching,
  shownMeter,
  type Task,
  taskStatus,
  tasksOfPhase,
} from './rules'
import { nicknamesOf, progressOf } from './store'

/** By the number of a meter's status. */
const words = {
  mood: ['有点难过，需要你们哄一哄', '心情还不错', '开心得转圈圈'],
  satiety: ['肚子饿扁了，快去喂喂它', '不饿也不撑，刚刚好', '吃得饱饱的'],
}

function wordsOf({ type, asksFor, limit, gain }: Task) {
  const title = asksFor === 'watch' ? '看一个视频' : `记${limit}笔账`
  if (type === 'hatch') return { title, desc: `破壳时间缩短${gain}小时` }
  return { title, desc: `${type === 'mood' ? '心情值' : '饱腹值'}+${gain}` }
}

/** The pair's own personality stands last. */
function charactersOf(butler: Butler, { personalities }: ButlerSettings, origin: string) {
  const own = { id: customCharacterId, name: '自定义', description: '', picture: 'butler/own.svg' }
  return [...personalities, own].map(({ id, name, description, picture }) => ({
    character_id: id,
    character_name: name,
    character_desc: id === customCharacterId ? butler.own_character : description,
    default_desc: description,
    icon: `${origin}/icons/${picture}`,
    image: `${origin}/icons/${picture}`,
  }))
}

/** What the app reads of a butler: from the caller's side, as it is right now. */
export async function shownButler(
  db: Database,
  butler: Butler | undefined,
  book: Book,
  settings: ButlerSettings,
  origin: string,
) {
  const phase = phaseOf(butler)
  const state = { phase: phase.number, shape: phase.figure }
  if (!butler) return { ...state, reply: true, chatter: true, action: { list: [eggStandby(false)] } }

  const { mood, satiety } = metersOf(butler, settings)
  const [moodMeter, satietyMeter] = [shownMeter(mood, settings), shownMeter(satiety, settings)]

  const progress = await progressOf(db, butler.pair_id)
  const tasksFor = (type: Task['type']) =>
    tasksOfPhase(phase, settings)
      .filter((task) => task.type === type)
      .map((task) => ({
        ...wordsOf(task),
        icon: `${origin}/icons/${task.asksFor === 'watch' ? 'clapper-board' : 'notebook'}.svg`,
        task_id: task.id,
        task_type: task.type,
        task_req_type: task.asksFor,
        limit: task.limit,
        done: progress.get(task.id)?.done ?? 0,
        status: taskStatus(task, progress.get(task.id)),
      }))

  const characters = charactersOf(butler, settings, origin)
  // The one that was chosen may have left the settings.
  const character = characters.find((one) => one.character_id === butler.character_id) ?? characters[0]
  const relationships = settings.relationships.map(({ id, name, description }) => ({
    relationship_id: id,
    relationship_name: name,
    relationship_desc: description,
  }))
  const relationship =
    relationships.find((one) => one.relationship_id === butler.relationship_id) ?? relationships[0]

  const nicknames = await nicknamesOf(db, butler.pair_id)
  const partnerName = nicknames.get(book.partner?.id ?? 0)

  const isHatched = phase === ButlerPhase.hatched
  const standby = isHatched
    ? bearStandby(dotsOf(butler, settings))
    : eggStandby(phase === ButlerPhase.unhatch)
  return {
    ...state,
    action: { list: [standby] },
    keeper_id: String(butler.pair_id),
    keeper_name: butler.name,
    avatar: shownAddress(butler.avatar, origin),
    group_id: groupIdOf(book.pair),
    reply: butler.is_answering === 1,
    chatter: butler.is_chatty === 1,
    hatch_time: isHatched ? 0 : secondsToHatching(butler),
    hatch_task_list: tasksFor('hatch'),
    mood: moodMeter.value,
    mood_status: moodMeter.status,
    mood_desc: words.mood[moodMeter.status],
    mood_task_list: tasksFor('mood'),
    satiety: satietyMeter.value,
    satiety_status: satietyMeter.status,
    satiety_desc: words.satiety[satietyMeter.status],
    satiety_task_list: tasksFor('satiety'),
    character_id: character?.character_id,
    character_name: character?.character_name,
    character_desc: character?.character_desc,
    character_list: characters,
    relationship_id: relationship?.relationship_id,
    relationship_list: relationships,
    self_nickname: nicknames.get(book.userId) ?? '',
    // The settings hide this field beside the mascot, and yet want it filled.
    ta_nickname: partnerName ?? (hasRealPartner(book) ? '' : book.partner?.nickname),
    nicknames: [...nicknames].map(([user_id, nickname]) => ({ user_id, nickname })),
  }
}
