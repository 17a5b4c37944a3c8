import { isDebugEnabled, manifestValue } from '../../core/manifest'
import { pushBrand } from '../../host/push'

/** Xiaomi's phones keep chat notifications under a heading of their own. */
const xiaomiChannelId = '130623'

export interface ImClientConfig {
  businessId: string
  /** Under which heading of the phone's settings new messages stand. */
  channel: { id: string; name: string }
  sound: string | null
  /** The screen's width at set-up. */
  layout: { width: number }
  /** Goes along in the client's extension settings. */
  extension: boolean
  /** Nothing here reads these. */
  switches: { second: boolean; third: boolean; fourth: boolean; fifth: boolean }
  option: number
  /** For the chat service's client. */
  options: Record<string, string | number | boolean>
  /** Which companies bring its pushes, with the keys for them. */
  pushConfig: Record<string, string | boolean>
}

export function buildImClientConfig(): ImClientConfig {
  const businessId = manifestValue('biz')
  return {
    businessId,
    channel: { id: pushBrand() === 'xiaomi' ? xiaomiChannelId : `mxim_${businessId}`, name: '聊天消息' },
    sound: null,
    layout: { width: globalThis.innerWidth },
    extension: true,
    switches: { second: true, third: true, fourth: false, fifth: true },
    option: 1,
    options: {
      appKey: manifestValue('im/app_key'),
      autoLogin: true,
      debugModel: false,
      acceptInvitationAlways: false,
      autoAcceptGroupInvitation: false,
      deleteMessagesAsExitGroup: true,
      deleteMessagesAsExitChatRoom: true,
      enableDNSConfig: true,
      isAutoDownload: true,
      isChatRoomOwnerLeaveAllowed: true,
      requireAck: true,
      requireDeliveryAck: false,
      serverTransfer: true,
      sortMessageByServerTime: true,
      usingHttpsOnly: true,
      loadEmptyConversations: false,
      useReplacedMessageContents: false,
      enableTLS: false,
      messagesReceiveCallbackIncludeSend: false,
      regardImportMessagesAsRead: false,
      areaCode: 1,
      workPathCopiable: false,
    },
    pushConfig: {
      mzAppId: '',
      mzAppKey: '',
      fcmId: '',
      oppoAppKey: manifestValue('im/push/oppo_app_key'),
      oppoAppSecret: manifestValue('im/push/oppo_app_secret'),
      miAppId: manifestValue('im/push/mi_app_id'),
      miAppKey: manifestValue('im/push/mi_app_key'),
      apnsCertName: isDebugEnabled() ? 'fenmoIOSDevPush' : 'fenmoIOSPush',
      enableMeiZuPush: false,
      enableOppoPush: true,
      enableMiPush: true,
      enableFCM: false,
      enableHWPush: true,
      enableVivoPush: true,
      agreePrivacyStatement: true,
      enableAPNS: true,
      enableHonorPush: true,
    },
  }
}
