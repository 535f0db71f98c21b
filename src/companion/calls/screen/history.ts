/** Recent calls, and one call's log. The game keeps the history; this is the replica's copy. */
import { askConfirm, confirmShowing } from '../../../chrome/dialogs/confirm';
import { keptList } from '../../../chrome/kept-rows';
import { row } from '../../../chrome/kit/rows';
import { back, nav } from '../../../chrome/nav';
import { defineScreen, render, route } from '../../../chrome/screens';
import { sleep } from '../../../core/async';
import { $, setHidden, setText } from '../../../core/basics/dom';
import { isRecord } from '../../../core/basics/text';
import { firstNameIn, ownerFirst } from '../../../core/session';
import { tell } from '../../outbox/changes';
import { replica } from '../../replica/record';
import { playedZoi } from '../state';
import { dayLabel, duration } from './labels';
import { paintBack, pictureOf } from './picture';
import { drawLines, emptyLines } from './transcript';

/**
 * At most ten waits of 100 ms, so a dialog that stays open holds up deleteCall for about a second
 * and no longer.
 */
const DIALOG_WAIT = { ms: 100, times: 10 };

/**
 * The call whose log is shown, shared by showLog and askDelete. It has to be set before nav, as
 * showLog looks the record up by it.
 */
let openId = '';

function openLog(id: string): void {
  openId = id;
  nav('call-log');
}

const drawCalls = keptList(({ id, ...words }: { id: string; title: string; value: string }) =>
  row({ ...words, chevron: true, onTap: () => openLog(id) }),
);

export function drawRecent(): void {
  const { calls = [], session } = replica;
  // A replica without a list counts as having no calls, which hides the card and shows the empty
  // note.
  const rows = calls.map((one) => ({
    id: one.id,
    title: dayLabel(one, session.clock),
    value: duration(one.secs),
  }));
  drawCalls($('cl-recent'), rows);
  setHidden($('cl-recent-card'), rows.length === 0);
  setHidden($('cl-empty'), rows.length > 0);
}

export function showLog(): void {
  const record = replica.calls?.find(({ id }) => id === openId);
  // Emptied before the record is checked, or a call that is gone would still show the lines of the
  // log opened before it.
  emptyLines($('cg-lines'));
  setText($('cg-title'), record ? dayLabel(record, replica.session.clock) : 'Call');
  if (!record) return setText($('cg-sub'), 'That call is gone.');
  const { other, name, secs, lines } = record;
  // Without `other` the call was with the owner. With it, a name that yields no first name becomes
  // "them".
  setText(
    $('cg-sub'),
    `With ${other ? firstNameIn(name ?? '') || 'them' : ownerFirst()} · ${duration(secs)}`,
  );
  void paintBack($('cg-bg-photo'), pictureOf(other || playedZoi().id));
  // Lines that are no array give an empty log, and entries that are no records are skipped.
  drawLines($('cg-lines'), Array.isArray(lines) ? lines.filter(isRecord) : []);
}

async function deleteCall(id: string): Promise<void> {
  replica.calls = replica.calls?.filter((one) => one.id !== id);
  tell('call.delete', { id });
  // Leaving the screen would cut the dialog's closing short.
  for (let waits = 0; waits < DIALOG_WAIT.times && confirmShowing(); waits++) await sleep(DIALOG_WAIT.ms);
  // The player may have left during the wait, and going back would then close some other screen.
  if (route.screen === 'call-log') back();
  render();
}

function askDelete(): void {
  // Copied now, so that the answer deletes the call that was asked about even if openId changes
  // meanwhile.
  const id = openId;
  if (!id) return;
  askConfirm({
    title: 'Delete this call?',
    msg: 'The words are removed from your PC too.',
    yes: 'Delete',
    onYes: () => void deleteCall(id),
  });
}

export function installLog(): void {
  defineScreen({ name: 'call-log', onShow: showLog });
  $('cg-delete').addEventListener('click', askDelete);
}
