/*
 * Boots the test host with a hook that rewrites each reply carrying object data, then gathers what
 * several modules made of those replies into one plain object. A baseline run keeps the usual
 * envelope, and each further run wraps the same data differently and must give an equal object.
 */
import { expect, it } from 'vitest';
import { CAST, pass, type Reply, startHost } from '../../tests/support/node';

const NO_TEXT = '<MISSING STRING TABLE ENTRY>';

/**
 * Puts null in front of a list, so [1, 2] becomes [null, 1, 2]; other values pass through.
 */
const gapIn = (value: unknown) => (Array.isArray(value) ? [null, ...value] : value);
/**
 * Gaps go into the data itself or one level down, the same depth that `withoutGaps` cleans.
 */
const gapsIn = (data: object) =>
  Array.isArray(data)
    ? gapIn(data)
    : Object.fromEntries(Object.entries(data).map(([name, value]) => [name, gapIn(value)]));

/** What the app knows of the town, when no job has a text and each answer with data comes in this form. */
async function townRead(form: (data: object, reply: Reply) => unknown) {
  await startHost({
    settings: { tourSeen: true },
    runMs: 10_000,
    form(reply) {
      if (typeof reply.data !== 'object' || reply.data === null) return reply;
      // Working on the JSON text reaches job names at any depth, and parsing it again gives `form`
      // a separate copy.
      const data = JSON.stringify(reply.data).replace(/"job_name":"[^"]+"/g, `"job_name":"${NO_TEXT}"`);
      return form(JSON.parse(data), reply);
    },
  });
  const { session } = await import('./session');
  const { eventTable, loadHolidays } = await import('../screens/today/holidays');
  const { portraitAddresses } = await import('../game/portraits/addresses');
  const { proTies } = await import('../game/town/ties');
  const { world } = await import('../game/town/world');
  const { siteMap } = await import('../world/places');
  void loadHolidays();
  const places = siteMap();
  await pass(1000);
  return {
    contacts: session.contacts.map(({ entity_id }) => entity_id),
    jobs: session.contacts.map(({ job_name }) => job_name).join(''),
    holidays: eventTable.holidays,
    pictures: portraitAddresses(String(CAST.played)).length,
    ties: proTies(),
    ages: world.ageById,
    places: await places,
  };
}

it('reads the same town from every form in which the game answers', async () => {
  const town = await townRead((data, reply) => ({ ...reply, data }));
  expect(town).toMatchObject({ jobs: '', pictures: 1 });
  for (const known of [town.contacts, town.holidays, town.ties, town.ages, town.places])
    expect(Object.keys(known ?? {}).length).toBeGreaterThan(3);

  const forms: Parameters<typeof townRead>[0][] = [
    (result) => ({ success: true, result }),
    (data) => JSON.stringify({ success: true, data }),
    (data) => ({ success: true, data: JSON.stringify(data) }),
    (data) => ({ success: true, message: JSON.stringify(data) }),
    (data) => ({ success: true, data: gapsIn(data) }),
  ];
  // The form's source is paired with the town so that a failed comparison shows which form broke.
  for (const form of forms) expect([String(form), await townRead(form)]).toEqual([String(form), town]);
});
