/*
 * Breaks what the phone app depends on and checks what the player is told, what is kept and how
 * the app recovers. The faults are a game that refuses or stays silent, an AI service that is down
 * or limited, a full storage, a damaged save and a provider that repeats a key in its refusal. A
 * test gets its game and player from sitDown, brings in the fault, acts as the player would, and
 * then reads the screen, the saved state, the log or the clipboard.
 */
import { describe, expect, it } from 'vitest';
import type { ModState } from '../sandbox/game/levers';
import { CAST, type GameOptions, type RunningGame } from './support/game';
import { type Player, sitDown } from './support/player';
import { NOTHING, viewBecomes } from './support/stepped-game';

const GAME_AWAY = 'The game is not answering right now';
const AI_DOWN = 'Nimbla AI is not answering right now';
const CONTACTS_TILE = '.hub2-tile[data-app="people"]';
/**
 * The previous file has to stay first: the secrets test expects the refusal in files[0], after
 * filler has pushed it out of the current file.
 */
const LOG_FILES = ['debug_log_prev', 'debug_log'];

const logOf = (game: RunningGame) => game.app.evaluate<string>('HalcyraLog.text()');

/** On a clock that skips, the service check may call the AI slow; every other line comes before that one. */
const statusOf = (player: Player) => async () =>
  (await player.read('#status-text')).join().replace('Nimbla AI is slow right now', '');

/**
 * The answer is queued before the text is sent, so the request cannot arrive before it is there. A
 * chat must already be open. The fixed words 'still here' let the storage test look for this
 * answer in the save.
 */
async function getAnswered(game: RunningGame, player: Player): Promise<void> {
  await game.ai.next({ texts: ['still here'] });
  await player.say('Are you there?');
  await player.waitForAnswer();
}

/**
 * Searches the whole state as JSON, so it does not matter where the words are kept. Words with a
 * quote or a backslash would not match, since JSON escapes them.
 */
const isSaved = async ({ sandbox }: RunningGame, words: string) =>
  JSON.stringify(await sandbox.savedState()).includes(words);

describe('a game that fails', () => {
  it.each(['answer', 'rateRejection', 'silence'] as const)(
    'under the open panel (%s) is named, costs no contact and no reply, and is forgiven',
    async (how) => {
      const { game, player } = await sitDown();
      await player.openApp();
      await player.tap(CONTACTS_TILE);
      const contacts = await player.read('.person-row');
      // Without this, the comparison after the fault would also hold for a list that was empty
      // from the beginning.
      expect(contacts).not.toEqual([]);

      if (how === 'silence') await game.sandbox.silence('*', { times: 'always' });
      else await game.sandbox.refuse('*', how, { times: 'always' });
      // The status is read once after this wait and not polled, so 40 seconds have to be enough
      // for the app to notice.
      await player.wait(40_000);
      expect(await statusOf(player)()).toBe(GAME_AWAY);
      expect(await player.read('.person-row')).toEqual(contacts);

      await player.back();
      await player.openChat('Sora');
      await getAnswered(game, player);
      const log = await logOf(game);
      expect(log).toContain('WARN gate: the game is not answering');
      // Fewer than 20 calls show that the app does not keep hammering a game that fails. A log
      // without one such call gives undefined, which fails the check too.
      expect(log.match(/cli: ui\.list_windows/g)?.length).toBeLessThan(20);

      await game.sandbox.clearFaults();
      await player.sees(statusOf(player), '');
      await game.sandbox.raiseScreen('loading');
      await viewBecomes(game, NOTHING);
    },
  );

  it.each([
    ['refusing', (sandbox) => sandbox.refuse('*', 'rejection', { times: 'always' })],
    ['silent', (sandbox) => sandbox.silence('*', { times: 'always' })],
  ] satisfies [string, GameOptions['before']][])(
    'from the start (%s) is named, never passes for an empty phone, and is forgiven',
    async (_, before) => {
      const { game, player } = await sitDown({ before });
      await player.sees(player.banner, expect.stringContaining(GAME_AWAY));
      await player.tap('#banner');
      await player.until(async () => expect(await game.app.isVisible('#boot')).toBe(false));
      expect(await statusOf(player)()).toBe(GAME_AWAY);
      await player.tap(CONTACTS_TILE);
      await player.sees(
        () => player.read('#people-groups'),
        [expect.stringMatching(/^The game didn't say who Your Zoi knows/)],
      );
      await player.back();
      await player.tapTile('ORRADM');
      expect((await player.read('.empty')).join()).toMatch(/^The game didn't say who you play/);

      await game.sandbox.clearFaults();
      await player.until(async () => expect(await player.chats()).toContain('Sora Lindqvist'));
    },
  );
});

it('names an AI service that is down, and counts the message limit down', async () => {
  const { game, player } = await sitDown();
  await game.ai.down();
  await player.openApp();
  await player.sees(statusOf(player), AI_DOWN);

  await game.ai.down('dailyLimit');
  await player.openChat('Sora');
  await player.say('Are you there?');
  await player.sees(statusOf(player), 'Message limit reached · resets in 2 min');
  await game.ai.up();
  // 150 seconds are half a minute more than the 2 minutes the status announced. The status must
  // then be empty, while the text that failed keeps its own reason.
  await player.wait(150_000);
  await player.sees(statusOf(player), '');
  expect(await player.trouble()).toMatch(/^Message limit reached/);
});

it('works on with a full storage, and stores what it held once there is room', async () => {
  const { game, player } = await sitDown();
  const fill = () => {
    // The real setter is kept under a global name first, because the next line replaces it and the
    // test needs it back later.
    Reflect.set(globalThis, 'setItem', Storage.prototype.setItem);
    Storage.prototype.setItem = () => {
      throw new DOMException('no room', 'QuotaExceededError');
    };
  };
  // The page and the app's frame each have a Storage.prototype of their own, so both are replaced.
  await Promise.all([game.page.evaluate(fill), game.app.evaluate(fill)]);
  await player.openApp();
  await player.openChat('Sora');
  await getAnswered(game, player);
  await player.waitOutAnyAnswer();
  expect(await logOf(game)).toContain("could not write to the device's storage");
  // Exactly one toast: later writes that fail must not tell the player again.
  expect(await game.sandbox.toasts()).toEqual([expect.stringContaining('storage is full')]);

  await game.page.evaluate('void (Storage.prototype.setItem = setItem)');
  await game.sandbox.jumpClock(1);
  await game.reload();
  expect(await isSaved(game, 'still here')).toBe(true);
});

it('opens a damaged save with damaged settings, says so, and throws nothing away', async () => {
  const friend = String(CAST.bestFriend);
  // One chat mixes a readable message with null and 7, one is a bare string, and the talk begins
  // with null. The readable parts must show up, and the string must survive the next save.
  const state = {
    convos: {
      [`${CAST.played}_${friend}`]: { unread: 3, msgs: [{ from: friend, t: 'Coffee?', rx: 'x' }, null, 7] },
      [`${CAST.played}_${CAST.spouse}`]: 'torn to pieces',
    },
    hcTalk: { [CAST.played]: { msgs: [null, { from: 'talk', k: 'text', t: 'Good morning', id: 'm01' }] } },
  } as unknown as ModState;
  const settings = JSON.parse('{"playerName": "Sam", "playerPhoto": 3, "replyLang": {}, "own": "x"}');
  const { game, player } = await sitDown({ state, settings });
  await player.openApp();
  expect(await player.read('#hub-you-name')).toEqual(['Sam']);
  expect(await game.sandbox.toasts()).toEqual([expect.stringContaining('settings could not be read')]);

  await player.tapTile('VELLADM');
  expect(await player.thread()).toEqual(['> Good morning']);
  await player.back();
  await player.tapTile('ORRADM');
  expect(await player.read('#list-note')).toEqual([expect.stringContaining('could not be read')]);
  await player.tap('#thread-list .row', 'Sora');
  await getAnswered(game, player);
  expect((await player.thread())[0]).toBe('< Coffee?');
  expect(await isSaved(game, 'torn to pieces')).toBe(true);
  expect(await logOf(game)).not.toContain(' ERROR ');
});

it('keeps its log over a reload, and no secret in the files, the console or the copy', async () => {
  // A key of no known shape, which the provider says back in its refusal.
  const secrets = { key: 'Zq7pLm2VxT9rKd4Wn8Hs', token: 'tkQ83hdnWo02mzPe', account: '7c1e'.repeat(8) };
  const { game, player } = await sitDown();
  const printed: string[] = [];
  game.page.on('console', (line) => printed.push(line.text()));
  await player.openApp();

  await game.page.click('#levers-button');
  await game.page.click('summary:has-text("The AI and you")');
  for (const [label, value] of Object.entries({ Address: `${game.url}/v1`, Key: secrets.key, Model: 'm' })) {
    await game.page.getByLabel(label, { exact: true }).fill(value);
  }
  await game.page.getByRole('button', { name: 'Use this provider' }).click();
  await game.page.click('#levers-button');
  // The key stands in running text and the other two under field names, so both ways for a secret
  // to turn up are tried.
  const error = {
    message: `${secrets.key} is not valid`,
    id_token: secrets.token,
    game_uid: secrets.account,
  };
  await game.ai.next({ refuse: { status: 401, body: { error } } });
  await player.openChat('Sora');
  await player.say('Are you there?');
  await player.until(async () => expect(await player.trouble()).toBeDefined());
  const shown = await player.trouble();

  // Enough lines to roll the refusal over into the previous file.
  await game.app.evaluate(
    `for (let i = 0; i < 45; i++) HalcyraLog.info('test', 'filler ' + i, '.'.repeat(900))`,
  );
  await player.wait(10_000);
  await game.reload();
  await player.openApp();
  await player.tap('.hub2-tile[data-app="settings"]');
  await player.tap('[data-go="trouble"]');
  await player.tap('#log-copy');
  await player.wait(10_000);

  const files = await Promise.all(LOG_FILES.map((key) => game.sandbox.setting('ui/phone/log', key)));
  const copied = await game.sandbox.clipboard();
  // The refusal must have reached the file and the copy; otherwise finding no secret there would
  // mean nothing.
  expect(files[0]).toContain('is not valid');
  // One session from the first start and one from after the reload: starting again must not wipe
  // the log.
  expect(files.join().match(/new session: /g)).toHaveLength(2);
  expect(copied).toContain('is not valid');
  expect(printed.join()).toContain('Users/<user>');
  const everything = [...files, copied, shown, ...printed].join('\n');
  const leaked = [...Object.values(secrets), 'Users/Robin'].filter((secret) => everything.includes(secret));
  expect(leaked).toEqual([]);
});
