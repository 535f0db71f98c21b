/*
 * Opens the contacts screen in a running app and reads the groups off the page, as a player would
 * see them. `startHost` gives a sandbox whose commands can be delayed or refused; `startCompanion`
 * gives a phone whose game can be closed. Time moves through `pass`, so a late answer lands at a
 * chosen moment.
 */
import { expect, it } from 'vitest';
import {
  CAST,
  fill,
  pass,
  read,
  SORA,
  screen,
  startCompanion,
  startHost,
  tap,
} from '../../../../tests/support/node';

const names = () => read('#people-groups .set-title');

/**
 * `before` runs ahead of the tap on the tile, so a delay set there already holds for the screen's
 * first read.
 */
async function openContacts(before?: (host: Awaited<ReturnType<typeof startHost>>) => void) {
  const host = await startHost({ settings: { tourSeen: true } });
  await host.openApp();
  before?.(host);
  await tap('.hub2-tile[data-app="people"]');
  await pass(500);
  return host;
}

it('lists who is in the phone by group, finds them, and opens their card', async () => {
  await openContacts();
  expect(read('.people-head')[0]).toMatch(/^Family/);
  expect(names()).toContain('Jun Park');
  expect(names()).not.toContain('Lio Park');

  await fill('#people-search', 'sOr');
  await pass(200);
  expect(names()).toEqual([expect.stringMatching(/^Sora/)]);
  // Accents, double spaces and the order of first and last name make no difference to a search.
  await fill('#people-search', 'Párk  jun');
  await pass(200);
  expect(names()).toEqual(['Jun Park']);
  await fill('#people-search', '<b>');
  await pass(200);
  expect(read('#people-note')).toEqual(['Nobody matches "<b>".']);

  await fill('#people-search', 'sora');
  await tap('#people-groups .person-row', 'Sora');
  expect(screen()).toBe('profile');
});

// The answer takes 2000 ms and the search is typed after 500, so the groups must be drawn by the
// text that is in the box when the answer comes.
it('keeps to a search that was typed while the game was still answering', async () => {
  await openContacts(({ sandbox }) => sandbox.delay('relationships.list', 2000));
  await fill('#people-search', 'sora');
  await pass(5000);
  expect(names()).toEqual([expect.stringMatching(/^Sora/)]);
});

it("never draws one Zoi's late answer into the next one's phone", async () => {
  const { sandbox } = await openContacts(({ sandbox }) => sandbox.delay('relationships.list', 3000));
  // The other Zoi takes over while the first list is still on its way; the long wait lets that
  // answer arrive.
  sandbox.play(CAST.spouse);
  await pass(10_000);
  expect(names()).not.toContain('Jun Park');
});

it('keeps everybody in the phone in their groups while the game does not say who is known', async () => {
  const groups = () => read('.people-head span:first-child');
  const { sandbox } = await openContacts();
  // Names are compared sorted, because people placed without the game's list get a score of 0 and
  // so lose their order by score.
  const [people, titles] = [names().sort(), groups()];
  await tap('#scr-people .back-btn');
  sandbox.refuse('relationships.list');
  await tap('.hub2-tile[data-app="people"]');
  await pass(500);
  expect([names().sort(), groups()]).toEqual([people, titles]);

  const { game } = await startCompanion();
  // Only Sora has a known group here, so Jun Park falls back to the acquaintances.
  game.session({ known: { [SORA]: { name: 'Sora Kim', group: 'friends' } } });
  await pass(50);
  game.setOpen(false);
  await tap('.hub2-tile[data-app="people"]');
  await pass(500);
  expect([names(), groups()]).toEqual([
    ['Sora Kim', 'Jun Park'],
    ['Friends', 'Acquaintances'],
  ]);
});

it('keeps the groups that the phone has read for a start with the game closed', async () => {
  const phone = await startCompanion();
  const { game } = phone;
  const sora = { target_id: Number(SORA), first_name: 'Sora', stats: { Friendship: { value: 60 } } };
  // A friendship of 60 puts Sora among the friends; commands other than the list get an empty
  // household.
  game.answer({
    cli: ({ cmd }) => (cmd === 'relationships.list' ? { relationships: [sora] } : { members: [] }),
  });
  await tap('.hub2-tile[data-app="people"]');
  await pass(500);
  game.session({ place: 'Pier' });
  await pass(100);
  game.setOpen(false);
  await phone.restart();
  await tap('.hub2-tile[data-app="people"]');
  await pass(500);
  expect(read('.people-head span:first-child')).toEqual(['Friends', 'Acquaintances']);
});
