import { fresh } from '../../core/async';
import { baseUrl, hasModel, host, isCloud, type Provider } from './providers';

/** Requests under way, by who owes the answer. */
const owed = new Set<{ by: string; leave(): void }>();
let choices = 0;

/** An own provider that hangs may answer at once with another of its models. */
const nameOf = (cfg: Provider): string => `${host(baseUrl(cfg))} ${(!isCloud(cfg) && cfg?.model) || ''}`;

/**
 * The player has chosen who answers from now on. A request that waits for anybody else counts as failed, and its late
 * answer is dropped. Without an address and a model the choice is not made yet.
 */
export function nowInUse(cfg: Provider): void {
  if (!cfg?.url || !hasModel(cfg)) return;
  choices++;
  for (const { by, leave } of owed) if (by !== nameOf(cfg)) leave();
}

/** True until the player makes another choice. */
export const sameChoice = (): (() => boolean) => fresh(() => [choices]);

/** That provider's answer, or null when the player goes over to another provider first. */
export function whileInUse<T>(cfg: Provider, answer: Promise<T>): Promise<T | null> {
  return new Promise((settle) => {
    const request = { by: nameOf(cfg), leave: () => settle(null) };
    owed.add(request);
    answer.then(settle).finally(() => owed.delete(request));
  });
}
