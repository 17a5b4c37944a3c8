/** A part of the app that starts its work after privacy consent, in two passes over all of them. */
export class PackageModule {
  /** Waited for, before the first hook of any module. */
  async prepare(): Promise<void> {}
  /** The start hooks run one after another; what they begin goes on by itself. */
  firstStartHook(): void {}
  secondStartHook(): void {}
}

// biome-ignore lint/suspicious/noExplicitAny: a class with any constructor
type ServiceType<Service> = abstract new (...args: any[]) => Service
type Entry = { type: ServiceType<unknown>; name: string; get: () => unknown }

let registry: Entry[] = []

/** A lazy single instance, made at its first lookup. */
export function registerService<Service>(type: ServiceType<Service>, make: () => Service, name = ''): void {
  if (registry.some((entry) => entry.type === type && entry.name === name)) {
    throw new Error(`${type.name} "${name}" is registered already`)
  }
  let made: { service: Service } | null = null
  const get = () => {
    made ??= { service: make() }
    return made.service
  }
  registry.push({ type, name, get })
}

export function lookupServiceOrNull<Service>(type: ServiceType<Service>, name = ''): Service | null {
  const entry = registry.find((one) => one.type === type && one.name === name)
  return entry ? (entry.get() as Service) : null
}

export function lookupService<Service>(type: ServiceType<Service>, name = ''): Service {
  const service = lookupServiceOrNull(type, name)
  if (service === null) throw new Error(`${type.name} "${name}" is not registered`)
  return service
}

/** In the order of their registration. */
export function getAllModules(): PackageModule[] {
  const modules = registry.filter((entry) => entry.type === PackageModule)
  if (modules.length === 0) throw new Error('no module is registered')
  return modules.map((entry) => entry.get() as PackageModule)
}

/** For tests. */
export function emptyServiceRegistry(): void {
  registry = []
}
