import type { Brain } from './brain';

/**
 * The page's named global objects: the brain's, and the product's own public interface. A module that
 * publishes one adds its type here with `declare module`, beside its `publish` call.
 */
export interface Services extends Brain {
  /** Set by the phone app's boot module before anything else loads. */
  HalcyraRemote: boolean;
}

/** Any of them may be missing in a host or arrive late, so look a service up when you call it. */
export const services = globalThis as Partial<Services>;

export function publish<Name extends keyof Services>(name: Name, service: Services[Name]): void {
  services[name] = service;
}
