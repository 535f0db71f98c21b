/*
 * Draws the page where a player asks for stored data to be deleted, and wires its buttons. One
 * shared `form` object holds the choices not yet sent, and taps change it through `changeForm`,
 * which redraws at once. The state of the request itself lives in `privacy`; `privacyCard` turns
 * that into a title, a text and at most one action, and the action decides which buttons appear.
 */
import { askConfirm } from '../../../chrome/dialogs/confirm';
import { onTap } from '../../../chrome/kit/buttons';
import { drawTick } from '../../../chrome/kit/rows';
import { setStatus } from '../../../chrome/kit/states';
import { defineScreen } from '../../../chrome/screens';
import { $, setHidden, setNote, setText } from '../../../core/basics/dom';
import { accountHost, patLinked } from '../host';
import { confirmWords, privacyCard } from '../rules/privacy';
import { kdView } from '../state/key';
import { cancelRequest, privacy, privacyShow, privLeave, privSay, sendRequest } from '../state/privacy';

const SCOPES = { 'pr-a': 'data', 'pr-b': 'all' };
const NEW_FORM = { open: false, scope: 'data', clearLocal: false };

/**
 * A copy, because `changeForm` writes into this object and `NEW_FORM` must keep its defaults for
 * the next reset.
 */
const form = { ...NEW_FORM };

export function privDraw(): void {
  const inLine = accountHost.place() !== null;
  // A player with a place in line is drawn as if nothing were known, so without a working key the
  // card reads "No data stored".
  const [title, text, action] = privacyCard(
    inLine ? null : privacy.known,
    patLinked() && !kdView(),
    Date.now(),
    privacy.note.about === 'not asked',
  );
  // An open form still needs a card that offers a request: once the status turns to pending, the
  // form hides even if `form.open` is true.
  const formShows = form.open && action === 'request';
  setHidden($('pat-data-card'), !title);
  setText($('pr-title'), title);
  setNote('pr-text', text);
  setHidden($('pr-form'), !formShows);
  setHidden($('pr-actions'), formShows || !action);
  setHidden($('pr-request'), action !== 'request');
  setHidden($('pr-cancel'), action !== 'cancel');
  for (const [id, scope] of Object.entries(SCOPES)) {
    $(id).classList.toggle('selected', scope === form.scope);
    drawTick($(id), scope === form.scope);
  }
  $('pr-local').classList.toggle('selected', form.clearLocal);
  $('pr-local').setAttribute('aria-checked', String(form.clearLocal));
  setStatus($('pr-note'), inLine ? '' : privacy.note.words, privacy.note.look);
}

function changeForm(change: Partial<typeof form>): void {
  Object.assign(form, change);
  privDraw();
}

function askToSend(): void {
  if (privacy.busy) return;
  // Copied before the dialog opens, so that the words the player confirms and the request that is
  // sent describe the same choice.
  const request = { scope: form.scope, clearLocal: form.clearLocal };
  askConfirm({
    title: 'Send this request?',
    msg: confirmWords(request),
    yes: 'Send request',
    tone: 'primary',
    // A falsy result from `sendRequest` leaves the form open with its choices, so the player can
    // try again.
    onYes: async () => (await sendRequest(request)) && changeForm({ open: false }),
  });
}

export function installMyData(): void {
  defineScreen({
    name: 'mydata',
    onShow() {
      // Choices from an earlier visit are dropped before anything is drawn.
      changeForm(NEW_FORM);
      privacyShow();
    },
    onLeave: privLeave,
  });
  onTap($('pr-request'), () => {
    privSay('');
    changeForm({ ...NEW_FORM, open: true });
  });
  onTap($('pr-never'), () => changeForm({ open: false }));
  for (const [id, scope] of Object.entries(SCOPES)) onTap($(id), () => changeForm({ scope }));
  onTap($('pr-local'), () => changeForm({ clearLocal: !form.clearLocal }));
  onTap($('pr-send'), askToSend);
  onTap($('pr-cancel'), cancelRequest);
}
