/*
 * Checks the order of steps in `checkOwner` and what may interrupt them, with the contacts mocked.
 * `playingMina` makes Mina the owner and records later steps in `happened` as a name and the
 * owner's id at that moment, so one list proves both the order and whose data a step worked on. In
 * those lists 101 is Mina, 102 the spouse and 103 the best friend. Time is moved by hand, since
 * the lock takes 240 ms to cover.
 */
import { expect, it, vi } from 'vitest';
import { CAST, gameAlone, JUN, MINA, slowly } from '../../../tests/support/node';

// Vitest lifts this above the imports, so `./owner` gets the mocked contacts as well.
vi.mock('../town/contacts');

async function playingMina() {
  const game = gameAlone();
  const { checkOwner, installOwner } = await import('./owner');
  const contacts = await import('../town/contacts');
  const { ownerChange, saveLoaded } = await import('../../core/lifecycle');
  const { session } = await import('../../core/session');
  const { view } = await import('../../core/view');
  const happened: string[] = [];
  const note = (what: string) => () => void happened.push(`${what} ${session.ownerId}`);
  installOwner();
  vi.mocked(contacts.refreshContacts).mockImplementation(async () => note('contacts')());
  // Without `locked` this gives false instead of a promise, so `meet` goes on without waiting and
  // no lock is recorded.
  ownerChange.on('raise the lock', ({ locked }) => locked && slowly(240, 0).then(note('lock')));
  ownerChange.on('save the card edits', note('edits'));
  ownerChange.on('fold the legacy threads', note('fold'));
  ownerChange.on('say ready', note('ready'));
  await checkOwner();
  // Drops the steps of Mina's own arrival. The panel is opened after them, so that the next swap
  // is a locked one.
  happened.length = 0;
  view.panelOpen = true;
  const loadSave = (real = true) => {
    // With `real` false the handlers run without a new load in the game, as at a household switch.
    if (real) game.sandbox.loadSave('park');
    saveLoaded.run({ state: {}, real });
  };
  return { game, play: game.sandbox.play, checkOwner, contacts, session, view, happened, loadSave };
}

it('changes nothing until the lock covers, saves edits for the old Zoi, and swaps once', async () => {
  const { play, checkOwner, happened } = await playingMina();
  play(CAST.spouse);
  // The second call finds a check running and returns false at once.
  const checks = Promise.all([checkOwner(), checkOwner()]);
  await vi.advanceTimersByTimeAsync(240);
  expect(await checks).toEqual([true, false]);
  expect(happened).toEqual(['lock 101', 'edits 101', 'fold 102', 'contacts 102', 'ready 102']);
});

it('keeps the owner when the game names nobody', async () => {
  const { play, checkOwner, session } = await playingMina();
  play(null);
  expect([await checkOwner(), session.ownerId]).toEqual([false, MINA]);
});

it('says ready although the contacts could not be read', async () => {
  const { play, checkOwner, contacts, happened } = await playingMina();
  vi.mocked(contacts.refreshContacts).mockImplementation(() => Promise.reject(new Error('no')));
  play(CAST.spouse);
  const check = checkOwner();
  await vi.advanceTimersByTimeAsync(240);
  // The failed read is thrown again after "say ready" has run, and `checkOwner` turns it into
  // false.
  expect([await check, happened.pop()]).toEqual([false, 'ready 102']);
});

it('meets the same id anew after a load, once and without a swap', async () => {
  const { checkOwner, loadSave, happened } = await playingMina();
  loadSave();
  expect([await checkOwner(), await checkOwner()]).toEqual([false, false]);
  // No "edits", which is no step of a second meeting. The second check finds the doubt gone and
  // does nothing.
  expect(happened).toEqual(['fold 101', 'contacts 101', 'ready 101']);
});

it.each([
  ['swap', ['edits 102', 'fold 103', 'contacts 103', 'ready 103']],
  ['load', ['fold 102', 'contacts 102', 'ready 102']],
])(
  'sees a %s while the contacts are read, and takes no further step for the one before',
  async (what, steps) => {
    const { play, checkOwner, contacts, view, happened, loadSave } = await playingMina();
    view.panelOpen = false;
    vi.mocked(contacts.refreshContacts).mockImplementationOnce(() => slowly(60_000, undefined));
    play(CAST.spouse);
    const overtaken = checkOwner();
    // Lets the check run up to the hanging read, where `meet` has already made room for the next
    // check.
    await vi.advanceTimersByTimeAsync(0);
    happened.length = 0;
    if (what === 'swap') play(CAST.bestFriend);
    else loadSave();
    await checkOwner();
    await vi.advanceTimersByTimeAsync(60_000);
    await overtaken;
    // Had the overtaken check gone on after its 60 seconds, a second "ready" would stand here.
    expect(happened).toEqual(steps);
  },
);

it("does not fold a save's threads into a Zoi who was named before it loaded", async () => {
  const { play, checkOwner, loadSave, happened } = await playingMina();
  play(CAST.spouse);
  void checkOwner();
  await vi.advanceTimersByTimeAsync(100);
  play(CAST.bestFriend);
  loadSave();
  // The lock is up at 240 ms, but `meet` then sees the new load and stops before the spouse
  // becomes the owner.
  await vi.advanceTimersByTimeAsync(200);
  void checkOwner();
  await vi.advanceTimersByTimeAsync(240);
  expect(happened.filter((step) => step.startsWith('fold'))).toEqual(['fold 103']);
});

it('folds at a household switch, unless the owner is still the previous save’s', async () => {
  const { loadSave, happened } = await playingMina();
  loadSave(false);
  loadSave();
  loadSave(false);
  // The first call folds. The real load then puts the owner in doubt, which also holds back the
  // fold of the third.
  expect(happened).toEqual(['fold 101']);
});

it('keeps a row of the restarted cover going until the contacts are read', async () => {
  const { play, checkOwner, view } = await playingMina();
  const going = new Set(['zoi']);
  const afterEachEnd: string[][] = [];
  vi.stubGlobal('HalcyraBoot', {
    steps: () => [{ kind: 'zoi' }],
    going: (kind: string) => going.has(kind),
    begin: (kind: string) => going.add(kind),
    done: (kind: string) => going.delete(kind) && afterEachEnd.push([...going]),
  });
  Object.assign(view, { panelOpen: false, coverReload: true });
  play(CAST.spouse);
  await checkOwner();
  // "contacts" was already going when "zoi" ended. An empty first entry would mean a moment with
  // no row to hold the cover.
  expect(afterEachEnd).toEqual([['contacts'], []]);
});

it('lets the report file confirm the owner for fifteen seconds, but never swap', async () => {
  const { game, checkOwner, session } = await playingMina();
  const report = { played: MINA };
  vi.stubGlobal('HalcyraLiveFeed', { live: { read: async () => {}, played: () => report.played } });
  const asksAfterCheck = async () => {
    await checkOwner(true);
    return game.sent('entity.get_possessed').length;
  };
  // The one question is from `playingMina`; the report file answered this check.
  expect(await asksAfterCheck()).toBe(1);
  await vi.advanceTimersByTimeAsync(15_000);
  expect(await asksAfterCheck()).toBe(2);
  report.played = JUN;
  // A report that names somebody else settles nothing: the game is asked a third time, and its
  // answer keeps Mina.
  expect([await asksAfterCheck(), session.ownerId]).toEqual([3, MINA]);
});

it('sees a swap although the report file is never read to its end', async () => {
  const { play, checkOwner, session } = await playingMina();
  vi.stubGlobal('HalcyraLiveFeed', { live: { read: () => new Promise(() => {}), played: () => MINA } });
  play(CAST.spouse);
  void checkOwner(true);
  // Has to hold both the limit on waiting for the file and the 240 ms of the lock.
  await vi.advanceTimersByTimeAsync(3000);
  expect(session.ownerId).toBe(JUN);
});
