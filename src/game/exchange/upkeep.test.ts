import { describe, expect, it, vi } from 'vitest';
import {
  exchange,
  LEO,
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

describe('a page that is killed', () => {
  it('loses, doubles and hangs nothing, whenever the save was written', async () => {
    const killed = await startPage();
    killed.ai.script.push(says('first half', 'second half'));
    killed.threads.send(LEO, 'hi');
    const saves = new Set<string>();
    // What the page saved itself, and what a save by the game would hold at that moment.
    await until(
      () => saves.add(killed.game.saved).add(JSON.stringify(killed.game.wf.state)) && !killed.state().running,
    );
    expect(saves.size).toBeGreaterThan(5);

    for (const saved of saves) {
      const page = await startPage(saved);
      await pass(30);
      if (page.lines().includes('Mia: hi (failed)')) page.threads.retry(LEO);
      await page.settle();
      const [mine, ...answer] = page.lines();
      expect(mine, saved).toBe('Mia: hi (read)');
      expect(['Leo: ok', 'Leo: first half', 'Leo: first half,Leo: second half'], saved).toContain(
        answer.join(),
      );
      expect(JSON.stringify(page.conv()), saved).not.toMatch(/aiStage|replyDue/);
    }
  });

  it('sends again only a newest text', async () => {
    const page = await startPage(
      saveWith([text(MIA, 'old', { rc: 'sent' }), text(LEO, 'yes', { ai: true })]),
    );
    await pass(30);
    expect(page.ai.requests).toEqual([]);
  });
});

describe('another save loaded', () => {
  const MOMENTS: Record<string, (page: Page) => unknown> = {
    'in the start checks': () => true,
    'in the burst': (page) => page.conv().msgs[0]?.rc === 'delivered',
    'while the context is built': (page) => vi.mocked(page.brain.talk.context)?.mock.calls.length,
    'while the request is out': (page) => page.ai.requests.length,
    'while the reply is typed': (page) => page.state().typing,
    'while the effects are on their way': (page) => !page.state().running,
  };

  it.each(Object.entries(MOMENTS))('%s: nothing of the old one lands in it', async (_, reached) => {
    const page = await startPage();
    const act = vi.fn();
    const soon = <T>(value: T) => new Promise<T>((settle) => setTimeout(settle, 30_000, value));
    vi.spyOn(page.brain.talk, 'context');
    Object.assign(page.brain.talk, {
      act,
      prepareAct() {},
      askAgreed: () => soon({ go: 'park' }),
      findKnown: () => soon('404'),
    });
    page.ai.script.push({
      ...says('sure'),
      bond: { Friendship: 3 },
      about: { who: 'Ann', friendship: -2 },
    });
    page.threads.send(LEO, 'come to the park');
    await until(() => reached(page));

    const other = saveWith([text(LEO, 'another life', { ai: true })]);
    const [asLoaded, asked] = [JSON.stringify(other), page.ai.requests.length];
    page.load(other);
    await pass(120);
    expect(JSON.stringify(other)).toBe(asLoaded);
    expect([page.game.bond.Friendship, page.ai.requests.length, act.mock.calls]).toEqual([40, asked, []]);

    page.ai.script.length = 0;
    await exchange(page, 'hello');
    expect(page.lines()).toEqual(['Leo: another life', 'Mia: hello (read)', 'Leo: ok']);
  });

  it('drops a waiting text, tells the waiter once and resumes what the new save left on sent', async () => {
    const page = await startPage(saveWith([]));
    const waiter = vi.fn();
    page.startExchange(page.conv(), MIA, LEO, 'milestone', 'a new job', waiter);
    await until(() => page.state().typing);
    page.play(LEO);
    page.threads.send(MIA, 'crossing');
    page.play(MIA);
    page.load(saveWith([text(MIA, 'still there?', { rc: 'sent', aiStage: 'out' })]));
    expect(page.state().draft).toBeUndefined();
    await pass(60);
    expect(page.lines()).toEqual(['Mia: still there? (read)', 'Leo: ok']);
    expect(waiter.mock.calls).toEqual([[{ status: 'dropped', shown: 0, why: 'stopped' }]]);
  });
});

it('an action note is told once, although a household switch stopped the request that held it', async () => {
  const page = await startPage(saveWith([], { actNote: { who: LEO, text: 'You did bake the cake.' } }));
  const { saveLoaded } = await import('../../core/lifecycle');
  page.threads.send(LEO, 'well?');
  await until(() => page.ai.requests.length);
  saveLoaded.run({ state: page.game.wf.state, real: false });
  // The next exchange takes the note before the stopped one has its answer.
  expect(page.conv().actNote).toBeDefined();
  delete page.conv().actNote;
  await pass(60);
  expect(page.conv().actNote).toBeUndefined();
});

it('a chat cleared in the middle of a reply stays cleared, and both phones are put away', async () => {
  const page = await startPage();
  const out: Record<string, boolean> = {};
  page.brain.talk.phoneHold = (zoi, on) => void Object.assign(out, { [zoi]: on });
  page.threads.send(LEO, 'hi');
  await until(() => page.state().typing);
  page.threads.clear([PAIR]);
  await pass(60);
  expect([JSON.parse(page.game.saved).convos, page.banners]).toEqual([{}, []]);
  expect([out, page.state().typing]).toEqual([{ [MIA]: false, [LEO]: false }, undefined]);
});

describe('an owed reply', () => {
  it('waits unread while the Zoi sleeps, uses up no tries, and comes when they wake', async () => {
    const page = await startPage();
    page.brain.asleep = true;
    await exchange(page, 'up yet?');
    await pass(30 * 60);
    await page.settle();
    expect([page.lines(), page.ai.requests]).toEqual([['Mia: up yet? (delivered)'], []]);
    expect(page.conv().wait).toMatchObject({ status: 'unread', asleep: true, tries: 0 });

    page.brain.asleep = false;
    await pass(120);
    expect([page.lines(), page.conv().wait]).toEqual([['Mia: up yet? (read)', 'Leo: ok'], undefined]);
    expect(page.ai.requests[0]).toContain('reply.prior.unread');
  });

  it('is looked at every thirty game minutes, twelve times at most', async () => {
    const page = await startPage();
    page.ai.script.push(...Array(20).fill({ status: 'read', texts: [] }));
    await exchange(page, 'well?');
    await page.setTime({ minute: 29 });
    await pass(300);
    expect(page.ai.requests).toHaveLength(1);

    for (let day = 1003; day < 1020; day++) {
      await page.setTime({ day });
      await pass(70);
    }
    expect(page.ai.requests).toHaveLength(13);
  });
});
