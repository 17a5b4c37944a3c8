import { completer } from '../core/completer'
import { getStoreValue } from '../core/StoreBox'
import { single } from '../core/single'
import { deviceInfoBox } from '../core/stores'

/** The ids by which advertisers know this phone. */
export class DeviceIds {
  constructor(
    readonly oaid: string,
    readonly aaid: string,
    readonly vaid: string,
  ) {}

  toString(): string {
    return `{oaid: ${this.oaid}, aaid: ${this.aaid}, vaid: ${this.vaid}}`
  }
}

const longestWaitForIds = 5000

const fact = (key: string) => getStoreValue('', key, deviceInfoBox())

/** Hands out the ids of the phone. Whoever asks too early waits for them. */
export class DeviceIdService {
  private readonly info = completer<true>()
  private readonly ids = completer()

  /** The facts of the phone are there. Its advertising ids follow, or never come: nobody waits for ever. */
  deviceInfoIsReady(): void {
    this.info.complete(true)
    setTimeout(this.ids.complete, longestWaitForIds)
  }

  idsAreReady(): void {
    this.ids.complete()
  }

  waitDeviceInfoReady(): Promise<true> {
    return this.info.promise
  }

  async getDeviceIds(): Promise<DeviceIds> {
    await this.ids.promise
    return new DeviceIds(fact('oaid'), fact('aaid') || fact('adid'), fact('vaid'))
  }

  async getOaid(): Promise<string> {
    return (await this.getDeviceIds()).oaid
  }

  async getAaid(): Promise<string> {
    return (await this.getDeviceIds()).aaid
  }
}

export const deviceIdService = single(() => new DeviceIdService())
