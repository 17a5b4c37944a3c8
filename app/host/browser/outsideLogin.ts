import { LoginType } from '../../../shared/records/loginType'
import type { ChannelMethods } from '../bridge'
import { PanelSetting } from '../PanelSetting'
import { chooseInApp } from './chooseInApp'
import { chatApps } from './share'
import { type OutsidePerson, vouchFor } from './vouchFor'

/** What other apps say instead of letting anybody sign in; empty for no failure. */
export const outsideLoginFailure = new PanelSetting<string>('outsideLoginFailure', '')

const apps = {
  wechat: { name: chatApps.wechat.name, isInstalled: () => chatApps.wechat.isInstalled.value },
  qq: { name: chatApps.tencent.name, isInstalled: () => chatApps.tencent.isInstalled.value },
  apple: { name: 'Apple', isInstalled: () => false },
}
const people = ['小葵', '阿泽', '一只爱记账的小松鼠']

type App = keyof typeof apps

function appOf({ platform }: { platform: number }): App {
  const app = (['wechat', 'qq', 'apple'] as const).find((name) => LoginType[name].platform === platform)
  if (!app) throw new Error(`no app signs in with the platform ${platform}`)
  return app
}

/** Another app asks who wants to sign in. Nobody when the person goes back. */
async function choosePerson(company: App): Promise<OutsidePerson | null> {
  const index = await chooseInApp({
    app: apps[company].name,
    title: '登录',
    question: '啾朵口袋申请使用你的昵称',
    answers: people,
  })
  return index === undefined ? null : { company, subject: `${company}-${index + 1}`, nickname: people[index] }
}

async function authorise(app: App) {
  if (!apps[app].isInstalled()) return { success: false, errorCode: -1, msg: `请先安装${apps[app].name}` }
  if (outsideLoginFailure.value) return { success: false, errorCode: -1, msg: outsideLoginFailure.value }
  const person = await choosePerson(app)
  if (!person) return { success: false, errorCode: -2, msg: '已取消登录' }
  const code = await vouchFor(person)
  const ids = { openId: person.subject, unionId: person.subject }
  const rawData = { identityToken: code, userIdentifier: person.subject, authorizationCode: code }
  return { success: true, errorCode: 0, msg: '', authCode: code, accessToken: code, ...ids, rawData }
}

export const outsideLoginChannel: ChannelMethods = {
  'mx_login:isInstall': (request: { platform: number }) => apps[appOf(request)].isInstalled(),
  'mx_login:auth': (request: { platform: number }) => authorise(appOf(request)),
}
