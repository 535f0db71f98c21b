import { jsonOf } from '../../ai/json';
import { STATUS_BASE } from '../../ai/providers/hosts';
import { send } from '../../ai/request/http';
import { msSince } from '../../core/basics/numbers';
import { isRecord } from '../../core/basics/text';

const READ_MS = 12_000;
const FRESH_MS = 600_000;

export interface Incident {
  name?: string;
  from?: number;
  /** Absent or 0 while it lasts. */
  to?: number;
}

/** The answer of the maker's public status page. Times are in ms since the epoch. */
export interface StatusAnswer {
  overall?: string;
  text?: string;
  updated?: number;
  maintenance?: { note?: string; until?: number };
  comps: { id?: string; name?: string; state?: string }[];
  incidents: Incident[];
}

const page = { svcData: null as StatusAnswer | null, svcAt: 0, svcFailed: false };

/** The last good answer and when it came, and whether a read has failed since. */
export const statusPage: Readonly<typeof page> = page;

const recordsIn = (list: unknown) => (Array.isArray(list) ? list.filter(isRecord) : []);

/** One read, which keeps nothing. Null for anything but a good answer. */
export async function askStatusPage(): Promise<StatusAnswer | null> {
  const outcome = await send({ url: `${STATUS_BASE}/api`, headers: {}, timeoutMs: READ_MS });
  const body = outcome.ended === 'answered' && outcome.status === 200 ? jsonOf(outcome.body) : null;
  if (!isRecord(body) || !body.comps) return null;
  return { ...body, comps: recordsIn(body.comps), incidents: recordsIn(body.incidents) };
}

export async function readStatusPage(): Promise<void> {
  const answer = await askStatusPage();
  page.svcFailed = answer === null;
  if (answer) Object.assign(page, { svcData: answer, svcAt: Date.now() });
}

/** What the last answer, of any age, says of the maker's AI service. */
export const cloudOnPage = (): string => page.svcData?.comps.find(({ id }) => id === 'cloud')?.state ?? '';

/** The same, but empty once the answer is ten minutes old. */
export const cloudOnFreshPage = (): string => (msSince(page.svcAt) < FRESH_MS ? cloudOnPage() : '');
