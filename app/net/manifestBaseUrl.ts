import { manifestValue, readManifestValueOrNull } from '../core/manifest'

/** The address of a section of the manifest; that of the bookkeeping server when the section has none. */
export function manifestBaseUrl(bizType = ''): string {
  const section = bizType || 'api'
  try {
    return readManifestValueOrNull('', `${section}/url`) ?? manifestValue('api/url')
  } catch {
    throw new Error(`请检查, Manifest 文件,${section}节点下是否配置 url 了？`)
  }
}
