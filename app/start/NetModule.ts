import { manifestValue } from '../core/manifest'
import { PackageModule } from '../core/serviceRegistry'
import { createHttpCacheOptions } from '../net/httpCache'
import { defaultNetInterceptors } from '../net/interceptors'
import { netClientManager } from '../net/NetClientManager'
import { netConfigBuilder } from '../net/NetConfigBuilder'

/** Sets up the client of the bookkeeping server; every other client is set up like it. */
export class NetModule extends PackageModule {
  override firstStartHook(): void {
    const config = netConfigBuilder()
      .setNetBaseUrl(manifestValue('api/url'))
      .addNetInterceptors(defaultNetInterceptors())
    netClientManager().initNetClient(config.build())
    void createHttpCacheOptions()
  }
}
