/*
 * Draws the screen on which the phone is linked to its game, and the link's row in the settings. A
 * drawing follows every link status, and more come at intervals while the screen is shown, so draw
 * has to be harmless when repeated. The note line is shared: what a button says there is stamped
 * in saidAt, and draw leaves it alone until NOTE_MS has passed.
 */
import { onTap } from '../../chrome/kit/buttons';
import { setStatus } from '../../chrome/kit/states';
import { drawSwitch, wireSwitch } from '../../chrome/kit/switch';
import { goHome } from '../../chrome/nav';
import { defineScreen, route } from '../../chrome/screens';
import { redrawWhileShown } from '../../chrome/while-shown';
import { $, setHidden, setText } from '../../core/basics/dom';
import { msSince } from '../../core/basics/numbers';
import { copyText } from '../../core/command';
import { publish } from '../../core/services';
import { legalOpen } from '../../screens/web-pages';
import { link } from '../link';
import { relayConfig } from '../link/config';
import { linkEnded } from '../link/ended';
import { applyKeepAlive, keepAlive } from './keep-alive';
import { installUnlinkedFade } from './unlinked';
import { linkWords, statusSentence } from './words';

const REDRAW_MS = 1500;
const NOTE_MS = 4000;
const AFTER_FORGET_MS = 500;

declare module '../../core/services' {
  interface Services {
    HalcyraGameLink: { show(): void };
  }
}

/** When a button last made the note line say something, which stays there for a while. */
let saidAt = 0;

/**
 * Null when the link is not in token mode; an empty string when it is but no token is set.
 * copyCode relies on the difference: an empty token does not fall through to the pairing code.
 */
const token = (): string | null => (link.mode() === 'token' ? (relayConfig().token ?? '') : null);

function say(words: string, look?: 'good' | 'bad'): void {
  saidAt = Date.now();
  setStatus($('gl-note'), words, look);
}

/**
 * Drawing goes on while the screen is closed, so the route is checked; otherwise codes nobody sees
 * would be renewed in the background.
 */
function renewRunOutCode(): void {
  const { code, codeMs } = link.status();
  if (code && codeMs <= 0 && route.screen === 'gamelink') link.newCode();
}

function draw(): void {
  drawSwitch($('gl-keep-row'), keepAlive.get());
  // Pairing may have begun or ended since the last drawing. A repeat with the same outcome asks
  // nothing of the service.
  void applyKeepAlive();
  renewRunOutCode();
  const status = link.status();
  const { row, title, text, code } = linkWords(status, token());
  const linked = link.mode() === 'pair' && !status.pairing;
  setText($('set-gamelink-value'), row);
  setText($('gl-title'), title);
  setText($('gl-text'), text);
  setText($('gl-code'), code);
  $('gl-code').classList.toggle('to-type', status.code !== '');
  setHidden($('gl-copy'), linked);
  setHidden($('gl-forget'), !linked);
  // Everything above is still brought up to date; only the note waits.
  if (msSince(saidAt) < NOTE_MS) return;
  const look = status.error ? 'bad' : undefined;
  setStatus($('gl-note'), statusSentence(status, navigator.onLine !== false), look);
}

const keepDrawing = redrawWhileShown('gamelink', REDRAW_MS, draw);

function show(): void {
  // Lets the first drawing replace a note left from an earlier visit.
  saidAt = 0;
  if (link.status().error) void link.retrySave();
  keepDrawing();
}

function copyCode(): void {
  const text = token() ?? link.status().code;
  if (!text) return say('There is no code to copy.');
  copyText({ text }).then(
    () => say('Code copied.', 'good'),
    () => say('Could not copy the code.', 'bad'),
  );
}

/** Where no browser opens, the note line says that the address was copied, and has to stay to be read. */
async function openGuide(): Promise<void> {
  const before = $('gl-note').textContent;
  await legalOpen('/link-phone/', 'gl-note');
  // legalOpen writes to the note line itself, without say, so the hold is started here, and only
  // if the words changed.
  if ($('gl-note').textContent !== before) saidAt = Date.now();
}

function forget(): void {
  link.forget();
  say('Forgotten. This phone is no longer linked; a new code will show here.');
  // This drawing can show the new code while the note above still stands, as 500 ms is well within
  // its 4000.
  setTimeout(draw, AFTER_FORGET_MS);
}

/** Settings > Game link. Its row in the list follows the link while the screen is closed. */
export function installGameLink(): void {
  defineScreen({ name: 'gamelink', depth: 2, onShow: show });
  publish('HalcyraGameLink', { show });
  wireSwitch($('gl-keep-row'), keepAlive);
  onTap($('gl-guide'), openGuide);
  onTap($('gl-copy'), copyCode);
  onTap($('gl-forget'), forget);
  installUnlinkedFade();
  // Registered for good, which keeps the settings row and the keep-alive service in step with the
  // link.
  link.onStatus(draw);
  // The player who taps Forget waits here for the new code.
  linkEnded.on('return to the hub', () => route.screen !== 'gamelink' && goHome());
}
