import { fresh } from '../../core/async';
import { baseUrl, host, type Provider } from './providers';

/** Requests under way, by the host that owes the answer. */
const owed = new Set<{ by: string; leave(): void }>();
let choices = 0;

/**
 * The player has chosen who answers from now on. A request that waits for anybody else counts as failed, and its late
 * answer is dropped. Without an address the choice is not made yet.
 */
export function nowInUse(cfg: Provider): void {
  const chosen = host(baseUrl(cfg));
  if (!chosen) return;
  choices++;
  for (const { by, leave } of owed) if (by !== chosen) leave();
}

/** True until the player makes another choice. */
export const sameChoice = (): (() => boolean) => fresh(() => [choices]);

/** The answer from that address, or null when the player goes over to another provider first. */
export function whileInUse<T>(url: string, answer: Promise<T>): Promise<T | null> {
  return new Promise((settle) => {
    const request = { by: host(url), leave: () => settle(null) };
    owed.add(request);
    answer.then(settle).finally(() => owed.delete(request));
  });
}
