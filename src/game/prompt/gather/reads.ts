/*
 * Gathers what the game and the brain modules can tell about the two people before a reply is
 * written. `readAll` starts the reads together and resolves to one object with a field for each.
 * Reads that build on others, such as the voice and the turn plan, are handed the promises of the
 * shared ones and wait inside. Three wrappers decide when a read runs and what its failure does:
 * between two Ruza, for a reply between them, or as a fact that may be missing.
 */
import type { Later } from '../../../core/brain/later';
import type { AgeLists, LiveReadout } from '../../../core/brain/reply';
import type { TurnPlan } from '../../../core/brain/voice';
import { withinPlay } from '../../../core/clock';
import { call } from '../../../core/command';
import { log } from '../../../core/log';
import { services } from '../../../core/services';
import { firstNameIn } from '../../../core/session';
import { togetherAt } from '../../../world/places';
import { thoughtDue } from '../../store/records';
import { isZoiReply, type Occasion } from './occasion';
import { readStats, type Stats, tierOf } from './relationship';
import { spared } from './spared';
import { readTie, romanceBarred, type TieRead } from './ties';

const LIVE_WITHIN_MS = 60_000;

async function readLive(occasion: Occasion): Promise<LiveReadout> {
  const { responder, sender, twoRuza, isReply, said, readable } = occasion;
  const chat = services.HalcyraChat;
  if (!twoRuza || !chat?.context) return {};
  const asked = isReply ? { said, english: readable } : null;
  // `context` answers through a callback. Should it throw at once, the promise rejects and the
  // `catch` below turns that into null, without the warning that a timeout logs.
  const live = new Promise<LiveReadout | null>((answered) => {
    chat.context?.(Number(responder), answered, true, [sender], asked);
  });
  const readout = await withinPlay(
    LIVE_WITHIN_MS,
    live.catch(() => null),
    () => {
      log.warn('dm', 'the live state read never answered; replying without it', { zoi: responder });
      return null;
    },
  );
  return readout ?? {};
}

/** An age that cannot be read counts as young. */
const readYoung = ({ responder, sender }: Occasion): Promise<boolean> =>
  spared(async () => {
    // One yes is enough, and a rejection from either read makes `spared` answer true.
    const answers = await Promise.all(
      [responder, sender].map(async (id) => services.HalcyraChat?.isYoung?.(id)),
    );
    return answers.some(Boolean);
  }, true);

async function readAges({ responder, sender, other }: Occasion): Promise<AgeLists> {
  const classes = await Promise.all(
    [responder, sender].map(async (id) => services.HalcyraChat?.ageClass?.(id)),
  );
  // Index 0 is the responder and 1 the sender in both lists, so their order must match. With the
  // classes `young` and `unknown`, and Mina Park as the other, `young` is ["You"] and `unknown` is
  // ["Mina"].
  const whoIs = (ageClass: string) => ['You', firstNameIn(other)].filter((_, i) => classes[i] === ageClass);
  return { young: whoIs('young'), unknown: whoIs('unknown') };
}

function readNamed({ responder, sender, recent }: Occasion): Later<string> | undefined {
  const card = services.HalcyraMemory?.cardText?.(responder) ?? '';
  return services.HalcyraChat?.peopleNamed?.(responder, recent, [sender], card);
}

async function readVoice(occasion: Occasion, stats: Promise<Stats>, tie: Promise<TieRead>): Promise<string> {
  const { responder, other } = occasion;
  // These awaits stand outside `spared`, so a rejected stats read rejects this one too; the empty
  // fallback covers just the voice block itself.
  const options = { stats: await stats, other, noRomance: romanceBarred(await tie, occasion) };
  return spared(() => services.HalcyraVoice?.block?.(responder, options), '');
}

async function readPlan(
  { conv, responder, said }: Occasion,
  stats: Promise<Stats>,
  live: Promise<LiveReadout>,
): Promise<TurnPlan | null> {
  const [values, { now = '' }] = await Promise.all([stats, live]);
  const voice = services.HalcyraVoice;
  // Kept as a function so that a throw from `tierOf` or `moodOf` also happens inside `spared` and
  // gives null.
  const read = () =>
    voice?.plan?.(responder, {
      said,
      tier: tierOf(values),
      mood: voice.moodOf?.(now) ?? '',
      thoughtDue: thoughtDue(conv, responder),
    });
  return spared<TurnPlan | null>(read, null);
}

const readPronouns = (id: string): Promise<string> =>
  spared(async () => {
    const info = await call('entity.get_character_info', { entity_id: Number(id) });
    return info?.gender && services.HalcyraChat?.pronounsOf?.(info.gender);
  }, '');

/**
 * Works like `Promise.all` for an object: the keys stay, plain values pass through, and the first
 * rejection rejects the whole.
 */
async function allOf<T extends object>(reads: T): Promise<{ [Name in keyof T]: Awaited<T[Name]> }> {
  const entries = Object.entries(reads).map(async ([name, read]) => [name, await read]);
  return Object.fromEntries(await Promise.all(entries));
}

/**
 * Starts every read at once, so the wait is the slowest and not the sum. An age class that
 * cannot be read fails them all, and the attempt is made again: going on without it would drop the content rules.
 */
export function readAll(occasion: Occasion) {
  const { responder, sender, name, other, said, recent } = occasion;
  const { HalcyraChat: chat, HalcyraLooks: looks, HalcyraVoice: voice } = services;
  // For anybody but two Ruza the read is not even called, and its field is undefined.
  const ofRuza = async <T>(read: () => Later<T>) => (occasion.twoRuza ? read() : undefined);
  const ofReply = async <T>(read: () => Later<T>) => (isZoiReply(occasion) ? read() : undefined);
  const factOf = <T>(read: () => Later<T>) => ofRuza(() => spared<T | undefined>(read, undefined));

  // Started once and shared, so the voice and the plan do not ask for the same numbers again.
  const stats = ofRuza(() => readStats(responder, sender));
  const live = readLive(occasion);
  const ofThePeople = {
    myLooks: factOf(() => looks?.parts?.(responder, name)),
    theirLooks: factOf(() => looks?.parts?.(sender, other)),
    feelings: factOf(() => chat?.feelings?.(Number(sender), other)),
    feelingsData: factOf(() => chat?.feelingsData?.(Number(sender))),
    birthday: factOf(() => chat?.birthday?.(sender)),
    gameMemories: factOf(() => chat?.gameMemories?.(responder, sender)),
    young: readYoung(occasion),
    ages: readAges(occasion),
    named: factOf(() => readNamed(occasion)),
  };
  // Not limited to two Ruza; its own fallback is `unknown`, which bars romance.
  const tie = readTie(occasion);
  return allOf({
    stats,
    live,
    ...ofThePeople,
    tie,
    voice: ofRuza(() => readVoice(occasion, stats, tie)),
    moments: factOf(() => voice?.moments?.(responder, { other, text: recent })),
    turn: ofReply(() => readPlan(occasion, stats, live)),
    selfFacts: ofReply(() => spared(() => chat?.selfFacts?.(responder, said), '')),
    pronouns: ofRuza(() => readPronouns(sender)),
    place: ofRuza(() => spared(() => togetherAt(sender, responder), '')),
  });
}

export type Reads = Awaited<ReturnType<typeof readAll>>;
