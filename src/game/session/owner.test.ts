import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { scriptedGame, slowly } from '../../../tests/support/scripted-game';

vi.mock('../town/contacts');

async function playing(first: number) {
  const played = { id: first };
  const game = scriptedGame({ 'entity.get_possessed': () => ({ entity_id: played.id }) });
  const { checkOwner, installOwner } = await import('./owner');
  const contacts = await import('../town/contacts');
  const { ownerChange, saveLoaded } = await import('../../core/lifecycle');
  const { session } = await import('../../core/session');
  const { view } = await import('../../core/view');
  const happened: string[] = [];
  const note = (what: string) => () => void happened.push(`${what} ${session.ownerId}`);
  installOwner();
  vi.mocked(contacts.refreshContacts).mockImplementation(async () => note('contacts')());
  ownerChange.on('raise the lock', ({ locked }) => locked && slowly(240, 0).then(note('lock')));
  ownerChange.on('save the card edits', note('edits'));
  ownerChange.on('fold the legacy threads', note('fold'));
  ownerChange.on('say ready', note('ready'));
  await checkOwner();
  happened.length = 0;
  view.panelOpen = true;
  const loadSave = (real = true) => {
    if (real) game.load++;
    saveLoaded.run({ state: {}, real });
  };
  return { game, played, checkOwner, contacts, session, view, happened, loadSave };
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers().unstubAllGlobals());

it('changes nothing until the lock covers, saves edits for the old Zoi, and swaps once', async () => {
  const { played, checkOwner, happened } = await playing(1);
  played.id = 2;
  const checks = Promise.all([checkOwner(), checkOwner()]);
  await vi.advanceTimersByTimeAsync(240);
  expect(await checks).toEqual([true, false]);
  expect(happened).toEqual(['lock 1', 'edits 1', 'fold 2', 'contacts 2', 'ready 2']);
});

it('keeps the owner when the game names nobody', async () => {
  const { played, checkOwner, session } = await playing(1);
  played.id = -1;
  expect([await checkOwner(), session.ownerId]).toEqual([false, '1']);
});

it('says ready although the contacts could not be read', async () => {
  const { played, checkOwner, contacts, happened } = await playing(1);
  vi.mocked(contacts.refreshContacts).mockImplementation(() => Promise.reject(new Error('no')));
  played.id = 2;
  const check = checkOwner();
  await vi.advanceTimersByTimeAsync(240);
  expect([await check, happened.pop()]).toEqual([false, 'ready 2']);
});

it('meets the same id anew after a load, once and without a swap', async () => {
  const { checkOwner, loadSave, happened } = await playing(1);
  loadSave();
  expect([await checkOwner(), await checkOwner()]).toEqual([false, false]);
  expect(happened).toEqual(['fold 1', 'contacts 1']);
});

it("does not fold a save's threads into a Zoi who was named before it loaded", async () => {
  const { played, checkOwner, loadSave, happened } = await playing(1);
  played.id = 2;
  void checkOwner();
  await vi.advanceTimersByTimeAsync(100);
  played.id = 3;
  loadSave();
  await vi.advanceTimersByTimeAsync(200);
  void checkOwner();
  await vi.advanceTimersByTimeAsync(240);
  expect(happened.filter((step) => step.startsWith('fold'))).toEqual(['fold 3']);
});

it('folds at a household switch, unless the owner is still the previous save’s', async () => {
  const { loadSave, happened } = await playing(1);
  loadSave(false);
  loadSave();
  loadSave(false);
  expect(happened).toEqual(['fold 1']);
});

it('keeps a row of the restarted cover going until the contacts are read', async () => {
  const { played, checkOwner, view } = await playing(1);
  const going = new Set(['zoi']);
  const afterEachEnd: string[][] = [];
  vi.stubGlobal('HalcyraBoot', {
    steps: () => [{ kind: 'zoi' }],
    going: (kind: string) => going.has(kind),
    begin: (kind: string) => going.add(kind),
    done: (kind: string) => going.delete(kind) && afterEachEnd.push([...going]),
  });
  Object.assign(view, { panelOpen: false, coverReload: true });
  played.id = 2;
  await checkOwner();
  expect(afterEachEnd).toEqual([['contacts'], []]);
});

it('lets the report file confirm the owner for fifteen seconds, but never swap', async () => {
  const { game, checkOwner, session } = await playing(1);
  const report = { played: '1' };
  vi.stubGlobal('HalcyraLiveFeed', { live: { read: async () => {}, played: () => report.played } });
  const asksAfterCheck = async () => {
    await checkOwner(true);
    return game.sent('entity.get_possessed').length;
  };
  expect(await asksAfterCheck()).toBe(1);
  await vi.advanceTimersByTimeAsync(15_000);
  expect(await asksAfterCheck()).toBe(2);
  report.played = '2';
  expect([await asksAfterCheck(), session.ownerId]).toEqual([3, '1']);
});
