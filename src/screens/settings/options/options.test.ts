/*
 * Tests the option screens inside a running app: switches, the typed reply language, the inert
 * voice row, and open pages that follow the game. `open` starts a host with the tour marked as
 * seen and reaches the page by taps, as a player would. The last test starts the companion instead
 * and navigates directly.
 */
import { expect, it } from 'vitest';
import { fill, pass, read, screen, startCompanion, startHost, tap } from '../../../../tests/support/node';

async function open(page: string) {
  const host = await startHost({ settings: { tourSeen: true } });
  await host.openApp();
  await tap('.hub2-tile[data-app="settings"]');
  await tap(`[data-go="${page}"]`);
  // Handed back as a function, so that a test reads the settings as they are after its taps.
  return () => host.globals.HalcyraHost.cfg.get();
}

const switchedOn = () =>
  [...document.querySelectorAll<HTMLElement>(`#scr-${screen()} [aria-checked="true"]`)].map(
    ({ dataset }) => dataset.opt,
  );

it('shows each switch by its own default, and saves a tap at once', async () => {
  const cfg = await open('autonomy');
  expect(switchedOn()).toEqual(['textFirst', 'zoiCalls', 'planGo']);
  // This switch starts on and the next one starts off, so the two taps cover both directions.
  await tap('[data-opt="zoiCalls"]');
  await tap('[data-opt="deathOn"]');
  await tap('#set-textrate .segment', 'Often');
  expect(cfg()).toMatchObject({ zoiCalls: false, deathOn: true, textFirstRate: 'high' });
  expect(switchedOn()).toEqual(['textFirst', 'planGo', 'deathOn']);
  expect(read('#scr-autonomy .segment.on')).toEqual(['Often', 'Sometimes']);
});

it.each([
  [' Swedish ', 'Swedish'],
  ['   ', 'Dutch'],
])('takes the typed language %j', async (typed, shown) => {
  await open('convo');
  // Dutch is stored first, so that an answer of nothing but spaces can be seen to leave it in
  // place.
  for (const title of ['Dutch', 'Other language']) {
    await tap('#cv-lang');
    await tap('#picker .set-row', title);
  }
  await fill('#cf-input', typed);
  await tap('#cf-yes');
  expect(read('#cv-lang-value')).toEqual([shown]);
});

it('leaves the Voice provider row inert in the game', async () => {
  await open('voiceprov');
  expect(screen()).toBe('settings');
});

// Each row holds the page, the setting that is pushed, where to look, and the first text found
// there before and after. For the backup page the first text is undefined, because the selector
// matches nothing until the switch goes off.
it.each([
  ['settings', { theme: 'dark' }, '#set-theme-value', 'Light', 'Dark'],
  ['appearance', { theme: 'dark' }, '#scr-appearance [aria-pressed="true"] .set-title', 'Light', 'Dark'],
  ['convo', { replyLang: 'Dutch' }, '#cv-lang-value', 'Automatic', 'Dutch'],
  ['autonomy', { callRate: 'high' }, '#set-callrate .on', 'Sometimes', 'Often'],
  [
    'backup',
    { autoBackup: false },
    '#bk-auto[aria-checked="false"] .set-title',
    undefined,
    'Back up automatically',
  ],
] as const)(
  'follows on the open page %s what is chosen in the game',
  async (page, cfg, where, before, after) => {
    const { game, globals } = await startCompanion();
    globals.HalcyraNav(page);
    await pass(500);
    expect(read(where)[0]).toBe(before);
    game.push({ cfg: { ...game.state.cfg, ...cfg } });
    await pass(100);
    expect(read(where)[0]).toBe(after);
  },
);
