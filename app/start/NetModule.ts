import { manifestValue } from '../core/manifest'
import { PackageModule } from '../core/serviceRegistry'
import { cleanStaleHttpCache } from '../net/httpCache'
import { defaultNetInterceptors } from '../net/interceptors'
import { netClientManager } from '../net/NetClientManager'
import { xhrTransport } from '../net/xhrTransport'

/** Sets up the client of the bookkeeping server; every other client is set up like it. */
export class NetModule extends PackageModule {
  override firstStartHook(): void {
    netClientManager().initNetClient({
      baseUrl: manifestValue('api/url'),
      interceptors: defaultNetInterceptors(),
      timeouts: { send: 15_000, receive: 30_000 },
      transport: xhrTransport,
    })
    void cleanStaleHttpCache()
  }
}
