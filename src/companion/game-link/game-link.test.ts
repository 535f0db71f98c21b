/*
 * Runs the phone app's real entry against a simulated handset, relay and network, and checks what
 * the player would see. Each test starts through newPhone, which builds a fresh page and loads the
 * entry, then acts by taps, the Back button and the passing of fake time. The levers of the
 * handset show what reached the native side, such as the keep-alive service, the vault and the bar
 * style.
 */
import { expect, it, vi } from 'vitest';
import { createHandset } from '../../../sandbox/handset/handset';
import { createRelay } from '../../../sandbox/relay/relay';
import { pass, read, screen, tap } from '../../../tests/support/node';
import { connectNetwork } from '../../../tests/support/node/network';
import { openPage } from '../../../tests/support/node/page';
import { freshRealm } from '../../../tests/support/node/realm';
import { connectRelay, playEnd, RELAY_URL } from '../../../tests/support/node/sockets';

/** A phone that was never linked, with its native side, and the real relay's rules. */
async function newPhone(stored: Record<string, string> = {}) {
  // The realm, page, relay and native bridge all have to stand before the entry is imported,
  // because modules read them as they load.
  freshRealm();
  const hc_relay = JSON.stringify({ url: RELAY_URL });
  // The caller's entries are spread last, so they replace a default under the same key.
  openPage('src/phone.html', { hc_relay, hc_cfg_pending: '{"tourSeen":true}', ...stored });
  const [relay, keystore] = [createRelay(), new Map<string, string>()];
  const handset = createHandset({
    keystore: {
      get: async (slot) => keystore.get(slot) ?? '',
      set: async (...kept) => void keystore.set(...kept),
    },
    screenHeight: () => 844,
    ask: async () => ({ status: 0, body: '' }),
    openUrl() {},
    speech: { say: async () => {}, tone() {}, listen() {}, post: async () => Response.error() },
  });
  connectNetwork({});
  connectRelay(relay);
  vi.stubGlobal('NativeBridge', handset.nativeBridge());
  await import('../../entries/phone');
  // Read before any time passes, to catch the theme of the very first paint rather than the one
  // settled on later.
  const darkAtFirst = document.documentElement.classList.contains('hc-dark');
  await pass(100);
  return { relay, handset: handset.levers, darkAtFirst };
}

it('leads from a faded tile to a code, keeps the link alive once paired, and forgets it', async () => {
  const { relay, handset } = await newPhone();
  const says = () => read('#gl-title, #gl-code, #gl-note');
  await tap('.hub2-tile[data-app="people"]');
  expect([screen(), read('#cf-title')]).toEqual(['hub', ['Link your game first']]);
  await tap('#cf-yes');
  const [first] = read('#gl-code');
  expect([screen(), handset.status().keepAlive]).toEqual(['gamelink', false]);

  // Moves the clock ten minutes on, past the life of the code. The 1600 ms that follow leave room
  // for one redraw at 1500 ms, which is what asks for a new code.
  vi.setSystemTime(Date.now() + 600_000);
  await pass(1600);
  const [code] = read('#gl-code');
  expect(code).not.toBe(first);
  const game = playEnd(relay, { role: 'game', code });
  await pass(100);
  expect(says()).toEqual(['Linked to your game', 'Linked', 'Connected to the game.']);
  expect([handset.status().keepAlive, document.querySelector('.hc-unlinked')]).toEqual([true, null]);
  // What the vault keeps for the link must not turn up in the page's own storage as well.
  expect(JSON.stringify({ ...localStorage })).not.toContain(await handset.vault('link'));

  // The switch starts on, so four taps go off, on, off, on. It is turned on twice, yet the battery
  // settings may be offered only once.
  for (let taps = 0; taps < 4; taps++) await tap('#gl-keep-row');
  expect(handset.calls('batterySettings')).toHaveLength(1);

  await tap('#gl-forget');
  expect(says()).toEqual([
    'Link your game',
    expect.stringMatching(/^\d+$/),
    expect.stringMatching(/^Forgotten/),
  ]);
  // Forgetting has to reach the game's end too, and to empty the vault.
  expect([game.last('error')?.error, await handset.vault('link')]).toEqual(['unpaired', '']);
  // Longer than the 4000 ms for which the "Forgotten" note is held, so a redraw has put the status
  // sentence back.
  await pass(4500);
  expect(says()[2]).toBe('Waiting for the game to join. Type the code in the game.');
});

// Columns: the pending settings, the expected bar style, and how many backdrop colours the handset
// was given. Damaged settings fall back to the dark copy.
it.each([
  ['{"theme":"light"}', 'LIGHT', 0],
  ['{damaged', 'DARK', 3],
])('with %s pending over a dark copy, starts %s between the system bars', async (pending, style, colours) => {
  const { handset, darkAtFirst } = await newPhone({
    hc_cfg_pending: pending,
    hc_snapshot: '{"cfg":{"theme":"dark"}}',
  });
  const { barStyle, backdrop } = handset.status();
  expect([darkAtFirst, barStyle, backdrop.length]).toEqual([style === 'DARK', style, colours]);
  expect(document.documentElement.style.getPropertyValue('--hc-bottom')).toBe('40px');
});

it('asks before Back leaves the app', async () => {
  const { handset } = await newPhone();
  // The second Back closes the question instead of leaving, so the third has to ask again.
  for (const asks of [['Leave Nimbla?'], [], ['Leave Nimbla?']]) {
    handset.back();
    await pass(750);
    expect(read('#cf-title')).toEqual(asks);
  }
  await tap('#cf-yes');
  expect(handset.status().app).toBe('closed');
});
