import { single } from '../../../core/single'
import type { ChannelMethods } from '../../bridge'
import type { HistoryPage, SdkChatType, SdkMessage } from '../../chatSdk'
import { ChatClient } from './ChatClient'

const client = single(() => new ChatClient())

/** The chat service's client, played by the browser. */
export const chatSdkChannel: ChannelMethods = {
  // Which company brings the pushes is the phone's matter: a browser has a connection of its own for them.
  initialise: () => {},
  startCallback: () => client().start(),
  currentUser: () => client().currentUser,
  isLoggedInBefore: () => client().currentUser !== null,
  login: ({ userId, pwdOrToken }: { userId: string; pwdOrToken: string }) =>
    client().login(userId, pwdOrToken),
  logout: () => client().logout(),
  updateImPushStyle: () => {},
  updatePushNickname: () => {},
  fetchProfiles: (names: string[]) => client().fetchProfiles(names),
  // All conversations are those of groups.
  unreadCount: ({ conversation, chatType }: { conversation?: string; chatType?: SdkChatType }) =>
    conversation !== undefined && chatType !== 'groupChat' ? 0 : client().unreadCount(conversation),
  loadMessages: (page: HistoryPage) => client().loadMessages(page),
  fetchHistory: (page: HistoryPage) => client().fetchHistory(page),
  sendMessage: (message: SdkMessage) => client().sendMessage(message),
  recallMessage: (id: string) => client().recallMessage(id),
  // The server tells of a recall, and keeps it.
  updateMessage: () => {},
  ackGroupRead: ({ id, group }: { id: string; group: string }) => client().markRead(group, id),
  markConversationRead: (group: string) => client().markRead(group),
  deleteAllMessages: ({ group }: { group?: string }) => client().deleteAllMessages(group),
}
