/*
 * Turns the history of a chat into the flat list of rows that Talk draws, without touching the
 * page. planTalk settles what needs the whole history: whether there is something to show, which
 * messages carry a trouble and where a day begins. It hands each message to rowsOf, and said texts
 * go on through textRow for their quote, tapbacks and meta line. Rows keep the order of the
 * history.
 */
import { clockText } from '../../chatkit/thread/rules/clock';
import { bondLine, dayDividers, type Now } from '../../chatkit/thread/rules/days';
import { find } from '../../chatkit/thread/rules/ids';
import { BLOCKED_REASON } from '../../conversations/reasons';
import type { TalkMessage } from '../../core/records/talk';
import { type Row, type TextRow, type Trouble, tapbacksOn } from '../chat/rows';

export interface TalkScene {
  history: readonly TalkMessage[];
  /** The Zoi's first name. */
  first: string;
  now: Now;
  /** What stands under a failed text, where more is known than that it failed. */
  failure?: Trouble;
}

const NOT_DELIVERED: Trouble = { title: 'Not Delivered', reason: '', retry: true };
const BLOCKED: Trouble = { reason: BLOCKED_REASON, retry: false };

export const isPlayers = ({ role }: TalkMessage): boolean => role === 'user';

const isSaid = ({ role }: TalkMessage): boolean => role === 'user' || role === 'assistant';

/** Thoughts alone do not make a chat. */
const isShown = (message: TalkMessage): boolean => isSaid(message) || message.role === 'note';

function textRow(message: TalkMessage, { history, first }: TalkScene, trouble?: Trouble): TextRow {
  const { id = '', content, time, mem, rx, replyTo } = message;
  const mine = isPlayers(message);
  // A receipt counts on the player's own texts; one on a reply is dropped here.
  const rc = mine ? message.rc : undefined;
  const quoted = replyTo ? find(history, replyTo) : null;
  const row: TextRow = { kind: 'text', id, words: content, mine, trouble };
  // A quote whose message has left the history is dropped, and the text stands without it.
  if (quoted?.id)
    row.quote = { id: quoted.id, name: isPlayers(quoted) ? 'You' : first, words: quoted.content };
  if (rx) row.tapbacks = tapbacksOn(id, rx, 'player');
  // One of time, receipt or memory is enough for a meta line.
  if (time || rc || mem) row.meta = { words: clockText(time), remembered: Boolean(mem), rc };
  return row;
}

function rowsOf(message: TalkMessage, scene: TalkScene, trouble?: Trouble): Row[] {
  const { id = '', role, content: words } = message;
  if (role === 'note') return [{ kind: message.err ? 'err' : 'note', id, words }];
  if (role === 'thought')
    return [{ kind: 'thought', id, words, label: `${scene.first}'s thought`, open: Boolean(message.open) }];
  if (!isSaid(message)) return [];
  const text = textRow(message, scene, trouble);
  // A change of the bond shows as a note right below the reply that caused it. That note has the
  // same id as the text, so an id alone does not single out a row.
  const moved = text.mine ? '' : bondLine(message.bondFx);
  return moved ? [text, { kind: 'note', id, words: moved }] : [text];
}

/** Talk top to bottom; nothing while nothing has been said. */
export function planTalk(scene: TalkScene): Row[] {
  const { history, now, failure = NOT_DELIVERED } = scene;
  // A history of nothing but thoughts gives an empty plan.
  if (!history.some(isShown)) return [];
  // Just the newest failed and the newest blocked text explain themselves; with failures at 3 and
  // 7, the one at 7 gets the words. The key is the message itself, so one without an id is found
  // too. Where there is no such text, pop gives undefined as a key that no message matches.
  const troubles = new Map([
    [history.filter(({ rc }) => rc === 'failed').pop(), failure],
    [history.filter((message) => isPlayers(message) && message.rc === 'blocked').pop(), BLOCKED],
  ]);
  const dividerBefore = dayDividers(now);
  return history.flatMap((message): Row[] => {
    // A thought is not asked about, so a divider waits for the first message that counts as shown.
    const day = isShown(message) && dividerBefore(message);
    const rows = rowsOf(message, scene, troubles.get(message));
    return day ? [{ kind: 'divider', id: message.id ?? '', words: day }, ...rows] : rows;
  });
}
