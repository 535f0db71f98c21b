import type { Host } from '../src/core/host-env';
import type { App } from '../tests/support/long-chat';
import { type Bench, medians } from './figure';
import { inShippedGame } from './shipped';

const PEOPLE = 500;
const ROUNDS = 11;

/**
 * Runs in the app's frame. The game's answer is held back until the screen has slid in, so that a figure holds
 * the app's work and its layout, and no waiting. The work takes turns with its floor.
 */
async function takeTurns([count, roundCount]: readonly [number, number]) {
  const { HalcyraHost, HalcyraPhone } = globalThis as App;
  const cli = (globalThis as Host).inzoi?.cli;
  const groups = document.getElementById('people-groups');
  const search = document.querySelector<HTMLInputElement>('#people-search');
  if (!cli || !groups || !search) throw new Error('there is no Contacts screen');

  const town = { answers: {} as Record<string, object>, held: Promise.resolve(), asked: false };
  const { execute } = cli;
  cli.execute = async (command, params) => {
    const data = town.answers[String(params?.component ?? command)];
    if (command === 'relationships.list') {
      town.asked = true;
      await town.held;
    }
    return data ? { success: true, data } : execute(command, params);
  };

  /** Every name is new, so no row of one opening serves the next. */
  function populate(round: number): void {
    const people = Array.from({ length: count }, (_, i) => ({
      entity_id: 1000 + i,
      target_id: 1000 + i,
      first_name: `${i % 2 ? 'Ann' : 'Ada'}${i}`,
      last_name: `Moor${round}`,
      relationship_label: 'Friend',
      stats: { [['Friendship', 'Business', 'Romance'][i % 3] ?? '']: { value: (i % 100) - 10 } },
    }));
    town.answers = {
      'contacts.get_all': { contacts: people },
      'relationships.list': { relationships: people },
      MobileMessage: { contactMap: Object.fromEntries(people.map((one) => [one.entity_id, true])) },
    };
  }

  const rest = () => new Promise((rested) => setTimeout(rested, 600));
  const rows = () => groups.querySelectorAll('.person-row').length;

  async function time(work: () => void): Promise<number> {
    await new Promise((painted) => requestAnimationFrame(() => setTimeout(painted)));
    const start = performance.now();
    work();
    // What the work left to promises belongs to it. A task would let a frame come between.
    for (let turn = 0; turn < 100; turn++) await null;
    if (!groups?.offsetHeight) throw new Error('Contacts is not on screen');
    return performance.now() - start;
  }

  async function open(round?: number): Promise<number> {
    HalcyraPhone.open('hub');
    if (round !== undefined) {
      populate(round);
      groups?.replaceChildren('Reading');
      await HalcyraHost.people.refreshContacts();
    }
    await rest();
    let release = () => {};
    Object.assign(town, { asked: false, held: new Promise<void>((go) => (release = go)) });
    const entered = await time(() => document.querySelector<HTMLElement>('[data-app="people"]')?.click());
    do await rest();
    while (!town.asked);
    return entered + (await time(release));
  }

  const type = (words: string) =>
    time(() => Object.assign(search, { value: words }).dispatchEvent(new Event('input')));

  /** No number when other rows show: one of the app's timed reads held the drawing up, past the timing. */
  async function cloneShown(expected: number): Promise<number> {
    if (!groups || rows() !== expected) return Number.NaN;
    const finished = [...groups.children];
    const cloned = await time(() => groups.replaceChildren(...finished.map((part) => part.cloneNode(true))));
    await time(() => groups.replaceChildren(...finished));
    return cloned;
  }

  // Large groups start folded, which would leave nothing to measure.
  await open(-1);
  while (!groups.querySelector('.people-head')) await rest();
  for (const head of groups.querySelectorAll<HTMLElement>('.people-head:not(.open)')) head.click();

  const rounds = [];
  for (let round = 0; rounds.length < roundCount; round++) {
    if (round > 2 * roundCount) throw new Error('the rows are not drawn when the game answers');
    const opened = await open(round);
    const all = await cloneShown(count);
    const again = await open();
    const halved = await type('ann');
    const half = await cloneShown(count / 2);
    const widened = await type('a');
    if (!Number.isNaN(all + half)) rounds.push({ opened, all, again, halved, half, widened });
  }
  return rounds;
}

export default {
  title: `Contacts with ${PEOPLE} people, every group unfolded: script, style and layout`,
  measure: () =>
    inShippedGame({ state: {} }, async (game) => {
      await game.openApp();
      const rounds = await game.app.evaluate(takeTurns, [PEOPLE, ROUNDS] as const);
      const usual = medians(rounds);
      const floor = (rows: 'all' | 'half') => ({ what: 'cloning and inserting them', value: usual(rows) });
      return [
        { what: 'Opened for the first time', value: usual('opened'), unit: 'ms', floor: floor('all') },
        { what: 'Opened again', value: usual('again'), unit: 'ms', floor: floor('all') },
        { what: 'A key of the search leaves half', value: usual('halved'), unit: 'ms', floor: floor('half') },
        { what: 'A key brings them all back', value: usual('widened'), unit: 'ms', floor: floor('all') },
      ];
    }),
} satisfies Bench;
