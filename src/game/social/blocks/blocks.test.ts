/*
 * Plays blocks between chat partners through a running test host, from the text or tap that sets
 * one to whatever ends it. Each case starts a page on a save, swaps brain functions to fix the
 * dice, then moves the clock, the timers or the played Zoi and reads back chat lines, prompts and
 * the block record. Prompts matter as much as lines, since several cases must end without asking
 * the AI. Much of the checked work runs unawaited in the background, so the cases let time pass or
 * wait for a condition before they look.
 */
import { describe, expect, it, vi } from 'vitest';
import {
  brain,
  CAST,
  changeBrain,
  delayBrain,
  FELIX,
  JUN,
  MINA,
  pass,
  SORA,
  startHost,
  until,
} from '../../../../tests/support/node';
import {
  exchange,
  PAIR,
  type Page,
  replies,
  saveWith,
  says,
  startTexting,
  text,
} from '../../../../tests/support/texting';
import type { Block } from '../../../core/records/conversation';

/**
 * The game day on which a started page stands. Holds are counted from the block's day, so expected
 * due days are written relative to it.
 */
const TODAY = 1002;
const CRUEL = 'You are worthless';

const memoriesOf = (owner: string, about: string) =>
  brain.HalcyraMemory.mem(owner, about, false)?.items.map(({ t }) => t) ?? [];

/**
 * With checkedDay at TODAY the block counts as thought over already, and isDue stays false until
 * the day turns. Cases that need a due block today pass an earlier checkedDay.
 */
const blockedBy = (block: Partial<Block>) =>
  startTexting(
    saveWith([text(FELIX, 'bye')], { block: { by: FELIX, day: TODAY, checkedDay: TODAY, ...block } }),
  );

/** Felix thinks it over now, whenever he last did. */
async function look(page: Page): Promise<void> {
  (await import('./reconsider')).blockCheck(page.conv(), { soon: true });
  // blockCheck returns before its snapshot and roll are done and gives nothing to await, so time
  // has to pass here.
  await pass(1000);
}

describe("a Zoi's block", () => {
  it('follows a cruel text, outlives a restart, grows with texts into it, and is longer the second time', async () => {
    const page = await startTexting();
    await exchange(page, CRUEL, says('no'));
    expect(page.savedLines().slice(1)).toEqual(['Felix: no', 'note: Felix blocked Mina']);
    expect(memoriesOf(FELIX, MINA)).toEqual(["I blocked Mina's number: they were cruel"]);
    // The length of the hold is the brain's choice, so it is taken out and the due day is checked
    // against it.
    const { hold = 0, ...block } = page.conv().block ?? {};
    expect(block).toMatchObject({ by: FELIX, kind: 'cruel', nextDay: TODAY + hold, rel: 40, mem: '' });

    const again = await startTexting(page.saved());
    for (const words of ['sorry', 'please']) await exchange(again, words);
    expect(again.lines().slice(-2)).toEqual(['Mina: sorry (blocked)', 'Mina: please (blocked)']);
    // Two texts on one day lengthen the hold by one day, not two, and neither reaches the AI.
    expect([again.prompts(), again.conv().block?.nextDay]).toEqual([[], TODAY + hold + 1]);

    await again.play(FELIX);
    again.threads.send(MINA, 'fine');
    await again.settle();
    expect(again.lines().slice(-3)).toEqual(['Felix: fine (read)', 'note: Felix unblocked Mina', 'Mina: ok']);

    await again.play(MINA);
    await exchange(again, CRUEL, says('again?'));
    // A new block gets its hold afresh from the rules with times at 2, so the extra day comes from
    // the repeat and not from the texts sent into the first block.
    expect([again.conv().blockTimes, again.conv().block?.hold]).toEqual([{ [FELIX]: 2 }, hold + 1]);
  });

  it('is set and lifted whole although the brain fails to remember it', async () => {
    const page = await startTexting();
    // Remembering is a side effect of both setting and lifting. If its error escaped, the notes or
    // the reply after them would be missing from the saved lines.
    const addItem = () => {
      throw new Error('broken');
    };
    changeBrain({ HalcyraMemory: { addItem } });
    await exchange(page, CRUEL, says('no'));
    await page.play(FELIX);
    page.threads.send(MINA, 'fine');
    await page.settle();
    expect(page.savedLines().slice(1)).toEqual([
      'Felix: no',
      'note: Felix blocked Mina',
      'Felix: fine (read)',
      'note: Felix unblocked Mina',
      'Mina: ok',
    ]);
  });

  it("ends when the blocker texts, but that text does not pass the player's block under it", async () => {
    const page = await blockedBy({});
    page.threads.block?.(FELIX);
    // The second call must add nothing: the lines below hold a single note of Mina's block.
    page.threads.block?.(FELIX);
    await page.play(FELIX);
    page.threads.send(MINA, 'truce?');
    await page.settle();
    expect(page.lines().filter((line) => !line.includes('Friendship'))).toEqual([
      'Felix: bye',
      'note: Mina blocked Felix',
      'Felix: truce? (blocked)',
      'note: Felix unblocked Mina',
    ]);
    // Once Felix's block is gone, Mina's own takes its place as the chat's block. It keeps his
    // text out, so no prompt is made for a reply.
    expect([page.conv().block, page.prompts()]).toMatchObject([{ by: MINA, own: true }, []]);
  });
});

it("the player's block stops the reply and the ring, hurts, calls plans off and is never reconsidered", async () => {
  const page = await startTexting();
  const [mood, cancel] = [vi.fn(), vi.fn()];
  const plan = { status: 'agreed', title: '', plan: { id: 'lunch', status: 'agreed' } };
  changeBrain({ HalcyraActions: { mood }, HalcyraPlans: { forPerson: () => [plan], cancel } });
  page.threads.send(FELIX, 'hi');
  // The block must land while a reply is under way, otherwise there would be nothing for it to
  // stop.
  await until(() => page.conv().msgs[0]?.aiStage === 'out');
  brain.HalcyraChat.update({ phoneLink: { on: true, url: '', secret: 'paired' } });
  const { incoming, ringIncoming } = await import('../rings/ring');
  ringIncoming(page.conv(), FELIX, MINA);
  // Proves that the phone really rings, so that the null after the block means something.
  expect(incoming()?.from).toBe(FELIX);
  page.threads.block?.(FELIX);
  expect(incoming()).toBeNull();
  // While she is played, nobody would ask the AI as her in any case.
  await page.play(JUN);
  // An AI that was asked would lift the block and text "sorry". Thirty days on, neither shows,
  // because blockCheck returns at once for a block marked own.
  page.ai.usually(replies({ unblock: true, texts: ['sorry'] }));
  await page.setClock(19, 0, TODAY + 30);
  await pass(80_000);

  expect(page.savedLines()).toEqual([
    'Mina: hi (delivered)',
    'note: Mina blocked Felix',
    'note: Friendship −1',
  ]);
  expect([page.conv().msgs[0]?.aiStage, page.threads.activity(FELIX).idle]).toEqual([undefined, true]);
  expect(mood).toHaveBeenCalledWith(
    'upset',
    1,
    FELIX,
    'blocked',
    '<block.felt.why Mina>',
    '<block.felt.title >',
  );
  expect(cancel).toHaveBeenCalledWith('lunch', 'blocked');
  // The player's block leaves blockTimes unset. That count lengthens a Zoi's later holds, so it
  // must not grow here.
  expect([memoriesOf(FELIX, MINA), page.conv().blockTimes]).toEqual([['Mina blocked my number'], undefined]);
});

describe('thinking it over', () => {
  it('rolls once on the due day, earlier after making up, and not before the day is read', async () => {
    const page = await blockedBy({ kind: 'cruel', nextDay: TODAY + 3, rel: 40 });
    const rollUnblock = vi.fn(() => false);
    changeBrain({ HalcyraBlockHold: { rollUnblock, againDays: () => 5 } });
    await look(page);
    page.sandbox.setBond(CAST.ten, CAST.played, 'Friendship', 43);
    // The bond has risen by 3, enough to count as making up, but a roll needs today's number. The
    // look must leave rel at 40, or the rise would be used up without a roll.
    (await import('../../../core/session')).session.clock.dayNum = null;
    await look(page);
    expect([rollUnblock.mock.calls.length, page.conv().block?.rel]).toEqual([0, 40]);

    await page.setClock(19, 0, TODAY + 1);
    await look(page);
    await look(page);
    // The rise from 40 to 43 brings one roll on day 1003. It fails, and the next look is the
    // earlier of 1005 and 1003 + 5, so 1005 stays. The second look finds rel already at 43 and
    // does not roll.
    expect([rollUnblock.mock.calls.length, page.conv().block?.nextDay]).toEqual([1, TODAY + 3]);

    rollUnblock.mockReturnValue(true);
    await page.setClock(19, 0, TODAY + 3);
    // No look is forced here: the game's own recurring check has to find the due block, and 160
    // seconds leave room for the 120 second gap between looks.
    await until(() => !page.conv().block, 160_000);
    expect(page.conv().after).toEqual({ day: TODAY + 3, kind: 'cruel', times: 1, by: FELIX });
    await exchange(page, 'hello');
    expect(page.prompts()[0]).toContain('only just let them back in');
  });

  it('that came back with the chats of a newer copy still ends after its days', async () => {
    // The marks lie 7 days ahead of the clock. The first look moves them all back by 7, so the due
    // day 1010 becomes 1003 and the one day left is kept.
    const [day, nextDay] = [TODAY + 7, TODAY + 8];
    const page = await blockedBy({ kind: 'cruel', day, checkedDay: day, nextDay });
    changeBrain({ HalcyraBlockHold: { rollUnblock: () => true } });
    await look(page);
    expect(page.conv().block).toBeDefined();
    await page.setClock(19, 0, TODAY + 1);
    await look(page);
    expect(page.conv().block).toBeUndefined();
  });

  it('asks the AI about a block without a kind once he is awake, which may keep it or lift it', async () => {
    // Without a nextDay the block is due two days after it was set, which is today.
    const page = await blockedBy({ day: TODAY - 2, checkedDay: TODAY - 2, why: 'the goose' });
    page.sandbox.sleep(CAST.ten, true);
    await look(page);
    await page.settle();
    expect(page.prompts()).toEqual([]);

    // The look at the sleeper was taken back, checkedDay included. Otherwise this second look on
    // the same day would not be due.
    page.sandbox.sleep(CAST.ten, false);
    page.ai.next(replies({ unblock: false, wait_days: 4, texts: ['never'] }));
    await look(page);
    await page.settle();
    // A refusal keeps his "never" out of the chat, and wait_days sets the next due day.
    expect([page.lines(), page.conv().block?.nextDay]).toEqual([['Felix: bye'], TODAY + 4]);
    expect(page.prompts()[0]).toContain('2 days ago, because: the goose');

    page.ai.next(replies({ unblock: true, texts: ['truce'] }));
    await page.setClock(19, 0, TODAY + 4);
    await look(page);
    await page.settle();
    expect(page.lines().slice(1)).toEqual(['note: Felix unblocked Mina', 'Felix: truce']);
  });

  it.each([
    ['is lifted by his answer', false],
    ['has ended before his answer comes', true],
  ])("the player's block stays, and keeps his texts out, when the one above it %s", async (_, endsFirst) => {
    const mine = { by: MINA, own: true };
    // The player's block lies under Felix's in mine. It is copied so that the comparison at the
    // end has an untouched object.
    const page = await blockedBy({ day: TODAY - 2, checkedDay: TODAY - 2, mine: { ...mine } });
    page.ai.next(replies({ unblock: true, texts: ['truce'] }));
    await look(page);
    // The question must be out before the block ends, so that the answer arrives for a block that
    // is no longer there.
    await until(() => page.prompts().length > 0);
    if (endsFirst) (await import('./unblock')).unblockPair(page.conv(), 'a good word from Sora');
    await page.settle();
    expect([page.savedLines().slice(1), page.conv().block]).toEqual([['note: Felix unblocked Mina'], mine]);
  });

  it('is over for a blocker who has died', async () => {
    // The block is due and the roll would succeed, yet no note of unblocking may appear:
    // blockCheck stops at a blocker known to be gone.
    const page = await blockedBy({ kind: 'cruel', nextDay: TODAY, checkedDay: 0 });
    changeBrain({ HalcyraBlockHold: { rollUnblock: () => true } });
    page.sandbox.kill(CAST.ten);
    await look(page);
    expect(page.lines()).toEqual(['Felix: bye']);
  });

  it('lifts nothing once another save is loaded', async () => {
    const page = await blockedBy({ kind: 'cruel', nextDay: TODAY, checkedDay: 0 });
    changeBrain({ HalcyraBlockHold: { rollUnblock: () => true } });
    // look waits 1000 ms, so the other save is loaded while the roll still awaits the leanings.
    // When they arrive, stands() is false and the roll must give up.
    delayBrain('HalcyraGoodWord', 'leanOf', 3000);
    await look(page);
    page.load({});
    await pass(5000);
    expect(memoriesOf(FELIX, MINA)).toEqual([]);
  });
});

it('a good word waits while the blocker sleeps or the game is paused, and counts once the visit happens', async () => {
  // Not due before tomorrow, so the end of the block today comes from the good word and not from a
  // roll.
  const page = await blockedBy({ kind: 'fedUp', nextDay: TODAY + 1 });
  const { sandbox } = page;
  changeBrain({ HalcyraVoice: { closeness: () => 'close' } });
  sandbox.sleep(CAST.bestFriend, false);
  sandbox.sleep(CAST.ten, true);
  page.ai.next(says('Sure, leave it with me'));
  page.threads.send(SORA, 'Can you put in a good word with Felix?');
  await until(() => sandbox.savedState().hcWordLater);
  expect(page.wf.state.hcWordLater).toMatchObject([{ blocker: FELIX, by: SORA, forName: 'Mina' }]);

  sandbox.sleep(CAST.ten, false);
  // Felix is awake now, so the pause alone has to hold the word back.
  sandbox.pause();
  await page.setClock(20);
  await pass(80_000);
  expect(page.wf.state.hcWordLater).toHaveLength(1);

  sandbox.pause(false);
  await until(() => !page.conv().block, 100_000);
  // The order is fixed: settleWord writes the note about the word before it lifts the block.
  expect(page.savedLines().slice(1)).toEqual(['note: Sora put in a good word', 'note: Felix unblocked Mina']);
  expect([memoriesOf(FELIX, SORA), page.wf.state.hcWordLater]).toEqual([['Sora spoke up for Mina'], []]);
});

it('a good word that waits is gone with the block that it was about', async () => {
  const page = await blockedBy({ kind: 'fedUp', nextDay: TODAY + 1 });
  const { keepForLater, wordLaterTick } = await import('./good-words');
  const word = { blocker: FELIX, blockerName: 'Felix', byName: 'a friend', said: 'be kind', forName: 'Mina' };
  keepForLater({ ...word, by: SORA, conv: PAIR });
  keepForLater({ ...word, by: JUN, conv: '' });
  wordLaterTick();
  expect(page.wf.state.hcWordLater).toHaveLength(2);
  // The word kept for PAIR is settled now, as that chat's block is no longer Felix's.
  // dropSettledWords judges only words that name a chat.
  (await import('./unblock')).unblockPair(page.conv(), 'thought it over');
  wordLaterTick();
  expect(page.wf.state.hcWordLater).toMatchObject([{ conv: '' }]);
});

it("with the sandbox's own AI, cruelty ends in a block and a friend's word ends that", async () => {
  const { globals, sandbox } = await startHost();
  const { threads } = globals.HalcyraHost;
  sandbox.setBond(CAST.ten, CAST.bestFriend, 'Friendship', 70);
  sandbox.setBond(CAST.bestFriend, CAST.ten, 'Friendship', 70);
  threads.send(FELIX, CRUEL);
  await until(() => threads.get(FELIX)?.block);
  threads.send(SORA, 'Could you put in a good word with Felix?');
  await until(() => !threads.get(FELIX)?.block);
  // The note of the unblocking comes last, so the good word is the line before it.
  expect(threads.get(FELIX)?.msgs.at(-2)?.t).toBe('Sora put in a good word');
});
