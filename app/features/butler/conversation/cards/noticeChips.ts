import { readJsonMap, readJsonString } from '../../../../../shared/json'
import { formatPlaceholders } from '../../../../../shared/placeholders'
import type { ButlerCharacter } from '../../../../../shared/records/butler'
import type { ChatNotice } from '../../../../../shared/records/chatCards'
import { trackCmgoEvent, trackEvent } from '../../../../core/analytics'
import { appRouter } from '../../../../core/router'
import { apiPut } from '../../../../net/apiRequest'
import { showToast } from '../../../../ui/toast'
import { pushRoute } from '../../../home/navigation'
import { butlerService } from '../../ButlerService'
import { showButlerCharacterDialog } from '../../settings/ButlerCharacterDialog'
import { charactersOf } from '../../settings/charactersOf'
import type { ChatInputController } from '../ChatInputController'
import { sendKeeperChatMessage } from '../KeeperChat'
import { isKeeperSetupComplete } from '../KeeperChatInputBar'

const settingsPage = '/butler/butler_setting_page'
const screenshotPage = '/home/multiple'

/** Does the first thing that it asks for. */
export async function onNoticeChipTap(notice: ChatNotice, input: ChatInputController): Promise<void> {
  const { content, analysis, start_chat, route, route_extra, chat, update_char, char_id } = notice
  trackEvent('ai_bubble_chat_ck', { bottom_text: content })
  if (analysis) trackCmgoEvent(readJsonString(analysis, 'report_str'), readJsonMap(analysis, 'args'))
  if (start_chat) return canWrite() ? input.showKeyboardForText() : appRouter().push(settingsPage)
  if (route === settingsPage && char_id === 0) return openCharacterChoice()
  if (route) {
    input.hideChatKeyboard()
    const isForScreenshots = route.startsWith(screenshotPage)
    return pushRoute(
      route,
      isForScreenshots ? { from: 'AI引导', ...route_extra } : (route_extra ?? undefined),
    )
  }
  if (chat) return void (await sendKeeperChatMessage(chat))
  if (update_char && char_id >= 0) await setButlerCharacter(char_id)
}

/** The field comes once the butler knows what to call the two. */
function canWrite(): boolean {
  const butler = butlerService().currentButlerInfo
  return butler === null || isKeeperSetupComplete(butler)
}

/** Nothing is chosen yet: the first one shows. */
const noCharacter = -100

async function openCharacterChoice(): Promise<void> {
  const butler = butlerService().currentButlerInfo ?? (await butlerService().fetchButlerState())
  if (!butler) return
  showButlerCharacterDialog({
    title: '人设和性格',
    characters: charactersOf(butler),
    selectedId: noCharacter,
    onConfirm: chooseCharacter,
  })
}

async function chooseCharacter({ character_name, character_desc, character_id }: ButlerCharacter) {
  const reply = await apiPut('/api/keeper', { character_name, character_desc, character_id })
  if (!reply.isSuccess) return
  tellChange()
  await butlerService().fetchButlerState()
}

async function setButlerCharacter(id: number): Promise<void> {
  const reply = await apiPut(formatPlaceholders('/api/keeper/character/set/%1', [id]))
  if (reply.isSuccess) tellChange()
}

/** Nothing else in the chat shows it at once. */
const tellChange = () => showToast('小管家换好人设啦～')

/** A colour that can't be read is a dark one, on which dark words would be lost. */
export function noticeChipColor({ color, text_color }: Pick<ChatNotice, 'color' | 'text_color'>) {
  const background = cssColor(color)
  const ownColor = text_color && (cssColor(text_color) ?? dark)
  return { background: background ?? dark, color: ownColor || (background ? dark : 'white') }
}

const dark = '#333333'

/** Of eight digits the first two tell how opaque it is. */
function cssColor(text: string): string | null {
  const [, opacity = '', digits] = /^#([\da-f]{2})?([\da-f]{6})$/i.exec(text) ?? []
  return digits ? `#${digits}${opacity}` : null
}
