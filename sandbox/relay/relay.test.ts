/*
 * Drives the relay through pretend sockets and faked time, from pairing by code to replacing a
 * game. A hello goes in through `arrive`, and the assertions read the last frame of a kind that an
 * end was sent.
 */
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { playEnd } from '../../tests/support/node/sockets';
import { pass } from '../../tests/support/node/time';
import { createRelay } from './relay';

let relay = createRelay();

// A fresh relay for each test, or links and wrong guesses would carry over into the next.
beforeEach(() => {
  relay = createRelay();
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
});

async function arrive(hello: object) {
  const end = playEnd(relay, hello);
  await pass(50);
  return end;
}

/**
 * The phone stays connected, because its code is found through its end and would go with it.
 */
const newCode = async () => (await arrive({ role: 'phone', pair: true })).last('code')?.code;

/**
 * Redeeming a code puts just the game on the link, so a second phone joins here with the secret.
 */
async function linked() {
  const code = await newCode();
  const game = await arrive({ role: 'game', code });
  const secret = game.last('paired')?.secret;
  return { code, secret, game, phone: await arrive({ role: 'phone', secret }) };
}

it('refuses a used code, one that ran out, an unknown secret, and too many guesses', async () => {
  const word = async (hello: object) => (await arrive({ role: 'game', ...hello })).last('error')?.error;
  const [{ code: used }, old] = [await linked(), await newCode()];
  await pass(600_000);
  const words = [await word({ code: used }), await word({ code: old }), await word({ secret: 'guess' })];
  expect(words).toEqual(['bad_code', 'code_expired', 'unpaired']);
  // The used code already counted as one wrong guess, so nine of these reach the limit of ten.
  // Then even a right code is refused.
  for (let guess = 0; guess < 10; guess++) await word({ code: '1' });
  expect(await word({ code: await newCode() })).toBe('rate_limited');
});

it('passes nothing between two links, nor from somebody on none', async () => {
  const [ours, theirs] = [await linked(), await linked()];
  const stranger = await arrive({ role: 'phone', pair: true });
  for (const { say } of [ours.phone, stranger]) say({ t: 'req', id: 'q1', op: 'hello', args: {} });
  await pass(50);
  // The number is one that the relay really gave out, but to the other game, so the answer must be
  // dropped.
  theirs.game.say({ t: 'res', id: ours.game.last('req')?.id, result: 'theirs' });
  theirs.game.say({ t: 'push', msg: 'theirs' });
  await pass(50);
  expect(JSON.stringify([ours.phone.heard, stranger.heard])).not.toContain('theirs');
  expect([theirs.game.last('req'), stranger.last('res')?.error]).toEqual([undefined, 'game_offline']);
});

it('lets the newer game replace the older, and fails what the older still owed', async () => {
  const { game, phone, secret } = await linked();
  phone.say({ t: 'req', id: 'q1', op: 'hello', args: {} });
  await arrive({ role: 'game', secret });
  expect([game.last('error')?.error, phone.last('res')?.error]).toEqual(['replaced', 'game_offline']);
  expect(phone.last('presence')?.game).toBe(true);
});
