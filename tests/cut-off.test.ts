/** The phone and the game, cut off from each other again and again while the player goes on. */
import type { Frame } from 'playwright-core';
import { expect, it } from 'vitest';
import { seededRnd } from '../src/chatkit/style/random';
import { sleep } from '../src/core/async';
import type { Services } from '../src/core/services';
import { FELIX, MINA } from './support/cast';
import { gameForTest } from './support/vitest';

/**
 * The longest wait between two steps. The seeded numbers shorten it, so that a cut falls at
 * varying points of a sync.
 */
const PAUSE_MS = 300;

/** Runs in the phone app: a text, a tapback on it and a note, as whoever is played. Gives who that was. */
function write([words, mina, felix]: readonly string[]): string {
  // evaluate sends this function as text, so it sees none of the imports above. That is why both
  // ids come in as arguments.
  const { HalcyraHost: door, HalcyraRemoteHost } = globalThis as unknown as Services;
  const me = HalcyraRemoteHost.state().session.ownerId ?? '';
  const other = String(me === mina ? felix : mina);
  void door.threads.send(other, String(words));
  // The send isn't awaited, so the text must already stand in the thread here, or the tapback
  // would land on an older message.
  door.threads.react(other, door.threads.get(other)?.msgs.at(-1)?.id ?? '', 'love');
  door.memory.setNotes(me, other, String(words));
  // The played character may change between two texts, so the phone itself says under whom the
  // words are to be filed.
  return me;
}

/** What stands in either host: the player's texts as `me`, each with its tapback, and then the note. */
const standing = (app: Frame, me: string, other: string) =>
  app.evaluate(
    ([me = '', other = '']) => {
      const { HalcyraHost: door } = globalThis as unknown as Services;
      const messages = door.threads.get(other)?.msgs ?? [];
      const mine = messages.filter(({ from, k, ai }) => from === me && k === 'text' && !ai);
      // After the texts 1 and 2 this gives '1 love', '2 love' and then '2', since a new note
      // replaces the old one.
      return [...mine.map(({ t, rx }) => `${t} ${rx?.[me]}`), door.memory.notes(me, other)];
    },
    [me, other],
  );

it('agrees on every text, tapback and note in the end, whatever was cut, killed or swapped', async () => {
  // A fixed seed gives the same row of pauses in each run.
  const random = seededRnd('cut off');
  const settings = { playerName: 'Robin', tourSeen: true, textFirst: false };
  const game = await gameForTest({ fakeClock: true, state: {}, settings });
  const phone = await game.companion();
  await phone.app.waitForFunction('HalcyraRemoteHost.state().session.ownerId');

  const written: Record<string, string[]> = { [MINA]: [], [FELIX]: [] };
  let count = 0;
  async function writeOn(): Promise<void> {
    // The count never starts again, so no two texts are alike, and one that was lost or sent twice
    // shows up in the lists.
    for (const words of [`${++count}`, `${++count}`]) {
      written[await phone.app.evaluate(write, [words, MINA, FELIX])]?.push(words);
      await sleep(PAUSE_MS * random());
    }
  }
  // The order matters: Felix is played for the restart and the first reload, and Mina again from
  // the fifth trouble on. Two of the troubles write on while the game is away or the relay is
  // down.
  const troubles = [
    () => phone.relay.cut('phone'),
    () => game.sandbox.play(Number(FELIX)),
    () => phone.restart(),
    () => game.reload(writeOn),
    () => game.sandbox.play(Number(MINA)),
    () => phone.relay.cut('game'),
    () =>
      phone.relay
        .down()
        .then(writeOn)
        .then(() => phone.relay.down(false)),
    () => game.reload(),
  ];
  for (const trouble of troubles) {
    // Texts go out right before the trouble, so that some may still be on their way when it
    // strikes.
    await writeOn();
    await trouble();
    await sleep(PAUSE_MS * random());
  }

  for (const [me, other] of [
    [FELIX, MINA],
    [MINA, FELIX],
  ] as const) {
    await game.sandbox.play(Number(me));
    // The last entry, without ' love', is the note: it holds the words written last as this
    // character.
    const all = [...(written[me] ?? []).map((words) => `${words} love`), written[me]?.at(-1)];
    // Both hosts must reach the same list. The fake clock moves on a second with each look, so
    // that waiting retries get their turn.
    for (const host of [game, phone])
      await expect
        .poll(() => game.clock.runFor(1000).then(() => standing(host.app, me, other)), { interval: 20 })
        .toEqual(all);
  }
});
