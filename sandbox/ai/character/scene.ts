import { LIVE_END } from '../../../src/ai/messages';
import { parsedObject } from '../../../src/chatkit/words';
import { minuteCount, weekdayOf } from '../../world/calendar';
import { fullName, MOODS } from '../../world/person';
import { activityOf } from '../../world/routine';
import { SAVE_NAMES } from '../../world/saves';
import { COUPLE_LABELS, type Tie } from '../../world/ties';
import { everyone, newWorld, setCouple, tieBetween, type World, type Zoi } from '../../world/world';
import { type ChatRequest, systemText } from '../request';
import { cuesOf } from './cues';
import type { Sentence } from './topic';
import { sentencesOf } from './words';

/**
 * All that the answer goes by. The present comes from the prompt, as it would for a model. Tastes and ties are
 * looked up in the save as it ships, since the game itself runs in the browser.
 */
export interface Scene {
  world: World;
  me: Zoi;
  /** Absent when it is the player who writes. */
  them?: Zoi;
  themName: string;
  /** How the Zoi stands toward them. */
  tie: Tie;
  /** The rules and the live state, without the chat's texts. */
  prompt: string;
  friendship: number;
  opinion?: string;
  doing: string;
  place: string;
  busy: boolean;
  weekday: string;
  hour: number;
  minute: number;
  /** The other's newest texts. */
  sentences: Sentence[];
  /** The other's texts before those. */
  before: string[];
  /** The Zoi's own texts, with the tries that were thrown away. */
  said: string[];
  /** The run of them that is being answered. */
  justSaid: string[];
  /** Older texts of the Zoi's own that have become memories. */
  remembered: string[];
  /** What the Zoi has thought lately. */
  thoughts: string[];
  /** What holds, the weightiest first. */
  cues: string[];
}

const NOBODY: Zoi = {
  id: 0,
  first: 'Somebody',
  last: '',
  gender: 'Female',
  stage: 'Adult',
  household: 0,
  traits: [],
  mood: 'Relaxed',
  personality: '',
  likes: ['long walks'],
  dislikes: ['queues'],
  texting: [],
  sample: '',
  pastime: ['park', 'taking a walk'],
  look: ['bob', 'brown', 'tan', 'hoodie'],
};

/** A text's number, its time and the note on what it quotes. */
const TEXT_HEAD = /^(?:\[#(\d+)\] )?(?:\[[^\]]*\] )*/;

interface Turn {
  mine: boolean;
  text: string;
  n?: number;
}

/** The newest texts have the live state before them and the closing notes after them. */
function readTurn({ role, content }: ChatRequest['messages'][number]): Turn & { around: string[] } {
  const written = String(content);
  if (role === 'assistant') {
    const texts = parsedObject(written)?.texts;
    return { mine: true, text: Array.isArray(texts) ? texts.join(' ') : written, around: [] };
  }
  const parts = written.split(LIVE_END);
  const [text = '', ...notes] = (parts.pop() ?? '').split('\n\n');
  const n = Number(TEXT_HEAD.exec(text)?.[1]) || undefined;
  return { mine: false, text: text.replace(TEXT_HEAD, ''), n, around: [...parts, ...notes] };
}

function runStart(turns: Turn[], mine: boolean): number {
  return turns.map((turn) => turn.mine).lastIndexOf(!mine) + 1;
}

function readChat({ messages }: ChatRequest) {
  const turns = messages.filter(({ role }) => role !== 'system').map(readTurn);
  const older = turns.slice(0, runStart(turns, false));
  const textsOf = (some: Turn[], mine: boolean) =>
    some.flatMap((turn) => (turn.mine === mine ? turn.text : []));
  // A whole list at a time, since a text may quote something itself.
  const rejected =
    turns
      .at(-1)
      ?.around.join('\n')
      .match(/(?<=“).+(?=”)/g) ?? [];
  return {
    live: turns.flatMap(({ around }) => around).join('\n\n'),
    sentences: turns.slice(older.length).flatMap(({ text, n }) => sentencesOf(text, n)),
    before: textsOf(older, false),
    said: [...textsOf(older, true), ...rejected.flatMap((list) => list.split('” ; “'))],
    justSaid: textsOf(older.slice(runStart(older, true)), true),
  };
}

function castOf(system: string) {
  const themName = /You are (?:texting|on the phone) with ([^.(\n]+)/.exec(system)?.[1]?.trim() ?? '';
  for (const world of SAVE_NAMES.map(newWorld)) {
    const people = everyone(world);
    const me = people.find((zoi) => system.includes(`You are ${fullName(zoi)}.`));
    if (me) return { world, me, them: people.find((zoi) => fullName(zoi) === themName), themName };
  }
  return { world: newWorld('park'), me: NOBODY, them: undefined, themName };
}

/** Routines go by the weekday, so any day of that name will do. */
const dayNamed = (weekday: string): number =>
  [0, 1, 2, 3, 4, 5, 6].find((day) => weekdayOf(day) === weekday) ?? 0;

export function readScene(request: ChatRequest): Scene {
  const { live, ...chat } = readChat(request);
  const prompt = `${systemText(request)}\n\n${live}`;
  const fact = (label: string) => new RegExp(`^${label}: (.+)`, 'm').exec(prompt)?.[1];
  const { world, me, them, themName } = castOf(systemText(request));
  // Couples marry and part while people play.
  const couple = COUPLE_LABELS.find((label) => prompt.includes(`is your ${label.toLowerCase()}.`));
  if (them && couple) setCouple(world, me.id, them.id, couple);
  const tie = tieBetween(world, me.id, them?.id ?? 0);

  const [, hours = 13, minutes = 0] = /^(?:It is|World time:)\D*(\d+):(\d\d)/m.exec(prompt) ?? [];
  const [hour, minute] = [Number(hours), Number(minutes)];
  const weekday = /^(?:It is|World time:).*?(\w+day)/m.exec(prompt)?.[1] ?? 'Tuesday';
  world.minute = minuteCount(dayNamed(weekday), hour, minute);
  const usual = activityOf(world, me);
  const doing = fact('Doing') ?? usual.doing;
  const stated = /\(relationship stats\).*Friendship (-?\d+)/.exec(prompt)?.[1];

  const scene = {
    ...chat,
    remembered: [...prompt.matchAll(/^- I said: "(.+)"/gm)].map(([, text = '']) => text),
    thoughts: /^\[What you thought earlier.+\n((?:- .+\n?)+)/m.exec(prompt)?.[1]?.split('\n') ?? [],
    world,
    me: { ...me, mood: MOODS.find((mood) => mood === fact('Mood')) ?? me.mood },
    them,
    themName: themName.split(' ')[0] ?? '',
    prompt,
    tie,
    friendship: Number(stated ?? tie.values.Friendship),
    opinion: fact('What you think of [^:]+\\(.*\\)'),
    doing,
    place: (fact('Where') ?? usual.site.name).replace(' (outdoors)', ''),
    busy: usual.busy && doing === usual.doing,
    weekday,
    hour,
    minute,
  };
  return { ...scene, cues: cuesOf(scene) };
}
