import { pushRoute } from '../features/home/navigation'
import { host } from '../host/bridge'
import { openApp } from '../host/browser/links'
import { tapPush } from '../host/browser/push'
import { chatSdkChannelName } from '../host/chatSdk'
import { lastUpload, type PanelCommand } from '../host/panelChannel'
import { FileType } from '../net/upload/FileType'
import { uploadFile } from '../net/uploadFile'

/** What a person asks of the app in the host panel. */
export function runPanelCommand(command: PanelCommand, systemBack: () => boolean): void {
  const run: { [Type in PanelCommand['type']]: (command: Extract<PanelCommand, { type: Type }>) => unknown } =
    {
      open: ({ location, extra }) => openApp() && void pushRoute(location, extra),
      link: ({ link }) => openApp(link),
      tapPush: ({ payload }) => tapPush(payload),
      chatEvent: ({ event, argument }) => void host.call(chatSdkChannelName, event, argument),
      async chatText({ text }) {
        const { sendStandInText } = await import('../features/chat/sendStandInText')
        await sendStandInText(text)
      },
      registerPush: () => void host.call('mx_im', 'register', { brand: 'browser', pushId: 'browser' }),
      openHomeScreen: async () => (await import('../host/browser/homeScreen/appWidgets')).openHomeScreen(),
      openAlipayAgain: async () => (await import('../host/browser/alipay')).openPocket(),
      openPaymentApp: async ({ app }) =>
        (await import('../host/browser/paymentApps/openPaymentApp')).openPaymentApp(app),
      throwError: () => {
        throw new Error('thrown by the host panel')
      },
      systemBack: () => void systemBack(),
      async upload({ file, kind, subDirectory }) {
        const type = FileType.members.find(({ name }) => name === kind) ?? FileType.other
        const { url, error } = await uploadFile(file, { kind: type, subDirectory })
        lastUpload.value = url ?? error
      },
    }
  run[command.type](command as never)
}
