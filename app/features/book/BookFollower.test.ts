import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { appEventBus } from '../../core/AppEventBus'
import { connectivityService } from '../../host/ConnectivityService'
import { ApiResponse } from '../../net/ApiResponse'
import { MatchStateEvent } from '../account/events'
import { userStore } from '../account/UserStore'
import { BillChangeEvent } from '../bill/events'
import { LiveStreamOpenedEvent } from '../chat/liveMessages'
import { BookFollower } from './BookFollower'

let server: () => Promise<ApiResponse<string>> | ApiResponse<string>
const says = (text: string) => new ApiResponse(200, text, '')
const kept = (text: string) => new ApiResponse(200, text, '', true)
const silent = new ApiResponse<string>(-1, null, 'no answer')

const shown: string[] = []
let question: string
let end: () => void
const settle = (ms = 0) => vi.advanceTimersByTimeAsync(ms)

function follow(given = false, isDebounced = false, followsBills = true) {
  const follower = new BookFollower(
    {
      ask: async () => server(),
      show: (text) => shown.push(text),
      forget: () => shown.push('forgotten'),
      question: () => question,
      isDebounced,
      followsBills,
    },
    given,
  )
  end = follower.follow()
  return follower
}

beforeEach(() => {
  vi.useFakeTimers()
  shown.length = 0
  question = 'december'
  server = () => says('1')
  userStore().saveMatchInfo({ id: 5 })
})
afterEach(() => {
  end()
  vi.useRealTimers()
})

test('it loads at once, again with the connection, and after a failure by itself', async () => {
  follow()
  await settle()
  server = () => silent
  appEventBus().fireEvent(new LiveStreamOpenedEvent())
  await settle()
  server = () => says('2')
  await settle(2000)
  connectivityService().isOnline.value = false
  server = () => silent
  appEventBus().fireEvent(new BillChangeEvent())
  await settle(60_000)
  server = () => says('3')
  connectivityService().isOnline.value = true
  await settle()
  expect(shown).toEqual(['1', '2', '3'])
})

test('what has nothing to do with bills loads only when an answer got lost, which may have been about it', async () => {
  follow(false, false, false)
  await settle()
  server = () => says('2')
  appEventBus().fireEvent(new BillChangeEvent())
  await settle()
  expect(shown).toEqual(['1'])
  appEventBus().fireEvent(new BillChangeEvent({ mayBeAnything: true }))
  await settle()
  expect(shown).toEqual(['1', '2'])
})

test('a refusal is final, and a page that has closed asks no more', async () => {
  const ask = vi.fn(() => new ApiResponse<string>(404, null, ''))
  server = ask
  follow()
  await settle(60_000)
  expect(ask).toHaveBeenCalledOnce()
  const lost = vi.fn(() => silent)
  server = lost
  appEventBus().fireEvent(new LiveStreamOpenedEvent())
  await settle()
  end()
  await settle(60_000)
  expect(lost).toHaveBeenCalledOnce()
})

test('whoever waits for a load hears of it also when the page closes first', async () => {
  const isLoaded = follow(false, true).load()
  end()
  expect(await isLoaded).toBe(false)
})

test('what was kept fills an empty page and never replaces what the server has said', async () => {
  server = () => kept('old')
  follow()
  await settle()
  server = () => says('new')
  await settle(2000)
  server = () => kept('old')
  appEventBus().fireEvent(new LiveStreamOpenedEvent())
  await settle()
  question = 'november'
  appEventBus().fireEvent(new LiveStreamOpenedEvent())
  await settle()
  expect(shown).toEqual(['old', 'new', 'old'])
  end()

  shown.length = 0
  follow(true)
  await settle()
  expect(shown).toEqual([])
})

test('what a newer load has failed to bring is asked for again, also when an older answer comes', async () => {
  let answerFirst = (_: ApiResponse<string>) => {}
  server = () => new Promise((done) => (answerFirst = done))
  follow()
  server = () => silent
  appEventBus().fireEvent(new BillChangeEvent())
  await settle()
  answerFirst(says('before the change'))
  server = () => says('after it')
  await settle(2000)
  expect(shown).toEqual(['before the change', 'after it'])
})

test('a late answer changes nothing: not to an older load, another question or about a former book', async () => {
  const answers: ((text: string) => void)[] = []
  server = () => new Promise((done) => answers.push((text) => done(says(text))))
  const follower = follow()
  void follower.load()
  await settle()
  answers[1]?.('second')
  await settle()
  answers[0]?.('first')
  void follower.load()
  question = 'november'
  await settle()
  answers[2]?.('december')
  await settle()
  expect(shown).toEqual(['second'])

  void follower.load()
  userStore().saveMatchInfo({ id: 6 })
  appEventBus().fireEvent(new MatchStateEvent(true))
  await settle()
  answers[3]?.('former book')
  answers[4]?.('new book')
  await settle()
  expect(shown).toEqual(['second', 'forgotten', 'new book'])
})
