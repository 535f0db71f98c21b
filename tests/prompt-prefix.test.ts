/*
 * Plays three turns of one chat and compares each reply request with the one before it, so that a
 * change to anything already sent shows up.
 */
import { expect, it } from 'vitest';
import { sitDown } from './support/player';

const TURNS = [
  ['How was work?', 'busy morning'],
  ['Is it going to rain?', 'not a cloud'],
  ['Have you seen Felix?', 'he left early'],
] as const;

it('sends the system message and all older texts byte for byte as in the turn before', async () => {
  const { game, player } = await sitDown();
  await player.openApp();
  await player.openChat('Sora Lindqvist');
  for (const [words, answer] of TURNS) {
    await game.ai.next({ texts: [answer] });
    await player.say(words);
    await player.waitForAnswer();
  }

  const requests = (await game.ai.requests('reply')).map(({ messages }) => messages);
  expect(requests).toHaveLength(TURNS.length);
  for (const [turn, next] of requests.slice(1).entries()) {
    // `turn` counts from 0 while `next` starts at the second request, so `requests[turn]` is the
    // one just before. Its last message may differ and is left out.
    const settled = requests[turn]?.slice(0, -1) ?? [];
    expect(settled[0]?.role).toBe('system');
    expect(next.slice(0, settled.length)).toEqual(settled);
  }
});
