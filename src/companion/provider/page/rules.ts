/** What the page shows and sends. It knows the saved provider only by its host, and an empty box keeps what is saved. */
import { MAKER_DOMAIN } from '../../../ai/providers/hosts';
import { host, isLocalHost, serviceFor } from '../../../ai/providers/providers';
import { SERVICES, type Service } from '../../../ai/providers/services';
import type { WireKind } from '../../../core/records/settings-record';
import { niceDate, niceTime } from '../../../screens/account/rules/dates';
import { counted, inWholeMinutes, type LimitRow, theDay } from '../../../screens/account/rules/limits';
import type { Allowance, Usage } from '../../../screens/account/rules/usage';
import { serviceAt } from '../../../screens/provider/services';
import { placeWords } from '../../../screens/provider/words';

const DAY_MS = 86_400_000;

export interface Typed {
  url: string;
  /** The row picked in the Provider list, and not yet saved. */
  picked: Service | null;
  saved?: { host?: string; type?: WireKind };
}

const savedService = ({ saved }: Typed): Service | undefined =>
  SERVICES.find(({ url }) => url && host(url) === saved?.host);

export const curKind = (typed: Typed): WireKind =>
  typed.picked?.kind ?? savedService(typed)?.kind ?? typed.saved?.type ?? 'openai';

/** A known address that is typed decides. A saved one gives way to a pick that has no address of its own. */
export function serviceNow(typed: Typed): Service {
  const url = typed.url.trim();
  const found = serviceFor({ url, host: url ? '' : typed.saved?.host, kind: curKind(typed) });
  const pickedBare = typed.picked && !typed.picked.url ? typed.picked : null;
  return found.url && url ? found : (pickedBare ?? found);
}

/** An official provider's address is not the player's to type. */
export function showsAddress(typed: Typed): boolean {
  if (typed.picked && !typed.picked.url) return true;
  if (typed.url.trim()) return serviceAt(typed.url)?.group !== 'official';
  return curKind(typed) === 'openai' && savedService(typed)?.group !== 'official';
}

export const showsTimeout = (typed: Typed): boolean =>
  Boolean(serviceNow(typed).local) || isLocalHost(host(typed.url.trim()) || typed.saved?.host);

export function addressToSend(typed: Typed): string {
  const kind = curKind(typed);
  if (typed.url.trim() || typed.saved?.host) return typed.url;
  return (kind !== 'openai' && SERVICES.find((service) => service.kind === kind)?.url) || '';
}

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
