/** Recording fakes for the brain's large modules, which the sandbox leaves out. */
import { expect, vi } from 'vitest';
import { isRecord } from '../../src/core/basics/text';
import { settled } from './node';

/** Calls a hook by name, lets the time pass that it needs, and gives its answer. */
export function driver(hooks: () => unknown) {
  return (name: string, ...given: unknown[]): Promise<unknown> => {
    const record = hooks();
    const hook = isRecord(record) && record[name];
    if (typeof hook !== 'function') throw new Error(`no hook is named ${name}`);
    return settled(hook(...given));
  };
}

/** A module that always makes this instance. `hook` drives the hooks that it was given last. */
export function maker<Instance extends object>(instance: Instance) {
  const create = vi.fn((_hooks: object) => instance);
  const hooks = () => create.mock.lastCall?.[0];
  return { create, instance, hooks, hook: driver(hooks) };
}

export async function expectAnswers(
  hook: ReturnType<typeof driver>,
  cases: [name: string, given: unknown[], answer: unknown][],
): Promise<void> {
  for (const [name, given, answer] of cases)
    expect.soft(await hook(name, ...given), `${name}(${given})`).toEqual(answer);
}
