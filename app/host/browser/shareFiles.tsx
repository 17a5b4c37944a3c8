import type { ChannelMethods } from '../bridge'
import { PanelSetting } from '../PanelSetting'
import { readFile } from './files'
import { closeHostPage, openHostPage } from './hostPage'
import { PhonePage } from './PhonePage'
import styles from './PhonePage.module.css'

export const nextFileShareFails = new PanelSetting('nextFileShareFails', false)

async function share({ paths }: { paths: string[] }): Promise<'shared' | 'dismissed'> {
  if (nextFileShareFails.value) {
    nextFileShareFails.value = false
    throw new Error('the share sheet cannot be opened')
  }
  const files = await Promise.all(paths.map(readFile))
  // A browser opens its own sheet only within seconds of a tap.
  const isAllowed = canShare(files) && navigator.userActivation?.isActive
  return isAllowed ? shareInBrowser(files) : shareOnPage(files)
}

const canShare = (files: File[]) => navigator.canShare?.({ files }) ?? false

async function shareInBrowser(files: File[]): Promise<'shared' | 'dismissed'> {
  try {
    await navigator.share({ files })
    return 'shared'
  } catch (error) {
    if (error instanceof DOMException && error.name === 'AbortError') return 'dismissed'
    throw error
  }
}

/** Where the browser has no sheet for files, each is a download. */
async function shareOnPage(files: File[]): Promise<'shared' | 'dismissed'> {
  let outcome: Promise<'shared' | 'dismissed'> = Promise.resolve('dismissed')
  const choose = (chosen: typeof outcome) => {
    outcome = chosen
    // The browser still reads the link that was tapped.
    setTimeout(closeHostPage)
  }
  const links = files.map((file) => ({ name: file.name, address: URL.createObjectURL(file) }))
  await openHostPage(
    <PhonePage label="分享文件" title="分享文件">
      <div className={styles.card}>
        {links.map(({ name, address }) => (
          <a key={address} href={address} download={name} onClick={() => choose(Promise.resolve('shared'))}>
            下载 {name}
          </a>
        ))}
        {canShare(files) && (
          <button type="button" className={styles.choice} onClick={() => choose(shareInBrowser(files))}>
            发送给其他应用
          </button>
        )}
      </div>
      <p>这里模拟手机的分享面板。</p>
    </PhonePage>,
  )
  // A download is read in the browser's own time.
  setTimeout(() => {
    for (const { address } of links) URL.revokeObjectURL(address)
  }, 60_000)
  return outcome
}

export const fileShareChannel: ChannelMethods = { share }
