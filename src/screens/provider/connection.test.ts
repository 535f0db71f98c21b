/*
 * Checks, row by row, what one state of the form makes of the provider's name, the address row,
 * the time-out row and the address sent. A row gives only the fields that differ from an empty
 * form, then the four results in that order.
 */
import { expect, it } from 'vitest';
import { HOSTS } from '../../ai/providers/hosts';
import { OPENAI_COMPATIBLE, SELF_HOSTED } from '../../ai/providers/services';
import { addressNow, serviceNow, showsAddress, showsTimeout, type Typed } from './connection';

const SAVED_OPENAI = { saved: { host: HOSTS.openai } };

it.each<[Partial<Typed>, string, boolean, boolean, string]>([
  [{}, 'OpenAI-compatible', true, false, ''],
  [SAVED_OPENAI, 'OpenAI', false, false, ''],
  [{ ...SAVED_OPENAI, picked: OPENAI_COMPATIBLE }, 'OpenAI-compatible', true, false, ''],
  [{ url: `https://${HOSTS.xai}/`, picked: SELF_HOSTED }, 'xAI', true, false, `https://${HOSTS.xai}/`],
  [{ saved: { type: 'anthropic' } }, 'Anthropic', false, false, `https://${HOSTS.anthropic}`],
  [{ saved: { host: '192.168.1.4:8000' } }, 'Other self-hosted', true, true, ''],
])('the form %j shows %s, address row %s, time-out row %s, and sends "%s"', (given, ...expected) => {
  // The defaults come first so that a row's own fields override them. `saved` stays undefined
  // unless the row gives it.
  const typed = { url: '', picked: null, ...given };
  expect([serviceNow(typed).name, showsAddress(typed), showsTimeout(typed), addressNow(typed)]).toEqual(
    expected,
  );
});
