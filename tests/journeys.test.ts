/*
 * Plays whole stories of a player: from the first start to a kept conversation, through swaps to
 * another Zoi, the loading of another save, a killed game and an AI service that is down. Tests
 * that start from inJunsChat have the same chat open and two answers queued, SOUP and then
 * STILL_SOUP, so the one that appears tells which request it belongs to. What the player does goes
 * through player, what happens in the game through game.sandbox, and player.sees waits for the
 * result. Some tests also count the reply requests, to show that the AI was not asked too often.
 */
import { describe, expect, it } from 'vitest';
import { CAST, type RunningGame } from './support/game';
import { type Player, sitDown } from './support/player';
import { eventually } from './support/stepped-game';

/**
 * In a thread, > marks the Zoi who is played and < the other one. After a swap to Jun the same
 * lines change their signs.
 */
const JUNS_CHAT = ['> Did I leave my sketchbook in the kitchen?', '< In the fridge. Next to the soup.'];
const QUESTION = 'What is for dinner?';
const SOUP = 'Soup, of course.';
const STILL_SOUP = 'Still soup.';

/**
 * answeredWith(SOUP) gives the two old lines, then '> What is for dinner?' and '< Soup, of
 * course.'
 */
const answeredWith = (answer: string) => [...JUNS_CHAT, `> ${QUESTION}`, `< ${answer}`];

async function inJunsChat() {
  const { game, player } = await sitDown();
  await player.openApp();
  await player.openChat('Jun Park');
  await game.ai.next({ texts: [SOUP] }, { texts: [STILL_SOUP] });
  return { game, player };
}

/** Runs in the app's frame: whether the picture is the one that the loaded save has of that Zoi. */
async function isPortraitOf(shown: HTMLImageElement, id: number): Promise<boolean> {
  // The random query keeps the browser from using a cached picture: two saves can have different
  // faces under the same id and address.
  const portrait = Object.assign(new Image(), { src: `pics/p2/portraits/${id}.png?${Math.random()}` });
  await portrait.decode();
  // Two pictures count as the same when their drawn pixels are, whatever address they came from.
  const pixels = (image: HTMLImageElement) => {
    const canvas = document.createElement('canvas');
    canvas.getContext('2d')?.drawImage(image, 0, 0);
    return canvas.toDataURL();
  };
  return shown.checkVisibility() && pixels(shown) === pixels(portrait);
}

/** Pictures load in real time. */
const showsFace = (game: RunningGame, picture: string, id: number) =>
  eventually(game, () => game.app.$eval(picture, isPortraitOf, id)).toBe(true);

it('leads from the first start to a conversation that is kept', async () => {
  const { game, player } = await sitDown({ settings: { playerName: '' } });
  await player.openApp();
  await player.tapTile('ORRADM');
  expect(await player.dialog()).toBe('Set up your profile first');
  await player.choose('Show me');
  await player.tap('.hub2-tile.nudge');
  await player.tap('.pf-tab[data-tab="about"]');
  await player.tap('[data-edit="you.name"] .pf-value');
  await player.type('Alex');
  await player.back();

  await player.newChat('Amara Okafor');
  expect(await player.read('#th-empty-title')).toEqual(['Say hi to Amara']);
  await game.ai.next({ texts: ['Six sharp, at the pier.'] });
  await player.say('When do we run tomorrow?');
  // The receipts have to come up in this order before the other side is seen typing.
  for (const receipt of ['Sent', 'Delivered', 'Read']) await player.sees(player.receipt, receipt);
  await player.sees(player.typing, true);
  await player.sees(player.thread, ['> When do we run tomorrow?', '< Six sharp, at the pier.']);

  await player.tapText('Six sharp');
  await player.react('Love');
  await player.tapText('Six sharp');
  await player.choose('Reply');
  // The first answer is the one the player rejects, the second is for the new try. It has to
  // replace the first, so the thread ends with four lines and not five.
  await game.ai.next({ texts: ['Absolutely not.'] }, { texts: ['Fine, but you buy breakfast.'] });
  await player.say('Can we make it seven?');
  const soFar = [
    '> When do we run tomorrow?',
    '< Six sharp, at the pier. [You loved this]',
    '> “Six sharp, at the pier.” Can we make it seven?',
  ];
  await player.sees(player.thread, [...soFar, '< Absolutely not.']);

  await player.tapText('Absolutely not');
  await player.choose('Try again');
  expect(await player.dialog()).toBe('Try again?');
  await player.choose('Try again');
  const conversation = [...soFar, '< Fine, but you buy breakfast.'];
  await player.sees(player.thread, conversation);

  await game.reload();
  await player.openApp();
  expect(await player.read('#hub-you-name')).toEqual(['Alex']);
  await player.openChat('Amara Okafor');
  await player.waitOutAnyAnswer();
  expect(await player.thread()).toEqual(conversation);
  // Three requests: the first text, the second and its new try. A fourth would mean that the
  // reload asked again.
  expect(await game.ai.requests('reply')).toHaveLength(3);
});

it.each([
  ['a friend', (player: Player) => player.newChat('Amara Okafor')],
  ['the Zoi they play', (player: Player) => player.tapTile('VELLADM')],
])('lets a newcomer text %s and read an answer within a minute', async (_, findChat) => {
  const { game, player } = await sitDown({ firstVisit: true });
  // Reads the clock of the page, on which the app runs, and not that of the test process.
  const now = () => game.page.evaluate(() => Date.now());
  const arrivedAt = await now();
  await player.openApp();
  await findChat(player);
  await player.say('Hi! How is your day going?');
  await player.waitForAnswer();
  expect((await now()) - arrivedAt).toBeLessThan(60_000);
});

describe('a swap', () => {
  /** What motion has left on the panel, its screens and the layers over them. */
  const leftovers = ({ app }: RunningGame) =>
    app.locator('#app-root, #panel, #panel > *').evaluateAll((layers) =>
      layers.flatMap(({ id, style }) => {
        // An inline style counts as left over even when its value has no visible effect, so a
        // layer at rest must have none of the three.
        const left = style.transform + style.opacity + style.boxShadow;
        return left ? `${id}: ${left}` : [];
      }),
    );

  // Goes the whole way from the lock to the hub. The photo is checked as well as the name because
  // two saves can share an id. The styles are read at once and not polled, so all motion must be
  // over when unlock returns.
  async function unlocksToHubOf(name: string, game: RunningGame, player: Player): Promise<void> {
    await player.sees(player.lock, name);
    await showsFace(game, '#lock-photo', Number(await game.sandbox.played()));
    await player.unlock();
    expect(await player.lock()).toBeUndefined();
    expect([await player.screen(), await player.playingAs()]).toEqual(['hub', name]);
    expect(await leftovers(game)).toEqual([]);
  }

  it('in the middle of an answer shows the same chat from the other side', async () => {
    const { game, player } = await inJunsChat();
    // The held answer has to be the next one out, ahead of the two that inJunsChat queued, so
    // behave comes first.
    await game.ai.behave();
    await game.ai.next({ texts: [SOUP], holdAfter: 0 });
    await player.say(QUESTION);
    // Waits until the request hangs at the AI, so the swap falls in the middle of the answer.
    await player.sees(async () => (await game.ai.status()).held, 1);

    await game.sandbox.play(CAST.spouse);
    await player.sees(player.lock, 'Jun Park');
    await player.tap('.lock-row', 'ORRADM');
    expect(await player.chatName()).toBe('Mina Park');
    await game.ai.release();
    // Jun is played now, so his answer counts as outgoing: it shows in #msg-writing first and then
    // stands in the thread with >.
    await player.sees(() => player.read('#msg-writing'), [expect.stringMatching(/^Soup/)]);
    await player.sees(player.thread, [
      '< Did I leave my sketchbook in the kitchen?',
      '> In the fridge. Next to the soup.',
      `< ${QUESTION}`,
      `> ${SOUP}`,
    ]);

    await game.sandbox.play(CAST.played);
    await unlocksToHubOf('Mina Park', game, player);
    await player.openChat('Jun Park');
    expect(await player.thread()).toEqual(answeredWith(SOUP));
  });

  it("ten times in ten seconds ends in the last Zoi's hub", async () => {
    const { game, player } = await inJunsChat();
    const { spouse, bestFriend, teen, played, mother } = CAST;
    // Nine swaps here and a tenth below. The list starts with the spouse because CAST.played is
    // already in charge, and no two neighbours are the same, so each step is a real swap.
    for (const zoi of [spouse, bestFriend, teen, played, spouse, played, teen, bestFriend, spouse]) {
      await game.sandbox.play(zoi);
      await player.wait(1000);
      // The next swap finds the lock on its way out.
      await game.app.click('#lock-time');
    }
    await game.sandbox.play(mother);
    await unlocksToHubOf('Grace Yoon', game, player);
  });

  it("that a load cuts short ends in the hub of that save's Zoi", async () => {
    const { game, player } = await inJunsChat();
    // With contacts two seconds late, the save is loaded while the swap is still waiting for them.
    await game.sandbox.delay('contacts.get_all', 2000, { times: 'always' });
    await game.sandbox.play(CAST.spouse);
    await player.sees(player.lock, 'Jun Park');
    await game.sandbox.loadSave('holt');
    await unlocksToHubOf('Elias Holt', game, player);
  });

  it('leaves a lock that follows a load, although the new Zoi has the same id', async () => {
    const { game, player } = await inJunsChat();
    await game.sandbox.play(CAST.spouse);
    await player.sees(player.lock, 'Jun Park');
    await game.sandbox.play(CAST.played);
    // The lock has a row with a badge of 3 from this save. The load has to remove it although the
    // id of the played Zoi stays the same, so a comparison of ids alone would miss the change.
    await player.sees(() => player.read('.lock-row.go .badge'), ['3']);
    await showsFace(game, '#lock-photo', CAST.played);

    await game.sandbox.loadSave('holt');
    await player.sees(() => player.read('#lock-notes .lock-row.go'), []);
    await unlocksToHubOf('Elias Holt', game, player);
  });
});

describe('another save', () => {
  it('gets nothing of an answer that was being typed, which comes once its own save is back', async () => {
    const { game, player } = await inJunsChat();
    await player.say(QUESTION);
    await player.sees(player.typing, true);

    await game.sandbox.loadSave('holt');
    await player.back();
    expect([await player.screen(), await player.playingAs()]).toEqual(['hub', 'Elias Holt']);
    expect(await player.read('#hub-clock')).toEqual([expect.stringMatching(/^FRI · (17|05):40/)]);
    await showsFace(game, '#hub-portrait', CAST.played);
    // Ines has the id that Jun has in the other save.
    await player.newChat('Ines Holt');
    // Gives an answer for the other save the time to turn up here before the thread is read.
    await player.waitOutAnyAnswer();
    expect([await player.chatName(), await player.thread()]).toEqual(['Ines Holt', []]);
    expect(JSON.stringify(await game.sandbox.savedState())).not.toMatch(/dinner|soup|Jun|Mina/i);

    await game.sandbox.loadSave('park');
    await player.sees(player.chatName, 'Jun Park');
    // SOUP went to the request that the load cut off, so the answer now comes from a second
    // request.
    await player.sees(player.thread, answeredWith(STILL_SOUP));
  });

  it('is not shown the texts that a menu, a quote and a banner were holding', async () => {
    const { game, player } = await inJunsChat();
    await player.say(QUESTION);
    await player.back();
    await player.tap('#thread-list .row', 'Grace Yoon');
    await player.tapText('tulips');
    await player.choose('Reply');
    await player.tapText('tulips');
    await player.sees(player.banner, expect.stringContaining(SOUP));
    const held = () => player.read('.menu-card, .reply-bar, #banner');
    // All three have to be there first, or the empty list after the load would prove nothing.
    expect(await held()).toHaveLength(3);

    // A save of the same town has that chat too, so the screen stays.
    await game.sandbox.loadSave('park');
    await player.wait(500);
    expect([await player.chatName(), await held()]).toEqual(['Grace Yoon', []]);
  });
});

it('answers a text once, although the game was killed while the answer was being typed', async () => {
  const { game, player } = await inJunsChat();
  await player.say(QUESTION);
  await player.sees(player.typing, true);

  await game.reload();
  await player.openApp();
  await player.openChat('Jun Park');
  await player.waitForAnswer();
  await player.waitOutAnyAnswer();
  expect([await player.thread(), await player.receipt()]).toEqual([answeredWith(STILL_SOUP), 'Read']);
  // Two requests: the one that was lost with the game and the one after the reload.
  expect(await game.ai.requests('reply')).toHaveLength(2);
});

it('says why a text failed while the AI service was down, and sends it again when it is back', async () => {
  const { game, player } = await inJunsChat();
  await game.ai.down();
  await player.say(QUESTION);
  // The phone keeps trying by itself for a good four minutes.
  await player.wait(4 * 60_000);
  await player.sees(player.receipt, 'Not delivered');
  expect(await player.trouble()).toMatch(/Nimbla can't be reached .* Tap to try again/);

  await game.ai.up();
  await player.tap('.undelivered');
  // SOUP is still first in the queue, because no request got an answer while the service was down.
  await player.sees(player.thread, answeredWith(SOUP));
  expect([await player.receipt(), await player.trouble()]).toEqual(['Read', undefined]);
});

it('drops a banner for an answer that comes with the phone put away, and its tap opens the chat', async () => {
  const { game, player } = await inJunsChat();
  await player.say(QUESTION);
  // Three steps back close the app; the loop's values name the screen that each step leaves.
  for (const _left of ['chat', 'list', 'hub']) await player.back();
  await game.sandbox.phoneAway();

  await player.sees(player.banner, `Jun Park | now | ${SOUP}`);
  await player.tap('#banner');
  await player.sees(player.thread, answeredWith(SOUP));
});

describe('a text to a Zoi who', () => {
  it.each([
    ['has died', 'kill', /^Not Delivered .* number/],
    ['is in jail', 'jail', /^Not Delivered .* in jail right now/],
  ] as const)('%s is not delivered, and no AI is asked', async (_, lever, reason) => {
    const { game, player } = await inJunsChat();
    // The lever's name is a key of the sandbox, which `as const` keeps literal for the compiler.
    await game.sandbox[lever](CAST.spouse);
    await player.say(QUESTION);
    await player.waitOutAnyAnswer();
    expect(await player.trouble()).toMatch(reason);
    expect(await game.ai.requests('reply')).toEqual([]);
  });

  it('sleeps waits unread until they wake', async () => {
    const { game, player } = await inJunsChat();
    await game.sandbox.sleep(CAST.spouse);
    await player.say(QUESTION);
    await player.sees(player.receipt, 'Asleep. They will see it when they wake up.');

    await game.sandbox.sleep(CAST.spouse, false);
    // A sleeper is left alone for a minute, and the phone looks every half minute.
    await player.wait(90_000);
    await player.sees(player.thread, answeredWith(SOUP));
  });
});
