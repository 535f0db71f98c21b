import { parseJSON, unwrap } from '../answer';
import { isRecord, isZoi } from '../basics/text';
import { log } from '../log';

/** What the game writes where its string table has no entry. */
const MARKER = '<MISSING STRING TABLE ENTRY>';
const DEPTH_MOST = 12;
/** Where an answer may lie as JSON text. Any other text is somebody's words, such as a stored setting. */
const PAYLOADS = ['result', 'data', 'message'];

type Fields = Record<string, unknown>;
type ReadCareer = (entityId: number) => Promise<unknown>;

/** By Zoi id: the job name made from the career's id, or "" while it is asked for or when there is none. */
let jobNames = new Map<string, string>();

export function forgetJobNames(): void {
  jobNames = new Map();
}

/** "ABCD_FilmDirector_B" gives "Film Director". */
export function idWords(id: unknown): string {
  return String(id)
    .replace(/_(company|career|job|school)$/i, '')
    .replace(/^[A-Z]{2,5}_/, '')
    .replace(/_[A-Z]$/, '')
    .replace(/_+/g, ' ')
    .replace(/([a-z0-9])([A-Z])/g, '$1 $2')
    .replace(/([A-Z])([A-Z][a-z])/g, '$1 $2')
    .replace(/\s+/g, ' ')
    .trim();
}

function careerName(answer: unknown): string {
  const career = unwrap(answer);
  const slots = isRecord(career) && (career.careerSlots ?? career.CareerSlots);
  const names = Object.values(slots || {})
    .filter(isRecord)
    .map((slot) => idWords(slot.careerDtId || slot.CareerDtId || slot.jobDtId || slot.JobDtId || ''));
  return names.find(Boolean) ?? '';
}

async function learnJobName(id: string, readCareer: ReadCareer): Promise<void> {
  // A save load replaces the map, so a late answer lands in the old one.
  const names = jobNames.set(id, '');
  try {
    const name = careerName(await readCareer(Number(id)));
    names.set(id, name);
    if (name) log.info('gate', 'a job the game has no text for is named from its id', { id, name });
  } catch {
    names.delete(id);
  }
}

function nameJob(zoi: Fields, readCareer: ReadCareer): void {
  if (!isZoi(zoi.entity_id)) return;
  const id = String(zoi.entity_id);
  const name = jobNames.get(id);
  if (name) Object.assign(zoi, { job_name: name, job_named_from_id: true });
  else if (name === undefined) void learnJobName(id, readCareer);
}

function blankOne(fields: Fields, name: string, readCareer: ReadCareer): void {
  fields[name] = '';
  if (Array.isArray(fields)) return;
  // A text the game has but could not give stays apart from no text at all.
  fields._notext = { ...(fields._notext as Fields), [name]: 1 };
  if (name === 'job_name') nameJob(fields, readCareer);
}

/** Gives JSON text as text again, so that the answer keeps its form. */
function blankInText(text: string, depth: number, readCareer: ReadCareer): string {
  if (!text.includes(MARKER) || !/^\s*[{[]/.test(text)) return text;
  const answer = parseJSON(text);
  blankMarkers(answer, depth, readCareer);
  return JSON.stringify(answer);
}

function blankMarkers(node: unknown, depth: number, readCareer: ReadCareer): void {
  if (typeof node !== 'object' || node === null || depth > DEPTH_MOST) return;
  const fields = node as Fields;
  for (const [name, value] of Object.entries(fields)) {
    if (value === MARKER) blankOne(fields, name, readCareer);
    else if (typeof value !== 'string') blankMarkers(value, depth + 1, readCareer);
    else if (PAYLOADS.includes(name)) fields[name] = blankInText(value, depth + 1, readCareer);
  }
}

/** Blanks the marker in an answer, in place. A job without a text is named from its id from the next answer on. */
export function noMissing(answer: unknown, readCareer: ReadCareer): unknown {
  if (answer === MARKER) return '';
  try {
    if (typeof answer === 'string') return blankInText(answer, 0, readCareer);
    blankMarkers(answer, 0, readCareer);
  } catch {}
  return answer;
}
