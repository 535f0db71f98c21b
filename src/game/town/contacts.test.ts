/*
 * Runs the contact reads against a game whose answers each test sets, and checks what lands in the
 * session: who is listed, in what order, and how long a contact outlives silence. `phoneWith` sets
 * the answers before it imports the contacts code, then hands back both. The last two tests start
 * a whole host instead and look at the open chat and at the snapshot a paired phone gets. Time is
 * moved on by hand, since misses and lost numbers are judged by elapsed milliseconds.
 */
import { expect, it, vi } from 'vitest';
import { gameAlone, pass, read, slowly, startHost, tap } from '../../../tests/support/node';

const NAMES: Record<string, string> = { 1: 'Mina', 2: 'Ines', 3: 'Joon', 4: 'Unlisted', 5: 'Bo', 6: 'Saved' };
/**
 * An id that `NAMES` lacks, such as 7, still gets a card, but without a first name, which the
 * reads count as a miss.
 */
const person = (id: unknown) => ({ entity_id: Number(id), first_name: NAMES[String(id)], last_name: 'Park' });

/** Zoi 7 lives but has no card; 8 is no longer in the world; 5 is a child. */
async function phoneWith(numbers: number[] | null) {
  const characters = [1, 2, 3, 4, 5, 6, 7].map((id) => ({
    ...person(id),
    age_group: id === 5 ? 'Child' : 'Adult',
  }));
  // With `numbers` null the reflect answer is null as well, so the read falls back on
  // `contacts.get_all`. The label of 2 holds nothing but dots and a blank, which `withCleanLabel`
  // empties.
  const game = gameAlone({
    'world.list_characters': () => ({ characters }),
    'entity.get_character_info': ({ entity_id }) => person(entity_id),
    'entity.reflect': () =>
      numbers && {
        contactMap: { contactMap: Object.fromEntries(numbers.map((id) => [`(Value=${id})`, true])) },
      },
    'contacts.get_all': () => ({
      contacts: [person(1), { ...person(2), relationship_label: '… .' }, { ...person(3), job_name: 'Chef' }],
    }),
  });
  const { session } = await import('../../core/session');
  // Has to be set before a read: without an owner neither the card nor the phone's numbers are
  // asked for.
  session.ownerId = '1';
  const names = () => session.contacts.map(({ first_name }) => first_name);
  return { ...(await import('./contacts')), game, session, names };
}

it("lists the phone's numbers in its order, then the app's own, and never a child", async () => {
  const { refreshContacts, session } = await phoneWith([4, 3, 2]);
  const unsaveContact = vi.fn();
  vi.stubGlobal('HalcyraMemory', { savedContacts: () => ['5', '6', '3'], unsaveContact });
  await refreshContacts();
  expect(session.ownerName).toBe('Mina Park');
  // 4 is not in `contacts.get_all`, so a look-up supplies its id and names alone. 3 is saved in
  // the app too, but stands in the phone and so gets no `nimbla` mark. 6 is known only to the app
  // and comes last.
  expect(session.contacts).toEqual([
    person(4),
    { ...person(3), job_name: 'Chef' },
    { ...person(2), relationship_label: '' },
    { ...person(6), nimbla: true },
  ]);
  // 5 came from the app, so leaving the child out also removes the saved number.
  expect(unsaveContact.mock.calls).toEqual([['1', '5']]);
});

it('asks about a nameless number twice in ten minutes, and never about one the world has lost', async () => {
  const { refreshContacts, forgetLostNumbers, game } = await phoneWith([7, 8]);
  // The owner's own card is asked for on each read and would blur the count.
  const asked = () => game.sent('entity.get_character_info').filter(({ entity_id }) => entity_id !== 1);
  // The reads fall at 0, 6, 12 and 18 s. The first miss of 7 is noted, the second comes 6 s later,
  // past the 5 s in which look-ups may share an answer, and marks it lost, so the last two skip
  // it.
  for (let reads = 0; reads < 4; reads++) {
    await refreshContacts();
    await pass(6000);
  }
  expect(asked()).toEqual([{ entity_id: 7 }, { entity_id: 7 }]);
  forgetLostNumbers();
  await refreshContacts();
  expect(asked()).toHaveLength(3);
});

it('keeps a contact through a look-up without an answer, which two reads may share, and not through the next', async () => {
  const { refreshContacts, game, names } = await phoneWith([4, 2]);
  const card = vi.fn(({ entity_id }) => person(entity_id));
  game.answer({
    'entity.get_character_info': (params) => (params.entity_id === 4 ? card(params) : person(1)),
  });
  // This read has to find the name, because a miss can keep only a contact that is already stored.
  await refreshContacts();
  card.mockReturnValue(undefined as never);
  // The misses come 0, 1 and 6 s after the first one. At 1 s the answer may be a shared one, so 4
  // stays; at 6 s it counts as a second miss and 4 goes.
  for (const [ms, left] of [
    [0, ['Unlisted', 'Ines']],
    [1000, ['Unlisted', 'Ines']],
    [5000, ['Ines']],
  ] as const) {
    await pass(ms);
    await refreshContacts();
    expect(names()).toEqual(left);
  }
});

it("shows everyone the Zoi knows when the phone's list cannot be read, also while nothing can", async () => {
  const { refreshContacts, names, game } = await phoneWith(null);
  await refreshContacts();
  expect(names()).toEqual(['Ines', 'Joon']);
  // Now neither list answers, so the stored contacts are passed through again; they still belong
  // to this owner and this save.
  game.sandbox.refuse('contacts.get_all');
  await refreshContacts();
  expect(names()).toEqual(['Ines', 'Joon']);
});

it.each(['swap', 'load'])('stores nothing of a read that a %s overtook', async (change) => {
  const { refreshContacts, session, game, names } = await phoneWith([2]);
  // Not awaited, so that the owner or the save changes while the answers are still out. The read
  // then ends before it stores a name or a list.
  const read = refreshContacts();
  if (change === 'swap') session.ownerId = '3';
  else game.sandbox.loadSave('park');
  await read;
  expect([names(), session.ownerName]).toEqual([[], 'me']);
});

it('holds a swap up for three seconds at most for a name, and takes it when it comes', async () => {
  const { resolveOwnerName, session, game } = await phoneWith([]);
  // Five seconds is longer than the three that `resolveOwnerName` waits, so the promise resolves
  // unnamed and the name follows at 5 s.
  game.answer({ 'world.list_characters': () => slowly(5000, { characters: [person(1)] }) });
  const resolved = vi.fn();
  void resolveOwnerName('1').then(resolved);
  await vi.advanceTimersByTimeAsync(3000);
  expect([resolved.mock.calls.length, session.ownerName]).toEqual([1, 'me']);
  await vi.advanceTimersByTimeAsync(2000);
  expect(session.ownerName).toBe('Mina Park');
});

it('says over an open chat where the other has gone since', async () => {
  const { openApp, sandbox } = await startHost({ settings: { tourSeen: true } });
  await openApp();
  await tap('.hub2-tile[data-app="list"]');
  await tap('#thread-list .row', 'Sora');
  expect(read('#th-sub')).toEqual(['Best Friend · The Pier']);
  sandbox.setClock(23);
  // An open thread keeps the quiet reads going, and the place is part of the list's signature, so
  // a move alone is enough to redraw.
  await pass(7000);
  expect(read('#th-sub')).toEqual(['Best Friend · The Loft']);
});

it('tells the phone where somebody has gone since, though the panel is shut', async () => {
  const { pairPhone, sandbox } = await startHost();
  const phone = await pairPhone();
  sandbox.setClock(23);
  // Longer than the minute between reads made for a connected phone while the panel is shut.
  await pass(70_000);
  const { snapshot } = await phone.request('hello');
  const sora = snapshot?.session?.contacts?.find(({ first_name }) => first_name === 'Sora');
  expect(sora?.current_site).toBe('The Loft');
});
