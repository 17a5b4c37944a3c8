import { plainFetch } from '../network'

/** The part of the server that plays outside companies. Only a developer's server has one. */
export async function askStandIn<Data>(path: string, body: object): Promise<Data> {
  const headers = { 'Content-Type': 'application/json' }
  const init = { method: 'POST', headers, body: JSON.stringify(body) }
  const { code, data, msg } = await (await plainFetch(`/stand-in/${path}`, init)).json()
  if (code !== 200) throw new Error(msg)
  return data
}
