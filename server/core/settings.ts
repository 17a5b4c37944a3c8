import { fileURLToPath } from 'node:url'

const { POCKET_PORT = '5180', POCKET_DATA, POCKET_DEBUG = '1' } = process.env

/** Set by the environment; the README names them. */
export const settings = {
  port: Number(POCKET_PORT),
  dataFolder: POCKET_DATA ?? fileURLToPath(new URL('../../data', import.meta.url)),
  /** A developer's machine: sign-in codes show on the phone and in this server's output. */
  debug: POCKET_DEBUG !== '0',
}
