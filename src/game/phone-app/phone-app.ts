/*
 * Runs the screen that links this game to the phone app, and its row in the settings. Linking and
 * unlinking write phoneLink to the settings, and the screen is then drawn from phoneLinkState()
 * and from any problem the bridge reports. Since the link can change from outside, drawing repeats
 * while the screen is shown.
 */
import { host as hostOf } from '../../ai/providers/providers';
import { isKey } from '../../chrome/keyboard/boxes';
import { onTap } from '../../chrome/kit/buttons';
import { setStatus } from '../../chrome/kit/states';
import { defineScreen } from '../../chrome/screens';
import { redrawWhileShown } from '../../chrome/while-shown';
import { guarded } from '../../core/async';
import { $, setHidden, setText } from '../../core/basics/dom';
import { devOn, SHIPPING } from '../../core/build';
import { door } from '../../core/door';
import { settingsShown } from '../../core/lifecycle';
import { log } from '../../core/log';
import { PHONE_LINK_WORDS, phoneLinkState } from '../../core/phone-link';
import { services } from '../../core/services';
import { sharedCfg } from '../../core/settings';
import { legalOpen } from '../../screens/web-pages';
import { linkFor, PA_PROBLEMS, STATE_WORDS } from './rules';

const REDRAW_MS = 1500;
const OFF = { on: false, url: '' };
/**
 * Also serves as a marker: drawPhoneLink compares the status line with this text to know when to
 * clear it.
 */
const CODE_SAVED = 'Code saved. Waiting for the link service...';
const UNTOLD = 'Unlinked here, but the phone could not be told. Tap Forget this link on it.';

/**
 * Looked up anew on each call, and undefined while no bridge runs, so callers must allow for its
 * absence.
 */
const bridge = () => services.HalcyraBridge?.running;

const say = (words: string, look?: 'good' | 'bad' | 'busy'): void => setStatus($('pa-status'), words, look);

/** A problem is told once, except "replaced", which lasts for as long as the other game holds the link. */
function tellProblem(): void {
  const problem = bridge()?.problem() ?? '';
  const sentence = PA_PROBLEMS.get(problem);
  if (!sentence) return;
  say(sentence, 'bad');
  if (problem === 'replaced') return;
  bridge()?.clearProblem();
  const { token, secret } = sharedCfg().phoneLink ?? {};
  // A code can be typed again only while the link is off.
  if (token && !secret) door.cfg.update({ phoneLink: OFF });
}

function drawRow(): void {
  setText($('set-phoneapp-value'), PHONE_LINK_WORDS[phoneLinkState()]);
}

function drawPhoneLink(): void {
  // Has to come before the state is read, since a refused code switches the link off here and the
  // code box should return in the same draw.
  tellProblem();
  const state = phoneLinkState();
  drawRow();
  setText($('pa-title'), STATE_WORDS[state].title);
  setText($('pa-text'), STATE_WORDS[state].text);
  // Clears only the waiting message, so that other words in the status line survive the redraw.
  if (state === 'connected' && $('pa-status').textContent === CODE_SAVED) say('');
  setHidden($('pa-code-card'), state !== 'off');
  setHidden($('pa-link'), state !== 'off');
  setHidden($('pa-unlink'), state === 'off');
  if (!SHIPPING) setHidden($('pa-dev'), !devOn());
}

function linkPhone(): void {
  const box = $<HTMLInputElement>('pa-code');
  const developerUrl = !SHIPPING && devOn() ? $<HTMLInputElement>('pa-url').value : '';
  const phoneLink = linkFor(box.value, developerUrl, sharedCfg().phoneLink);
  // A string is the reason for refusal; nothing is saved and the typed code stays in the box for
  // correction.
  if (typeof phoneLink === 'string') return say(phoneLink, 'bad');
  // An old problem left standing would be told on the next draw, which would also switch off the
  // new link, as that has a token but no secret yet.
  bridge()?.clearProblem();
  door.cfg.update({ phoneLink });
  box.value = '';
  say(CODE_SAVED, 'busy');
  log.info('phone', 'phone app linked (the link is on)', { relay: hostOf(phoneLink.url) });
  drawPhoneLink();
}

function unlink(): void {
  // Read before the link is switched off below. A secret means that pairing was completed, so a
  // phone may still believe in the link; a code that never paired leaves nobody to tell.
  const untold = sharedCfg().phoneLink?.secret && phoneLinkState() !== 'connected';
  guarded('phone', 'telling the relay', () => bridge()?.unlink());
  door.cfg.update({ phoneLink: OFF });
  guarded('phone', "dropping the secret's copy", () =>
    services.HalcyraBackup?.keyCopyDrop?.((path) => path === 'phoneLink.secret'),
  );
  if (untold) say(UNTOLD, 'bad');
  else say('Unlinked.');
  log.info('phone', 'phone app unlinked');
  drawPhoneLink();
}

/** Settings > Phone app: the game's side of pairing. */
export function installPhoneApp(): void {
  const keepDrawing = redrawWhileShown('phoneapp', REDRAW_MS, drawPhoneLink);
  defineScreen({
    name: 'phoneapp',
    depth: 2,
    onShow() {
      // Blanked before drawing starts, because the drawing may put a problem there that has to
      // stay readable.
      say('');
      keepDrawing();
    },
  });
  // Only the row: a problem that was taken here would be wiped, unread, when the screen opens.
  settingsShown.on('draw the phone app row', drawRow);
  onTap($('pa-link'), linkPhone);
  // Enter that ends an input method's composition only confirms the characters and must not send a
  // half-typed code.
  $('pa-code').addEventListener(
    'keydown',
    (event) => isKey(event, 'Enter') && !event.isComposing && linkPhone(),
  );
  onTap($('pa-unlink'), unlink);
  onTap($('pa-get'), () => legalOpen('/download/', 'pa-status'));
  onTap($('pa-guide'), () => legalOpen('/link-phone/', 'pa-status'));
  drawPhoneLink();
}
