/*
 * Tests linking from the typed code to the settings row. The table checks linkFor alone; the other
 * tests start a whole host and work its screens by taps, one against a relay with played phone
 * ends, one with a stubbed bridge whose code was refused.
 */
import { expect, it } from 'vitest';
import { fill, pass, read, shown, startHost, tap, until } from '../../../tests/support/node';
import { playEnd } from '../../../tests/support/node/sockets';
import { PHONE_RELAY } from '../../ai/providers/hosts';
import { linkFor } from './rules';

const LONGEST = 'x'.repeat(120);

// An object is the link to save, a string the refusal to show. Outer spaces are dropped but an
// inner one is refused, digits of other scripts become ASCII, and 120 characters pass where 121 do
// not.
it.each([
  [' 482913 ', '', { on: true, url: PHONE_RELAY, token: '482913' }],
  ['４８２٩١٣', '', { on: true, url: PHONE_RELAY, token: '482913' }],
  [LONGEST, 'WS://dev', { on: true, url: 'WS://dev', token: LONGEST }],
  [' ', '', 'Type the code from the phone app first.'],
  ['482 913', '', 'That does not look like a link code.'],
  [`${LONGEST}x`, '', 'That does not look like a link code.'],
  ['482913', 'https://dev', 'The relay address should start with ws:// or wss://'],
])('takes the code "%s" for the relay "%s"', (code, developerUrl, outcome) => {
  expect(linkFor(code, developerUrl, { on: false, url: '' })).toEqual(outcome);
});

it('links with the right code only, and says why a link ended while the screen was closed', async () => {
  const host = await startHost({ settings: { tourSeen: true } });
  const says = () => read('#pa-title, #pa-status');
  async function type(code: unknown): Promise<void> {
    await fill('#pa-code', String(code));
    await tap('#pa-link');
    await pass(1500);
  }
  // Pairing takes two connections: the first asks for a code and receives the secret once the game
  // has sent that code, the second signs in with the secret as the phone proper.
  async function link() {
    const asking = playEnd(host.relay, { role: 'phone', pair: true });
    await until(() => asking.last('code'));
    await type(asking.last('code')?.code);
    const phone = playEnd(host.relay, { role: 'phone', secret: asking.last('paired')?.secret });
    await until(() => phone.last('ready'));
    return phone;
  }
  await host.openApp();
  await tap('.hub2-tile[data-app="settings"]');
  await tap('#set-phoneapp-row');
  await type('1');
  expect(says()).toEqual(['Play on your phone', expect.stringContaining('That code is not right.')]);

  const first = await link();
  expect(says()).toEqual(['Linked']);
  await tap('#pa-unlink');
  expect([says(), first.last('error')?.error]).toEqual([['Play on your phone', 'Unlinked.'], 'unpaired']);

  // The phone ends the link itself. The settings row must show this without using up the reason,
  // because opening the screen blanks the status line and a told problem is cleared.
  (await link()).say({ t: 'unpair' });
  await pass(50);
  await tap('#scr-phoneapp .back-btn');
  expect(read('#set-phoneapp-value')).toEqual(['Not linked']);
  await tap('#set-phoneapp-row');
  expect(says()[1]).toBe('The link was removed from the phone, so this game is unlinked.');

  // With the relay down the game still holds a secret but is not connected, so unlinking has to
  // warn that the phone was not told.
  await link();
  host.relay.levers.down();
  await pass(50);
  await tap('#pa-unlink');
  expect(says()).toEqual(['Play on your phone', expect.stringContaining('the phone could not be told')]);
});

// This bridge stays at "connecting" and its unlink does nothing, so the screen itself must switch
// the link off to bring the code box back.
it('offers the box for the next code when nobody else ends a link whose code was refused', async () => {
  const running = { state: () => 'connecting', problem: () => 'bad_code', clearProblem() {}, unlink() {} };
  const phoneLink = { on: true, url: 'wss://dev', token: '1' };
  const host = await startHost({
    settings: { tourSeen: true, phoneLink },
    brain: { HalcyraBridge: { running } },
  });
  await host.openApp();
  await tap('.hub2-tile[data-app="settings"]');
  await tap('#set-phoneapp-row');
  expect([read('#pa-title'), shown('#pa-code').length]).toEqual([['Play on your phone'], 1]);
});
