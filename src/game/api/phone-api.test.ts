/*
 * Checks that a theme sent by a paired phone reaches a panel that was open before the pairing.
 */
import { expect, it } from 'vitest';
import { startHost } from '../../../tests/support/node';

it('turns an open panel dark as soon as the phone app chooses so', async () => {
  const host = await startHost();
  await host.openApp();
  const phone = await host.pairPhone();
  await phone.request('cfg.update', { patch: { theme: 'dark' } });
  expect(document.documentElement.classList.contains('hc-dark')).toBe(true);
});
