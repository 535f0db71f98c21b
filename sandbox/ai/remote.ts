import type { Script } from './script';

export const AI_PATH = '/v1';
export const LEVERS_PATH = '/levers/';

type Levers = Script['levers'];

export type AiLevers = {
  [Name in keyof Levers]: (...args: Parameters<Levers[Name]>) => Promise<ReturnType<Levers[Name]>>;
};

/** The levers of the AI service at `origin`, for the game's page and for tests alike. */
export function aiLevers(origin: string): AiLevers {
  const lever =
    (name: keyof Levers) =>
    async (...args: unknown[]) => {
      const response = await fetch(origin + AI_PATH + LEVERS_PATH + name, {
        method: 'POST',
        headers: { 'Content-Type': 'application/json' },
        body: JSON.stringify(args.filter((arg) => arg !== undefined)),
      });
      if (!response.ok) throw new Error(`the AI service answered ${name}() with ${response.status}`);
      return (await response.json()).result;
    };
  return {
    next: lever('next'),
    usually: lever('usually'),
    down: lever('down'),
    up: lever('up'),
    release: lever('release'),
    behave: lever('behave'),
    requests: lever('requests'),
    status: lever('status'),
  };
}
