import { type Answer, cut, type Fields } from './answers';

const DAY_MS = 86_400_000;
const PROMISED_DAYS = 7;
const PRIV_DONE_MS = 3 * DAY_MS;
const PRIV_OLD_MS = 5 * DAY_MS;

export interface PrivacyArgs {
  scope?: string;
  /** Once it is done, the chats on the PC go too. */
  clearLocal?: boolean;
}

export type Deletion = {
  error: string;
  request_id?: unknown;
  status?: string;
  scope?: string;
  decline_reason?: string;
  created?: string;
};

/** The flags say what the game did about a request that was carried out. */
export interface PrivacyAnswer extends Answer<Deletion> {
  forgot?: boolean;
  cleared?: boolean;
  notCleared?: keyof typeof NOT_CLEARED;
  backupsKept?: boolean;
  /** Said by older games: those backups are of another save than the one that is loaded. */
  backupsElsewhere?: boolean;
}

/** What the player reads while the chats on the PC still wait to be cleared. */
export const NOT_CLEARED = {
  yet: 'The chats on this PC are not cleared yet. Nimbla tries again while this page is open.',
  'in this save': 'Load the save that you sent this request from to clear its chats.',
};

export const BACKUPS_KEPT =
  "The chats were cleared, but this save's backups were not. Clear them in Backups.";

export const BACKUPS_ELSEWHERE =
  'The chats were cleared, but the backups of the save it was sent from were not. Load that save and clear them in Backups.';

export const cleanDeletion = (body: Fields): Deletion => ({
  error: cut(body.error, 40),
  request_id: body.request_id ?? null,
  status: cut(body.status, 20),
  scope: cut(body.scope, 10),
  decline_reason: cut(body.decline_reason, 300),
  created: cut(body.created, 40),
});

export const isAccepted = ({ status, body }: PrivacyAnswer): boolean =>
  status === 200 && (body.request_id ?? null) !== null;

const FAILURES: Record<number, string> = {
  400: 'That choice was not understood. Try again.',
  // The account's own card says why a key stopped working.
  401: '',
  404: 'There is no request to cancel.',
  409: 'It is too late to cancel: the owner has already started.',
  429: 'Too many tries. Wait a minute.',
};

export function privWhy({ status, body: { error } }: PrivacyAnswer): string {
  if (error === 'nokey' || error === 'missing_key')
    return 'There is no Nimbla key to ask with. Connect Patreon first.';
  // Without an error word it is the page of something in between.
  if (status === 403 && error) return 'Only Patreon members can ask for this here.';
  return FAILURES[status] ?? "Nimbla can't be reached right now. Try again later.";
}

function privLeft(created: string | undefined, now: number): string {
  const days = Math.ceil(PROMISED_DAYS - (now - Date.parse(created ?? '')) / DAY_MS);
  if (Number.isNaN(days)) return 'It is deleted within 7 days at the latest.';
  if (days < 1) return 'It is due any time now.';
  return days === 1 ? '1 day left at the latest.' : `${days} days left at the latest.`;
}

/** `firstSeen` gives the moment at which this device first saw that outcome. */
export function privStale(
  { status = '', created = '', request_id }: Deletion,
  now: number,
  firstSeen: (outcome: string) => number,
): boolean {
  if (!['deleted', 'cancelled', 'declined'].includes(status)) return false;
  return now - Date.parse(created) > PRIV_OLD_MS || now - firstSeen(`${request_id}:${status}`) > PRIV_DONE_MS;
}

type Card = [title: string, text: string, action?: 'request' | 'cancel'];

/** Without a title there is no card: the page's note says why nothing is known. */
export function privacyCard(
  known: Deletion | null,
  keyWorks: boolean,
  now: number,
  saysWhyNot = false,
): Card {
  if (!keyWorks && known?.status !== 'deleted')
    return ['No data stored', 'Nimbla stores nothing about you until you link Patreon.'];
  if (!known) return [saysWhyNot ? '' : 'Checking...', ''];
  const all = known.scope === 'all';
  switch (known.status || 'none') {
    case 'none':
      return ['No request yet', 'You can ask Nimbla to delete what it keeps about you.', 'request'];
    case 'pending':
    case 'snoozed':
      return [
        'Waiting for the owner',
        `Your ${all ? 'delete-everything' : 'data'} request is in. ${privLeft(known.created, now)} Cancel it any time before it starts.`,
        'cancel',
      ];
    case 'declined':
      return ['The owner declined this request', known.decline_reason || 'No reason was given.', 'request'];
    case 'cancelled':
      return ['Request cancelled', 'Nothing will be deleted. You can ask again any time.', 'request'];
    case 'failed':
      return ['Something went wrong', 'The owner is finishing it.'];
    case 'deleted':
      return all
        ? [
            'Done: your data was deleted',
            'Your key and link were removed too. Connect Patreon again for a fresh key.',
          ]
        : ['Done: your data was deleted', 'Your membership still works.', 'request'];
    default:
      return [`Request ${known.status}`, ''];
  }
}

export function confirmWords({ scope, clearLocal }: PrivacyArgs): string {
  const what =
    scope === 'all'
      ? 'Everything Nimbla keeps about you is deleted, including your key. You stay a Patreon member and can link again.'
      : 'Your chats, stored prompts, voices, profile and history are deleted. Your key keeps working.';
  const here = clearLocal
    ? "The chats saved on this PC are cleared once it is done, and so are this save's backups."
    : 'Chats saved on this PC are not removed.';
  return `${what} The owner reviews it first. ${here}`;
}
