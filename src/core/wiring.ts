/**
 * The list of everything that one module asks for and another supplies: steps, timers, ports, screens and the
 * door's groups. It makes a wrong wire loud: supplying one twice throws, and a test asks what nobody supplied.
 */

export type HostName = 'game' | 'phone';
/** "developer" is the game in a developer copy. */
export type Hosts = HostName | 'both' | 'developer';

const INCLUDES: Record<HostName | 'developer', Hosts[]> = {
  game: ['both', 'game'],
  phone: ['both', 'phone'],
  developer: ['both', 'game', 'developer'],
};

const wanted = new Map<string, Hosts>();
const supplied = new Set<string>();

export function want(name: string, hosts: Hosts): void {
  wanted.set(name, hosts);
}

export function supply(name: string): void {
  if (supplied.has(name)) throw new Error(`${name} is registered twice`);
  supplied.add(name);
}

export const unsupplied = (host: HostName | 'developer'): string[] =>
  [...wanted]
    .filter(([name, hosts]) => INCLUDES[host].includes(hosts) && !supplied.has(name))
    .map(([name]) => name);
