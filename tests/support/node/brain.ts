import type { Brain } from '../../../src/core/brain';
import { slowly } from './time';

/** Members by module. `undefined` in place of either takes it away. */
export type BrainParts = { [Module in keyof Brain]?: Partial<Brain[Module]> };

/** The brain's modules as the product finds them. Those that the sandbox lacks are missing. */
export const brain = globalThis as typeof globalThis & Brain;

/** Lays these members over the brain's own. A module that was not there is added. */
export function changeBrain(parts: BrainParts): void {
  for (const [name, members] of Object.entries(parts))
    Reflect.set(brain, name, members && Object.assign(Reflect.get(brain, name) ?? {}, members));
}

/** Puts these modules, with only the members given, in place of the ones before. */
export function withBrain(parts: BrainParts): void {
  Object.assign(brain, parts);
}

/** From now on the member does its work `ms` after it is called, and answers with a promise. */
export function delayBrain<Module extends keyof Brain>(
  name: Module,
  member: keyof Brain[Module],
  ms: number,
): void {
  const module: object = brain[name];
  const usual = Reflect.get(module, member);
  Reflect.set(module, member, (...args: unknown[]) =>
    slowly(ms, args).then(() => Reflect.apply(usual, module, args)),
  );
}
