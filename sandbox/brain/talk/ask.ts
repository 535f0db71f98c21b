/*
 * Asks the AI for a Zoi's next texts and turns the raw answer into a `TalkReply`. `askZoi` gathers
 * the history, joins the fixed system prompt, the chat turns and a block of what holds right now,
 * and sends them with a schema for the answer. `shaped` then fits the words to the Zoi's voice.
 * Standing, memory and settings are read afresh for each request. Nothing is added to the chat
 * here: the caller shows the texts and applies mood, reaction and tone.
 */
import type { ChatMessage } from '../../../src/ai/messages';
import type { Answer } from '../../../src/ai/pace/hooks';
import type { Tone } from '../../../src/chatkit/model/extras';
import type { Tier } from '../../../src/core/brain/voice';
import type { TapbackKind } from '../../../src/core/records/conversation';
import type { Services } from '../../../src/core/services';
import { fullName } from '../../world/person';
import { activityOf } from '../../world/routine';
import { now, type Zoi } from '../../world/world';
import { actions } from '../actions';
import { memory } from '../memory';
import { PLAYER } from '../memory/store';
import { T } from '../prompts';
import { replyRules, rules } from '../prompts/rules';
import { lifeOf, presentOf } from '../readout';
import { relations } from '../relations';
import { settings } from '../settings/record';
import { globals, town, zoiOf } from '../surroundings';
import { voice, voiceOf } from '../voice';
import { lines, listed, paragraphs } from '../words';
import { standingOf } from './bond';
import { hasArrived, historyOf, isPlayers, playerName, type Talk, type Text } from './chats';

type Kit = Services['HalcyraChatKit'];

export interface TalkReply extends Answer {
  do: string | null;
  react: TapbackKind | null;
  /**
   * The id of the player's text being answered, already translated from the number that the AI
   * gave.
   */
  replyTo: string | undefined;
  mood: string | undefined;
  tone: Tone | null;
}

const ADULT_AGE = 18;
const QUOTE_MAX = 120;

const situation = (player: string): string =>
  `${player} has texted you. ${player} is no neighbour, but the voice that has always quietly steered your days, and has now turned up in your phone. You find that odd and comforting, and you are frank with them.`;

/**
 * Names whoever of the two is under age, with the Zoi as "You" because the prompt speaks to it. An
 * unset player age counts as 18. An empty list is what allows the romance tier and the romance
 * rules.
 */
export function youngOnes(zoi: Zoi): string[] {
  const playerIsYoung = Number(settings.getCfg().playerAge || ADULT_AGE) < ADULT_AGE;
  return [...(relations.isYoung(String(zoi.id)) ? ['You'] : []), ...(playerIsYoung ? [playerName()] : [])];
}

/** The young are never part of a couple, whatever was chosen. */
function tierOf(zoi: Zoi): Tier {
  // `closeness` takes each stat wrapped in an object, so `{ Friendship: 40 }` becomes `{
  // Friendship: { value: 40 } }`.
  const stats = Object.entries(standingOf(String(zoi.id)).stats).map(([kind, value]) => [kind, { value }]);
  return voice.closeness(Object.fromEntries(stats), youngOnes(zoi).length > 0);
}

/** What changes from text to text. */
export function momentOf(zoi: Zoi): string {
  const { Friendship = 0, Romance = 0 } = standingOf(String(zoi.id)).stats;
  const feelings = `Friendship ${Friendship}, Romance ${Romance}`;
  return lines(presentOf(zoi), `How you feel about ${playerName()} (relationship stats): ${feelings}`);
}

/**
 * The part that depends on who the Zoi is and what it remembers. A call leaves out the texting
 * introduction and swaps the reply rules for a language line and the call's own situation. What
 * shifts from text to text belongs in `momentOf`, which goes into the live block.
 */
export function systemPrompt(zoi: Zoi, by: 'text' | 'call' = 'text'): string {
  const id = String(zoi.id);
  const names = { name: fullName(zoi), other: playerName() };
  const { playerPronouns, playerAbout, playerFacts } = settings.getCfg();
  const { scenario } = standingOf(id);
  const young = youngOnes(zoi);
  const tier = tierOf(zoi);
  const aboutPlayer = lines(playerAbout, playerFacts, memory.profile('player').looks, scenario);
  const notes = lines(memory.opinion(id, PLAYER)?.t, memory.notes(id, PLAYER));
  return paragraphs(
    T('preamble'),
    T('dm.intro', names),
    T('dm.youAre', { ...names, situation: situation(names.other), nickname: '' }),
    by === 'text' && T('chat.with.dm', { ...names, otherPro: playerPronouns ? ` (${playerPronouns})` : '' }),
    voiceOf(zoi, names.other, tier),
    T('dm.personality', { ...names, personality: memory.manner(id) }),
    T('dm.ownFacts', { ...names, facts: memory.backstory(id) }),
    lifeOf(zoi),
    aboutPlayer && T('dm.otherFacts', { ...names, facts: aboutPlayer }),
    notes && T('dm.notes', { ...names, notes }),
    memory.promptBlock(id, PLAYER, names.other),
    rules.contentRules({ young, unknown: [] }),
    T('grounding'),
    rules.romanceRules({}, names.other, tier === 'romance', young.length === 0),
    ...(by === 'text'
      ? replyRules({ other: names.other, mood: true, tone: true, bond: false, plead: [] })
      : [
          rules.langLine(names.other),
          T('call.dm', { ...names, situation: T('dm.situation.callInOn', names) }),
        ]),
  );
}

function turnsOf(kit: Kit, history: Text[]): ChatMessage[] {
  const today = now(town());
  // The player's texts are numbered from 1 within this history. `askZoi` looks up `replyN` in a
  // list filtered the same way, so the two must stay in step.
  const asked = history.filter(isPlayers);
  return history.map((text) => {
    if (!isPlayers(text)) {
      // Earlier answers are shown as JSON in the form of a reply, with one turn for each text.
      return {
        role: 'assistant',
        content: JSON.stringify({ status: 'reply', texts: [kit.historyText(text.t)] }),
      };
    }
    // A text quoted from before the start of this history is not found, and the answer then goes
    // in without its quote.
    const quoted = kit.find(history, text.replyTo);
    const quote = quoted ? `[In reply to: "${kit.snippet(quoted.t, QUOTE_MAX)}"] ` : '';
    return {
      role: 'user',
      content: `[#${asked.indexOf(text) + 1}] ${kit.stampOf(text, today)}${quote}${text.t}`,
    };
  });
}

/**
 * What holds at this moment, kept apart from the system prompt: feelings, sleep, people named in
 * `said` and the player's tapbacks.
 */
function liveBlock(kit: Kit, zoi: Zoi, history: Text[], said: string): string {
  const other = playerName();
  const tapbacks = history.map(
    ({ rx, t }) => rx?.[PLAYER] && `${other} ${kit.label(rx[PLAYER])}: "${kit.snippet(t, QUOTE_MAX)}"`,
  );
  return paragraphs(
    T('dm.live', { name: fullName(zoi), other, live: momentOf(zoi) }),
    activityOf(town(), zoi).asleep && 'This text has woken you up.',
    relations.peopleNamed(String(zoi.id), said, []),
    listed('Reactions (tapbacks) on these texts:', tapbacks),
  );
}

/** The texts as this Zoi would type them. A reply that only repeats is still better than none. */
function shaped(kit: Kit, zoi: Zoi, written: string[], history: Text[]): string[] {
  const id = String(zoi.id);
  const tier = tierOf(zoi);
  // What new texts must not repeat: the Zoi's own texts, and the answers already tried for a
  // player's text.
  const earlier = history.flatMap((text) => (isPlayers(text) ? (text.rrTried ?? []) : text.t));
  // Tags go first, so that neither the casing nor the emoji step works on them.
  const cased = written.map((text) => kit.recase(kit.aiTags(text).text, voice.caseOf(id)));
  const plain = kit.tameEmoji(cased, voice.emojiOf(id, undefined, tier));
  // The seed hangs on the newest text, so a further attempt at an unchanged chat gets the same
  // one.
  const seed = `talk:${history.at(-1)?.id}`;
  const texts =
    globals.HalcyraPhone?.voiceByCode?.(plain, id, tier, earlier, seed, [zoi.first, playerName()]) ?? plain;
  const fresh = kit.freshTexts(texts, earlier);
  return fresh.length > 0 ? fresh : texts;
}

interface Asking {
  /** Why the Zoi writes without having been asked. */
  first?: string;
  /** A made-up chat in place of the real one. Nothing in it counts. */
  probe?: Text[];
}

/** One attempt at the Zoi's answer to the chat as it stands. */
export async function askZoi(talk: Talk, attempt: number, { first, probe }: Asking = {}): Promise<TalkReply> {
  const { HalcyraChatKit: kit, HalcyraNet: net, HalcyraPace: pace } = globals;
  const zoi = zoiOf(talk.zoi);
  if (!kit || !net || !pace || !zoi) throw { kind: 'setup', message: 'Talk has nobody to ask' };

  // Texts sent into a block are left out, so the Zoi does not learn of them. A probe is taken as
  // it is.
  const history = probe ?? historyOf(talk).filter(hasArrived);
  // The player's texts since the Zoi last wrote. With player, Zoi, player, player, the last
  // `false` is at 1 and the slice from 2 gives two texts. It is empty when the Zoi wrote last, as
  // may happen with `first`.
  const asked = history.slice(history.map(isPlayers).lastIndexOf(false) + 1);
  const burst = asked.map(({ t }) => t);
  const said = burst.join(' ');
  const tried = asked.flatMap(({ rrTried }) => rrTried ?? []);
  // `maxTexts` is used twice below: the schema asks for it, and the slice of the parsed texts
  // enforces it.
  const { maxTexts, answer, note } = voice.plan(talk.zoi, {
    said,
    tier: tierOf(zoi),
    thoughtDue: false,
  });
  const { react, replyTo } = kit.fieldsFor({ burst, seed: history.at(-1)?.id });
  const other = playerName();
  const entries = history.map((text) => ({
    ...text,
    role: isPlayers(text) ? 'user' : 'assistant',
    content: text.t,
  }));
  // Told of `probe` and `first` as well, since a made-up chat must not count as treatment.
  const treated = globals.HalcyraPhone?.treatTalk?.(talk.zoi, entries, {
    other,
    friendship: standingOf(talk.zoi).stats.Friendship ?? 0,
    first: Boolean(first),
    probe: Boolean(probe),
  });
  // An unasked text may follow the Zoi's own last one, so a closing system turn prompts it to
  // write.
  const nudge: ChatMessage[] = first ? [{ role: 'system', content: T('dm.proactive.nudge', { other }) }] : [];
  const messages = kit.withLive(
    [{ role: 'system', content: systemPrompt(zoi) }, ...turnsOf(kit, history), ...nudge],
    liveBlock(kit, zoi, history, said),
    paragraphs(
      treated,
      first && T('dm.proactive', { name: fullName(zoi), other, event: first }),
      note,
      tried.length > 0 && T('reply.reroll', { tried: tried.map((words) => `“${words}”`).join(' ; ') }),
      voice.mannerLine(talk.zoi),
      T('reply.style', { name: fullName(zoi), other, lang: rules.langLine(other) }),
    ),
  );
  const raw = await net.chat(settings.getCfg(), messages, {
    tag: 'talk',
    stream: true,
    attempt,
    young: youngOnes(zoi).length > 0,
    schema: kit.replySchema({
      maxTexts,
      act: true,
      answer: answer === true,
      thought: false,
      mood: true,
      tone: true,
      react,
      replyTo,
    }),
  });

  const extras = kit.jsonExtras(raw);
  const texts = shaped(kit, zoi, pace.parseReply(raw).texts.slice(0, maxTexts), history);
  // `replyN` counts from 1: 3 picks index 2 of the player's texts. Without a number the index is
  // -1, which finds nothing and leaves `replyTo` undefined.
  return {
    // The Zoi whom one plays always looks at the phone.
    status: texts.length > 0 ? 'reply' : 'read',
    texts,
    do: extras.do,
    react: extras.react,
    replyTo: history.filter(isPlayers)[(extras.replyN ?? 0) - 1]?.id,
    mood: actions.parseTags(`[MOOD: ${extras.mood}]`)?.mood,
    tone: extras.tone,
  };
}
