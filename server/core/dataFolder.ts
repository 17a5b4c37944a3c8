import { chmodSync, mkdirSync, renameSync, writeFileSync } from 'node:fs'

/** The folder is there and only the account that runs the server looks inside, also where it was open before. */
export function openDataFolder(folder: string): void {
  mkdirSync(folder, { recursive: true, mode: 0o700 })
  chmodSync(folder, 0o700)
}

/** Killed on the way, it leaves no half file that a later start would trip over. */
export function writeWhole(file: string, text: string): void {
  const arriving = `${file}.new`
  writeFileSync(arriving, text, { mode: 0o600, flush: true })
  renameSync(arriving, file)
}
