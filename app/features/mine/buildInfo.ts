import { isJsonObject, readJsonMap, readJsonString } from '../../../shared/json'

/** What the app was built from. */
export interface BuildInfo {
  commit: string
  /** By name: the tools, then the packages. */
  versions: [name: string, version: string][]
}

export const unknownBuild: BuildInfo = { commit: '加载失败', versions: [] }

/** The build writes this file; an app that runs from its sources has none. */
export async function loadBuildInfo(): Promise<BuildInfo> {
  try {
    const json: unknown = await (await fetch('/commit.json')).json()
    if (!isJsonObject(json)) return unknownBuild
    const lock = readJsonMap(json, 'package_lock')
    const versions = { ...readJsonMap(lock, 'sdks'), ...readJsonMap(lock, 'packages') }
    return {
      commit: readJsonString(json, 'gitLog'),
      versions: Object.entries(versions).map(([name, version]) => [name, String(version)]),
    }
  } catch {
    return unknownBuild
  }
}
