/*
 * Plays whole exchanges against a scripted AI and a simulated game, and checks what is shown,
 * saved and asked. The tests start a page with startTexting, often from a prepared save, and queue
 * the AI's answers before the request that will use them. When nothing is queued, the AI answers
 * "ok". Mina is the played Zoi at the start and Felix the usual partner. Time moves through pass,
 * until and settle, so the order of sends, swaps and waits decides which stage a test hits.
 */
import { describe, expect, it, vi } from 'vitest';
import {
  brain,
  CAST,
  changeBrain,
  FELIX,
  JUN,
  LIO,
  MINA,
  pass,
  SORA,
  until,
} from '../../../tests/support/node';
import {
  exchange,
  FAILS,
  type Page,
  replies,
  saveWith,
  says,
  startTexting,
  text,
} from '../../../tests/support/texting';

describe('a text and its answer', () => {
  it('climbs the receipts, is answered in turn and saved', async () => {
    const page = await startTexting();
    // reply_to counts the asked texts from 1, so it points at the only text sent here.
    page.ai.next(
      replies({ texts: ['hey you', 'all good'], thought: 'She wrote!', react: 'love', reply_to: 1 }),
    );
    page.threads.send(FELIX, 'how are you?');
    // The text is in the chat as soon as send returns, and this same object is then changed in
    // place as its receipt climbs.
    const [mine] = page.conv().msgs;
    const stages = new Set<string>();
    // Set.add returns the set, which is truthy, so each poll records the present stage and then
    // tests whether the exchange still runs.
    await until(() => stages.add(`${mine?.rc} ${mine?.aiStage ?? ''}`) && !page.state().running);

    // Each entry is a receipt and an AI stage. A space at the end means that the stage has been
    // removed, which happens before the text turns read.
    expect([...stages]).toEqual(['sent wait', 'delivered wait', 'delivered out', 'delivered ', 'read ']);
    expect(page.savedLines()).toEqual([
      'Mina: how are you? (read)',
      'Felix: hey you',
      'Felix: all good',
      'thought: She wrote!',
    ]);
    expect(mine?.rx).toEqual({ [FELIX]: 'love' });
    // The four records are Mina's text, two replies and the thought. Only the first reply carries
    // the link back.
    expect(page.conv().msgs.map(({ replyTo }) => replyTo)).toEqual([
      undefined,
      mine?.id,
      undefined,
      undefined,
    ]);
    // The thought raises no banner.
    expect(page.banners).toEqual(['Felix Brandt: hey you', 'Felix Brandt: all good']);
    // Two texts came in, yet the count is 1: it counts chats and not texts.
    expect(page.threads.unreadCount()).toBe(1);
    expect(page.conv().unread).toEqual({ [MINA]: true, [FELIX]: false });
  });

  // The last column does three jobs: it decides whether the phone is put away, and gives the
  // expected unread count and number of banners.
  it.each([
    ['as read, without a banner, while the player looks at the chat', 'read', 0],
    ['unread while the phone is put away, with the chat still open in it', 'delivered', 1],
  ])('arrives %s', async (_, receipt, unread) => {
    const page = await startTexting();
    await page.openApp();
    page.globals.HalcyraPhone.openFrom({ app: 'dms', id: FELIX });
    await pass(1000);
    // Whoever gets into a car puts the phone away.
    if (unread) page.sandbox.putInCar(CAST.played);
    await pass(3000);
    await exchange(page, 'hi');
    // The record at index 1 is Felix's reply, since index 0 holds the text just sent.
    expect([page.conv().msgs[1]?.rc, page.threads.unreadCount()]).toEqual([receipt, unread]);
    expect(page.banners).toHaveLength(unread);
  });

  it('answers a burst with one request', async () => {
    const page = await startTexting();
    // The texts are 4 seconds apart, so each comes before the answer to the burst has begun, and
    // all three are in one request.
    for (const words of ['one', 'two', 'three']) {
      page.threads.send(FELIX, words);
      await pass(4000);
    }
    await page.settle();
    expect(page.prompts()).toHaveLength(1);
    expect(page.lines()).toEqual(['Mina: one (read)', 'Mina: two (read)', 'Mina: three (read)', 'Felix: ok']);
  });

  it('never shows an older answer after a newer text', async () => {
    const page = await startTexting();
    // The first request takes "stale" and the second "fresh", so a leftover of the first answer
    // would show up by its words.
    page.ai.next(says('stale'), says('fresh'));
    page.threads.send(FELIX, 'one');
    // Waiting for the typing makes sure that the first answer is already on its way when the
    // second text goes out.
    await until(() => page.state().typing);
    await exchange(page, 'two');
    expect(page.lines()).toEqual(['Mina: one (read)', 'Mina: two (read)', 'Felix: fresh']);
  });

  it('stores a text that the phone sends twice once, under its own id', async () => {
    const page = await startTexting();
    // The second send repeats an id and is dropped. The third has an id that is not accepted, so
    // its text is stored under a generated one: three sends, two records.
    for (const id of ['mk3x9a1b2', 'mk3x9a1b2', '<b>']) page.threads.send(FELIX, 'hi', null, id);
    expect(page.conv().msgs.map(({ id }) => id)).toEqual(['mk3x9a1b2', expect.stringMatching(/^m\w+$/)]);
    // Nobody has opened the chat here, and by the next time the contact may be gone.
    expect(page.conv().names).toEqual({ [MINA]: 'Mina Park', [FELIX]: 'Felix Brandt' });
  });

  it('fails when the AI does, and goes again on a retry', async () => {
    const page = await startTexting();
    page.threads.send(FELIX, 'one');
    // Both texts belong to one burst, so a single failed request marks them both as failed.
    await exchange(page, 'two', FAILS);
    expect(page.savedLines()).toEqual(['Mina: one (failed)', 'Mina: two (failed)']);
    page.threads.retry(FELIX);
    await until(() => page.prompts().length === 2);
    // A second tap while the answer is on its way asks for nothing more.
    page.threads.retry(FELIX);
    await page.settle();
    // Neither does one that comes from the phone once the text has been answered.
    page.threads.retry(FELIX);
    await page.settle();
    expect(page.lines()).toEqual(['Mina: one (read)', 'Mina: two (read)', 'Felix: ok']);
    // One request failed and one was the retry; the two later taps added none.
    expect(page.prompts()).toHaveLength(2);
  });

  it.each([
    ['fails again', FAILS, 'failed'],
    ['is answered', says('ok'), 'delivered'],
  ])('no longer says sent when a retry of it from before newer texts %s', async (_, answer, receipt) => {
    // The failed text stands before an answered one, so the retry has to settle its receipt
    // although newer texts follow it.
    const later = [text(FELIX, 'hey'), text(MINA, 'hi', { rc: 'read' }), text(FELIX, 'so?')];
    const page = await startTexting(saveWith([text(MINA, 'lost', { rc: 'failed' }), ...later]));
    page.ai.next(answer);
    page.threads.retry(FELIX);
    await page.settle();
    expect(page.lines()[0]).toBe(`Mina: lost (${receipt})`);
  });

  it('stays on sent, with a note, while no AI is chosen', async () => {
    const page = await startTexting();
    page.chooseNoAi();
    await exchange(page, 'hi');
    // Without an AI no request can fail, so the text keeps its receipt and a note explains the
    // wait.
    expect(page.lines()).toEqual(['Mina: hi (sent)', expect.stringContaining('note: No AI chosen yet.')]);
  });

  // A promise that never settles: code that waits for it without a time limit would hang for good.
  const NEVER = () => new Promise(() => {});

  // Each of these members is replaced in turn, so every one of them needs its own way out of the
  // wait.
  it.each(['feelings', 'isYoung', 'kinOf', 'romanceState', 'tiesOf', 'suggestion'])(
    'is answered at the first request although %s never answers',
    async (member) => {
      const page = await startTexting();
      Object.assign(brain.HalcyraChat, { [member]: NEVER });
      page.threads.send(FELIX, 'hi');
      await pass(85_000);
      // The count of 1 matters as much as the reply: an attempt that had been given up and
      // repeated would show as a second request.
      expect([page.lines(), page.prompts().length]).toEqual([['Mina: hi (read)', 'Felix: ok'], 1]);
    },
  );

  it('brings no block because the read of ignored warnings fails', async () => {
    const page = await startTexting();
    // The text is hostile enough to make the read relevant. Its failure must count as no ignored
    // warnings, or a block would follow from an error.
    Object.assign(brain.HalcyraTextRead, { stopIgnored: async () => Promise.reject(new Error('broken')) });
    page.threads.send(FELIX, 'you idiot, i hate you');
    await page.settle();
    expect(page.lines()).toEqual(['Mina: you idiot, i hate you (read)', 'Felix: ok']);
  });

  it('is answered although an age was not read to its end at first', async () => {
    const page = await startTexting();
    const { ageClass } = brain.HalcyraChat;
    // Only the first call hangs. Later calls reach the real ageClass, so a further attempt can
    // succeed.
    Object.assign(brain.HalcyraChat, { ageClass: vi.fn(ageClass).mockImplementationOnce(NEVER as never) });
    page.threads.send(FELIX, 'hi');
    // The wait is long enough for the first attempt to be given up and another to finish.
    await pass(180_000);
    expect(page.lines()).toEqual(['Mina: hi (read)', 'Felix: ok']);
  });

  it('is asked of the AI that the player has chosen since the last attempt', async () => {
    const page = await startTexting();
    const { getCfg } = brain.HalcyraChat;
    // Each call returns a fresh copy, so the update below cannot reach settings that an attempt
    // already holds. The new model appears only if they are read again.
    changeBrain({ HalcyraChat: { getCfg: () => ({ ...getCfg?.() }) } });
    // An outage leads to another attempt without a retry by the player, which leaves time to
    // change the settings in between.
    page.ai.next({ refuse: 'outage' });
    page.threads.send(FELIX, 'hi');
    await until(() => page.prompts().length);
    page.globals.HalcyraHost.cfg.update({ model: 'nimbla-auto' });
    await page.settle();
    expect(page.ai.requests('reply').map(({ model }) => model)).toEqual(['nimbla-chat', 'nimbla-auto']);
  });

  // Both rows switch the provider while something is still missing: first address and model, then
  // only the model.
  it.each([
    ['address', { url: '', model: '' }],
    ['model', { url: 'https://ai.example/v1', model: '' }],
  ])('is still answered while the player sets up another AI, which has no %s yet', async (_, begun) => {
    const page = await startTexting();
    page.ai.next({ refuse: 'outage' });
    page.threads.send(FELIX, 'hi');
    await until(() => page.prompts().length);
    page.globals.HalcyraHost.cfg.update({ provider: 'own', ...begun });
    await page.settle();
    expect(page.lines()).toEqual(['Mina: hi (read)', 'Felix: ok']);
  });

  it('gives a later attempt the action note of the first, and the chat gets it back when all fail', async () => {
    const actNote = { who: FELIX, text: 'You did bake the cake.' };
    const page = await startTexting(saveWith([], { actNote }));
    // The outage brings a second attempt and FAILS ends the exchange, so both requests can be
    // searched for the note.
    await exchange(page, 'well?', { refuse: 'outage' }, FAILS);
    expect(page.prompts()).toEqual(Array(2).fill(expect.stringContaining(actNote.text)));
    // The note counts as used only by a reply that came; after a full failure it is back in the
    // chat.
    expect(page.conv().actNote).toEqual(actNote);
  });
});

describe('asking once more', () => {
  const OLD = 'did you see the lights by the river';
  // One more word makes this a near copy, which scores lower than the exact copy in OLD.
  const NEAR = `${OLD} tonight`;

  // The third row turns on the score: NEAR came first and OLD copies more, so the first reply is
  // kept. In the second row there is no second reply to compare.
  it.each([
    ['a copy gives way to a fresh reply', [says(OLD), says('sure')], 'reply.repeated', 'sure'],
    ['a copy stands when the second ask fails', [says(NEAR), FAILS], 'reply.repeated', NEAR],
    ['a copy stands when the second copies more', [says(NEAR), says(OLD)], 'reply.repeated', NEAR],
    ['an empty reply is asked for again', [says('...'), says('sure')], 'reply.empty', 'sure'],
  ])('%s', async (_, answers, note, shown) => {
    // The old text has to be one of Felix's own, since a reply is compared with what the same Zoi
    // wrote before.
    const page = await startTexting(saveWith([text(FELIX, OLD, { ai: true })]));
    await exchange(page, 'hm?', ...answers);
    expect(page.prompts()[1]).toContain(note);
    // The first two lines are the saved text and "hm?", so exactly one reply may follow, never
    // both versions.
    expect(page.lines().slice(2)).toEqual([`Felix: ${shown}`]);
  });

  it('asks nothing when code leaves the texts on read', async () => {
    const page = await startTexting();
    // A plan that says not to answer settles the matter before any request: the text is read and
    // the wait ends as 'read'.
    vi.stubGlobal('HalcyraVoice', { plan: () => ({ answer: false }) });
    await exchange(page, 'hi');
    expect([page.lines(), page.prompts(), page.conv().wait?.status]).toEqual([
      ['Mina: hi (read)'],
      [],
      'read',
    ]);
  });
});

describe('a swap to the Zoi who is answering', () => {
  it('shows their words as they are typed, and holds a text of theirs until the answer has ended', async () => {
    const page = await startTexting();
    const { writingNow } = await import('./asking/draft');
    const texts = ['on my way', 'be with you in a minute or two'];
    // The split falls right behind "on m", which occurs once, so the raw reply arrives in two
    // pieces and stops in the middle of a word.
    const raw = JSON.stringify({ status: 'reply', texts }).split(/(?<=on m)/);
    // holdAfter keeps back everything after the first piece until release is called.
    page.ai.next({ raw, holdAfter: 1 }, says('good'));
    page.threads.send(FELIX, 'where are you?');
    await until(() => page.prompts().length);
    // Mina is still played here, so Felix's draft is not shown to her.
    expect(writingNow()).toEqual({});

    await page.play(FELIX);
    page.threads.send(MINA, 'nearly there');
    // The draft is filed under the other side of the chat, and holds the words alone without the
    // JSON around them.
    expect(writingNow()[MINA]).toBe('on m');
    page.ai.release();
    const seen = new Set<string | undefined>();
    // More than 12 different drafts prove that the words grow in steps and do not appear all at
    // once.
    await until(() => seen.add(writingNow()[MINA]).size > 12);
    const words = [...seen].filter(Boolean);
    // Each draft must be the beginning of one of the texts, which also rules out a mix of the two.
    expect(words.every((typed) => texts.some((t) => t.startsWith(String(typed))))).toBe(true);

    // The waiting text keeps its sender, whoever is played by the time it goes.
    await page.play(MINA);
    await pass(10_000);
    const answer = texts.map((t) => `Felix: ${t}`);
    // The held text comes after both parts of the answer, and stays at delivered because nobody
    // has read it for Mina.
    expect(page.savedLines().slice(1)).toEqual([...answer, 'Felix: nearly there (delivered)']);
    await page.setClock(20);
    await pass(60_000);
    // The one request is Felix's answer; none was made in Mina's name while she is played.
    expect(page.prompts()).toHaveLength(1);

    // She does not answer while the player could, and does afterwards.
    await page.play(JUN);
    await pass(60_000);
    expect(page.lines().slice(1)).toEqual([...answer, 'Felix: nearly there (read)', 'Mina: good']);
  });

  it('has the texts that waited go together, in order and once each, to be answered as one', async () => {
    const page = await startTexting();
    page.ai.next(says('on my way'), says('hurry'));
    page.threads.send(FELIX, 'where are you?');
    await until(() => page.prompts().length);
    await page.play(FELIX);
    // The same id comes twice, as from a phone that sends again, and must give one text. Those
    // without an id get one of their own.
    for (const [words, id] of [['one'], ['two', 'mtwo'], ['two', 'mtwo'], ['three']]) {
      page.threads.send(MINA, words ?? '', null, id);
      await pass(300);
    }
    await until(() => page.lines().includes('Mina: hurry'));
    await page.settle();
    expect(page.lines().slice(1)).toEqual([
      'Felix: on my way',
      ...['one', 'two', 'three'].map((words) => `Felix: ${words} (read)`),
      'Mina: hurry',
    ]);
    // The first request is for Felix's answer and the second for Mina's to all three texts.
    expect(page.prompts()).toHaveLength(2);
  });

  it('leaves the answer to the player while the AI is down', async () => {
    const page = await startTexting();
    page.ai.down();
    page.threads.send(FELIX, 'where are you?');
    // The request is already out when the swap comes, so there is an answer under way that has to
    // be given up.
    await until(() => page.prompts().length);
    await page.play(FELIX);
    // Null means that no answer is being written any more, so the player's own text is not held
    // back.
    expect(page.threads.writing(MINA)).toBeNull();
    page.ai.up();
    page.threads.send(MINA, 'on my way');
    await page.settle();
    expect(page.lines()).toEqual(['Mina: where are you? (delivered)', 'Felix: on my way (read)', 'Mina: ok']);
  });

  it('lets no text of theirs through once the player is back and has blocked them', async () => {
    const page = await startTexting();
    page.threads.send(FELIX, 'where are you?');
    await until(() => page.prompts().length);
    await page.play(FELIX);
    page.threads.send(MINA, 'nearly there');
    await page.play(MINA);
    // The block comes while the text is still held, so it is the state at the time of sending that
    // counts.
    page.threads.block?.(FELIX);
    await pass(10_000);
    expect(page.savedLines().at(-1)).toBe('Felix: nearly there (blocked)');
    // A blocked text must not leave the chat marked as unread for her.
    expect(page.conv().unread[MINA]).toBe(false);
  });
});

describe('texts that cannot get through', () => {
  // Where several reasons apply, death goes before a block and a block before jail. The last two
  // rows fix that order.
  it.each([
    { what: 'death', dead: true, end: 'gone' },
    { what: 'jail', jailed: true, end: 'jailed' },
    { what: 'a block', block: { by: FELIX }, end: 'blocked' },
    { what: "the player's own block", block: { by: MINA, own: true }, end: 'blocked' },
    { what: 'a block before jail', block: { by: FELIX }, jailed: true, end: 'blocked' },
    { what: 'death before both', dead: true, block: { by: FELIX }, jailed: true, end: 'gone' },
  ])('$what', async ({ dead, jailed, block, end }) => {
    // The read text keeps its receipt, while the failed one shares the end of the new text.
    const earlier = [text(MINA, 'seen', { rc: 'read' }), text(MINA, 'lost', { rc: 'failed' })];
    const page = await startTexting(saveWith(earlier, { block }));
    if (dead) page.sandbox.kill(CAST.ten);
    if (jailed) page.sandbox.jail(CAST.ten);
    await exchange(page, 'hello?');
    expect(page.savedLines()).toEqual(['Mina: seen (read)', `Mina: lost (${end})`, `Mina: hello? (${end})`]);
    // Only death marks the chat itself as gone; a block or jail can pass.
    expect([page.prompts(), Boolean(page.conv().gone)]).toEqual([[], Boolean(dead)]);
  });

  // A block can hold a second one under "mine". Lifting hers leaves his in place wherever there is
  // one, and a text about it is asked for only when nothing blocks the pair any more.
  it.each([
    ['her own block', { by: MINA, own: true }, undefined, 1],
    ['hers over his', { by: MINA, mine: { by: FELIX } }, { by: FELIX }, 0],
    ['hers under his', { by: FELIX, mine: { by: MINA, own: true } }, { by: FELIX }, 0],
  ])('are unblocked on her side only: %s', async (_, block, left, textsAboutIt) => {
    const page = await startTexting(saveWith([], { block }));
    vi.stubGlobal('HalcyraPrompts', { t: (name: string) => name });
    page.ai.next(says('oh, hello again'));
    (await import('./player-block')).playerUnblock(FELIX);
    await pass(60_000);
    expect([page.conv().block, page.conv().msgs[0]?.t]).toEqual([left, 'Mina unblocked Felix']);
    expect(page.prompts()).toHaveLength(textsAboutIt);
  });

  it.each([
    ['read', []],
    ['answered', ['hey']],
  ])('wait for the release when it is the sender who is in jail, the last one %s', async (_, texts) => {
    const page = await startTexting();
    await exchange(page, 'zero', replies({ status: texts.length > 0 ? 'reply' : 'read', texts }));
    // The lines of the first exchange are kept, so that the later checks cover only what the jail
    // adds.
    const before = page.lines();
    page.sandbox.jail(CAST.played);
    await pass(60_000);
    await exchange(page, 'one');
    await page.setClock(21);
    // Neither the later hour nor the time that passes may send the text or repeat the note.
    await pass(120_000);
    const note = 'note: Mina is in jail. The text goes out after the release.';
    expect(page.savedLines()).toEqual([...before, 'Mina: one (sent)', note]);
    // The one request belongs to "zero"; "one" has not reached the AI.
    expect(page.prompts()).toHaveLength(1);
    page.sandbox.jail(CAST.played, false);
    await pass(60_000);
    await page.setClock(22);
    await pass(180_000);
    // The text goes out by itself after the release, and the note stays where it was.
    expect(page.lines()).toEqual([...before, 'Mina: one (read)', note, 'Felix: ok']);
  });

  it('go through again after a release', async () => {
    const page = await startTexting();
    page.sandbox.jail(CAST.ten);
    await exchange(page, 'one');
    page.sandbox.jail(CAST.ten, false);
    await pass(60_000);
    await exchange(page, 'two');
    // The first text keeps its jailed receipt; only the one sent after the release is answered.
    expect(page.lines()).toEqual(['Mina: one (jailed)', 'Mina: two (read)', 'Felix: ok']);
  });

  // Each row gives the moment to wait for, the way the death becomes known and the receipt that
  // results. A text already read stays read, while one only delivered ends as gone.
  it.each<[string, (page: Page) => unknown, (page: Page) => unknown, string]>([
    ['while they type', ({ state }) => state().typing, ({ sandbox }) => sandbox.kill(CAST.ten), 'read'],
    [
      'as is learned in the burst',
      ({ conv }) => conv().msgs[0]?.rc === 'delivered',
      async () => (await import('../town/world')).noteDeath(FELIX, 'Felix Brandt'),
      'gone',
    ],
  ])('are not answered by somebody who has died %s, but by the others', async (_, reached, die, receipt) => {
    const page = await startTexting();
    // Sora gets a text at the same time, so her answer shows that one death does not stop the
    // other exchanges.
    for (const other of [SORA, FELIX]) page.threads.send(other, 'hi');
    await until(() => reached(page));
    await die(page);
    await page.settle();
    await until(() => page.threads.get(SORA)?.msgs.some(({ ai }) => ai));
    expect([page.lines(), page.state().typing]).toEqual([[`Mina: hi (${receipt})`], undefined]);
    // A stage left on the text would make it look as if an answer were still coming.
    expect(page.conv().msgs[0]?.aiStage).toBeUndefined();
  });

  it('end so too when they failed before the last answer and are sent again', async () => {
    // The failed text lies before Felix's last answer, so it is the retry that has to find it and
    // give it the new end.
    const page = await startTexting(saveWith([text(MINA, 'lost', { rc: 'failed' }), text(FELIX, 'hey')]));
    page.sandbox.jail(CAST.ten);
    page.threads.retry(FELIX);
    await page.settle();
    expect(page.savedLines()).toEqual(['Mina: lost (jailed)', 'Felix: hey']);
  });

  it('are not held up by a slow jail answer, which counts for the next text', async () => {
    const page = await startTexting();
    page.sandbox.jail(CAST.ten);
    // The answer about jail comes after 4 seconds, later than the first text waits for it. It is
    // known by the second text, which ends as jailed.
    page.sandbox.delay('crime.get_status', 4000, { times: 'always' });
    await exchange(page, 'one');
    await exchange(page, 'two');
    expect(page.lines()).toEqual(['Mina: one (read)', 'Felix: ok', 'Mina: two (jailed)']);
  });

  it('never reach a child', async () => {
    const page = await startTexting();
    page.threads.send(LIO, 'hi');
    await pass(60_000);
    expect(page.prompts()).toEqual([]);
  });
});

describe('a text that a Zoi starts', () => {
  it("leaves the player's failed text alone, and cannot be tried again", async () => {
    const page = await startTexting(saveWith([text(MINA, 'lost', { rc: 'failed' })]));
    const waiter = vi.fn();
    // The first exchange uses up FAILS. The second is turned away as busy and takes no answer, so
    // "guess what" is left for the third.
    page.ai.next(FAILS, says('guess what'));
    page.startExchange(page.conv(), MINA, FELIX, 'milestone', 'a new job', waiter);
    page.startExchange(page.conv(), MINA, FELIX, 'milestone', 'a new flat', waiter);
    await page.settle();
    // A text that a Zoi starts leaves no trace when it fails, and the player's failed text is not
    // sent along.
    expect(page.lines()).toEqual(['Mina: lost (failed)']);

    page.startExchange(page.conv(), MINA, FELIX, 'proactive', 'bored', waiter);
    await page.settle();
    // Busy is reported first although it was the second call, since it is refused at once while
    // the first still runs.
    expect(waiter.mock.calls.flat()).toMatchObject([
      { status: 'busy', shown: 0 },
      { status: 'failed', shown: 0 },
      { status: 'reply', shown: 1 },
    ]);
    // A reason such as 'proactive' is not among those that allow another try, so the text is
    // marked with noReroll from the start.
    expect(page.conv().msgs).toMatchObject([
      { rc: 'failed' },
      { t: 'guess what', first: true, noReroll: true },
    ]);
  });

  it('is not sent by a sleeper, who reads nothing either', async () => {
    const page = await startTexting(saveWith([text(MINA, 'night', { rc: 'delivered' })]));
    page.sandbox.sleep(CAST.ten, true);
    page.startExchange(page.conv(), MINA, FELIX, 'proactive', 'bored');
    await page.settle();
    // The night text stays at delivered and the chat gets no wait, so the attempt has not touched
    // it.
    expect([page.lines(), page.conv().wait]).toEqual([['Mina: night (delivered)'], undefined]);
  });
});
