/*
 * Joins the account's state, rules and pages into one redraw. `standing` collects the current
 * facts, `accountView` turns them into a summary, and `drawAccount` spreads that over the banners,
 * the pointers and whichever page is open. `drawAccount` is handed to `drawAccountWith`, while the
 * settings hook and both published services use `drawLinkRows`.
 */
import { route } from '../../chrome/screens';
import { setHidden, setText } from '../../core/basics/dom';
import { settingsShown } from '../../core/lifecycle';
import { publish } from '../../core/services';
import { accountHost, keyKeeper, patLinked } from './host';
import { drawLink, installLink } from './pages/link';
import { installMyData, privDraw } from './pages/my-data';
import { drawPatreon, installPatreon } from './pages/patreon';
import { accountView, type Standing } from './rules/summary';
import { kdView, keyEndsAt, keyInfo, keyMissing, keyState } from './state/key';
import { limitsWake, usageEnsure } from './state/limits';
import { readNews } from './state/news';
import { drawAccountWith, drawLinkRows } from './state/redraw';
import { linkWake, signingIn } from './state/sign-in';
import { accessOff } from './state/strikes';

declare module '../../core/services' {
  interface Services {
    HalcyraPrivRows: typeof drawLinkRows;
    HalcyraPatRows: typeof drawLinkRows;
  }
}

/**
 * `dead` stays null unless `kdView` holds, and `checking` is false once `kdSet` is set, even if
 * the start-up check still runs.
 */
const standing = (): Standing => ({
  on: patLinked(),
  tier: accountHost.tier(),
  place: accountHost.place(),
  off: accessOff(),
  dead: kdView() ? keyInfo() : null,
  reconnecting: keyKeeper.rejoin().rlBusy,
  checking: !keyState.kdSet && keyKeeper.bootChecking(),
  signingIn: signingIn(),
  missing: keyMissing(),
  endsAt: keyEndsAt(),
});

/** The rows of other screens that lead to the account page. Each host has only some of them. */
function drawPointers(value: string, needed: boolean): void {
  // Rows that a host lacks simply don't match. The class is replaced whole, and only the exact
  // value 'Linked' gets `good`.
  for (const pill of document.querySelectorAll('#set-patreon-value, #ai-pat-value')) {
    setText(pill, value);
    pill.className = `set-value ${value === 'Linked' ? 'good' : 'warm'}`;
  }
  for (const pointer of document.querySelectorAll('[id^="pat-hint-"], [id^="pat-go-"]'))
    setHidden(pointer, !needed);
}

function drawAccount(): void {
  const now = standing();
  const summary = accountView(now);
  keyKeeper.drawBanners();
  // `on` is false while a place in line is saved, so the place is tested too; otherwise somebody
  // in line would still be pointed to linking.
  drawPointers(summary.value, !now.on && !now.place);
  if (route.screen === 'patreon') drawPatreon(summary);
  if (route.screen === 'mydata') privDraw();
  drawLink();
  usageEnsure();
}

/**
 * Hiding the page also triggers this, and a return can fire both events, so it has to bear
 * repeated calls.
 */
function wake(): void {
  limitsWake();
  linkWake();
}

/** The account's three screens. The host that calls this joins the ports of `host.ts`. */
export function installAccountScreens(): void {
  readNews();
  drawAccountWith(drawAccount);
  installPatreon();
  installLink();
  installMyData();
  settingsShown.on('draw the account rows', drawLinkRows);
  publish('HalcyraPrivRows', drawLinkRows);
  publish('HalcyraPatRows', drawLinkRows);
  document.addEventListener('visibilitychange', wake);
  window.addEventListener('focus', wake);
}
