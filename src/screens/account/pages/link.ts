/*
 * Draws the sign-in page from `signIn` and turns its buttons into calls on that state. `drawLink`
 * may run again at any time, so `drawn` remembers the last session and status, and the code and
 * status are rewritten only when they change. Both ways to start a link pass `cannotLink` and then
 * `checkThen`, which leaves the decision to call `go` to the phone's check.
 */
import { PATREON_URL } from '../../../ai/providers/hosts';
import { askConfirm } from '../../../chrome/dialogs/confirm';
import { isBusy, onTap, setBusy, setDisabled } from '../../../chrome/kit/buttons';
import { setStatus } from '../../../chrome/kit/states';
import { back, nav } from '../../../chrome/nav';
import { defineScreen, route } from '../../../chrome/screens';
import { $, isHidden, setHidden, setNote, setText } from '../../../core/basics/dom';
import { browser, legalCopy } from '../../web-pages';
import { accountHost, gameReport, keyKeeper } from '../host';
import { expiryWords, isAway, type LinkSession, linkWords } from '../rules/sign-in';
import { keyEndsAt } from '../state/key';
import { drawLinkRows } from '../state/redraw';
import { linkLeft, linkStart, signIn, signingIn } from '../state/sign-in';
import { hbNote } from './service-down';

const drawn = { session: null as LinkSession | null, status: '' };

function drawCode(session: LinkSession): void {
  setText($('link-expiry'), expiryWords(session.until - Date.now()));
  // Compared by identity: the expiry above is refreshed on each draw, but an address that the
  // player unfolded is folded again only for a new session.
  if (session === drawn.session) return;
  setText($('link-code'), session.code);
  setText($('link-url'), session.url);
  setHidden($('link-addr'), true);
  keyKeeper.drawQr($('link-qr'), session.openUrl);
}

/** Written only on a change, so that what a copy has reported there stays until there is something else to say. */
function drawStatus(down: string): void {
  const words = isAway(signIn.hiccups) ? 'Waiting for Nimbla to come back...' : down;
  // The state is part of the comparison, so the same words are written again once `linkState`
  // changes.
  const status = `${signIn.linkState} ${words}`;
  if (status !== drawn.status) setStatus($('link-status'), words, words === down ? 'bad' : 'busy');
  drawn.status = status;
}

export function drawLink(): void {
  // On its way out it keeps what it showed.
  if (route.screen !== 'link') return;
  const { linkState, linkMsg, session, working } = signIn;
  const [title, text, start = ''] = linkWords(linkState, accountHost.tier(), linkMsg);
  setText($('link-title'), title);
  setNote('link-text', text);
  setNote('link-start', start);
  setHidden($('link-wait'), linkState !== 'waiting');
  setHidden($('link-patreon'), linkState !== 'nomember');
  setHidden($('link-cancel'), !signingIn());
  setHidden($('link-done'), linkState !== 'ready');
  setStatus($('link-working'), working ? 'Finishing up...' : '', 'busy');
  if (session) drawCode(session);
  // Set after `drawCode`, which compares with the old value. It is also set when the session is
  // null, so the next one counts as new.
  drawn.session = session;
  setDisabled($('link-start'), hbNote() !== '');
  // Without words for the start button `start` is '', and the note about the service is left out.
  drawStatus(start && hbNote());
}

/** True when no link can start now; the player has then been told why. */
function cannotLink(): boolean {
  // Redraws before testing, so a press on an outdated button also brings the page up to date.
  drawLinkRows();
  return hbNote() !== '' || gameReport.linkGameClosed();
}

async function checkThen(pressed: HTMLElement, go: () => void): Promise<void> {
  setBusy(pressed, true);
  await gameReport.phoneLinkCheck(go);
  setBusy(pressed, false);
}

/** The account page's Connect button. */
export function patConnect(): void {
  const button = $('pat-connect');
  if (isBusy(button) || cannotLink()) return;
  void checkThen(button, () => {
    nav('link');
    // Tested first, a key that still runs would need no new link.
    if (keyEndsAt() === 0) void linkStart(false);
  });
}

function pressStart(): void {
  const button = $('link-start');
  if (isBusy(button) || cannotLink()) return;
  const start = (forced: boolean) => void checkThen(button, () => linkStart(forced));
  // Asks first in state 'have', or when idle with a saved tier. Idle with tier '' starts at once.
  const replaces = signIn.linkState === 'have' || (signIn.linkState === 'idle' && accountHost.tier() !== '');
  if (!replaces) start(false);
  else
    askConfirm({
      title: 'Replace your key?',
      msg: "This replaces your current key; your other device's key stops working.",
      yes: 'Link again',
      // The only place that forces a link, after the player has agreed to lose the current key.
      onYes: () => start(true),
    });
}

const linkCopy = (address: string) => legalCopy(address, 'link-status');

const openSignIn = (address: string) =>
  browser
    .openUrl(address)
    .catch(() => window.open(address, '_blank', 'noopener'))
    .catch(() => linkCopy(address));

export function installLink(): void {
  defineScreen({
    name: 'link',
    onShow() {
      // Forgets the last status, so that `drawLink` writes it afresh on each visit, even when the
      // words are the same.
      drawn.status = '';
      drawLink();
      keyKeeper.hbKick();
    },
    onLeave: linkLeft,
  });
  // Also while it is greyed out, which may be out of date.
  $('link-start').addEventListener('click', pressStart);
  onTap($('link-more'), () => setHidden($('link-addr'), !isHidden($('link-addr'))));
  onTap($('link-copy'), () => signIn.session && linkCopy(signIn.session.openUrl));
  onTap($('link-phone-open'), () => signIn.session && openSignIn(signIn.session.openUrl));
  onTap($('link-patreon'), () => linkCopy(PATREON_URL));
  // The route is tested so that a second tap, while the page is on its way out, does not go back
  // twice.
  for (const id of ['link-cancel', 'link-done']) onTap($(id), () => route.screen === 'link' && back());
}
