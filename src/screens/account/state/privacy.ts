/** Follows the player's deletion request while Manage my data or the account page is open. */
import { fresh } from '../../../core/async';
import { device } from '../../../core/host-env';
import { openGameTo } from '../../ports';
import { accountHost, gameReport, patLinked } from '../host';
import {
  BACKUPS_ELSEWHERE,
  BACKUPS_KEPT,
  type Deletion,
  isAccepted,
  NOT_CLEARED,
  type PrivacyAnswer,
  type PrivacyArgs,
  privStale,
  privWhy,
} from '../rules/privacy';
import { kdTake, kdView } from './key';
import { patNewsSet } from './news';
import { drawLinkRows, inSight } from './redraw';

const PRIV_MS = 30_000;
const SEEN_STORED_AS = 'hc_priv_seen';

type Look = 'good' | 'bad' | 'busy';

/** What a note says that holds no longer than that. */
type About =
  | ''
  /** The service could not be asked: until the next answer. */
  | 'not asked'
  /** A request was not sent: until the service tells of one that came in all the same. */
  | 'not sent'
  /** Chats on the PC wait to be cleared. */
  | 'not cleared';

const state = {
  /** Null until the service has said. */
  known: null as Deletion | null,
  /** Grows when the key changes, so that a late answer for the old one is dropped. */
  keys: 0,
  note: { words: '', look: 'bad' as Look, about: '' as About },
  busy: false,
  /** The warning about backups is given only once, so it is kept until the player has seen it. */
  kept: '',
  keptSeen: false,
  lookPlanned: false,
};

export const privacy: Readonly<typeof state> = state;

export function privSay(words: string, look: Look = 'bad', about: About = ''): void {
  state.note = { words, look, about: words ? about : '' };
  drawLinkRows();
}

/** That a deletion was carried out still holds once its key is gone. */
export function dropPrivacy(): void {
  const known = !patLinked() && state.known?.status === 'deleted' ? state.known : null;
  const note = { words: state.kept, look: 'bad', about: '' };
  Object.assign(state, { known, keys: state.keys + 1, note });
}

function firstSeen(key: string): number {
  const seen = device.getJson<{ key: string; at: number }>(SEEN_STORED_AS);
  if (seen?.key === key) return Number(seen.at);
  device.setJson(SEEN_STORED_AS, { key, at: Date.now() });
  return Date.now();
}

function warnOfBackups(words: string): void {
  Object.assign(state, { kept: words, keptSeen: inSight('mydata') });
  privSay(words);
  if (!state.keptSeen) patNewsSet(words);
}

const whyNot = (answer: PrivacyAnswer): string => openGameTo('manage your data') || privWhy(answer);

export function privLeave(): void {
  if (state.keptSeen) Object.assign(state, { kept: '', keptSeen: false });
}

function takeStatus({ body, forgot }: PrivacyAnswer, quiet: boolean): void {
  const before = state.known?.status;
  const noNews = patLinked() ? { error: '', status: 'none' } : null;
  state.known = privStale(body, Date.now(), firstSeen) ? noNews : body;
  if (forgot) gameReport.forgotKey();
  const { about } = state.note;
  const cameIn = about === 'not sent' && state.known?.status !== before;
  if (!quiet || about === 'not asked' || cameIn) privSay(state.kept);
}

/** What became of the chats on the PC. The game answers this even when it has no key left to ask the service with. */
function takeClear({ notCleared, backupsKept, backupsElsewhere }: PrivacyAnswer): void {
  if (notCleared && state.known?.status === 'deleted') privSay(NOT_CLEARED[notCleared], 'bad', 'not cleared');
  else if (state.note.about === 'not cleared') privSay(state.kept);
  if (backupsKept) warnOfBackups(backupsElsewhere ? BACKUPS_ELSEWHERE : BACKUPS_KEPT);
}

async function askStatus(quiet: boolean): Promise<void> {
  const sameKey = fresh(() => [state.keys]);
  const answer = await kdTake(() => accountHost.privacy('status', {}), sameKey);
  // The game may have forgotten the key because of this very answer.
  if (!sameKey() && !answer.forgot) return;
  if (answer.status === 200) takeStatus(answer, quiet);
  // Once the key was deleted too, only the game is asked, for what it still has to clear.
  else if (!quiet && patLinked() && !kdView() && !state.kept) privSay(whyNot(answer), 'bad', 'not asked');
  takeClear(answer);
}

/** A `quiet` look says nothing of a failure, and leaves a dead key alone. */
export async function privRefresh(quiet: boolean): Promise<void> {
  if (!patLinked() && state.known?.status !== 'deleted') state.known = null;
  else if (!(quiet && kdView())) await askStatus(quiet);
  drawLinkRows();
}

export const privacyInSight = (): boolean => inSight('mydata', 'patreon');

function planLook(): void {
  if (state.lookPlanned || !privacyInSight()) return;
  state.lookPlanned = true;
  setTimeout(privTick, PRIV_MS);
}

function privTick(): void {
  state.lookPlanned = false;
  if (!privacyInSight()) return;
  // The player may have got a place in line, or their seat.
  gameReport.reload();
  void privRefresh(true).finally(planLook);
}

export function privacyShow(): void {
  privSay(state.kept);
  if (state.kept && inSight('mydata')) state.keptSeen = true;
  void privRefresh(false).finally(planLook);
}

async function whileBusy(words: string, op: 'request' | 'cancel', args: PrivacyArgs): Promise<PrivacyAnswer> {
  state.busy = true;
  privSay(words, 'busy');
  try {
    return await accountHost.privacy(op, args);
  } finally {
    state.busy = false;
  }
}

/** True when the service has accepted it. */
export async function sendRequest(args: PrivacyArgs): Promise<boolean> {
  Object.assign(state, { kept: '', keptSeen: false });
  const answer = await whileBusy('Sending...', 'request', args);
  if (!isAccepted(answer)) {
    privSay(whyNot(answer), 'bad', 'not sent');
    return false;
  }
  privSay('Request sent.', 'good');
  void privRefresh(true);
  return true;
}

export async function cancelRequest(): Promise<void> {
  if (state.busy) return;
  const answer = await whileBusy('Cancelling...', 'cancel', {});
  if (answer.status === 200) privSay('Request cancelled.', 'good');
  else privSay(whyNot(answer));
  await privRefresh(true);
}
