import type { Brain } from './brain';
import { guardedModule } from './brain/guard';

/**
 * The page's named global objects: the brain's, and the product's own public interface. A module that
 * publishes one adds its type here with `declare module`, beside its `publish` call.
 */
export interface Services extends Brain {
  /** Set by the phone app's boot module before anything else loads. */
  HalcyraRemote: boolean;
}

const published = new Set<PropertyKey>();

/**
 * Any of them may be missing in a host or arrive late, so look a service up when you call it. What a member of
 * the brain's modules gives is missing too whenever that member fails.
 */
export const services: Partial<Services> = new Proxy<Partial<Services>>(
  {},
  {
    get(_, name) {
      const service = Reflect.get(globalThis, name);
      return published.has(name) ? service : guardedModule(name, service);
    },
    set: (_, name, service) => Reflect.set(globalThis, name, service) && Boolean(published.add(name)),
  },
);

export function publish<Name extends keyof Services>(name: Name, service: Services[Name]): void {
  services[name] = service;
}
