/*
 * Runs the hub inside a started host and checks that it holds up in three hard spots: a brain that
 * fails while another Zoi takes over, a brain that asks for a drawing during a drawing, and a
 * bubble measured before it is in the page. Parts of the brain are swapped after the app is open,
 * so the first drawing is a sound one.
 */
import { expect, it, vi } from 'vitest';
import { changeBrain, JUN, pass, read, startHost, tap, until } from '../../../tests/support/node';

const fails = () => {
  throw new Error('broken');
};

it.each([
  ['plans', { HalcyraPlans: { forDay: fails } }],
  ['plans, which are no list', { HalcyraPlans: { forDay: () => ({}) } }],
  ['unread mark', { HalcyraChat: { unread: fails } }],
  ['settings', { HalcyraChat: { getCfg: fails } }],
  ['talks', { HalcyraChat: { talkChats: fails } }],
])('shows nothing of the Zoi before when the brain fails to give its %s', async (_, broken) => {
  const host = await startHost({ settings: { tourSeen: true } });
  await host.openApp();
  const shown = () => read('#hub-name, #hub-dms-last, #hub-today .today-title').join();
  // Makes sure that the first Zoi's chat and plan are on show, or their absence at the end would
  // prove nothing.
  expect(shown()).toMatch(/^Mina Park,Sora: .*Karaoke/);
  changeBrain(broken as object);
  host.sandbox.play(Number(JUN));
  await until(() => read('#hub-name')[0] === 'Jun Park');
  // The name changes early; the longer wait gives late answers the chance to bring old text back.
  await pass(1000);
  expect(shown()).not.toMatch(/Sora|Karaoke/);
});

it('draws twice at the most when reading the brain asks for another drawing', async () => {
  const host = await startHost({ settings: { tourSeen: true } });
  await host.openApp();
  let drawings = 0;
  // Asks for another drawing from inside the one that reads the unread mark, as a brain might.
  const refreshHub = () => {
    drawings++;
    host.globals.HalcyraPhone.refreshHub();
    return false;
  };
  changeBrain({ HalcyraChat: { unread: refreshHub } });
  host.globals.HalcyraPhone.refreshHub();
  // The nested request is put off, not run inside the first drawing. The second drawing asks again
  // as well, and the count of 2 shows that this starts no third.
  expect(drawings).toBe(1);
  await pass(100);
  expect(drawings).toBe(2);
});

it('fits a preview to its bubble on the way back, where it is measured only once the hub is in the page', async () => {
  const host = await startHost({ settings: { tourSeen: true } });
  await host.openApp();
  const bubble = document.getElementById('hub-dms-last') as HTMLElement;
  const inPage = () => !bubble.closest('.hidden');
  // Outside the page every text seems to fit, so the longest cut would stay if the hub were not
  // drawn again once it is in.
  vi.spyOn(bubble, 'scrollHeight', 'get').mockImplementation(() =>
    inPage() && bubble.textContent.length > 22 ? 57 : 42,
  );
  await tap('.hub2-tile[data-app="settings"]');
  await pass(1000);
  await tap('#scr-settings .back-btn');
  // "Sora: " has 6 characters, so with 15 more and the ellipsis the text reaches 22 at most, the
  // longest that measures as two lines here.
  expect(bubble.textContent).toMatch(/^Sora: .{1,15}…$/);
});
