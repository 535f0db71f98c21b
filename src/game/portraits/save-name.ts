import { sleep } from '../../core/async';
import { msSince } from '../../core/basics/numbers';
import { callOn } from '../../core/command';
import { gameLoadSeq, host } from '../../core/host-env';
import { log } from '../../core/log';

const ANSWER_WAIT_MS = 3000;
const READ_GAP_MS = 200;
const SAVE_WAIT_MS = 120_000;

interface Question {
  background: boolean;
  /** The foreground question that took over from this one. */
  newer?: Promise<string>;
}

/** What is known of one load's name. The Lua half stays silent while the game is paused or no Zoi is in the world. */
const newAsking = (load: number) => ({
  load,
  firstAt: Date.now(),
  name: '',
  /** No save has this name yet, so the next question asks for it again. */
  doubted: false,
  /** The last question got no answer in time. */
  late: false,
  logged: null as string | null,
  open: null as { question: Question; answer: Promise<string> } | null,
});

let asking = newAsking(-1);
let questions = 0;

export const saveNameLate = (): boolean => asking.late;

/** For how many more ms the Lua half is waited for; 0 once it has answered. */
export const saveNameWaitMs = (): number =>
  asking.late && asking.load === gameLoadSeq() ? Math.max(0, SAVE_WAIT_MS - msSince(asking.firstAt)) : 0;

/** A new game goes by another name once it is saved. */
export function doubtSaveName(): void {
  asking.doubted = true;
}

/** The name travels as its UTF-8 bytes in hexadecimal; "none_" and a reason stand for no name. */
function decode(answer: string): string {
  try {
    return /^([0-9a-f]{2})+$/i.test(answer) ? decodeURIComponent(answer.replace(/../g, '%$&')) : '';
  } catch {
    return '';
  }
}

async function askLua(question: Question): Promise<string | null> {
  const ask = callOn(question.background);
  const where = { mod_id: host.wf?.MOD_ID, key: 'savefile' };
  const tag = `s${Date.now().toString(36)}${++questions}`;
  await ask('uimod.cfg_save', { ...where, section: 'lua_in', value: tag });
  const askedAt = Date.now();
  while (!question.newer) {
    const stored = (await ask('uimod.cfg_load', { ...where, section: 'lua_out' }))?.value;
    if (stored?.startsWith?.(`${tag}|`)) return stored.slice(tag.length + 1);
    if (msSince(askedAt) > ANSWER_WAIT_MS) break;
    await sleep(READ_GAP_MS);
  }
  return null;
}

function logAnswer(name: string, answer: string): void {
  const folderPart = name.split(/[\\/]/).pop()?.split('_')[0] ?? '';
  if (name) log.info('portraits', 'the game names the loaded save', folderPart.slice(0, 40));
  else log.info('portraits', 'the game did not name the loaded save', answer.slice(0, 40));
}

async function learnName(of: typeof asking, question: Question): Promise<string> {
  const given = await askLua(question);
  if (question.newer) return question.newer;
  of.open = null;
  of.late = given === null;
  if (of.load !== gameLoadSeq()) return '';
  // Silence says nothing new about a doubted name.
  if (given === null && of.name) return of.name;
  const answer = given ?? '';
  Object.assign(of, { name: decode(answer), doubted: false });
  if (of.logged !== answer) logAnswer(of.name, answer);
  of.logged = answer;
  return of.name;
}

/** The loaded save's name as the mod's Lua half knows it, or "" when it does not say. */
export async function loadedSaveName(background: boolean): Promise<string> {
  if (asking.load !== gameLoadSeq()) asking = newAsking(gameLoadSeq());
  const { name, doubted, open } = asking;
  if (name && !doubted) return name;
  if (open && (background || !open.question.background)) return open.answer;
  const question = { background };
  const answer = learnName(asking, question);
  if (open) open.question.newer = answer;
  asking.open = { question, answer };
  return answer;
}
