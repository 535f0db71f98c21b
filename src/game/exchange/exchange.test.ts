import { describe, expect, it, vi } from 'vitest';
import {
  exchange,
  FAILS,
  KID,
  LEO,
  MIA,
  pass,
  saveWith,
  says,
  startPage,
  text,
  until,
} from '../../../tests/support/texting';

describe('a text and its answer', () => {
  it('climbs the receipts, is answered in turn and saved', async () => {
    const page = await startPage();
    page.ai.script.push({
      ...says('hey you', 'all good'),
      thought: 'She wrote!',
      react: 'love',
      reply_to: 1,
    });
    page.threads.send(LEO, 'how are you?');
    const [mine] = page.conv().msgs;
    const stages = new Set<string>();
    await until(() => stages.add(`${mine?.rc} ${mine?.aiStage ?? ''}`) && !page.state().running);

    expect([...stages]).toEqual(['sent wait', 'delivered wait', 'delivered out', 'delivered ', 'read ']);
    expect(page.savedLines()).toEqual([
      'Mia: how are you? (read)',
      'Leo: hey you',
      'Leo: all good',
      'thought: She wrote!',
    ]);
    expect(mine?.rx).toEqual({ [LEO]: 'love' });
    expect(page.conv().msgs.map(({ replyTo }) => replyTo)).toEqual([
      undefined,
      mine?.id,
      undefined,
      undefined,
    ]);
    expect(page.banners).toEqual(['Leo Han: hey you', 'Leo Han: all good']);
    expect(page.threads.unreadCount()).toBe(1);
  });

  it('arrives as read, without a banner, while the player looks at the chat', async () => {
    const page = await startPage();
    Object.assign((await import('../../chrome/screens')).route, { screen: 'thread', openId: LEO });
    (await import('../../core/view')).view.panelOpen = true;
    await exchange(page, 'hi');
    expect([page.conv().msgs[1]?.rc, page.banners, page.threads.unreadCount()]).toEqual(['read', [], 0]);
  });

  it('answers a burst with one request', async () => {
    const page = await startPage();
    for (const words of ['one', 'two', 'three']) {
      page.threads.send(LEO, words);
      await pass(4);
    }
    await page.settle();
    expect(page.ai.requests).toHaveLength(1);
    expect(page.lines()).toEqual(['Mia: one (read)', 'Mia: two (read)', 'Mia: three (read)', 'Leo: ok']);
  });

  it('never shows an older answer after a newer text', async () => {
    const page = await startPage();
    page.ai.script.push(says('stale'), says('fresh'));
    page.threads.send(LEO, 'one');
    await until(() => page.state().typing);
    await exchange(page, 'two');
    expect(page.lines()).toEqual(['Mia: one (read)', 'Mia: two (read)', 'Leo: fresh']);
  });

  it('stores a text that the phone sends twice once, under its own id', async () => {
    const page = await startPage();
    for (const id of ['mk3x9a1b2', 'mk3x9a1b2', '<b>']) page.threads.send(LEO, 'hi', null, id);
    expect(page.conv().msgs.map(({ id }) => id)).toEqual(['mk3x9a1b2', expect.stringMatching(/^m\w+$/)]);
  });

  it('fails when the AI does, and goes again on a retry', async () => {
    const page = await startPage();
    page.threads.send(LEO, 'one');
    await exchange(page, 'two', FAILS);
    expect(page.savedLines()).toEqual(['Mia: one (failed)', 'Mia: two (failed)']);
    page.threads.retry(LEO);
    await page.settle();
    expect(page.lines()).toEqual(['Mia: one (read)', 'Mia: two (read)', 'Leo: ok']);
  });

  it('stays on sent, with a note, while no AI is chosen', async () => {
    const page = await startPage();
    page.brain.cfg = {};
    await exchange(page, 'hi');
    expect(page.lines()).toEqual(['Mia: hi (sent)', expect.stringContaining('note: No AI chosen yet.')]);
  });

  it('gives a later attempt the action note of the first, and the chat gets it back when all fail', async () => {
    const actNote = { who: LEO, text: 'You did bake the cake.' };
    const page = await startPage(saveWith([], { actNote }));
    await exchange(page, 'well?', { fail: { kind: 'http', gateway: true } }, FAILS);
    expect(page.ai.requests).toEqual(Array(2).fill(expect.stringContaining(actNote.text)));
    expect(page.conv().actNote).toEqual(actNote);
  });
});

describe('asking once more', () => {
  const OLD = 'did you see the lights by the river';
  const NEAR = `${OLD} tonight`;

  it.each([
    ['a copy gives way to a fresh reply', [says(OLD), says('sure')], 'reply.repeated', 'sure'],
    ['a copy stands when the second ask fails', [says(NEAR), FAILS], 'reply.repeated', NEAR],
    ['a copy stands when the second copies more', [says(NEAR), says(OLD)], 'reply.repeated', NEAR],
    ['an empty reply is asked for again', [says('...'), says('sure')], 'reply.empty', 'sure'],
  ])('%s', async (_, answers, note, shown) => {
    const page = await startPage(saveWith([text(LEO, OLD, { ai: true })]));
    await exchange(page, 'hm?', ...answers);
    expect(page.ai.requests[1]).toContain(note);
    expect(page.lines().slice(2)).toEqual([`Leo: ${shown}`]);
  });

  it('asks nothing when code leaves the texts on read', async () => {
    const page = await startPage();
    vi.stubGlobal('HalcyraVoice', { plan: () => ({ answer: false }) });
    await exchange(page, 'hi');
    expect([page.lines(), page.ai.requests, page.conv().wait?.status]).toEqual([
      ['Mia: hi (read)'],
      [],
      'read',
    ]);
  });
});

describe('a swap to the Zoi who is answering', () => {
  it('shows their words as they are typed, and holds a text of theirs until the answer has ended', async () => {
    const page = await startPage();
    const { writingNow } = await import('./draft');
    page.ai.script.push(says('on my way to you right now'), says('good'));
    page.threads.send(LEO, 'where are you?');
    await until(() => page.ai.requests.length);
    expect(writingNow()).toEqual({});

    page.play(LEO);
    page.threads.send(MIA, 'nearly there');
    const seen = new Set<string | undefined>();
    await until(() => seen.add(writingNow()[MIA]).size > 12);
    const words = [...seen].filter(Boolean);
    expect(words[0]).toBe('on m');
    expect(words.every((typed) => 'on my way to you right now'.startsWith(String(typed)))).toBe(true);

    // The waiting text keeps its sender, whoever is played by the time it goes.
    page.play(MIA);
    await pass(10);
    expect(page.lines().slice(1)).toEqual(['Leo: on my way to you right now', 'Leo: nearly there (sent)']);
    expect(page.ai.requests).toHaveLength(1);
  });
});

describe('texts that cannot get through', () => {
  const died = { type: 'game_event', event: 'zoi.died', params: { entity_id: 202 } };

  it.each([
    { what: 'death', dead: true, end: 'gone' },
    { what: 'jail', jailed: true, end: 'jailed' },
    { what: 'a block', block: { by: LEO }, end: 'blocked' },
    { what: "the player's own block", block: { by: MIA, own: true }, end: 'blocked' },
    { what: 'a block before jail', block: { by: LEO }, jailed: true, end: 'blocked' },
    { what: 'death before both', dead: true, block: { by: LEO }, jailed: true, end: 'gone' },
  ])('$what', async ({ dead, jailed, block, end }) => {
    const earlier = [text(MIA, 'seen', { rc: 'read' }), text(MIA, 'lost', { rc: 'failed' })];
    const page = await startPage(saveWith(earlier, { block }));
    if (dead) page.game.listeners[0]?.(died);
    if (jailed) page.game.jailed.add(LEO);
    await exchange(page, 'hello?');
    expect(page.savedLines()).toEqual(['Mia: seen (read)', `Mia: lost (${end})`, `Mia: hello? (${end})`]);
    expect([page.ai.requests, Boolean(page.conv().gone)]).toEqual([[], Boolean(dead)]);
  });

  it.each([
    ['her own block', { by: MIA, own: true }, undefined, 1],
    ['hers over his', { by: MIA, mine: { by: LEO } }, { by: LEO }, 0],
    ['hers under his', { by: LEO, mine: { by: MIA, own: true } }, { by: LEO }, 0],
  ])('are unblocked on her side only: %s', async (_, block, left, textsAboutIt) => {
    const page = await startPage(saveWith([], { block }));
    vi.stubGlobal('HalcyraPrompts', { t: (name: string) => name });
    page.ai.script.push(says('oh, hello again'));
    (await import('./player-unblock')).playerUnblock(LEO);
    await pass(60);
    expect([page.conv().block, page.conv().msgs[0]?.t]).toEqual([left, 'Mia unblocked Leo']);
    expect(page.ai.requests).toHaveLength(textsAboutIt);
  });

  it('go through again after a release', async () => {
    const page = await startPage();
    page.game.jailed.add(LEO);
    await exchange(page, 'one');
    page.game.jailed.clear();
    await pass(60);
    await exchange(page, 'two');
    expect(page.lines()).toEqual(['Mia: one (jailed)', 'Mia: two (read)', 'Leo: ok']);
  });

  it('are not held up by a slow jail answer, which counts for the next text', async () => {
    const page = await startPage();
    page.game.jailed.add(LEO);
    page.game.slow['crime.get_status'] = 4000;
    await exchange(page, 'one');
    await exchange(page, 'two');
    expect(page.lines()).toEqual(['Mia: one (read)', 'Leo: ok', 'Mia: two (jailed)']);
  });

  it('never reach a child', async () => {
    const page = await startPage();
    page.threads.send(KID, 'hi');
    await pass(60);
    expect(page.ai.requests).toEqual([]);
  });
});

describe('a text that a Zoi starts', () => {
  it("leaves the player's failed text alone, and cannot be tried again", async () => {
    const page = await startPage(saveWith([text(MIA, 'lost', { rc: 'failed' })]));
    const waiter = vi.fn();
    page.ai.script.push(FAILS, says('guess what'));
    page.startExchange(page.conv(), MIA, LEO, 'milestone', 'a new job', waiter);
    page.startExchange(page.conv(), MIA, LEO, 'milestone', 'a new flat', waiter);
    await page.settle();
    expect(page.lines()).toEqual(['Mia: lost (failed)']);

    page.startExchange(page.conv(), MIA, LEO, 'proactive', 'bored', waiter);
    await page.settle();
    expect(waiter.mock.calls.flat()).toMatchObject([
      { status: 'busy', shown: 0 },
      { status: 'failed', shown: 0 },
      { status: 'reply', shown: 1 },
    ]);
    expect(page.conv().msgs[1]).toMatchObject({ t: 'guess what', first: true, noReroll: true });
  });

  it('is not sent by a sleeper, who reads nothing either', async () => {
    const page = await startPage(saveWith([text(MIA, 'night', { rc: 'delivered' })]));
    page.brain.asleep = true;
    page.startExchange(page.conv(), MIA, LEO, 'proactive', 'bored');
    await page.settle();
    expect([page.lines(), page.conv().wait]).toEqual([['Mia: night (delivered)'], undefined]);
  });
});
