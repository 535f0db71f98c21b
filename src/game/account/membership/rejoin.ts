/** A member whose seat was freed is taken back without signing in: the dead key proves who it is. */
import { msSince } from '../../../core/basics/numbers';
import { log } from '../../../core/log';
import { askService, LINK_TIMEOUT_MS, type Reply } from '../../../screens/account/api';
import { patLinked } from '../../../screens/account/host';
import { cut, isFilled, isOutage, linkPlain, linkWord } from '../../../screens/account/rules/answers';
import { linkTag, polled } from '../../../screens/account/rules/sign-in';
import { kdMark, keyState } from '../../../screens/account/state/key';
import { patNewsSet } from '../../../screens/account/state/news';
import { drawLinkRows } from '../../../screens/account/state/redraw';
import { signingIn } from '../../../screens/account/state/sign-in';
import { accessOff } from '../../../screens/account/state/strikes';
import { privKey } from '../saved-key';
import { rejoin } from './state';
import { linkStore } from './store';
import { lwEnter } from './waitlist';

const RETRY_MS = 60_000;
const MOST_TRIES = 3;
/** A key that dies again so soon after its renewal means that something else is wrong. */
const RENEWAL_GAP_MS = 600_000;

/**
 * Only a freed seat can be won back this way. The gap since the last renewal stops a loop: a key
 * renewed 4 minutes ago that dies again is left alone, since 240,000 ms is below RENEWAL_GAP_MS.
 */
const mayRejoin = (): boolean =>
  keyState.kdReason === 'seat_freed' &&
  patLinked() &&
  !(rejoin.rlBusy || rejoin.rlDone || accessOff() || signingIn()) &&
  msSince(rejoin.rlOkAt) >= RENEWAL_GAP_MS;

function renewed({ body }: Reply): void {
  log.info('link', 'the key was renewed by itself');
  if (signingIn())
    log.info('link', 'the game took the player back while they started linking: nothing more to start');
  // keyChanged, which linkStore calls, resets rlDone and rlTries but not this time, so the gap
  // still holds for the new key.
  rejoin.rlOkAt = Date.now();
  linkStore(String(body.key), String(body.tier ?? ''), 'relink');
}

function hiccup({ status, how }: Reply): void {
  log.info('link', 'taking the player back had a hiccup', { status, how, tries: rejoin.rlTries });
  clearTimeout(rejoin.rlTimer);
  // The first and second hiccup leave rlTries at 1 and 2 and plan another try a minute later. The
  // third makes it 3, which sets rlDone, and mayRejoin then refuses until keyChanged resets both.
  rejoin.rlDone = ++rejoin.rlTries >= MOST_TRIES;
  if (!rejoin.rlDone) rejoin.rlTimer = setTimeout(relinkTry, RETRY_MS);
}

function notRenewed(reply: Reply): void {
  const { status, body } = reply;
  // Any answer that gets here is final for this key, including a new place in line.
  rejoin.rlDone = true;
  if (polled(reply) === 'waitlisted' && isFilled(body.poll_token)) {
    // Must come before the news is set, because lwEnter drops earlier key news.
    lwEnter(body.poll_token, body);
    patNewsSet('Your seat was freed, so Nimbla put you back in the queue. You do not need to link again.');
    return;
  }
  log.info('link', 'the link service would not take the player back', {
    status,
    word: linkWord(body),
    reason: cut(body.reason, 24),
  });
  if (body.status === 'denied' && isFilled(body.reason)) kdMark(body.reason, linkPlain(body.message));
}

export async function relinkTry(): Promise<void> {
  if (!mayRejoin()) return;
  // Remembered so that a refusal or hiccup is ignored if the player has changed the key during the
  // wait.
  const key = privKey();
  // Set before the await, so that a second call meanwhile fails mayRejoin. The rows are redrawn
  // after each change of this flag.
  rejoin.rlBusy = true;
  log.info(
    'link',
    `the key stopped working; asking the link service to take the player back (reason: ${keyState.kdReason})`,
  );
  drawLinkRows();
  const reply = await askService(`/usage?rejoin=1&${linkTag('auto', 'seat_freed', 'game')}`, {
    key,
    timeoutMs: LINK_TIMEOUT_MS,
  });
  rejoin.rlBusy = false;
  drawLinkRows();
  // A new key is kept in any case: it has ended whichever one is saved.
  if (polled(reply) === 'ready') renewed(reply);
  else if (key === privKey()) (isOutage(reply.status) || !reply.json ? hiccup : notRenewed)(reply);
}
