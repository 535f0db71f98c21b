import { type Hosts, supply, want } from './wiring';

export type Port<T> = Readonly<T> & { join(functions: T): void };

/**
 * The few functions that a module needs from a higher one, which it may not import. In `hosts` the higher module
 * joins the port; elsewhere, and until then, each function gives its "nothing there" answer.
 */
export function port<T extends object>(name: string, hosts: Hosts, nothingThere: T): Port<T> {
  want(`port: ${name}`, hosts);
  const current = {
    ...nothingThere,
    join(functions: T): void {
      supply(`port: ${name}`);
      Object.assign(current, functions);
    },
  };
  return current;
}
