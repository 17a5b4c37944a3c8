import { getStoreValue } from '../../core/StoreBox'
import { commonStore } from '../../core/stores'
import matching from '../../ui/pictures/match-title-1.svg'
import supervising from '../../ui/pictures/match-title-2.svg'
import sharing from '../../ui/pictures/match-title-3.svg'
import together from '../../ui/pictures/match-title-4.svg'

const usual = { picture: matching, text: '匹配搭子 一起记账' }
const titles: Record<string, typeof usual> = {
  2: { picture: supervising, text: '监督搭子 一起记账' },
  3: { picture: sharing, text: '分享生活 一起记账' },
  4: { picture: together, text: '陪伴搭子 一起记账' },
}

/** Speaks of what the person has told the mascot to expect of a partner. */
export const matchTitle = () =>
  titles[getStoreValue('', 'assistant_goal_experiences', commonStore())] ?? usual
