/*
 * Runs the photo features against a simulated game, from the dialogs down to what is stored.
 * `start` brings the host up before it imports the wait module, and `pass` lets time go by so that
 * the background reads and waits can run. Most of the cases turn on the order of three things:
 * when a photo is chosen, when the playthrough becomes known, and when another save is loaded. A
 * photo set before `FOUND_MS` is over may therefore only be waiting, not stored.
 */
import { expect, it, vi } from 'vitest';
import { SAVES } from '../../../../sandbox/world/saves';
import { fill, JUN, pass, read, SORA, shown, startHost, tap } from '../../../../tests/support/node';

/**
 * Filler between the start and end markers of a JPEG: 3 + 600 + 2 = 605 bytes, which are 808
 * characters in base64. The length matters to the cases below that cut a photo short.
 */
const jpeg = (filler: string) => btoa(`\xff\xd8\xff${filler.repeat(600)}\xff\xd9`);
const [ONE, TWO] = [jpeg('1'), jpeg('2')];
const shownAs = (photo: string) => `data:image/jpeg;base64,${photo}`;
const CODE = `nimbla-photo:1:${ONE}`;
/** By then the first export has found the playthrough. */
const FOUND_MS = 15_000;

async function start(options: Parameters<typeof startHost>[0] = {}) {
  const host = await startHost({ settings: { tourSeen: true }, ...options });
  return { host, photos: await import('./wait') };
}

it('takes a pasted code for the card that is open, refuses what is none, and keeps it over a restart', async () => {
  const { host } = await start();
  await host.openApp();
  await pass(FOUND_MS);
  (await import('../../../screens/open-profile')).openProfile(SORA);
  await tap('#pf-face');
  expect(read('#pk-list .set-title')).toEqual([
    'Choose Photo',
    'Make Profile Photo Code',
    'Paste Photo Code',
  ]);
  await tap('#pk-list .set-row', 'Paste Photo Code');
  // The prefix of `CODE` takes 15 characters. A cut at 300 leaves 285 of base64, which is no
  // multiple of 4. A cut at 615 leaves 600, which decodes without a remainder but lacks the end
  // marker, so the two get different words.
  const refusals = {
    ' ': 'Paste the code first.',
    'HTTPS://example.test/photos/': 'That is the link to the photo page',
    [CODE.slice(0, 300)]: 'That code is cut off (300 characters).',
    [CODE.slice(0, 615)]: 'Something in that code is not right (615 characters).',
    hello: 'That is not a photo code (5 characters).',
  };
  for (const [pasted, words] of Object.entries(refusals)) {
    await fill('#cb-input', pasted);
    await tap('#cb-save');
    expect(read('#cb-error')[0]).toContain(words);
  }
  // A line break and a space after every 60 characters must not spoil the code.
  await fill('#cb-input', CODE.replace(/.{60}/g, '$&\n '));
  await tap('#cb-save');
  await pass(1000);
  expect(shown('#codebox')).toEqual([]);

  await host.restart();
  await pass(FOUND_MS);
  // Read through a new import after the restart, so the photo has to come from what was stored.
  expect((await import('./wait')).zoiPhoto(SORA)).toBe(shownAs(ONE));
});

it("keeps the player's photo when the new one is cut off", async () => {
  await start({ settings: { playerPhoto: ONE } });
  const { applyPhoto } = await import('../../../screens/people/photo-menu');
  // 400 characters are whole base64 but hold only the first 300 of 605 bytes, without the end
  // marker.
  expect(applyPhoto('you', TWO.slice(0, 400), 1)).toBe('That photo could not be used.');
  expect((await import('../../../world/portraits/sources')).playerPhotoSrc()).toBe(shownAs(ONE));
});

it('lets the last choice wait for the playthrough, and drops it when another save is loaded', async () => {
  // The slow list of saves keeps the playthrough unknown while both photos are chosen.
  const { host, photos } = await start({ before: ({ sandbox }) => sandbox.delay('game.list_saves', 4000) });
  expect(photos.setZoiPhoto(SORA, ONE)).toEqual({ ok: true, waiting: true });
  // Takes the place of the first choice in the map of waits, whose loop then ends as replaced.
  // This one comes as a full data address, and the prefix must not end up doubled.
  photos.setZoiPhoto(SORA, shownAs(TWO));
  await pass(FOUND_MS);
  expect(photos.zoiPhoto(SORA)).toBe(shownAs(TWO));

  host.sandbox.delay('game.list_saves', 4000);
  host.sandbox.loadSave('park');
  await pass(500);
  expect(photos.setZoiPhoto(JUN, ONE).waiting).toBe(true);
  // The load count changes while the photo for `JUN` still waits, so that wait ends as dropped.
  // Neither save may show it, and the photo of `SORA` stays with the save it was filed under.
  host.sandbox.loadSave('holt');
  await pass(FOUND_MS);
  expect([photos.zoiPhoto(JUN), photos.zoiPhoto(SORA)]).toEqual([null, null]);
});

it("waits no longer for the name of the save when the computer's clock is set back meanwhile", async () => {
  // With the Lua half silent the pick stays provisional, and the photo has to wait until the time
  // limit for the name runs out.
  const { photos } = await start({ runMs: 8000, before: ({ sandbox }) => sandbox.setLua(false) });
  expect(photos.setZoiPhoto(SORA, ONE)).toEqual({ ok: true, waiting: true });
  // One hour back. A plain difference of clock times would turn negative here and stretch the
  // two-minute limit by that hour.
  vi.setSystemTime(Date.now() - 3_600_000);
  await pass(120_000);
  expect(photos.zoiPhoto(SORA)).toBe(shownAs(ONE));
});

it("keeps a family's photos out of a new game with the same ids, which has its own from the first save on", async () => {
  const { host, photos } = await start();
  await pass(FOUND_MS);
  photos.setZoiPhoto(SORA, ONE);
  // The answer below reads this array anew for each request, so pushing to it later acts as the
  // first save of the new game.
  const listed = [SAVES.park];
  host.answer({ 'game.list_saves': () => listed.map(({ folder, slot: file }) => ({ folder, file })) });
  host.sandbox.loadSave('holt');
  expect(photos.zoiPhoto(SORA)).toBe(null);
  expect(photos.setZoiPhoto(SORA, TWO)).toEqual({ ok: true, waiting: true });
  await pass(FOUND_MS);
  const error = 'Save your game first, then choose the photo again.';
  // The list has no save of this game, so the wait was given up and the photo was not kept. A
  // further try is refused at once instead of waiting.
  expect([photos.zoiPhoto(SORA), photos.setZoiPhoto(SORA, TWO)]).toEqual([null, { ok: false, error }]);

  listed.push(SAVES.holt);
  await pass(60_000);
  expect(photos.setZoiPhoto(SORA, TWO)).toEqual({ ok: true });
  host.sandbox.loadSave('park');
  await pass(FOUND_MS);
  expect(photos.zoiPhoto(SORA)).toBe(shownAs(ONE));
});

it.each([
  ['Remove Photo', '#cf-yes', '#pf-status'],
  ['Paste Photo Code', '#cb-save', '#cb-error'],
])('changes no photo of a save that was loaded while it stood at %s', async (row, button, note) => {
  const { host, photos } = await start({ save: 'holt' });
  await host.openApp();
  // Both saves get photo ONE. The dialog is then opened under `park` and confirmed under `holt`,
  // where a change that slipped through would show as no photo or as TWO.
  for (const save of ['holt', 'park'] as const) {
    host.sandbox.loadSave(save);
    await pass(FOUND_MS);
    photos.setZoiPhoto(SORA, ONE);
  }
  (await import('../../../screens/open-profile')).openProfile(SORA);
  await tap('#pf-face');
  await tap('#pk-list .set-row', row);
  if (button === '#cb-save') await fill('#cb-input', `nimbla-photo:1:${TWO}`);
  host.sandbox.loadSave('holt');
  await pass(FOUND_MS);
  await tap(button);
  expect([photos.zoiPhoto(SORA), ...read(note)]).toEqual([shownAs(ONE), 'The save changed. Try again.']);
});

it('loses no photo to two failed reads of the index', async () => {
  const { host } = await start();
  const album = await import('../album');
  const stored: Record<string, string> = { index: JSON.stringify([JUN]), [JUN]: ONE };
  // Counts reads of the index alone, since the key is compared first. The first two come back
  // empty and the third gives the true list.
  let reads = 0;
  await pass(FOUND_MS);
  host.answer({
    'uimod.cfg_load': ({ key }) => ({ value: key === 'index' && reads++ < 2 ? '' : stored[String(key)] }),
  });
  void album.loadZoiPhotos('other');
  await pass(2000);
  album.storePhoto(SORA, TWO);
  await pass(2000);
  const indexes = host.sent('uimod.cfg_save').filter(({ key }) => key === 'index');
  // Had an empty answer been taken for an empty album, the index written here would name `SORA`
  // alone and the photo of `JUN` would be lost.
  expect(indexes.at(-1)?.value).toBe(JSON.stringify([JUN, SORA]));
});

it('takes a photo back from the backup, and backs up one that only the store has', async () => {
  const { host, photos } = await start();
  await pass(FOUND_MS);
  const photoPut = vi.fn();
  // The backup knows only `JUN` and the store only `SORA`, so each side has one photo that the
  // other lacks.
  vi.stubGlobal('HalcyraBackup', { photoAll: async () => ({ [JUN]: TWO }), photoPut });
  host.sandbox.putSetting('ui/phone/photos_other_save', 'index', JSON.stringify([SORA]));
  host.sandbox.putSetting('ui/phone/photos_other_save', SORA, ONE);
  void (await import('../album')).loadZoiPhotos('other save');
  await pass(2000);
  expect([photos.zoiPhoto(JUN), photos.zoiPhoto(SORA)]).toEqual([shownAs(TWO), shownAs(ONE)]);
  // Only the photo that the backup lacked is sent to it, under the playthrough's name as it is,
  // with its space, although the section in the store has an underscore there.
  expect(photoPut.mock.calls).toEqual([['other save', SORA, ONE]]);
});

it('tells playthroughs apart whose names have no Latin letter, and keeps their photos but none that was removed', async () => {
  const { host, photos } = await start();
  await pass(FOUND_MS);
  // Both names below become `____01` once each character outside `\w` is an underscore, so this
  // one section fits either of them.
  host.sandbox.putSetting('ui/phone/photos_____01', 'index', JSON.stringify([SORA]));
  host.sandbox.putSetting('ui/phone/photos_____01', SORA, ONE);
  const album = await import('../album');
  const opened = async (folder: string) => {
    void album.loadZoiPhotos(folder);
    await pass(2000);
    return photos.zoiPhoto(SORA);
  };
  expect(await opened('김민준_01')).toBe(shownAs(ONE));
  album.storePhoto(SORA, TWO);
  // Each name starts from the shared section, but a photo stored under one must not reach the
  // other.
  expect([await opened('이서연_01'), await opened('김민준_01')]).toEqual([shownAs(ONE), shownAs(TWO)]);
  // The removal has to outlast the photo that still lies in the shared section. The other name is
  // opened in between, so that the last look follows a change of playthrough.
  album.storePhoto(SORA, '');
  await opened('이서연_01');
  expect(await opened('김민준_01')).toBe(null);
});
