import { beforeEach, vi } from 'vitest'
import { ManifestRegistration } from './manifest'
import { AppRouter, setAppRouter } from './router'
import { emptyServiceRegistry, registerService } from './serviceRegistry'
import { forgetSingles } from './single'

/** ms that a test waits for what comes by itself: a busy machine may stand still for seconds. */
const patience = 30_000
const { waitFor, waitUntil } = vi
vi.waitFor = (callback, options = patience) => waitFor(callback, options)
vi.waitUntil = (callback, options = patience) => waitUntil(callback, options)

type Entries = Record<string, string>

/** The browser's storage, for tests that run without a browser. */
const storageMethods = {
  getItem(this: Entries, key: string) {
    return Object.hasOwn(this, key) ? this[key] : null
  },
  setItem(this: Entries, key: string, value: string) {
    this[key] = value
  },
  removeItem(this: Entries, key: string) {
    delete this[key]
  },
}

beforeEach(() => {
  Object.defineProperty(globalThis, 'localStorage', {
    value: Object.create(storageMethods),
    configurable: true,
  })
  forgetSingles()
  emptyServiceRegistry()
  registerService(ManifestRegistration, () => new ManifestRegistration())
  setAppRouter(emptyRouter())
})

/** Takes every location; nothing opens. */
function emptyRouter(): AppRouter {
  return new AppRouter({
    loadPage: () => Promise.reject(new Error('no pages in this test')),
    redirect: () => null,
    onLoadFailed: () => {},
  })
}
