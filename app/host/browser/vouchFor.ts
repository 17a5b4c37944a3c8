import { plainFetch } from './plainFetch'

/** Somebody whom an outside company knows. */
export interface OutsidePerson {
  company: 'wechat' | 'qq' | 'apple' | 'carrier'
  subject: string
  nickname?: string
}

/** The one-time code by which the server recognises the person. Only a developer's server gives one. */
export async function vouchFor(person: OutsidePerson): Promise<string> {
  const headers = { 'Content-Type': 'application/json' }
  const reply = await plainFetch('/stand-in/vouch', { method: 'POST', headers, body: JSON.stringify(person) })
  const { code, data, msg } = await reply.json()
  if (code !== 200) throw new Error(msg)
  return data
}
