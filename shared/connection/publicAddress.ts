/** Addresses that no server on the internet has: private, special, and those that carriers share out. */
const reservedBlocks = [
  '0.0.0.0/8',
  '10.0.0.0/8',
  '100.64.0.0/10',
  '127.0.0.0/8',
  '169.254.0.0/16',
  '172.16.0.0/12',
  '192.168.0.0/16',
  '224.0.0.0/4',
  '::/127',
  'fc00::/7',
  'fe80::/10',
  'ff00::/8',
].map((block) => {
  const [address = '', length] = block.split('/')
  const bits = bitsOf(address) ?? ''
  return { size: bits.length, prefix: bits.slice(0, Number(length)) }
})

/** False also for what is no IP address at all. */
export function isPublicAddress(text: string): boolean {
  const bits = bitsOf(text)
  return (
    bits !== null &&
    !reservedBlocks.some(({ size, prefix }) => size === bits.length && bits.startsWith(prefix))
  )
}

/** An address as 32 or 128 zeros and ones. */
function bitsOf(text: string): string | null {
  return text.includes(':') ? bitsOfIPv6(text) : bitsOfIPv4(text)
}

function bitsOfIPv4(text: string): string | null {
  const parts = text.split('.')
  const isAddress = parts.length === 4 && parts.every((part) => /^\d{1,3}$/.test(part) && Number(part) < 256)
  return isAddress ? parts.map((part) => Number(part).toString(2).padStart(8, '0')).join('') : null
}

function bitsOfIPv6(text: string): string | null {
  const groups = (part: string | undefined) => (part ? part.split(':') : [])
  const [before, after, ...rest] = text.split('::')
  const [start, end] = [groups(before), groups(after)]
  const missing = 8 - start.length - end.length
  if (rest.length > 0 || (after === undefined ? missing !== 0 : missing < 1)) return null
  const all = [...start, ...Array<string>(missing).fill('0'), ...end]
  if (!all.every((group) => /^[0-9a-f]{1,4}$/i.test(group))) return null
  return all.map((group) => Number.parseInt(group, 16).toString(2).padStart(16, '0')).join('')
}
