/** The phone app against the real relay and the game's end of the link. One game serves the whole file. */
import { afterAll, expect, it } from 'vitest';
import { FELIX, MINA } from './support/cast';
import { doorContract } from './support/door-contract';
import { startGame } from './support/game';

/**
 * Each poll also winds the game's clock by a second, so a short interval makes game time pass
 * quickly.
 */
const PATIENCE = { interval: 20 };

const game = await startGame({
  fakeClock: true,
  settings: { playerName: 'Robin', tourSeen: true, textFirst: false },
});
await game.ai.usually({ texts: ['Right here'] });
const phone = await game.companion({ stored: { hc_enter_sends: '1' } });

// The errors are looked at after closing, so that those raised on the way down count too.
afterAll(async () => {
  await game.close();
  expect(game.errors).toEqual([]);
});

/** The game's clock is hurried on meanwhile; the phone's is real. */
const eventually = <T>(read: () => Promise<T>) =>
  expect.poll(() => game.clock.runFor(1000).then(read), PATIENCE);

/** Requests are served in order, so by this answer the game has had all that went before. */
const catchUp = () =>
  phone.app.evaluate(
    "HalcyraLink.request('hello').then(({ snapshot }) => HalcyraRemoteHost.apply(snapshot))",
  );

doorContract(async () => ({
  // The question is a function turned into source text and called inside the phone's app, so it
  // can use nothing from this file except the ids, which travel as JSON.
  ask: (question, ids) => phone.app.evaluate(`(${question})(HalcyraHost, ${JSON.stringify(ids)})`),
  async settle() {
    // The first catch-up makes sure the game has received what was asked before its idleness is
    // read. The second brings the outcome back to the phone.
    await catchUp();
    await eventually(() => game.app.evaluate(`HalcyraHost.threads.activity('${FELIX}').idle`)).toBe(true);
    await catchUp();
  },
}));

it('knows that it is the phone app, and reads Contacts from the game', async () => {
  await phone.app.evaluate("HalcyraNav('people')");
  await eventually(() => phone.app.innerText('#people-groups')).toContain('Jun Park');
  // Back to the hub, because the next test begins by tapping a tile there.
  await phone.app.evaluate("HalcyraNav('hub')");
});

it('delivers a Talk text that waited out a lost relay and a restart, and shows the answer', async () => {
  const texts = (side: string) => phone.app.locator(`#messages-area .${side} .bubble`).allInnerTexts();
  const openTalk = () => phone.app.click('.hub2-tile[data-app="halcyra"]');
  await phone.relay.down();
  await openTalk();
  await phone.app.fill('#chat-input', 'Are you there?');
  await phone.app.press('#chat-input', 'Enter');
  // The restart must not come before the text is marked as queued, or it could be lost with the
  // page.
  await phone.app.waitForSelector('#messages-area .rc-queued');
  await phone.restart();
  await openTalk();
  // Polls without winding the game's clock: the relay is still down, so the text can only come
  // from what the phone itself kept.
  await expect.poll(() => texts('me'), PATIENCE).toEqual(['Are you there?']);

  await phone.relay.down(false);
  await phone.app.evaluate('HalcyraLink.resume()');
  await eventually(() => texts('them')).not.toEqual([]);
  // Still exactly one entry, so the late delivery has not doubled the text.
  expect(await texts('me')).toEqual(['Are you there?']);
  await eventually(() => game.app.evaluate('HalcyraChat.unread()')).toBe(false);
});

it("sets up a provider from the phone, and leaves no provider's key or address on it", async () => {
  // Both values hold a phrase found nowhere else, which the search further down looks for.
  const [url, key] = ['https://models.test/private-path', 'sk-typed-on-the-phone'];
  // Read before the phone changes the provider, to be compared with the vault at the end.
  const serviceKey = await game.app.evaluate<string>('HalcyraHost.cfg.get().cloud.key');
  const noteSays = (words: string) => eventually(() => phone.app.innerText('#pv-note')).toBe(words);
  await phone.app.evaluate("HalcyraNav('provider')");
  await phone.app.click('#pv-own');
  await noteSays('Now using Custom provider.');
  await phone.app.fill('#pv-url', url);
  await phone.app.fill('#pv-key', key);
  await phone.app.click('#pv-save');
  await noteSays('Saved "models.test" and in use.');
  expect(await game.app.evaluate('HalcyraHost.cfg.get()')).toMatchObject({ url, key });
  await catchUp();

  // Requests are left out because the typed address and key have to reach the game in one. No
  // other frame may carry them.
  const fromTheGame = (await phone.relay.frames()).filter(({ frame }) => frame.t !== 'req');
  // Takes in the stored entries and the present value of every input in the app's frame, since a
  // value typed into a box doesn't show in the markup.
  const onThePhone = await phone.page.evaluate(
    "JSON.stringify([{ ...localStorage }, [...frames[0].document.querySelectorAll('input')].map((box) => box.value)])",
  );
  expect(JSON.stringify([fromTheGame, onThePhone])).not.toMatch(/private-path|typed-on-the-phone/);
  expect(onThePhone).not.toContain(serviceKey);
  expect(await phone.handset.vault('key')).toBe(serviceKey);
});

it('cuts a photo from a picture, and the game takes it', async () => {
  // A screenshot serves as the picture, which saves keeping an image file for the test.
  const picture = { name: 'picture.png', mimeType: 'image/png', buffer: await phone.page.screenshot() };
  await phone.app.evaluate('HalcyraPhone.openProfile()');
  await phone.app.click('#pf-face');
  const [chooser] = await Promise.all([
    phone.page.waitForEvent('filechooser'),
    phone.app.getByText('Choose Photo').click(),
  ]);
  await chooser.setFiles(picture);
  await phone.app.click('#crop-use');
  const kept = JSON.parse(await phone.app.evaluate("localStorage.getItem('hc_portrait_vers')"));
  expect(Object.keys(kept)).toEqual([MINA]);
  // Equal version maps on both sides show that the game has taken this very photo.
  await eventually(() => game.app.evaluate('HalcyraPhone.photoVersions()')).toEqual(kept);
});
