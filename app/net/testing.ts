import { vi } from 'vitest'
import { setBuildSettings } from '../core/manifest'
import { host } from '../host/bridge'
import type { HttpRequest } from './HttpClient'
import { netClientManager } from './NetClientManager'
import type { TransferResult } from './upload/Uploader'
import { initUploader } from './uploadFile'

type Answer = unknown | ((request: HttpRequest) => unknown)

/**
 * Plays the server for a view model: answers by "METHOD /path" with the data of a success, or with a whole
 * {code, data, msg}, which may be one that was kept. Gives the calls that were made.
 */
export function answerCalls(answers: Record<string, Answer>): HttpRequest[] {
  const calls: HttpRequest[] = []
  setBuildSettings({ origin: 'http://pocket.test', debug: true })
  netClientManager().initNetClient({
    baseUrl: 'http://pocket.test',
    interceptors: [],
    timeouts: { connect: 0, send: 0, receive: 0 },
    async transport(request) {
      calls.push(request)
      const answer = answers[`${request.method} ${request.path}`]
      const data = await (typeof answer === 'function' ? answer(request) : answer)
      const isWhole = typeof data === 'object' && data !== null && 'code' in data
      const body = isWhole ? data : { code: data === undefined ? 404 : 200, data: data ?? null, msg: '' }
      const isKept = isWhole && 'isKept' in data
      return { request, status: 200, statusText: '', headers: {}, data: body, isKept }
    },
  })
  return calls
}

/** Plays the storage: each file arrives, under its own name. Gives the transfers; the next one can be told to fail. */
export function answerUploads() {
  const upload = vi.fn(
    ({ file }: { file: File }): TransferResult => ({
      stored: { accessUrl: `http://bucket.test/${file.name}`, eTag: '1' },
    }),
  )
  host.provide('cos_sdk', { register: () => {}, upload })
  initUploader({
    biz: 'abc',
    bucket: 'fenmo',
    region: 'here',
    accessBase: 'http://files.test',
    uploadHost: 'anna.test',
    userId: () => '42',
    credentials: () => Promise.reject(new Error('not asked for')),
  })
  return upload
}

/** The browser's caches, as far as they are used. */
export function memoryCaches() {
  const stores = new Map<string, Map<string, Response>>()
  const withoutQuery = (url: string) => url.split('?')[0]
  return {
    async open(name: string) {
      const entries = stores.get(name) ?? new Map<string, Response>()
      stores.set(name, entries)
      return {
        match: async (url: string) => entries.get(url)?.clone(),
        put: async (url: string, reply: Response) => void entries.set(url, reply),
        async delete(url: string) {
          for (const key of entries.keys()) if (withoutQuery(key) === withoutQuery(url)) entries.delete(key)
        },
      }
    },
    keys: async () => [...stores.keys()],
    delete: async (name: string) => stores.delete(name),
  }
}
