/** What the page says of the service, of an own provider and of the usage. */
import { MAKER_DOMAIN } from '../../../ai/providers/hosts';
import { niceDate, niceTime } from '../../../screens/account/rules/dates';
import { counted, inWholeMinutes, type LimitRow, theDay } from '../../../screens/account/rules/limits';
import type { Allowance, Usage } from '../../../screens/account/rules/usage';
import { placeWords } from '../../../screens/provider/words';

const DAY_MS = 86_400_000;

interface Standing {
  place?: { waiting: boolean; position: number };
  inUse: boolean;
  needsKey?: boolean;
  qb: boolean;
}

/** All that can be said of the service until the game has told more. */
export const READY_MADE = 'Ready-made AI.';

export function serviceSub({ place, inUse, needsKey, qb }: Standing): string {
  if (place?.waiting) return placeWords(Number(place.position) || 0);
  if (inUse && needsKey) return qb ? 'In use · paste a key in the game' : 'In use · needs a key';
  if (inUse) return 'In use';
  return `${READY_MADE} ${qb ? `Paste a key from ${MAKER_DOMAIN}` : 'Needs Patreon (a free follow works)'}`;
}

export const ownSub = (qb: boolean): string =>
  `OpenAI, Gemini, a model on your PC and more.${qb ? '' : ' No Patreon needed'}`;

function resetsLine(time: string | undefined, now: number): string {
  const at = Date.parse(time ?? '');
  if (!(at > 0)) return '';
  return at - now <= DAY_MS ? `Resets at ${niceTime(new Date(at))}` : `Resets on ${niceDate(new Date(at))}`;
}

/** The rows of the usage card, each under its id. None without the messages. */
export function usageRows({ messages, voice }: Usage, now: number): [string, LimitRow][] {
  if (!messages) return [];
  const words = (part: Allowance) => counted(part, resetsLine(part.resets || part.next, now));
  const rows: [string, LimitRow][] = [['pv-us-msg', { title: 'Messages today', ...words(theDay(messages)) }]];
  if (!voice) return rows;
  const minutes =
    voice.included === false ? { value: 'Not included', sub: '' } : words(inWholeMinutes(voice));
  return [...rows, ['pv-us-voice', { title: 'Voice minutes', ...minutes }]];
}
