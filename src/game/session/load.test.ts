/*
 * Starts the app against a simulated game and checks what a change of save does to the session,
 * the panel, the open screens and the record that is written. A test usually lets the app settle,
 * changes the game through `host.sandbox`, gives the timers time to notice and then looks at the
 * result. Several tests act in the gap between a load and the moment the game names a Zoi, while
 * `session.ownerDoubted` is true.
 */
import { expect, it, vi } from 'vitest';
import { CAST, MINA, pass, SORA, startHost, tap, until } from '../../../tests/support/node';
import type { SimulatedGame } from '../../../tests/support/node/simulated-game';

it('closes the app when the same id is a child in the save that was loaded', async () => {
  const host = await startHost({ before: ({ sandbox }) => sandbox.play(CAST.teen) });
  await host.openApp();
  host.sandbox.loadSave('holt');
  // The id stays the same, so no swap is made. The closing comes from the second meeting, which
  // `checkOwnerNow` runs because the load put the owner in doubt.
  host.sandbox.play(CAST.teen);
  await pass(5000);
  expect(host.sandbox.view().panelStands).toBe(false);
});

it("does not leave the earlier save's name on the Zoi whose card is refused", async () => {
  const host = await startHost();
  host.sandbox.refuse('entity.get_character_info', 'answer', { times: 'always' });
  host.sandbox.loadSave('holt');
  await pass(20_000);
  const { session } = await import('../../core/session');
  // The load made the session forget its names, so this one was read afterwards, and not from the
  // refused command.
  expect([session.ownerName, session.nameCache[MINA]]).toEqual(['Elias Holt', 'Elias Holt']);
});

it('leaves nobody to text or ring while the game names no one, not even with the contacts open', async () => {
  const host = await startHost();
  await host.openApp();
  await tap('.hub2-tile[data-app="list"]');
  host.sandbox.loadSave('holt');
  host.sandbox.play(null);
  await pass(20_000);
  const { session } = await import('../../core/session');
  // With nobody named, `checkOwnerNow` returns before it touches the session. The old id therefore
  // stays, beside the blank name and contacts that `doubtOwner` left.
  expect([session.ownerId, session.ownerName, session.contacts]).toEqual([MINA, 'me', []]);
});

it('knows the day of the save that was loaded before anybody can text there', async () => {
  const host = await startHost();
  // The owner stays in doubt until the new clock is read, so a slow answer keeps that gap open
  // long enough to look into it.
  host.sandbox.delay('environment.get_state', 1000, { times: 'always' });
  host.sandbox.loadSave('holt');
  const { session } = await import('../../core/session');
  await until(() => session.ownerDoubted);
  expect(session.clock.dayNum).toBeNull();
  await until(() => !session.ownerDoubted);
  expect(session.clock.dayNum).toBe(host.sandbox.now().day);
});

it('dates the texts that the phone sends right after a load by that save, in their order', async () => {
  const host = await startHost({ save: 'holt' });
  host.sandbox.delay('environment.get_state', 1000, { times: 'always' });
  host.sandbox.loadSave('park');
  const { session } = await import('../../core/session');
  await until(() => session.ownerDoubted);
  const { threads } = host.globals.HalcyraHost;
  const texts = ['mone', 'mtwo'];
  // Sent while the owner is in doubt and the day is unknown, hence not awaited. The last argument
  // becomes the message's id, by which `sent` finds it.
  for (const id of texts) void threads.send(SORA, id, null, id);
  const sent = () => threads.get(SORA)?.msgs.filter(({ id = '' }) => texts.includes(id)) ?? [];
  await until(() => sent().length === 2);
  const { day } = host.sandbox.now();
  expect(sent()).toMatchObject(texts.map((id) => ({ id, day })));
});

it('drops a text that the phone sent right after a load for somebody who is not played there', async () => {
  const host = await startHost();
  host.sandbox.loadSave('holt');
  host.sandbox.play(CAST.spouse);
  const { session } = await import('../../core/session');
  await until(() => session.ownerDoubted);
  void host.globals.HalcyraHost.threads.send(SORA, 'Lunch?');
  await pass(10_000);
  // Searching the whole record as text finds the message under whichever pair it might have been
  // filed.
  expect(JSON.stringify(host.sandbox.savedState())).not.toContain('Lunch?');
});

/** A host that does not say whether the save has been read, and writes whatever the record holds. */
function mute({ wf }: Pick<SimulatedGame, 'wf'>): string[] {
  const written: string[] = [];
  delete wf.stateReady;
  // Turned into text at the moment of writing, because the record is a live object that later
  // changes would alter.
  wf.save = () => void written.push(JSON.stringify(wf.state));
  return written;
}

it('writes nothing into a save whose data comes long after the page', async () => {
  let written: string[] = [];
  const host = await startHost({
    dataLater: true,
    runMs: 55_000,
    before(game) {
      written = mute(game);
      game.sandbox.play(null);
    },
  });
  const { people, threads } = host.globals.HalcyraHost;
  const { phoneSnapshot } = await import('../api/snapshot');
  /** What the phone's texts are sent for. */
  const saveTold = () => phoneSnapshot().session.saveId;
  host.sandbox.play(CAST.played);
  // The page has run for some 65 seconds by now, but `DATA_LATE_MS` counts from the first named
  // Zoi, so the record may not be taken as empty yet.
  await pass(10_000);
  expect([saveTold(), people.played(), written]).toEqual(['', '', []]);
  host.deliverState();
  await pass(3000);
  threads.send(SORA, 'Lunch?');
  expect(written.at(-1)).toContain('Lunch?');

  // The next load has begun, and the record is still the last one's.
  host.game.loadSeq++;
  // The timer that `takeOwner` set runs out during this wait (10 + 3 + 60 seconds against 60),
  // while a load is under way. It must not open the old record for writing.
  await pass(60_000);
  const writes = written.length;
  threads.clear([]);
  expect([saveTold(), written.length]).toEqual(['', writes]);
});

// A delivery announces itself, so 3 seconds do. The other two cases run for 65, past the 60
// seconds after which `takeOwner` has the empty record taken.
it.each<[string, number, (host: SimulatedGame) => unknown]>([
  ['before the page', 65_000, ({ game }) => Object.assign(game.view, { hasState: true })],
  ['while the page loads', 3000, ({ deliverState }) => deliverState()],
  ['without any load', 65_000, () => {}],
])('writes into a new save whose empty record was there %s', async (_, runMs, handOver) => {
  const host = await startHost({
    state: {},
    dataLater: true,
    runMs,
    before(game) {
      handOver(game);
      mute(game);
    },
  });
  expect(host.globals.HalcyraHost.people.played()).not.toBe('');
});

it("sees a swap with the panel shut after the computer's clock was set back", async () => {
  const host = await startHost();
  await pass(5000);
  // With the panel shut, a check waits until 2 seconds have passed since the last. A plain
  // difference of times would now be about minus 3,600,000 ms and hold it back for an hour.
  vi.setSystemTime(Date.now() - 3_600_000);
  host.sandbox.play(CAST.spouse);
  await pass(5000);
  const { session } = await import('../../core/session');
  expect(session.ownerId).toBe(String(CAST.spouse));
});

it("still steps aside for the game's screens after a look was lost in a load", async () => {
  const host = await startHost();
  await host.openApp();
  // Longer than the 4 seconds before the load, so a look begun in that time is still unanswered
  // when the load comes.
  host.sandbox.delay('ui.get_blocking', 5000);
  await pass(4000);
  host.sandbox.loadSave('park');
  await pass(10_000);
  host.sandbox.raiseScreen('loading');
  await pass(3000);
  expect(host.sandbox.view().panelStands).toBe(false);
});

// `as const` keeps the second column as literal names, which can then index the imported module
// with its types checked.
it.each([
  ['Block', 'openProfile', '#pf-act-block'],
  ['Forget everything', 'openMemory', '#mp-forget'],
] as const)(
  'does to nobody of the save that was loaded what "%s" had asked about before',
  async (_, open, button) => {
    const host = await startHost({ settings: { tourSeen: true, editFeelings: true } });
    await host.openApp();
    const { memory, threads } = host.globals.HalcyraHost;
    const [block, forget] = [vi.spyOn(threads, 'block'), vi.spyOn(memory, 'forget')];
    (await import('../../screens/open-profile'))[open](SORA);
    await pass(500);
    await tap(button);
    host.sandbox.loadSave('park');
    await pass(5000);
    await tap('#cf-yes');
    // Both lists are joined, so one check serves either button and also catches the wrong action
    // being called.
    expect([...block.mock.calls, ...forget.mock.calls]).toEqual([]);
  },
);
