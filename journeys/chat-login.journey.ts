import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { inOneWorld, soon } from './inOneWorld'
import type { Phone } from './Phone'
import type { World } from './world'

let world: World
let phone: Phone

inOneWorld(async (started) => {
  world = started
  phone = await world.phone('anna', { isInstalled: true })
})

/** Every running app hears of a new shortcut, and shows it by itself. */
async function hearsTheServer(name: string): Promise<void> {
  const file = join(world.folder, 'settings.json')
  const settings = JSON.parse(readFileSync(file, 'utf8'))
  const features = [{ id: 1, name, icon: 'books.svg', route: '/home', tracking_name: 'x' }]
  writeFileSync(file, JSON.stringify({ ...settings, features }))
  await phone.button(name).waitFor()
}

test('a login to the chat that still tries ends with the sign-out, and the next person hears everything', async () => {
  await phone.setHost('chat.cut', true)
  await phone.signUp('13800000001', '安娜')
  await phone.signOut()
  await phone.enterCode(await phone.askForCode('13800000003'))
  await phone.setHost('chat.cut', false)
  await phone.startBook('小川')
  await hearsTheServer('一')
  // The login that failed would have been tried again by now.
  await phone.page.waitForTimeout(8000)
  await hearsTheServer('二')
})

test('an account from before there was a chat gets its name there at the next start', async () => {
  const db = await world.database()
  const names = () => db.selectFrom('user').select('im_name').where('nickname', '=', '小川').execute()
  await db.updateTable('user').set({ im_name: null }).execute()
  await phone.page.evaluate(() => {
    const key = 'user.store/user_info'
    const stored = JSON.parse(JSON.parse(localStorage.getItem(key) ?? '"{}"'))
    localStorage.setItem(key, JSON.stringify(JSON.stringify({ ...stored, im_name: '', im_token: '' })))
    localStorage.removeItem('host.chat/login')
  })
  await phone.open()
  await soon(async () => expect(await names()).toEqual([{ im_name: expect.stringMatching(/^u_/) }]))
  await hearsTheServer('三')
})

test('a window that was opened without the server follows it once it is there', async () => {
  await world.killServer()
  await phone.open()
  await phone.seesHome()
  await world.startServer()
  await hearsTheServer('四')
})
