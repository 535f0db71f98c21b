/*
 * Checks Try again from the outside: a warm reply is given, taken back and either replaced or
 * restored. The tests look at the chat on screen, the chat as saved, the relationship and the
 * pinned memories, which have to agree at each moment of a try. Several of them stop halfway, by
 * waiting for the second prompt, because the saved chat then still differs from the one on screen.
 * The last group covers when a try is refused.
 */
import { describe, expect, it, vi } from 'vitest';
import { brain, CAST, FELIX, MINA, NOBODY, pass, tap, until } from '../../../tests/support/node';
import {
  exchange,
  FAILS,
  linesOf,
  PAIR,
  type Page,
  replies,
  saveWith,
  says,
  startTexting,
  text,
} from '../../../tests/support/texting';
import type { MemoryRecord } from '../../core/brain/memory';

/**
 * The bond of 2 moves Friendship by 4, from 40 to 44.
 */
const WARM = replies({ texts: ['love that', 'truly'], thought: 'Sweet.', bond: { Friendship: 2 } });
/**
 * The lines without the note on the relationship change, as they are saved during a try.
 */
const OLD = ['Mina: hi (read)', 'Felix: love that', 'Felix: truly', 'thought: Sweet.'];
const BACK = 'Could not try again. The earlier reply is back.';

async function afterWarmReply(): Promise<Page> {
  const page = await startTexting();
  await exchange(page, 'hi', WARM);
  return page;
}

describe('Try again', () => {
  it('replaces the reply and takes its relationship change back, three times at most', async () => {
    const page = await afterWarmReply();
    expect(page.bond().Friendship).toBe(44);
    for (const n of [1, 2, 3]) {
      page.ai.next(says(`try ${n}`));
      // The spaces around the new words are dropped, as the saved line below shows. The first try
      // leaves 2, the third leaves 0.
      expect(page.threads.reroll(FELIX, ' hello ')).toEqual({ ok: true, n, left: 3 - n });
      await page.settle();
    }
    expect(page.savedLines()).toEqual(['Mina: hello (read)', 'Felix: try 3']);
    // The two bubbles of the first reply are joined into one entry, and the reply now showing is
    // not among those tried.
    expect(page.conv().msgs[1]).toMatchObject({ rr: 3, rrTried: ['love that truly', 'try 1', 'try 2'] });
    expect(page.bond().Friendship).toBe(40);
    expect(page.threads.reroll(FELIX)).toEqual({ ok: false, left: 0 });
  });

  it('finds the relationship change of a reply from before the last start', async () => {
    const page = await startTexting((await afterWarmReply()).saved());
    page.threads.reroll(FELIX);
    await page.settle();
    // The new page starts its tie at 40 again, whatever the saved chat went through. Taking back
    // the 4 stored with the reply gives 36.
    expect(page.bond().Friendship).toBe(36);
  });

  it('takes a change back only once when the page is killed during the try', async () => {
    const page = await afterWarmReply();
    page.threads.reroll(FELIX);
    // From here the try is under way: the change has been taken back and the new reply has not
    // come.
    await until(() => page.prompts().length === 2 && page.bond().Friendship === 40);
    await pass(100);
    expect(page.savedLines()).toEqual(OLD);
    // With the change still on the saved reply, a try after loading this save would take it off a
    // second time.
    expect(JSON.stringify(page.saved())).not.toContain('bondFx');
  });

  it('waits for a change that the game is still storing', async () => {
    const page = await startTexting();
    page.ai.next(WARM);
    page.threads.send(FELIX, 'hi');
    // The exchange has stopped running, but without settling the page its change may still be on
    // the way when the try begins.
    await until(() => !page.state().running);
    page.threads.reroll(FELIX);
    await page.settle();
    expect(page.bond().Friendship).toBe(40);
  });

  it('is saved with the old reply until the new one shows, while the screens and the phone go without', async () => {
    const page = await afterWarmReply();
    const { threadsForPhone } = await import('../store/held-form');
    page.threads.reroll(FELIX, 'hello');
    page.wf.save();
    expect(page.savedLines()).toEqual(OLD);
    expect(page.saved()).not.toContain('edited');
    // The screen shows the new words with no reply under them, while the save above keeps the old
    // ones.
    expect(page.lines()).toEqual(['Mina: hello (delivered)']);
    expect(linesOf(JSON.parse(JSON.stringify(threadsForPhone()))[PAIR].msgs)).toEqual(page.lines());
  });

  // Each row names what goes wrong, how to bring it about and which toasts should show. With no AI
  // chosen there is none.
  it.each<[string, (page: Page) => unknown, string[]]>([
    ['the request fails', (page) => page.ai.next(FAILS), [BACK]],
    ['the Zoi leaves it on read', (page) => page.ai.next(replies({ status: 'read', texts: [] })), [BACK]],
    ['the Zoi is in jail', (page) => page.sandbox.jail(CAST.ten), [BACK]],
    ['no AI is chosen', (page) => page.chooseNoAi(), []],
  ])('brings the old reply and its change back when %s', async (_, arrange, toasts) => {
    const page = await afterWarmReply();
    await pass(60_000);
    arrange(page);
    page.threads.reroll(FELIX, 'hello');
    await page.settle();
    // The notice about the missing AI is left out, so that one expectation fits all rows.
    expect(page.savedLines().filter((line) => !line.includes('No AI'))).toEqual([
      ...OLD,
      'note: Friendship +4',
    ]);
    // Friendship went from 44 to 40 when the try began and comes back with the +4 note. No owed
    // reply may be left.
    expect([page.bond().Friendship, page.sandbox.toasts(), page.conv().wait]).toEqual([
      44,
      toasts,
      undefined,
    ]);
    // The reply carries its change again, so another try could take it back.
    expect(page.conv().msgs[1]?.bondFx).toEqual([{ kind: 'Friendship', d: 4 }]);
  });

  it.each([
    ['a new reply', says('six it is'), ['Mina said: "meet me at six"']],
    ['the old reply back', FAILS, ['Mina said: "meet me at five"', 'I said: "love that"']],
  ])('keeps what is remembered true to the chat: %s', async (_, answer, remembered) => {
    const page = await startTexting();
    await exchange(page, 'meet me at five', WARM);
    const ids = page.conv().msgs.map(({ id = '' }) => id);
    // Pins the question and the first bubble of the reply.
    for (const id of ids.slice(0, 2)) page.threads.remember(FELIX, id, true);
    page.ai.next(answer);
    page.threads.reroll(FELIX, 'meet me at six');
    // The memory has been saved by now, and the game may close at any moment.
    expect(page.savedLines().slice(0, 2)).toEqual(['Mina: meet me at five (read)', 'Felix: love that']);
    expect(page.saved()).not.toContain('six');
    // Pinned again during the try, under the same id but with the new words. When the old reply
    // returns, the memory has to go back to "five".
    page.threads.remember(FELIX, ids[0] ?? '', true);
    await page.settle();
    const pinned = brain.HalcyraMemory.mem?.(FELIX, MINA, true) as MemoryRecord;
    expect(pinned.items.map(({ t }) => t)).toEqual(remembered);
  });

  it('gives the old reply up for good when a newer text comes in', async () => {
    const page = await afterWarmReply();
    page.threads.reroll(FELIX);
    await until(() => page.prompts().length === 2);
    await exchange(page, 'never mind');
    // Neither the old reply nor one from the try remains, and the newer text gets the answer.
    expect(page.savedLines()).toEqual(['Mina: hi (read)', 'Mina: never mind (read)', 'Felix: ok']);
  });

  it('leaves a text alone that came from the phone while the box asked about an older one', async () => {
    const page = await afterWarmReply();
    await page.openApp();
    page.globals.HalcyraPhone.openFrom({ app: 'dms', id: FELIX });
    await pass(1000);
    await tap('#msgs .bubble', 'truly');
    await tap('.menu-item', 'Try again');
    // The confirmation box is open on the older reply while this exchange runs to its end.
    await exchange(page, 'see you at nine');
    await tap('#cf-yes');
    await page.settle();
    expect(page.lines().slice(-2)).toEqual(['Mina: see you at nine (read)', 'Felix: ok']);
    // One prompt for "hi" and one for "see you at nine": the confirmed try asked for nothing.
    expect(page.prompts()).toHaveLength(2);
  });

  it('puts nothing back into another save', async () => {
    const page = await afterWarmReply();
    page.threads.reroll(FELIX);
    await until(() => page.prompts().length === 2 && page.bond().Friendship === 40);
    // The request is still open when the other save comes in, and the minute below leaves time for
    // anything late to do harm.
    page.load({ hcSaveId: 'S2' });
    await pass(60_000);
    // The tie stays at 40, where the start of the try had left it, because the old change belongs
    // to the other save.
    expect([page.wf.state.convos, page.bond().Friendship, page.sandbox.toasts()]).toEqual([{}, 40, []]);
  });
});

describe('Try again is closed', () => {
  const asked = text(MINA, 'hi', { rc: 'read' });
  const reply = text(FELIX, 'hey', { ai: true });

  it.each([
    ['without a reply', [asked]],
    ['for a text the Zoi started', [reply]],
    ['after a failed text', [{ ...asked, rc: 'failed' as const }, reply]],
    ['once something else has happened', [asked, reply, text(FELIX, 'Missed call', { k: 'note' })]],
  ])('%s', async (_, msgs) => {
    const page = await startTexting(saveWith(msgs));
    // Unlike a reply whose tries are used up, these carry no count of tries left.
    expect(page.threads.reroll(FELIX)).toEqual({ ok: false });
  });

  it.each([
    { what: 'a changed opinion', opinion: true, open: false },
    { what: 'feelings about a third Zoi', third: NOBODY, open: false },
    { what: 'a plan', plan: true, open: false },
    { what: 'an action', agreed: { go: 'park' }, open: false },
    { what: 'but not when none of these came about', open: true },
  ])('after $what', async ({ opinion = false, third, plan, agreed, open }) => {
    const page = await startTexting();
    const plans: object[] = [];
    brain.HalcyraMemory.setOpinion = () => opinion;
    Object.assign(brain.HalcyraChat, {
      findKnown: async () => third,
      prepareAct() {},
      askAgreed: async () => agreed,
      act: async () => true,
    });
    vi.stubGlobal('HalcyraPlans', {
      open: () => plans,
      // The plan lands in the list that open returns, so it can be found after the reply.
      spot: async () => plan && plans.push({ id: 'p1', owner: MINA, with: [FELIX] }),
    });
    await exchange(
      page,
      'hi',
      replies({ texts: ['hey'], feel: 'fond', about: { who: 'Ann', friendship: 1 } }),
    );
    // Only "ok" is compared, since a try that is allowed also returns its number and what is left.
    expect(page.threads.reroll(FELIX)).toMatchObject({ ok: open });
  });
});
