/** A newcomer's first evening, in one sitting: each step lives on what the earlier ones left behind. */
import { expect, it } from 'vitest';
import { CAST, type RunningGame } from './support/game';
import { type Player, sitDown } from './support/player';

/**
 * What the steps before the pairing can use. The later ones take an Evening, so the compiler keeps
 * them from running without a phone.
 */
interface Desk {
  game: RunningGame;
  player: Player;
}

interface Evening extends Desk {
  phone: ReturnType<Player['holding']>;
}

const AMARA = CAST.nine;
/**
 * Must equal the number of taps from the welcome to the end of the tour. With too few, the closing
 * dialog never comes.
 */
const TOUR_STEPS = 20;
/**
 * Written on Jun's card early on, then looked for in his spoken answer and, after the restore, in
 * the last request for a reply.
 */
const SECRET = 'He is training for a marathon';
const MEMORY = 'Jun owes Mina a cinnamon bun';
/**
 * '>' marks the player's texts and '<' the answers. Later steps add to this list, so it also shows
 * that nothing was lost in between.
 */
const JUNS_CHAT = ['> Karaoke tonight?', '< Only if I pick the songs.'];
const LATE_TEXT = '> Sleep well!';

/**
 * Goes back one screen at a time, on the game's phone or the companion alike. On a screen from
 * which back never leads to the hub, it would go on until the test times out.
 */
async function goHome({ screen, back }: Pick<Player, 'screen' | 'back'>): Promise<void> {
  while ((await screen()) !== 'hub') await back();
}

async function openSetting(hands: Player | Evening['phone'], title: string): Promise<void> {
  await goHome(hands);
  await hands.tap('[data-app="settings"]');
  await hands.tap('#scr-settings .set-title', title);
}

async function takeTheTour({ game, player }: Desk): Promise<void> {
  // Without the stored mark the tour counts as not yet seen.
  await game.page.evaluate(() => localStorage.removeItem('hc_tour'));
  await player.openApp();
  await player.sees(() => player.read('#tour-title'), ['Welcome to NIMBLA']);
  for (let step = 0; step < TOUR_STEPS; step++) await player.tap('#tour-next');
  await player.sees(player.dialog, 'Tutorial finished');
  await player.choose('OK');
}

async function writeAProfile({ player }: Desk): Promise<void> {
  await player.tapTile('You');
  await player.tap('.pf-tab[data-tab="about"]');
  await player.tap('[data-edit="you.name"] .pf-value');
  // The line break ends the edit. The name turns up again on the companion's hub after the
  // pairing.
  await player.type('Alex\n');
  await player.back();
}

async function pairTheCompanion({ game, player }: Desk): Promise<Evening['phone']> {
  await game.page.click('#companion-button');
  // The wait for the popup starts together with the click, since the window could open before a
  // later wait began.
  const [window] = await Promise.all([game.page.waitForEvent('popup'), game.page.click('#companion-window')]);
  // The companion is a page of its own, so its errors have to be added to the game's list by hand.
  window.on('pageerror', (error) => game.errors.push(error.stack ?? error.message));
  await window.setViewportSize({ width: 390, height: 880 });
  const phone = player.holding(window);
  await player.sees(phone.screen, 'hub');
  await openSetting(phone, 'Game link');
  await player.sees(() => phone.read('#gl-code'), [expect.stringMatching(/^\d{6}$/)]);

  await openSetting(player, 'Phone app');
  await player.tap('#pa-code');
  // The code is read from one screen and typed on the other, as a player would do it. read gives a
  // list of texts, which join makes into one.
  await player.type((await phone.read('#gl-code')).join());
  await player.tap('#pa-link');
  await goHome(phone);
  // Both names come from the game, so seeing them here proves that the link carries data.
  await player.sees(() => phone.read('#hub-name, #hub-you-name'), ['Mina Park', 'Alex']);
  return phone;
}

async function setUpAProviderOnThePhone({ game, player, phone }: Evening): Promise<void> {
  await openSetting(phone, 'AI text provider');
  await phone.tap('#pv-own');
  await phone.tap('#pv-url');
  // The player's own provider is the sandbox itself, which lets the next step see what is asked of
  // it.
  await phone.type(`${game.url}/v1`);
  await phone.tap('#pv-choose');
  await phone.tap('#picker .set-row', 'linden-small');
  await phone.tap('#pv-save');
  await player.sees(() => phone.read('#pv-note'), [expect.stringMatching(/^Saved .* and in use/)]);
  await goHome(phone);
}

async function textJun({ game, player }: Evening): Promise<void> {
  await goHome(player);
  await player.newChat('Jun Park');
  // The answer must be queued before the text is sent, or the request could come first.
  await game.ai.next({ texts: ['Only if I pick the songs.'] });
  await player.say('Karaoke tonight?');
  await player.sees(player.thread, JUNS_CHAT);
  // The model was chosen on the companion and the text is sent from the game, so the setting must
  // have crossed over.
  expect(await game.ai.requests('reply')).toMatchObject([{ model: 'linden-small' }]);
  await player.tapText('pick the songs');
  // Makes the memory that editAMemory rewrites two steps later.
  await player.choose('Remember');
}

async function writeOnHisCard({ player }: Evening): Promise<void> {
  // Starts in Jun's chat, where textJun stopped, and leaves his profile open for the next step.
  await player.tap('#th-name');
  await player.tap('.pf-tab[data-tab="notes"]');
  await player.tap('[data-edit="secrets"] .pf-value');
  await player.type(SECRET);
  await player.tap('#pf-secret-card .pf-card-edit');
}

async function editAMemory({ game, player }: Evening): Promise<void> {
  await player.tap('#pf-act-mem');
  await player.tap('#mp-items textarea');
  // Selects the old words, so that typing replaces them instead of adding to them.
  await game.page.keyboard.press('ControlOrMeta+a');
  await player.type(MEMORY);
  await goHome(player);
}

async function getAFirstText({ game, player }: Evening): Promise<void> {
  // First texts are let through just for the promotion and hushed again at once, so that no other
  // comes in later and upsets the lists of chats.
  await game.sandbox.hush(false);
  await game.sandbox.promote(AMARA);
  await game.sandbox.hush();
  await player.sees(player.banner, expect.stringMatching(/^Amara Okafor .*senior doctor/i));
  // Opens Amara's chat, in which blockAmara begins.
  await player.tap('#banner');
}

async function blockAmara({ player, phone }: Evening): Promise<void> {
  await player.tap('#th-more');
  await player.choose('Block Amara');
  await player.choose('Block');
  // Blocked in the game, but checked on the companion.
  await phone.openChat('Amara Okafor');
  await player.sees(() => phone.read('#th-blocked-title'), [expect.stringContaining('blocked Amara')]);
  await goHome(phone);
}

async function callJun({ player, phone }: Evening): Promise<void> {
  await phone.openChat('Jun Park');
  await phone.tap('#th-call');
  await player.sees(() => phone.read('#cl-state'), ['Connected']);
  await phone.page.click('#say-box');
  await phone.type('Do you have a secret?\n');
  // No answer is queued in this step. The secret was typed on Jun's card in the game, and has to
  // come back in a call made from the companion.
  await player.sees(
    () => phone.read('#cl-lines .cl-line'),
    ['Do you have a secret?', expect.stringContaining(SECRET)],
  );
  await phone.tap('#cl-end');
  await goHome(phone);
}

async function closeTheGameAndComeBack({ game, player, phone }: Evening): Promise<void> {
  await phone.openChat('Jun Park');
  // Queued before the game closes, for the text that will be waiting when it returns.
  await game.ai.next({ texts: ['You too.'] });
  // The callback runs while the game is closed. The text written then waits on the companion, and
  // is sent and answered only after the game is open again.
  await game.reload(async () => {
    await player.sees(() => phone.read('#status-bar'), [expect.stringContaining('Game closed')]);
    await phone.tap('#msg-input');
    await phone.type('Sleep well!');
    await phone.tap('#btn-send');
    expect(await phone.read('#status-bar')).toEqual(['Game closed · 1 text waiting']);
  });
  await player.openApp();
  await player.sees(phone.thread, [...JUNS_CHAT, LATE_TEXT, '< You too.']);
}

async function linkAnAccount({ game, player }: Evening): Promise<void> {
  // Replaces the player's own provider: the last step checks that the reply was asked for with the
  // key of this link.
  await openSetting(player, 'Patreon');
  await player.tap('#pat-connect');
  await player.sees(() => player.read('#link-code'), [expect.any(String)]);
  await game.maker.approve();
  await player.tap('#link-done');
}

async function restoreABackup({ player, phone }: Evening): Promise<void> {
  await openSetting(player, 'Backups');
  await player.tap('#bk-now');
  await openSetting(player, 'Clear data');
  // The four buttons lead one into the next, and the last confirms. The chats must then be gone
  // from the companion too, or the restore below would prove nothing.
  for (const button of ['#set-clear-dms', '#clear-all', '#clear-go', '#cf-yes']) await player.tap(button);
  await player.sees(phone.screen, 'list');
  expect(await phone.chats()).toEqual([]);

  await openSetting(player, 'Backups');
  await player.tap('#bk-restore');
  await player.tap('#picker .set-row', 'Backed up by you');
  await player.choose('Restore');
  // The blocked chat has to come back along with Jun's.
  await player.sees(phone.chats, ['Jun Park', 'Amara Okafor']);
}

async function findEverythingStillThere({ game, player, phone }: Evening): Promise<void> {
  await goHome(player);
  await player.openChat('Jun Park');
  await game.ai.next({ texts: ['Good night.'] });
  await player.say('Night!');
  await player.sees(player.thread, [...JUNS_CHAT, LATE_TEXT, '< You too.', '> Night!', '< Good night.']);
  // The card isn't a chat, so this shows that the secret outlived both the clearing and the
  // restore and still reaches the AI.
  expect(JSON.stringify((await game.ai.requests('reply')).at(-1))).toContain(SECRET);
  expect((await game.maker.requests('/v1/chat')).at(-1)?.key).toMatch(/^sk-sandbox-/);

  await phone.tap('#thread-list .row', 'Jun Park');
  await phone.tap('#th-more');
  await phone.choose('Memory');
  // Typed in the game and read on the companion, at the far end of the evening.
  await player.sees(() => phone.app.inputValue('#mp-items textarea'), MEMORY);
}

it('carries a newcomer through a whole evening', async () => {
  // The tour starts by itself only in a save without chats. Rings come by chance, and would cover the companion.
  const settings = { playerName: '', provider: 'cloud', url: '' } as const;
  const desk = await sitDown({ state: {}, settings });
  // The steps can't change places. Several begin on the screen where the one before stopped, and
  // the last looks for what the earlier ones wrote.
  await takeTheTour(desk);
  await writeAProfile(desk);
  const evening = { ...desk, phone: await pairTheCompanion(desk) };
  await setUpAProviderOnThePhone(evening);
  await textJun(evening);
  await writeOnHisCard(evening);
  await editAMemory(evening);
  await getAFirstText(evening);
  await blockAmara(evening);
  await callJun(evening);
  await closeTheGameAndComeBack(evening);
  await linkAnAccount(evening);
  await restoreABackup(evening);
  await findEverythingStillThere(evening);
});
