import { describe, expect, it, vi } from 'vitest';
import {
  exchange,
  LEO,
  MIA,
  PAIR,
  type Page,
  pass,
  saveWith,
  startPage,
  text,
} from '../../../tests/support/texting';
import { convKey } from '../../conversations/pair';
import type { Conversation, LadderReceipt, Receipt } from '../../core/conversation';
import { setReceipts } from './receipts';

it('orders a pair key as text', () => {
  expect([convKey(9, 10), convKey('100', 99)]).toEqual(['10_9', '100_99']);
});

// "|" is a text of the responder, "-" a text without a receipt.
it.each<[string, LadderReceipt, string]>([
  ['read | delivered sent -', 'failed', 'read | failed failed failed'],
  ['delivered | read gone blocked', 'failed', 'delivered | read gone blocked'],
  ['failed delivered read', 'sent', 'sent delivered read'],
  ['sent read failed delivered | jailed sent', 'read', 'sent read failed read | jailed read'],
  ['sent - | sent', 'read', 'sent - | read'],
])('receipts "%s" meet %s', (before, state, after) => {
  const msgs = before
    .split(' ')
    .map((rc) => text(rc === '|' ? LEO : MIA, rc, rc.length > 1 ? { rc: rc as Receipt } : {}));
  setReceipts({ conv: { msgs } as Conversation, sender: MIA, responder: LEO, upto: msgs.length }, state);
  expect(msgs.map(({ rc, t }) => rc ?? t).join(' ')).toBe(after);
});

it("folds a save from the first build into the played Zoi's chats", async () => {
  const msgs = [
    { f: 'me', t: 'hi', time: '09:00' },
    { f: 'them', t: 'hey' },
    { f: 'err', t: 'No reply' },
  ] as const;
  const thread = { name: 'Leo H.', msgs: [...msgs], last: 5, unread: true };
  const page = await startPage({ threads: { [LEO]: thread, [MIA]: thread, 404: { msgs: [] } } });
  expect(page.lines()).toEqual(['Mia: hi', 'Leo: hey', 'err: No reply']);
  expect(Object.keys(page.game.wf.state.convos ?? {})).toEqual([PAIR]);
  expect([page.game.wf.state.threads, page.threads.unreadCount()]).toEqual([undefined, 1]);
});

it('splits a saved raw reply, but never what the player typed', async () => {
  const raw = '{"status":"reply","texts":["one","two"],"thought":"hm"}';
  const page = await startPage(saveWith([text(LEO, raw), text(MIA, raw)]));
  page.threads.tidy(LEO);
  expect(page.lines()).toEqual(['Leo: one', 'Leo: two', 'thought: hm', `Mia: ${raw}`]);
  expect(page.conv().msgs.every(({ id }) => id)).toBe(true);
});

it('remembers a text for both Ruza, and forgets it again', async () => {
  const page = await startPage(saveWith([text(LEO, 'see\nyou', { id: 'm1' })]));
  const memories = () => [page.brain.mem(MIA, LEO).items, page.brain.mem(LEO, MIA).items];
  page.threads.remember(LEO, 'm1', true);
  expect(memories()).toEqual([
    [{ t: 'Leo said: "see you"', pinned: true, day: 'Tuesday 19:00' }],
    [{ t: 'I said: "see you"', pinned: true, day: 'Tuesday 19:00' }],
  ]);
  page.threads.remember(LEO, 'm1', false);
  expect(memories()).toEqual([[], []]);
});

describe('a damaged save', () => {
  const kept = text(MIA, 'precious', { rc: 'read' });

  it.each<[string, unknown, string[]]>([
    ['a store that is no map', 'precious', []],
    ['a store that is a list', [{ ids: [101, 202], msgs: [kept] }], ['Mia: precious (read)']],
    ['a record that is null', { [PAIR]: null, odd: { msgs: [kept] } }, []],
    ['a record of nothing but messages', { [PAIR]: { msgs: [kept] } }, ['Mia: precious (read)']],
    [
      'fields of the wrong form',
      { [PAIR]: { msgs: 'precious', unread: 1, names: null, wait: {}, block: 1 } },
      [],
    ],
    [
      'broken messages',
      {
        [PAIR]: {
          msgs: [null, 7, { from: MIA }, { t: 'precious' }, { from: 202, t: 'yo', rx: 'x', bondFx: 1 }],
        },
      },
      ['note: precious', 'Leo: yo'],
    ],
  ])('with %s leaves texting whole and loses no words', async (_, convos, readable) => {
    const page = await startPage(JSON.stringify({ convos }));
    await exchange(page, 'hello');
    expect(page.savedLines()).toEqual([...readable, 'Mia: hello (read)', 'Leo: ok']);
    expect(page.game.saved).toContain('precious');
    expect(page.threads.list()).toHaveLength(1);
  });

  it('is told from a sound one, which comes out unchanged', async () => {
    const first = await startPage();
    await exchange(first, 'hi', { status: 'read', texts: [], react: 'haha', bond: { Friendship: 1 } });
    const page = await startPage(first.game.saved);
    page.threads.list();
    expect(JSON.stringify(page.game.wf.state)).toBe(first.game.saved);
  });
});

describe('a long chat', () => {
  const longChat = (length: number) =>
    saveWith(Array.from({ length }, (_, i) => text(i % 2 ? LEO : MIA, `text ${i}`, { rc: 'read' })));
  const folds = (page: Page) => [page.brain.mem(MIA, LEO), page.brain.mem(LEO, MIA)];

  function foldsUpTo(page: Page, counts: number[]) {
    page.brain.memory.maybeFoldConv = vi.fn(async () => {
      for (const [side, memory] of folds(page).entries()) memory.upto = { [PAIR]: Number(counts[side]) };
      return true;
    });
    return page.brain.memory.maybeFoldConv;
  }

  async function turnDays(page: Page, days: number): Promise<void> {
    for (let day = 0; day < days; day++) {
      await page.setTime({ hour: 23 });
      await page.setTime({ hour: 1 });
    }
  }

  it.each([
    { folded: [20, 340], cut: 20 },
    { folded: [80, 90], cut: 50 },
    { folded: [Number.NaN, 90], cut: 0 },
  ])('loses only what both remember: $folded', async ({ folded, cut }) => {
    const page = await startPage(longChat(348));
    foldsUpTo(page, folded);
    await exchange(page, 'hi');
    expect(page.savedLines()).toHaveLength(350 - cut);
    expect(page.conv().msgs[0]?.t).toBe(`text ${cut}`);
    expect(folds(page).map(({ upto }) => upto?.[PAIR])).toEqual(folded.map((count) => count - cut));
  });

  it('is folded once a week, or as soon afterwards as there is an AI', async () => {
    const page = await startPage(longChat(350));
    const fold = foldsUpTo(page, [340, 340]);
    const { cfg } = page.brain;
    await turnDays(page, 6);
    page.brain.cfg = {};
    await turnDays(page, 2);
    expect(fold).not.toHaveBeenCalled();

    page.brain.cfg = cfg;
    await turnDays(page, 1);
    const names = { [MIA]: 'Mia Park', [LEO]: 'Leo Han' };
    expect(fold).toHaveBeenCalledExactlyOnceWith(page.conv(), PAIR, names, cfg, true, 'Tuesday 01:00');
    expect([page.savedLines().length, page.game.wf.state.hcFoldDays]).toEqual([300, 0]);
  });

  it("is not folded into another save's memories", async () => {
    const state = { ...longChat(4), hcFoldDays: 6 };
    Object.assign(state.convos ?? {}, { '101_404': { msgs: [text(MIA, 'hi')] } });
    const page = await startPage(state);
    const fold = vi.fn(() => new Promise<boolean>((settle) => setTimeout(settle, 5000, true)));
    page.brain.memory.maybeFoldConv = fold;
    page.brain.talk.foldAllTalk = vi.fn();
    await turnDays(page, 1);
    page.load(longChat(4));
    await pass(20);
    expect(fold).toHaveBeenCalledOnce();
    expect(page.brain.talk.foldAllTalk).not.toHaveBeenCalled();
  });
});
