/*
 * These tests cut a text exchange short in different ways and check what is left of it: a killed
 * page, a loaded save, a household switch, a block, a cleared chat, a Zoi who sleeps. A test
 * starts a page, often from a prepared save, queues what the AI will answer, sends a text and
 * waits with `until` for the moment at which to interfere. It then lets enough time pass for late
 * work to land, and compares the chat, the prompts or the save. The order matters: the AI's answer
 * is queued before the text that asks for it.
 */
import { describe, expect, it, vi } from 'vitest';
import type { ModState } from '../../../sandbox/game/levers';
import { brain, CAST, FELIX, MINA, NOBODY, pass, until } from '../../../tests/support/node';
import {
  exchange,
  FAILS,
  PAIR,
  type Page,
  replies,
  saveWith,
  says,
  startTexting,
  text,
} from '../../../tests/support/texting';

describe('a page that is killed', () => {
  // Collects the states that one exchange goes through, then starts a new page from each of them.
  // Wherever the cut fell, the player's text must be there once and read, with an answer after it.
  it('loses, doubles and hangs nothing, whenever the save was written', async () => {
    const killed = await startTexting();
    killed.ai.next(says('first half', 'second half'));
    killed.threads.send(FELIX, 'hi');
    // A set, because the polling meets the same state many times and each distinct one needs only
    // one run below.
    const saves = new Set<string>();
    // What the page saved itself, and what a save by the game would hold at that moment.
    await until(
      () => saves.add(killed.saved()).add(JSON.stringify(killed.wf.state)) && !killed.state().running,
    );
    // The expectations below run once per save, so with hardly any saves the test would pass
    // without having shown anything.
    expect(saves.size).toBeGreaterThan(5);

    // The save is handed to `expect` as its message, so a failure shows the state that led to it.
    for (const saved of saves) {
      const page = await startTexting(saved);
      await pass(30_000);
      if (page.lines().includes('Mina: hi (failed)')) page.threads.retry(FELIX);
      await page.settle();
      const [mine, ...answer] = page.lines();
      expect(mine, saved).toBe('Mina: hi (read)');
      // The new page has no queued halves, so an exchange that starts over ends in "ok". A save
      // made between the two texts may keep the first half alone, and a later one has both, which
      // `join` puts together with a comma.
      expect(['Felix: ok', 'Felix: first half', 'Felix: first half,Felix: second half'], saved).toContain(
        answer.join(),
      );
      expect(JSON.stringify(page.conv()), saved).not.toMatch(/aiStage|replyDue/);
    }
  });

  // Mina's text is on sent, but Felix's came after it. `resumeSent` looks at the last text only,
  // so no request may go out.
  it('sends again only a newest text', async () => {
    const page = await startTexting(
      saveWith([text(MINA, 'old', { rc: 'sent' }), text(FELIX, 'yes', { ai: true })]),
    );
    await pass(30_000);
    expect(page.prompts()).toEqual([]);
  });
});

describe('another save loaded', () => {
  // `resumeOnceKnown` leaves the resume due until the owner is known, so refused reads may delay
  // the answer but not lose it.
  it('answers what was left on sent although the game refused the contacts at first', async () => {
    const page = await startTexting();
    for (const command of ['contacts.get_all', 'entity.reflect']) page.sandbox.refuse(command);
    page.load(saveWith([text(MINA, 'still there?', { rc: 'sent' })]));
    await pass(30_000);
    expect(page.lines()).toEqual(['Mina: still there? (read)', 'Felix: ok']);
  });

  it('tells whoever is texted at once the name that the world read has given', async () => {
    const page = await startTexting();
    page.sandbox.delay('entity.get_character_info', 10_000, { times: 'always' });
    page.load(saveWith([]));
    page.threads.send(FELIX, 'hi');
    await until(() => page.prompts().length);
    expect(page.prompts().pop()).toContain('<dm.intro Felix Brandt,Mina Park>');
  });

  // Points in the life of one exchange, from its first checks to the time after it has ended. Each
  // is a condition that `until` polls, and its key becomes the name of the test.
  const MOMENTS: Record<string, (page: Page) => unknown> = {
    'in the start checks': () => true,
    'in the burst': (page) => page.conv().msgs[0]?.rc === 'delivered',
    'while the context is built': () => vi.mocked(brain.HalcyraChat.context)?.mock.calls.length,
    'while the request is out': (page) => page.prompts().length,
    'while the reply is typed': (page) => page.state().typing,
    'while the effects are on their way': (page) => !page.state().running,
  };

  it.each(Object.entries(MOMENTS))('%s: nothing of the old one lands in it', async (_, reached) => {
    const page = await startTexting();
    const act = vi.fn();
    // Settles after 30 s, so what the old chat asked for comes back well after the load but within
    // the 120 s that the test waits.
    const soon = <T>(value: T) => new Promise<T>((settle) => setTimeout(settle, 30_000, value));
    vi.spyOn(brain.HalcyraChat, 'context');
    Object.assign(brain.HalcyraChat, {
      act,
      prepareAct() {},
      askAgreed: () => soon({ go: 'park' }),
      findKnown: () => soon(NOBODY),
    });
    // The reply carries changes to relationships besides its text, so that there are effects which
    // could wrongly reach the loaded save.
    page.ai.next(
      replies({ texts: ['sure'], bond: { Friendship: 3 }, about: { who: 'Ann', friendship: -2 } }),
    );
    page.threads.send(FELIX, 'come to the park');
    await until(() => reached(page));

    const other = { hcSaveId: 'other', ...saveWith([text(FELIX, 'another life', { ai: true })]) };
    // Taken before the load, as text and as a number, so that nothing the page does later can
    // shift what it is compared with.
    const [asLoaded, asked] = [JSON.stringify(other), page.prompts().length];
    page.load(other);
    await pass(120_000);
    // Compares the whole state, so a stray message, note or mark from the old exchange would show
    // wherever it was written.
    expect(JSON.stringify(page.wf.state)).toBe(asLoaded);
    expect([page.bond().Friendship, page.prompts().length, act.mock.calls]).toEqual([40, asked, []]);

    // The loaded chat must not only stay untouched but also still be able to hold an exchange of
    // its own.
    page.ai.behave();
    page.ai.usually(says('ok'));
    await exchange(page, 'hello');
    expect(page.lines()).toEqual(['Felix: another life', 'Mina: hello (read)', 'Felix: ok']);
  });

  it('drops a waiting text, tells the waiter once and resumes what the new save left on sent', async () => {
    const page = await startTexting(saveWith([]));
    const waiter = vi.fn();
    page.ai.next(says('you will never guess who has just been given the job at the library'));
    page.startExchange(page.conv(), MINA, FELIX, 'milestone', 'a new job', waiter);
    await until(() => page.state().typing);
    await page.play(FELIX);
    // Sent while the milestone exchange is still running, so this is the waiting text that must be
    // gone from the draft after the load.
    page.threads.send(MINA, 'crossing');
    await page.play(MINA);
    // Until her name has been read, nobody could be told who has texted.
    page.sandbox.delay('entity.get_character_info', 5000, { times: 'always' });
    page.load(saveWith([text(MINA, 'still there?', { rc: 'sent', aiStage: 'out' })]));
    expect(page.state().draft).toBeUndefined();
    await pass(60_000);
    expect(page.lines()).toEqual(['Mina: still there? (read)', 'Felix: ok']);
    expect(page.prompts().pop()).toContain('<dm.intro Felix Brandt,Mina Park>');
    // Compares the full list of calls, so telling the waiter twice fails just as not telling it
    // does.
    expect(waiter.mock.calls).toEqual([[{ status: 'dropped', shown: 0, why: 'stopped' }]]);
  });
});

describe('a household switch', () => {
  // The number is how many messages the chat holds when the switch comes: 1 is the player's text
  // alone, 2 adds the first reply, and 3 has both replies with the friendship note still to come.
  it.each([
    ['before anything was asked', 1],
    ['after one of two texts', 2],
    ['while it moves their relationship', 3],
  ])('breaks off no answer %s, nor what it does to the two', async (_, messages) => {
    const page = await startTexting();
    page.ai.next(replies({ texts: ['on my way', 'be there soon'], bond: { Friendship: 3 } }));
    page.threads.send(FELIX, 'coming?');
    await until(() => page.conv().msgs.length === messages);
    page.sandbox.switchHousehold(CAST.bestFriend);
    await page.settle();
    expect(page.savedLines()).toEqual([
      'Mina: coming? (read)',
      'Felix: on my way',
      'Felix: be there soon',
      'note: Friendship +6',
    ]);
  });

  it('breaks off no Try again', async () => {
    const page = await startTexting();
    await exchange(page, 'coming?');
    page.ai.next(says('on my way'));
    page.threads.reroll(FELIX);
    page.sandbox.switchHousehold(CAST.bestFriend);
    await page.settle();
    expect(page.savedLines()).toEqual(['Mina: coming? (read)', 'Felix: on my way']);
  });

  // When the restore comes, both versions hold a single text, so their number cannot tell them
  // apart. It is the ids in `hasSameTexts` that differ and let the answer be stopped.
  it('is told from a restore of other texts, which ends the answer', async () => {
    const page = await startTexting();
    page.threads.send(FELIX, 'coming?');
    await until(() => page.state().typing);
    page.sandbox.restore(saveWith([text(FELIX, 'hello', { ai: true })]) as ModState);
    await pass(60_000);
    expect([page.lines(), page.state().typing]).toEqual([['Felix: hello'], undefined]);
  });

  // No answer is on its way here, so `isUnchanged` goes by the full comparison. The tapback makes
  // the two differ, and the restored record stays in the store.
  it('is told from a restore of the same texts, which brings their tapbacks back', async () => {
    const page = await startTexting();
    await exchange(page, 'coming?');
    const backup = page.sandbox.savedState();
    page.threads.react(FELIX, page.conv().msgs[1]?.id ?? '', 'love');
    page.sandbox.restore(backup);
    await pass(1000);
    expect(page.conv().msgs[1]?.rx).toBeUndefined();
  });
});

it('an action note is told once, although a block stopped the request that held it', async () => {
  const page = await startTexting(saveWith([], { actNote: { who: FELIX, text: 'You did bake the cake.' } }));
  page.threads.send(FELIX, 'well?');
  await until(() => page.prompts().length);
  page.threads.block?.(FELIX);
  // The next exchange takes the note before the stopped one has its answer.
  expect(page.conv().actNote).toBeDefined();
  // Plays the part of that next exchange. If the stopped request put the note back once its answer
  // came, the last expectation would find it.
  delete page.conv().actNote;
  await pass(60_000);
  expect(page.conv().actNote).toBeUndefined();
});

it('the phone is told of its texts whose chat was cleared, and of none that came again', async () => {
  const page = await startTexting();
  const told = () => page.globals.HalcyraPhone.phoneSnapshot?.().session.cleared;
  page.threads.send(FELIX, 'coming?', null, 'mphone');
  await page.settle();
  expect(told()).toEqual([]);
  page.threads.clear([PAIR]);
  expect(told()).toEqual(['mphone']);
  page.threads.send(FELIX, 'coming?', null, 'mphone');
  expect(told()).toEqual([]);
});

it('a chat cleared in the middle of a reply stays cleared, and both phones are put away', async () => {
  const page = await startTexting();
  // Holds the last value given for each Zoi, so a phone that was taken out must have been put away
  // again to end as false.
  const out: Record<string, boolean> = {};
  brain.HalcyraChat.phoneHold = (zoi, on) => void Object.assign(out, { [zoi]: on });
  page.threads.send(FELIX, 'hi');
  await until(() => page.state().typing);
  page.threads.clear([PAIR]);
  await pass(60_000);
  // After a minute any late work has had its chance. An empty `convos` shows that it did not bring
  // the deleted chat back.
  expect([JSON.parse(page.saved()).convos, page.banners]).toEqual([{}, []]);
  expect([out, page.state().typing]).toEqual([{ [MINA]: false, [FELIX]: false }, undefined]);
});

it('a chat that is cleared keeps its blocks and who the two are', async () => {
  const block = { by: FELIX, mine: { by: MINA, own: true } };
  const names = { [FELIX]: 'Felix Brandt' };
  const page = await startTexting(saveWith([text(MINA, 'hi')], { block, names, blockTimes: { [FELIX]: 2 } }));
  page.wf.state.hcSetAside = [PAIR, 'other'].map((key) => ({ key, found: 'old words' }));
  const before = page.conv();
  page.threads.clear([PAIR]);
  expect(page.conv()).toMatchObject({ msgs: [], names, block, blockTimes: { [FELIX]: 2 } });
  // Late work still holds the old record, so emptying that one in place would let its texts into
  // the cleared chat.
  expect(page.conv()).not.toBe(before);
  expect(page.wf.state.hcSetAside).toEqual([{ key: 'other', found: 'old words' }]);
});

describe('an owed reply', () => {
  // Each stretch of 900 s is fifteen times the gap between looks at a sleeper. Were those looks
  // counted, the limit of twelve tries would be reached and no reply would come on waking.
  it('waits unread while the Zoi sleeps, uses up no tries, and comes when they wake', async () => {
    const page = await startTexting();
    page.sandbox.sleep(CAST.ten, true);
    await exchange(page, 'up yet?');
    await pass(900_000);
    const chooseAi = page.chooseNoAi();
    await pass(900_000);
    chooseAi();
    await page.settle();
    expect([page.lines(), page.prompts()]).toEqual([['Mina: up yet? (delivered)'], []]);
    expect(page.conv().wait).toMatchObject({ status: 'unread', asleep: true, tries: 0 });

    page.sandbox.sleep(CAST.ten, false);
    await pass(120_000);
    expect([page.lines(), page.conv().wait]).toEqual([['Mina: up yet? (read)', 'Felix: ok'], undefined]);
    expect(page.prompts()[0]).toContain('reply.prior.unread');
  });

  // The player's text as Felix fails, yet it still settles what Felix owed, so waking him must not
  // bring a written reply on top.
  it('is not written once the player has answered as that Zoi, whatever became of the answer', async () => {
    const page = await startTexting();
    page.sandbox.sleep(CAST.ten, true);
    await exchange(page, 'up yet?');
    await page.play(FELIX);
    page.ai.next(FAILS);
    page.threads.send(MINA, 'I am');
    await page.settle();
    await page.play(MINA);
    page.sandbox.sleep(CAST.ten, false);
    await pass(120_000);
    expect(page.lines()).toEqual(['Mina: up yet? (delivered)', 'Felix: I am (failed)']);
  });

  it('is not put off by the load of an older copy until the game has caught up', async () => {
    const page = await startTexting();
    await exchange(page, 'well?', replies({ status: 'read', texts: [] }));
    // The third argument is the day. Going back to day 995 puts the game minute noted with the
    // wait in the future, and the look must come without the clock first catching up.
    await page.setClock(19, 0, 995);
    await pass(60_000);
    expect(page.lines()).toEqual(['Mina: well? (read)', 'Felix: ok']);
  });

  it('is looked at every thirty game minutes, twelve times at most', async () => {
    const page = await startTexting();
    // More answers than can be used, so that it is the limit on tries and not an empty queue that
    // ends the looks.
    page.ai.next(...Array(20).fill(replies({ status: 'read', texts: [] })));
    await exchange(page, 'well?');
    // Only a check-back comes for texts that were read earlier.
    await exchange(page, 'hello?');
    expect(page.prompts()[1]).not.toContain('reply.prior');
    // While the player plays whoever owes it, no look is used up.
    await page.play(FELIX);
    // Two game hours make a look due, but Felix is the one being played, so `checkBack` passes
    // over the chat.
    await page.setClock(21);
    await pass(120_000);
    expect(page.conv().wait?.tries).toBe(0);
    await page.play(MINA);
    await page.setClock(19);
    // At 29 game minutes the look is not due yet, although the 300 s that follow are far more than
    // the real time it needs.
    await page.setClock(19, 29);
    await pass(300_000);
    expect(page.prompts()).toHaveLength(2);

    // Seventeen days, each with enough game time and real time for one look. Twelve of them are
    // used, which with the two exchanges above makes 14 prompts, and the last five days add none.
    for (let day = 1003; day < 1020; day++) {
      await page.setClock(19, 29, day);
      await pass(70_000);
    }
    expect(page.prompts()).toHaveLength(14);
  });
});
