/*
 * Checks the crop sums and the finger tracking on their own, then runs the whole companion against
 * a game played by the test. Each of those later tests sets what the game answers, lets time pass,
 * and looks at what a screen would get and which requests the game received. Since `shrink` hands
 * its address straight back here, short words such as 'first' serve as pictures and show which
 * answer won.
 */
import { describe, expect, it, vi } from 'vitest';
import { failWith, JUN, MINA, pass, SORA, slowly, startCompanion } from '../../../tests/support/node';
import { photoPrint } from '../../world/portraits/photo';
import { createFingers } from './fingers';
import { cropped, movedTo, zoomedTo } from './geometry';

// The page has no canvas here.
vi.mock('./cut', () => ({ shrink: async (address: string) => address, cutPhoto: () => '' }));

/**
 * What `src` gives for the chosen photo 'abc'. With a 'd' behind it, it is the address of 'abcd'.
 */
const PHOTO = 'data:image/jpeg;base64,abc';
const WIDE = { width: 200, height: 100 };

describe('the part that shows', () => {
  // Each row expects scale, left and top. At scale 1 the wide picture covers a square of 100, with
  // its middle at 50 - 0.5 * 200 = -50. In the third row the zoom of 9 is held to 4, so left would
  // be 50 - 800 = -750 and stops at 100 - 800 = -700, while the NaN counts as the middle.
  it.each([
    ['the middle', cropped(WIDE, 100), [1, -50, 0]],
    ["the game's crop", cropped(WIDE, 100, { x: 0.25, y: 0.5, z: 2 }), [2, -50, -50]],
    ['a crop past the edge', cropped(WIDE, 100, { x: 1, y: Number.NaN, z: 9 }), [4, -700, -150]],
    ['a drag past the edge', movedTo(cropped(WIDE, 100), 30, -30), [1, 0, 0]],
    ['a zoom past the most', zoomedTo(cropped(WIDE, 100), 80), [5, -450, -200]],
    ['a zoom back out', zoomedTo(movedTo(zoomedTo(cropped(WIDE, 100), 2), -300, -100), 1), [1, -100, 0]],
  ])('%s', (_, { scale, left, top }, expected) => {
    expect([scale, left, top]).toEqual(expected);
  });

  // The second finger widens the gap from 50 to 100, which is a pinch by 2. Once the third is
  // down, the move to 300 is heard as nothing.
  it('follows one finger, a pinch of two, and no third', () => {
    const heard: number[][] = [];
    const fingers = createFingers({ drag: (...by) => heard.push(by), pinch: (by) => heard.push([by]) });
    const at = (pointerId: number, clientX: number) => ({ pointerId, clientX, clientY: 0 });
    fingers.press(at(1, 0));
    fingers.move(at(1, 10));
    fingers.press(at(2, 60));
    fingers.move(at(2, 110));
    fingers.press(at(3, 5));
    fingers.move(at(2, 300));
    expect(heard).toEqual([[10, 0], [2]]);
  });
});

async function start() {
  const app = await startCompanion({
    before: (game) => game.answer({ portrait: { data: 'first' }, 'photo.set': { ok: true } }),
  });
  const portraits = app.globals.HalcyraPortraits;
  /** What a screen gets once the link has had its time. */
  async function settled(): Promise<string> {
    // The first wait lets earlier work finish, `src` may then start a fetch, and the second wait
    // lets its answer come in.
    await pass(100);
    portraits.src(SORA);
    await pass(100);
    return portraits.src(SORA);
  }
  return { ...app, portraits, settled };
}

it.each(['lock-photo', 'hc-avatar'])('puts a portrait that comes late on #%s', async (id) => {
  const { game, globals } = await start();
  game.answer({ portrait: slowly(1500, { data: 'late' }) });
  game.session({ ownerId: JUN });
  await pass(500);
  // The screen opens before the answer can have come, so the portrait gets there only if its
  // arrival fills the element.
  globals.HalcyraNav('halcyra');
  await pass(1500);
  expect(document.getElementById(id)?.getAttribute('src')).toBe('late');
});

it('takes the face of the last save off the lock at once', async () => {
  const { game } = await start();
  game.session({ ownerId: JUN });
  await pass(2000);
  const photo = document.getElementById('lock-photo') as HTMLImageElement;
  photo.dispatchEvent(new Event('load'));
  expect(photo.classList.contains('hidden')).toBe(false);
  // The new portrait takes 1500 ms and the check comes after 100, so it is the change of save that
  // must hide the old face.
  game.answer({ portrait: () => slowly(1500, { data: 'of S2' }) });
  game.session({ saveId: 'S2' });
  await pass(100);
  expect(photo.classList.contains('hidden')).toBe(true);
});

it('keeps a portrait across a restart, and shows the old one until a new copy has come', async () => {
  const { game, portraits, settled, restart } = await start();
  expect([portraits.src(SORA), await settled()]).toEqual(['', 'first']);
  game.answer({ portrait: { data: 'second' } });
  game.push({ portraitsAt: 5 });
  await pass(100);
  // The first value is read while the second copy is still being fetched, so it must be the old
  // one.
  expect([portraits.src(SORA), await settled()]).toEqual(['first', 'second']);
  const { door } = await restart();
  expect(door.pictures.sources(SORA)).toEqual(['second']);
  expect(game.sent('portrait').filter(({ id }) => id === SORA)).toHaveLength(2);
});

// One request and six repeats, 15 seconds apart, end after 90 seconds. The seventh failure passes
// the limit and causes no redraw, so 130 seconds show that no eighth follows.
it('asks six more times by itself for a portrait that the game does not give', async () => {
  const { game } = await startCompanion({ before: (game) => game.answer({ portrait: failWith('busy') }) });
  await pass(130_000);
  expect(game.sent('portrait').filter(({ id }) => id === MINA)).toHaveLength(7);
});

// An empty answer would hold the next request back for a minute. The new stamp clears that wait.
it('asks again at once for a missing portrait when the game has copied them', async () => {
  const { game, settled } = await start();
  const before = game.answer({ portrait: {} });
  expect(await settled()).toBe('');
  game.answer(before);
  game.push({ portraitsAt: 5 });
  expect(await settled()).toBe('first');
});

it('lets neither a late portrait nor an early snapshot undo a chosen photo', async () => {
  const { game, door, portraits, settled } = await start();
  // The portrait is asked for first and still on its way when the photo is chosen, so its answer
  // must be thrown away.
  game.answer({ portrait: () => slowly(50, { data: 'first' }) });
  portraits.src(SORA);
  door.pictures.setPhoto(SORA, 'abc');
  await pass(100);
  game.push({ photos: {} });
  expect([await settled(), door.pictures.hasPhoto(SORA)]).toEqual([PHOTO, true]);
  // Now the choice no longer holds snapshots off. A matching fingerprint leaves the photo alone,
  // and a missing one brings the game's portrait back.
  await pass(10_000);
  game.push({ photos: { [SORA]: '3-97' } });
  expect(await settled()).toBe(PHOTO);
  game.push({ photos: {} });
  expect([await settled(), door.pictures.hasPhoto(SORA)]).toEqual(['first', false]);
});

// A waiting removal is an empty string, not undefined, so `src` returns nothing and does not ask.
// A fetch would show here as 'the removed photo'.
it('fetches nothing while a removal waits, and sends it after a restart', async () => {
  const { game, portraits, settled, restart } = await start();
  game.answer({ 'photo.set': failWith('busy'), portrait: { data: 'the removed photo' } });
  portraits.choose(SORA, '');
  expect(await settled()).toBe('');
  game.answer({ 'photo.set': { ok: true } });
  await restart();
  expect([game.sent('photo.set').length, localStorage.hc_photo_sending]).toEqual([2, '{}']);
});

it('shows nobody of the last save under a name of the next, also not by a late answer', async () => {
  const { game, door, settled } = await start();
  game.push({ photos: { [SORA]: '3-97' } });
  expect([await settled(), door.pictures.hasPhoto(SORA)]).toEqual(['first', true]);
  // Jun's portrait is asked for in the old save and answered in the new one. After that the game
  // gives nothing, so any picture seen at the end would be a leftover.
  game.answer({ portrait: slowly(500, { data: 'late' }) });
  door.pictures.sources(JUN);
  await pass(50);
  game.answer({ portrait: {} });
  game.session({ saveId: 'S2' }, { photos: {} });
  await pass(600);
  expect([SORA, JUN].map(door.pictures.sources)).toEqual([[], []]);
  expect(door.pictures.hasPhoto(SORA)).toBe(false);
});

it('shows nobody of the last save after a start that found the game at its main menu before', async () => {
  const { game, settled, restart } = await start();
  expect(await settled()).toBe('first');
  game.session({ saveId: '', ownerId: null });
  await pass(100);
  // The state is changed without telling the running app, so only the restarted one meets S2, with
  // Sora's picture from the last save still in storage.
  Object.assign(game.state.session, { saveId: 'S2', ownerId: MINA });
  game.answer({ portrait: {} });
  const { door } = await restart();
  expect(door.pictures.sources(SORA)).toEqual([]);
});

it("holds a waiting photo back from another save's Zoi", async () => {
  const { game, portraits, settled } = await start();
  const photos = { [SORA]: photoPrint('older') };
  game.push({ photos });
  await pass(100);
  game.setOpen(false);
  portraits.choose(SORA, 'abc');
  await pass(100);
  // The photo was chosen in S1 with the game closed, and the game comes back in S2. There it must
  // be neither shown nor sent, yet it must survive until S1 returns.
  Object.assign(game.state, { photos: {} }).session.saveId = 'S2';
  game.setOpen(true);
  await pass(6000);
  expect([await settled(), game.sent('photo.set')]).toEqual(['first', []]);
  game.session({ saveId: 'S1' }, { photos });
  expect(await settled()).toBe(PHOTO);
  await pass(5000);
  expect(game.sent('photo.set')).toEqual([{ id: SORA, data: 'abc' }]);
});

it('sends a photo again while it only waits in the game', async () => {
  const { game, portraits } = await start();
  // An answer with `waiting` does not settle the photo: it stays in storage and goes out a second
  // time.
  game.answer({ 'photo.set': { ok: true, waiting: true } });
  portraits.choose(SORA, 'abc');
  await pass(6000);
  expect([game.sent('photo.set').length, localStorage.hc_photo_sending]).toEqual([2, `{"${SORA}":"abc"}`]);
});

it('drops a photo that waits once the game has a newer one, whatever was chosen here before it', async () => {
  const { game, portraits, settled } = await start();
  game.push({ photos: { [SORA]: '3-1' } });
  await pass(100);
  game.setOpen(false);
  for (const photo of ['abc', 'abcd']) portraits.choose(SORA, photo);
  await pass(20_000);
  const photosOf = async (print: string) => {
    Object.assign(game.state, { photos: { [SORA]: print } });
    game.setOpen(true);
    return [await settled(), game.sent('photo.set').length];
  };
  // This answer settles nothing, so the photo goes on waiting. The fingerprint from before and
  // that of the earlier choice 'abc' both count as older, and 'abcd' is sent each time. '5-5' is
  // neither, so it counts as newer and ends the wait without another request.
  game.answer({ 'photo.set': null });
  expect(await photosOf('3-1')).toEqual([`${PHOTO}d`, 1]);
  expect(await photosOf(photoPrint('abc'))).toEqual([`${PHOTO}d`, 2]);
  expect(await photosOf('5-5')).toEqual(['first', 2]);
  await pass(6000);
  expect(game.sent('photo.set')).toHaveLength(2);
});

it('loses no photo that was chosen while the one before was on its way', async () => {
  const { game, portraits } = await start();
  game.answer({ 'photo.set': slowly(100, { ok: true }) });
  portraits.choose(SORA, 'abc');
  await pass(50);
  // The first photo's success arrives after the second was chosen and must not clear it. 'abcd'
  // then fails once and is sent again.
  game.answer({ 'photo.set': failWith('busy') });
  portraits.choose(SORA, 'abcd');
  await pass(100);
  game.answer({ 'photo.set': { ok: true } });
  await pass(6000);
  expect(game.sent('photo.set').map(({ data }) => data)).toEqual(['abc', 'abcd', 'abcd']);
});

it('takes a refused photo back, and says why', async () => {
  const { game, portraits, settled } = await start();
  const told = vi.fn();
  // Unlike a failed request, `ok: false` is a refusal: the photo goes, the game's portrait is
  // fetched, and the callback hears the game's own words once.
  game.answer({ 'photo.set': { ok: false, error: 'No.' } });
  portraits.choose(SORA, 'abc', told);
  expect([await settled(), told.mock.calls]).toEqual(['first', [['No.']]]);
});
