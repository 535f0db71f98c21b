/*
 * Runs plans from the text messages to the booking, with answers set beforehand for the AI. The
 * first test follows one dinner through a change of time, a restart and the evening itself,
 * looking at the screen and at where the people are. The second compares what the same kind of
 * agreement books with a partner and with somebody else. In both, the answer is queued before the
 * text goes out, since the text is what calls for it.
 */
import { expect, it } from 'vitest';
import { CAST, GRACE, HANA, JUN, MINA, pass, read, startHost, until } from '../../tests/support/node';

it('books what two people agree on by text, keeps it with the save, and sends both there', async () => {
  const host = await startHost({ state: {}, brain: { HalcyraVoice: undefined } });
  const { threads } = host.globals.HalcyraHost;
  const shows = (time: string) => () =>
    read('#hub-today').join().includes(`Dinner with GraceThe Pier${time}`);
  const text = (words: string, answer: string): void => {
    host.ai.next({ texts: [answer] });
    threads.send(GRACE, words);
  };
  await host.openApp();
  text('dinner tonight at 8?', 'Yes!');
  await until(shows('8:00 PM'));
  text('can we make it 9', 'Sure, see you then');
  await until(shows('9:00 PM'));
  expect(threads.get(GRACE)?.msgs.at(-1)).toMatchObject({ ai: true, planMade: true });

  // Only what was saved lives through the restart, so 9:00 PM showing again proves that the plan
  // is in the save.
  const { sandbox, openApp } = await host.restart();
  await openApp();
  await until(shows('9:00 PM'));
  const whereabouts = () => [CAST.played, CAST.mother].map((id) => sandbox.zoi(id).activity.site.name);
  // Five minutes into the dinner both should have arrived.
  sandbox.setClock(21, 5);
  expect(whereabouts()).toEqual(['The Pier', 'The Pier']);
  // Sleep outranks the plan: the sleeper is at home while the other stays at the pier.
  sandbox.sleep(CAST.mother);
  expect(whereabouts()).toEqual(['The Pier', 'Yoon Cottage']);
});

it('books a date night with nobody but a partner, whoever says yes', async () => {
  const host = await startHost({ state: {}, brain: { HalcyraVoice: undefined } });
  const { HalcyraHost: door, HalcyraPlans: plans } = host.globals;
  const text = async (id: string, words: string, answer: string) => {
    host.ai.next({ texts: [answer] });
    door.threads.send(id, words);
    await until(() => door.threads.get(id)?.msgs.some(({ t }) => t === answer));
    // Expecting an empty list gives nothing to wait for, so time has to pass in which a booking
    // could have appeared.
    await pass(2000);
    return plans?.forPerson?.(MINA, id).map(({ title, when }) => `${title} ${when}`);
  };
  await host.openApp();
  // The next line books a pizza with the same person, which shows that it was the date that was
  // turned down, not the person.
  expect(await text(HANA, 'date night friday?', 'Yes!')).toEqual([]);
  expect(await text(HANA, 'hi hana, pizza friday?', 'Yes please')).toEqual(['Pizza Friday at 7:00 PM']);
  // `toContain` leaves room for other plans that the two may have.
  expect(await text(JUN, 'date night friday?', 'Yes!')).toContain('Date night Friday at 7:00 PM');
});
