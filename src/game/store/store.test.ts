/*
 * Checks what the chat store does to saved data: receipts, ids, the move from the first build's
 * format, raw replies, pinned memories, damaged saves and the folding of long chats. Apart from
 * the pair key and receipt tables, the tests start a whole texting page from a prepared save, act
 * through it, and then compare the visible lines, the state or the saved text. Folding tests
 * replace functions on the shared `brain`, so they do so after the page has started.
 */
import { describe, expect, it, vi } from 'vitest';
import { brain, FELIX, MINA, pass } from '../../../tests/support/node';
import {
  exchange,
  PAIR,
  type Page,
  replies,
  saveWith,
  startTexting,
  text,
} from '../../../tests/support/texting';
import { convKey } from '../../conversations/pair';
import type { MemoryRecord } from '../../core/brain/memory';
import type { Conversation, LadderReceipt, Receipt } from '../../core/records/conversation';
import { setReceipts } from './receipts';

const memoryOf = (owner: string, about: string) =>
  brain.HalcyraMemory.mem?.(owner, about, true) as MemoryRecord;

// Compared as text, "10" comes before "9" because "1" sorts before "9"; number and string ids give
// the same key.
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
  // A word longer than one character becomes both the receipt and the words of its text, while "|"
  // and "-" get no receipt. Printing `rc ?? t` below therefore gives the table's own notation
  // back.
  const msgs = before
    .split(' ')
    .map((rc) => text(rc === '|' ? FELIX : MINA, rc, rc.length > 1 ? { rc: rc as Receipt } : {}));
  // The walk goes from the newest text back. In the fourth row the last "sent" becomes read and
  // "jailed" is left alone; beyond the bar "delivered" catches up, "failed" is skipped, and the
  // older "read" ends the walk, so the first "sent" stays.
  setReceipts({ conv: { msgs } as Conversation, sender: MINA, responder: FELIX, upto: msgs.length }, state);
  expect(msgs.map(({ rc, t }) => rc ?? t).join(' ')).toBe(after);
});

it('tells the phone the same ids after a restart, of texts that were stored without any', async () => {
  const page = await startTexting(saveWith([text(FELIX, 'old words', { id: undefined })]));
  const idTold = (host: Pick<Page, 'globals'>) =>
    host.globals.HalcyraPhone.phoneSnapshot?.().threads[PAIR]?.msgs[0]?.id;
  const told = idTold(page);
  // Without this, two missing ids would count as equal below.
  expect(told).toBeTruthy();
  expect(idTold(await page.restart())).toBe(told);
});

it("folds a save from the first build into the played Zoi's chats", async () => {
  const msgs = [
    { f: 'me', t: 'hi', time: '09:00' },
    { f: 'them', t: 'hey' },
    { f: 'err', t: 'No reply' },
  ] as const;
  const thread = { name: 'Felix H.', msgs: [...msgs], last: 5, unread: true };
  // Three threads go in and one chat comes out: the one under the played Zoi's own id is skipped,
  // and so is 404, which has no messages.
  const page = await startTexting({ threads: { [FELIX]: thread, [MINA]: thread, 404: { msgs: [] } } });
  expect(page.lines()).toEqual(['Mina: hi', 'Felix: hey', 'err: No reply']);
  expect(Object.keys(page.wf.state.convos ?? {})).toEqual([PAIR]);
  expect([page.wf.state.threads, page.threads.unreadCount()]).toEqual([undefined, 1]);
});

it('splits a saved raw reply, but never what the player typed', async () => {
  const raw = '{"status":"reply","texts":["one","two"],"thought":"hm"}';
  const page = await startTexting(saveWith([text(FELIX, raw), text(MINA, raw)]));
  page.threads.tidy(FELIX);
  expect(page.lines()).toEqual(['Felix: one', 'Felix: two', 'thought: hm', `Mina: ${raw}`]);
  // The repair adds its messages without ids, so they must have been given some by now.
  expect(page.conv().msgs.every(({ id }) => id)).toBe(true);
});

it('remembers a text for both Ruza, and forgets it again', async () => {
  const page = await startTexting(saveWith([text(FELIX, 'see\nyou', { id: 'm1' })]));
  const memories = () => [memoryOf(MINA, FELIX).items, memoryOf(FELIX, MINA).items];
  page.threads.remember(FELIX, 'm1', true);
  // Each side remembers the text from its own view, the writer as "I", and the line break has
  // become a space. Forgetting finds the line by these same words.
  expect(memories()).toMatchObject([
    [{ t: 'Felix said: "see you"', pinned: true, day: 'Tuesday 19:00' }],
    [{ t: 'I said: "see you"', pinned: true, day: 'Tuesday 19:00' }],
  ]);
  page.threads.remember(FELIX, 'm1', false);
  expect(memories()).toEqual([[], []]);
});

describe('a damaged save', () => {
  const kept = text(MINA, 'precious', { rc: 'read' });

  // Each row gives a name, the damaged `convos`, and the lines that must still be readable before
  // the new exchange.
  it.each<[string, unknown, string[]]>([
    ['a store that is no map', 'precious', []],
    ['a store that is a list', [{ ids: [101, 10], msgs: [kept] }], ['Mina: precious (read)']],
    ['a record that is null', { [PAIR]: null, odd: { msgs: [kept] } }, []],
    ['a record of nothing but messages', { [PAIR]: { msgs: [kept] } }, ['Mina: precious (read)']],
    [
      'another chat of the two in the wrong place',
      { [PAIR]: { msgs: [kept] }, odd: { ids: [101, 10], msgs: [text(MINA, 'astray')] } },
      ['Mina: precious (read)'],
    ],
    [
      'fields of the wrong form',
      { [PAIR]: { msgs: 'precious', unread: 1, names: null, wait: {}, block: 1 } },
      [],
    ],
    [
      'broken messages',
      {
        [PAIR]: {
          msgs: [null, 7, { from: MINA }, { t: 'precious' }, { from: 10, t: 'yo', rx: 'x', bondFx: 1 }],
        },
      },
      ['note: precious', 'Felix: yo'],
    ],
  ])('with %s leaves texting whole and loses no words', async (_, convos, readable) => {
    const page = await startTexting(JSON.stringify({ convos }));
    await exchange(page, 'hello');
    expect(page.savedLines()).toEqual([...readable, 'Mina: hello (read)', 'Felix: ok']);
    // The words may have stayed in the chat or been set aside; either way they must be in the
    // save.
    expect(page.saved()).toContain('precious');
    expect(page.threads.list()).toHaveLength(1);
  });

  it('is told from a sound one, which comes out unchanged', async () => {
    const first = await startTexting();
    // A reaction and a bond change put more kinds of fields into the save than plain texts would.
    await exchange(
      first,
      'hi',
      replies({ status: 'read', texts: [], react: 'haha', bond: { Friendship: 1 } }),
    );
    const page = await startTexting(first.saved());
    page.threads.list();
    // Comparing the JSON as text also shows up a default that was filled in or a field that
    // changed its place.
    expect(JSON.stringify(page.wf.state)).toBe(first.saved());
  });
});

describe('a long chat', () => {
  // Each text names its position, so the first one left tells how many were cut.
  const longChat = (length: number) =>
    saveWith(Array.from({ length }, (_, i) => text(i % 2 ? FELIX : MINA, `text ${i}`, { rc: 'read' })));
  const folds = () => [memoryOf(MINA, FELIX), memoryOf(FELIX, MINA)];

  function foldsUpTo(counts: number[]) {
    brain.HalcyraMemory.maybeFoldConv = vi.fn(async () => {
      // The counts stand in the order of `folds`: first what Mina remembers of the chat, then what
      // Felix does.
      for (const [side, memory] of folds().entries()) memory.upto = { [PAIR]: Number(counts[side]) };
      return true;
    });
    return brain.HalcyraMemory.maybeFoldConv;
  }

  async function turnDays(page: Page, days: number): Promise<void> {
    for (let day = 0; day < days; day++) {
      // Going to hour 23 first makes the following 1 fall on the next day.
      await page.setClock(23);
      await page.setClock(1);
    }
  }

  it.each([
    { folded: [20, 340], cut: 20 },
    { folded: [80, 90], cut: 50 },
    { folded: [Number.NaN, 90], cut: 0 },
  ])('loses only what both remember: $folded', async ({ folded, cut }) => {
    const page = await startTexting(longChat(348));
    foldsUpTo(folded);
    await exchange(page, 'hi');
    // The exchange brings 348 texts to 350. The cut is the lower of the two counts, but 300
    // messages stay: 20 and 340 cut 20, while 80 and 90 cut only 50. A count that is no number
    // cuts nothing.
    expect(page.savedLines()).toHaveLength(350 - cut);
    expect(page.conv().msgs[0]?.t).toBe(`text ${cut}`);
    // The counts are positions in the list, so they move down with the cut: 20 and 340 become 0
    // and 320.
    expect(folds().map(({ upto }) => upto?.[PAIR])).toEqual(folded.map((count) => count - cut));
  });

  it('is folded once a week, or as soon afterwards as there is an AI', async () => {
    const page = await startTexting(longChat(350));
    const fold = foldsUpTo([340, 340]);
    const cfg = brain.HalcyraChat.getCfg();
    await turnDays(page, 6);
    const chooseAi = page.chooseNoAi();
    await turnDays(page, 2);
    // Eight days have passed by now, but the week ran out while no AI was chosen.
    expect(fold).not.toHaveBeenCalled();

    chooseAi();
    await turnDays(page, 1);
    const names = { [MINA]: 'Mina Park', [FELIX]: 'Felix Brandt' };
    expect(fold).toHaveBeenCalledExactlyOnceWith(page.conv(), PAIR, names, cfg, true, 'Tuesday 01:00');
    expect([page.savedLines().length, page.wf.state.hcFoldDays]).toEqual([300, 0]);
  });

  it("is not folded into another save's memories", async () => {
    // Six days are counted already, so a single turn of the day makes the fold due.
    const state = { ...longChat(4), hcFoldDays: 6 };
    // A second chat gives the round something to go on with after the first fold.
    Object.assign(state.convos ?? {}, { '101_404': { msgs: [text(MINA, 'hi')] } });
    const page = await startTexting(state);
    const fold = vi.fn(() => new Promise<boolean>((settle) => setTimeout(settle, 5000, true)));
    brain.HalcyraMemory.maybeFoldConv = fold;
    brain.HalcyraChat.foldAllTalk = vi.fn();
    await turnDays(page, 1);
    // The other save is loaded while the first fold is still waiting out its 5000 ms. Once it
    // settles, neither the second chat nor the remaining talk may be folded.
    page.load(longChat(4));
    await pass(20_000);
    expect(fold).toHaveBeenCalledOnce();
    expect(brain.HalcyraChat.foldAllTalk).not.toHaveBeenCalled();
  });
});
