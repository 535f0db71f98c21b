import type { Script } from './script';

export const AI_PATH = '/v1';
export const LEVERS_PATH = '/levers/';

/** Levers that are pulled over HTTP, and so have to be awaited. */
export type Remote<Levers> = {
  [Name in keyof Levers]: Levers[Name] extends (...args: infer Args) => infer Result
    ? (...args: Args) => Promise<Result>
    : never;
};

export type AiLevers = Remote<Script['levers']>;

export function remoteLevers<Levers>(service: string): Remote<Levers> {
  const lever =
    (name: string) =>
    async (...args: unknown[]) => {
      const response = await fetch(service + LEVERS_PATH + name, {
        method: 'POST',
        headers: { 'Content-Type': 'application/json' },
        body: JSON.stringify(args.filter((arg) => arg !== undefined)),
      });
      if (!response.ok) throw new Error(`${service} answered ${name}() with ${response.status}`);
      return (await response.json()).result;
    };
  return new Proxy({} as Remote<Levers>, { get: (_, name) => lever(String(name)) });
}

/** The levers of the AI service at `origin`, for the game's page and for tests alike. */
export const aiLevers = (origin: string): AiLevers => remoteLevers(origin + AI_PATH);
