/*
 * Fits the game out for a key that the player pastes. It wires the card and the heartbeat, then
 * joins its own functions to the shared account; the existing members are spread first, so those
 * not named here stay as they were. The status line and the banner both go by needsKey, one on a
 * timer and the other when asked.
 */
import { isCloud } from '../../../ai/providers/providers';
import { statusBar } from '../../../chrome/notices/status-bar';
import { door } from '../../../core/door';
import { sharedCfg } from '../../../core/settings';
import { onTimer } from '../../../core/timers';
import { NO_STRIKES } from '../../../screens/account/rules/strikes';
import { NO_KEY } from '../../../screens/account/rules/usage';
import { account } from '../../provider/account';
import { hbDown, hbHold, hbKick, installHeartbeat } from '../heartbeat';
import { keyLog, privKey } from '../saved-key';
import { drawKeyCard, removeKey, usageOf, wireKeyCard } from './card';

const NO_KEY_LINE = {
  id: 'nokey',
  text: 'Nimbla AI needs a key. Settings > AI text provider',
  tone: 'warn',
  pri: 30,
};

const needsKey = (): boolean => isCloud(sharedCfg()) && !door.setUp.aiReady();

function drawKeyLine(): void {
  const { id, text, tone, pri } = NO_KEY_LINE;
  // Once no key is needed, the same id is set with an empty text.
  statusBar.set(id, needsKey() ? text : '', tone, pri);
}

/** Without a membership there are no strikes, and nothing to ask to have deleted. */
export const pastedKeyApi = {
  // The key is read at each call, so a replaced one is used at once.
  usage: () => usageOf(privKey()),
  privacy: async () => NO_KEY,
  strikes: async () => NO_STRIKES,
  providerUnlink: removeKey,
};

export function installPastedKey(): void {
  wireKeyCard();
  installHeartbeat();
  account.join({
    ...account,
    hbKick,
    hbHolding: () => hbHold() > 0,
    hbDown,
    drawLinkRows: drawKeyCard,
    keyStored: ({ replaced }) => keyLog('key_stored', { replaced }, { hadKey: true }),
    banners: () => ({ strikesOff: false, keyBanner: needsKey() ? [NO_KEY_LINE] : [] }),
  });
  onTimer('missing key banner', drawKeyLine);
}
