import { describe, expect, it, vi } from 'vitest';
import {
  exchange,
  FAILS,
  LEO,
  linesOf,
  MIA,
  PAIR,
  type Page,
  pass,
  saveWith,
  says,
  startPage,
  text,
  until,
} from '../../../tests/support/texting';

const WARM = { ...says('love that', 'truly'), thought: 'Sweet.', bond: { Friendship: 2 } };
const OLD = ['Mia: hi (read)', 'Leo: love that', 'Leo: truly', 'thought: Sweet.'];
const BACK = 'Could not try again. The earlier reply is back.';

async function afterWarmReply(): Promise<Page> {
  const page = await startPage();
  await exchange(page, 'hi', WARM);
  return page;
}

describe('Try again', () => {
  it('replaces the reply and takes its relationship change back, three times at most', async () => {
    const page = await afterWarmReply();
    expect(page.game.bond.Friendship).toBe(44);
    for (const n of [1, 2, 3]) {
      page.ai.script.push(says(`try ${n}`));
      expect(page.threads.reroll(LEO, ' hello ')).toEqual({ ok: true, n, left: 3 - n });
      await page.settle();
    }
    expect(page.savedLines()).toEqual(['Mia: hello (read)', 'Leo: try 3']);
    expect(page.conv().msgs[1]).toMatchObject({ rr: 3, rrTried: ['love that truly', 'try 1', 'try 2'] });
    expect(page.game.bond.Friendship).toBe(40);
    expect(page.threads.reroll(LEO)).toEqual({ ok: false, left: 0 });
  });

  it('finds the relationship change of a reply from before the last start', async () => {
    const page = await startPage((await afterWarmReply()).game.saved);
    page.threads.reroll(LEO);
    await page.settle();
    expect(page.game.bond.Friendship).toBe(36);
  });

  it('waits for a change that the game is still storing', async () => {
    const page = await startPage();
    page.ai.script.push(WARM);
    page.threads.send(LEO, 'hi');
    await until(() => !page.state().running);
    page.threads.reroll(LEO);
    await page.settle();
    expect(page.game.bond.Friendship).toBe(40);
  });

  it('is saved with the old reply until the new one shows, while the screens and the phone go without', async () => {
    const page = await afterWarmReply();
    const { threadsForPhone } = await import('../store/held-form');
    page.threads.reroll(LEO, 'hello');
    page.game.wf.save();
    expect(page.savedLines()).toEqual(OLD);
    expect(page.game.saved).not.toContain('edited');
    expect(page.lines()).toEqual(['Mia: hello (delivered)']);
    expect(linesOf(JSON.parse(JSON.stringify(threadsForPhone()))[PAIR].msgs)).toEqual(page.lines());
  });

  it.each<[string, (page: Page) => unknown, string[]]>([
    ['the request fails', (page) => page.ai.script.push(FAILS), [BACK]],
    ['the Zoi leaves it on read', (page) => page.ai.script.push({ status: 'read', texts: [] }), [BACK]],
    ['the Zoi is in jail', (page) => page.game.jailed.add(LEO), [BACK]],
    ['no AI is chosen', (page) => Object.assign(page.brain, { cfg: {} }), []],
  ])('brings the old reply and its change back when %s', async (_, arrange, toasts) => {
    const page = await afterWarmReply();
    await pass(60);
    arrange(page);
    page.threads.reroll(LEO, 'hello');
    await page.settle();
    expect(page.savedLines().filter((line) => !line.includes('No AI'))).toEqual([
      ...OLD,
      'note: Friendship +4',
    ]);
    expect([page.game.bond.Friendship, page.game.toasts, page.conv().wait]).toEqual([44, toasts, undefined]);
    expect(page.conv().msgs[1]?.bondFx).toEqual([{ kind: 'Friendship', d: 4 }]);
  });

  it('gives the old reply up for good when a newer text comes in', async () => {
    const page = await afterWarmReply();
    page.threads.reroll(LEO);
    await until(() => page.ai.requests.length === 2);
    await exchange(page, 'never mind');
    expect(page.savedLines()).toEqual(['Mia: hi (read)', 'Mia: never mind (read)', 'Leo: ok']);
  });

  it('puts nothing back into another save', async () => {
    const page = await afterWarmReply();
    page.threads.reroll(LEO);
    await until(() => page.ai.requests.length === 2);
    page.load({});
    await pass(60);
    expect([page.game.wf.state, page.game.bond.Friendship, page.game.toasts]).toEqual([
      { convos: {} },
      40,
      [],
    ]);
  });
});

describe('Try again is closed', () => {
  const asked = text(MIA, 'hi', { rc: 'read' });
  const reply = text(LEO, 'hey', { ai: true });

  it.each([
    ['without a reply', [asked]],
    ['for a text the Zoi started', [reply]],
    ['after a failed text', [{ ...asked, rc: 'failed' as const }, reply]],
    ['once something else has happened', [asked, reply, text(LEO, 'Missed call', { k: 'note' })]],
  ])('%s', async (_, msgs) => {
    const page = await startPage(saveWith(msgs));
    expect(page.threads.reroll(LEO)).toEqual({ ok: false });
  });

  it.each([
    { what: 'a changed opinion', opinion: true, open: false },
    { what: 'feelings about a third Zoi', third: '404', open: false },
    { what: 'a plan', plan: true, open: false },
    { what: 'but not when none of these came about', open: true },
  ])('after $what', async ({ opinion = false, third, plan, open }) => {
    const page = await startPage();
    const plans: object[] = [];
    page.brain.memory.setOpinion = () => opinion;
    page.brain.talk.findKnown = async () => third;
    vi.stubGlobal('HalcyraPlans', {
      open: () => plans,
      spot: async () => plan && plans.push({ id: 'p1', owner: MIA, with: [LEO] }),
    });
    await exchange(page, 'hi', {
      ...says('hey'),
      feel: 'fond',
      about: { who: 'Ann', friendship: 1 },
    });
    expect(page.threads.reroll(LEO)).toMatchObject({ ok: open });
  });
});
