/*
 * Draws the Patreon page: the account card, the model choice, the usage limits and the strikes.
 * `drawPatreon` is handed a finished `Summary` and redraws all four parts, while the rest of the
 * data is read from shared state at that moment. Taps and the opening of the page change that
 * state first and then call `drawLinkRows` for a redraw.
 */
import { CLOUD } from '../../../ai/providers/cloud';
import { askConfirm } from '../../../chrome/dialogs/confirm';
import { onTap, setDisabled } from '../../../chrome/kit/buttons';
import { drawMeter } from '../../../chrome/kit/marks';
import { fill } from '../../../chrome/kit/page';
import { drawTick, row } from '../../../chrome/kit/rows';
import { setStatus } from '../../../chrome/kit/states';
import { defineScreen } from '../../../chrome/screens';
import { $, setHidden, setNote, setText } from '../../../core/basics/dom';
import { openGameTo } from '../../ports';
import { accountHost, keyKeeper, patLinked } from '../host';
import { type LimitRow, messagesRow, voiceRow } from '../rules/limits';
import { strikeRows } from '../rules/strikes';
import type { Summary } from '../rules/summary';
import { ALTAVO, patModelView } from '../rules/tiers';
import { doubtKey, kdView } from '../state/key';
import { limits, limitsVisited } from '../state/limits';
import { patNewsNow } from '../state/news';
import { privacyShow } from '../state/privacy';
import { drawLinkRows } from '../state/redraw';
import { strikesNow, strikesRefresh } from '../state/strikes';
import { patConnect } from './link';
import { hbNote } from './service-down';

const PAT_MODELS = { 'pat-model-chat': CLOUD.model, 'pat-model-altavo': ALTAVO };

/**
 * Guards both the model choice and the usage block: being linked is not enough while `kdView`
 * reports something about the key.
 */
const keyWorks = (): boolean => patLinked() && !kdView();

/**
 * `connect` is the label of the link button and also decides whether the button is there; `unlink`
 * does the same for the cards that offer linking again. Both can be present at once, as for a
 * membership that is about to end.
 */
function drawCard({ title, text, second = '', dot, connect, unlink }: Summary): void {
  $('pat-dot').className = `state-dot ${dot}`;
  setText($('pat-title'), title);
  setText($('pat-text'), text);
  setNote('pat-text2', second);
  setNote('pat-news', patNewsNow());
  setHidden($('pat-acts'), !connect);
  setNote('pat-connect', connect ?? '');
  // The same note that explains why linking is impossible also disables the button, so the two
  // can't disagree.
  setDisabled($('pat-connect'), hbNote() !== '');
  setStatus($('pat-down-note'), connect ? hbNote() : '', 'bad');
  for (const id of ['pat-again-card', 'pat-again']) setHidden($(id), !unlink);
}

/**
 * Null when the key doesn't work or no model choice is known; the callers then hide the whole
 * block or ignore the tap.
 */
function modelView() {
  const choice = keyWorks() && accountHost.model();
  return choice ? patModelView(accountHost.tier(), choice) : null;
}

function patModelDraw(): void {
  const view = modelView();
  setHidden($('pat-model'), !view);
  for (const [id, model] of Object.entries(PAT_MODELS)) {
    // Without a view the optional chain gives undefined, so its negation hides the row.
    setHidden($(id), !view?.models.includes(model));
    drawTick($(id), view?.checked === model);
  }
}

function patModelPick(model: string): void {
  const view = modelView();
  // The view is worked out again at the tap, since the tier or the key may have changed since the
  // last draw. It compares with `current`, the saved model, and not with `checked`, because the
  // ticked row can differ from the saved one.
  if (!view?.models.includes(model) || view.current === model) return;
  accountHost.pickModel(model);
  drawLinkRows();
}

function drawLimit(name: 'msg' | 'voice', limit: LimitRow | null): void {
  setHidden($(`us-${name}-row`), !limit);
  const bar = $(`us-${name}-row`).querySelector('.meter');
  // A hidden row keeps its old words; they are written anew before it matters, when a limit is
  // there again.
  if (!limit || !bar) return;
  setText($(`us-${name}-title`), limit.title);
  setText($(`us-${name}-value`), limit.value);
  setNote(`us-${name}-sub`, limit.sub);
  $(`us-${name}-sub`).classList.toggle('warn', limit.warn === true);
  // No share means no limit, so the bar goes away instead of standing empty.
  setHidden(bar, limit.share === undefined);
  bar.classList.toggle('warm', limit.share === 1);
  drawMeter(bar, limit.share ?? 0);
}

function usageDraw(): void {
  const { usData, usState } = limits;
  setHidden($('us-wrap'), !keyWorks());
  setHidden($('us-rows'), !usData);
  // A failed load leaves rows from an earlier answer in place and only adds the note. "Loading..."
  // appears only while there are no rows at all, so a refresh doesn't flicker.
  if (usState === 'fail')
    setStatus($('us-note'), openGameTo('see your limits') || 'Could not load your limits right now.');
  else setStatus($('us-note'), usState === 'loading' && !usData ? 'Loading...' : '', 'busy');
  if (!usData?.messages) return;
  drawLimit('msg', messagesRow(usData.messages, Date.now()));
  drawLimit('voice', voiceRow(usData.voice, Date.now()));
}

function strikesDraw(): void {
  const strikes = strikesNow();
  const rows = strikes ? strikeRows(strikes) : [];
  setHidden($('pat-strikes'), rows.length === 0);
  fill($('pat-strikes-card'), rows.map(row));
}

export function drawPatreon(summary: Summary): void {
  drawCard(summary);
  patModelDraw();
  usageDraw();
  strikesDraw();
}

function patreonShow(): void {
  limitsVisited();
  doubtKey();
  // Comes after `limitsVisited` and `doubtKey`, so that the first draw already shows what those
  // two changed.
  drawLinkRows();
  accountHost.pageOpened();
  privacyShow();
  // Not awaited: the page opens without waiting for the strikes.
  void strikesRefresh();
  keyKeeper.hbKick();
}

const patUnlink = (): void =>
  askConfirm({
    title: 'Unlink Patreon?',
    msg: 'Nimbla AI stops working until you link again. Your chats, memories and settings stay.',
    yes: 'Unlink',
    // Redraws whether unlinking succeeds or fails, so the page shows the state that really
    // resulted.
    onYes: () => accountHost.unlink().then(drawLinkRows, drawLinkRows),
  });

export function installPatreon(): void {
  defineScreen({ name: 'patreon', depth: 2, onShow: patreonShow });
  $('pat-connect').addEventListener('click', patConnect);
  onTap($('pat-again'), patUnlink);
  for (const [id, model] of Object.entries(PAT_MODELS)) onTap($(id), () => patModelPick(model));
}
