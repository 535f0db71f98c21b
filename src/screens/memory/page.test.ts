/*
 * Drives the memory page through its boxes and buttons, then checks the memory store or the words
 * on the page. Most tests start from `openPage`, which seeds one memory and one opinion of Mina's
 * about Sora; the test of a late summary runs against a companion whose state is pushed by hand.
 * The waits after typing give the page time to save by itself, and tests that leave them out act
 * while an edit still waits.
 */
import { expect, it } from 'vitest';
import {
  CAST,
  changeBrain,
  fill,
  JUN,
  MINA,
  pass,
  read,
  SORA,
  shown,
  startCompanion,
  startHost,
  tap,
} from '../../../tests/support/node';

/**
 * The memory and the opinion are stored before the page opens, so its first drawing already has
 * them. `items` reads the store anew at each call and gives an empty list when there is no record.
 */
async function openPage(settings = {}) {
  const host = await startHost({ settings: { tourSeen: true, ...settings } });
  await host.openApp();
  const { memory } = (await import('../../core/door')).door;
  memory.addItem(MINA, SORA, 'She owes me lunch');
  memory.setOpinion(MINA, SORA, 'She hurt me', 'ai');
  (await import('../open-profile')).openMemory(SORA);
  await pass(500);
  const items = (owner = MINA) => memory.mem(owner, SORA)?.items.map(({ t }) => t) ?? [];
  return { ...host, memory, items };
}

// The summary changes under the open page and then one memory is edited. The opinion must still
// say `by: 'ai'`, which shows that a box nobody typed in is not written back.
it('saves the box that was typed in, and leaves what came in meanwhile', async () => {
  const { memory, items, globals } = await openPage({ editFeelings: true });
  memory.setSummary(MINA, SORA, 'Folded while the page was open');
  const box = await fill('#mp-items textarea', '<i>I owe her</i>');
  await pass(1000);
  box.blur();
  box.focus();
  globals.HalcyraPhone.redraw();
  // Compares the element itself, so a row drawn anew with the same text would fail.
  expect(document.activeElement).toBe(box);
  expect(items()).toContain('<i>I owe her</i>');
  expect(memory.mem(MINA, SORA)?.summary).toBe('Folded while the page was open');
  expect(memory.opinion(MINA, SORA)).toMatchObject({ t: 'She hurt me', by: 'ai' });
});

// The fold answers `true` before the state with the new summary is pushed, so the page has to
// redraw again when that state arrives.
it('shows the summary that comes after the word of it, and keeps a half-typed memory', async () => {
  const { game } = await startCompanion({ before: ({ answer }) => answer({ 'memory.fold': true }) });
  (await import('../open-profile')).openMemory(SORA);
  await fill('#mp-new', 'Likes tea');
  await tap('#mp-fold');
  const mem = { summary: 'Old friends', items: [{ t: 'Sings' }], upto: {}, updated: 1 };
  game.state.memory.people[SORA] = { nickname: '', opinion: null, notes: '', savedBy: '', mem };
  game.push();
  await pass(50);
  const boxes = shown<HTMLTextAreaElement>('#mp-summary, #mp-items textarea, #mp-new');
  expect([...read('#mp-status'), ...boxes.map(({ value }) => value)]).toEqual([
    'Summarized.',
    'Old friends',
    'Sings',
    'Likes tea',
  ]);
});

// Sora and Jun share the same text, and there is no wait before leaving, so the edit for Sora must
// not show up in Jun's box.
it('shows what is remembered of one person where the same words were just changed for another', async () => {
  const { memory } = await openPage();
  memory.addItem(MINA, JUN, 'She owes me lunch');
  await fill('#mp-items textarea', 'I owe her');
  (await import('../../chrome/nav')).back();
  (await import('../open-profile')).openMemory(JUN);
  expect(shown<HTMLTextAreaElement>('#mp-items textarea')[0]?.value).toBe('She owes me lunch');
});

// Mina remembers nothing of Jun here, so `mem` has to stay null and not become an empty record.
it('makes no record of somebody for boxes whose memories have gone', async () => {
  const { memory } = await openPage();
  memory.setItemTexts(MINA, JUN, ['I owe her'], ['She owes me lunch']);
  expect(memory.mem(MINA, JUN)).toBeNull();
});

it('keeps the words of a memory that went while its box was edited', async () => {
  const { memory, items } = await openPage();
  await fill('#mp-items textarea', 'I owe her');
  memory.removeItem(MINA, SORA, 'She owes me lunch');
  await pass(1000);
  expect(items()).toContain('I owe her');
});

// Both owners are checked: the words must reach Mina's record and must not land in Jun's.
it('saves what was typed just before a swap for the Zoi it was typed for', async () => {
  const { sandbox, memory } = await openPage();
  await fill('#mp-summary', 'Old friends');
  sandbox.play(CAST.spouse);
  await pass(5000);
  expect(memory.mem(MINA, SORA)?.summary).toBe('Old friends');
  expect(memory.mem(JUN, SORA)?.summary ?? '').toBe('');
});

// Unlike a swap, a load drops the waiting edit, since it was typed in another save.
it('writes nothing into a save that was loaded while an edit waited', async () => {
  const { sandbox, memory } = await openPage();
  await fill('#mp-summary', 'Old friends');
  sandbox.loadSave('holt');
  await pass(5000);
  expect(memory.mem(MINA, SORA)?.summary ?? '').toBe('');
});

// `openPage` gets no `editFeelings` here, and that leaves the feelings locked.
it('lets memories be added while feelings are locked, but not forgotten', async () => {
  const { items } = await openPage();
  await fill('#mp-new', 'Her birthday is in May');
  await tap('#mp-add');
  expect(items()).toContain('Her birthday is in May');
  expect(shown('#mp-forget')).toEqual([]);
});

it('says so when the brain fails to summarize', async () => {
  await openPage();
  changeBrain({ HalcyraMemory: { maybeFoldConv: () => Promise.reject(new Error('broken')) } });
  await tap('#mp-fold');
  await pass(500);
  expect(read('#mp-status')).toEqual(['Could not summarize. Try again.']);
});
