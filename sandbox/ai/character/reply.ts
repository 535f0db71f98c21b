import { isCold } from './cues';
import { hear, type Point } from './hear';
import type { Scene } from './scene';
import type { Said, Speaker } from './speaker';
import type { Lines } from './topic';
import { REMARK } from './topics/anything-else';
import { grievanceIn } from './topics/fallings-out';
import { QUESTIONS, wasAsked } from './topics/own-questions';
import { HELLO } from './topics/small-talk';
import { storyOf } from './topics/stories';

/** A reply under one of these cues comes without hearts, tapbacks or a warmer bond. */
const UNSMILING = [
  'sour',
  'hurt',
  'minor',
  'noRomance',
  'youngStranger',
  'disliked',
  'down',
  'cross',
  'tired',
  'bored',
];

/** An answer of more characters than this is enough for one reply. */
const ROOM_FOR_MORE = 80;

const FULL_STOP = /(?<!\.)\.$/;

const CHANCE = { asking: 0.6, newStory: 0.35, tapback: 0.6, bond: 0.6 };

const PASSING_THOUGHTS: Lines = {
  sour: ['I am not going to be the one who gives in.', 'Why do I even answer?'],
  hurt: ['I’m still a bit sore, if I’m honest.'],
  any: [
    'I really ought to get back to {doing}.',
    'I like it when {you} just tells me things.',
    'I wonder what {you} is really getting at.',
    'A whole day of nothing but {like}. Imagine.',
    'Was that funny, or only funny to me?',
    'I should text people first more often.',
    'If I hear another word about {dislike}, I’m moving to a lighthouse.',
    'Did I leave the oven on?',
    '{you} types exactly the way {you} talks.',
    'There was something I meant to ask. It’ll come to me at three in the morning.',
    'I’ve read that twice now. I still like it.',
    'What would I do with a free {weekday}? Something with {like}.',
    'My thumbs are faster than my brain today.',
    'I could murder a biscuit.',
  ],
};

/** For a question to which every answer has been given or thrown away. */
const DODGES: Lines = {
  sour: ['I’d rather not say.', 'Ask somebody else.', 'You’re not getting an answer to that.'],
  any: [
    'Can I get back to you on that?',
    'Let me think about that one.',
    'You’ll get a better answer out of me in person.',
    'That’s one for when we’re both sitting down.',
  ],
};

/** The same for anything else that was said, be it good news or bad. */
const LOST_FOR_WORDS: Lines = {
  sour: ['I have nothing to add.', 'Let’s leave it there.', 'I had a better answer. You’re not getting it.'],
  any: [
    'I keep typing something and deleting it.',
    'Words fail me, and that’s rare.',
    'I’ve started this text four times now.',
    'I’d say more, but my thumbs have given up.',
  ],
};

/** For a Zoi with nothing left to say. Emoji never count as a repeat. */
const SPEECHLESS: Said = { texts: ['🙂'] };

const answerTo = (point: Point, { say }: Speaker): Said | null =>
  say(point.lines ?? point.topic.lines ?? {}, point);

/** Something of the Zoi's own when the talk has come to rest: their news, or a question. */
function keepGoing({ topic }: Point, scene: Scene, { say, chance }: Speaker): Said | null {
  const story = storyOf(scene);
  const { texting } = scene.me;
  const bursting = topic === HELLO && story?.isLive && texting.includes('bursts');
  const lull = topic === HELLO || topic.light;
  if (story?.next && (bursting || (lull && !story.begun && chance(CHANCE.newStory))))
    return say({ any: [story.next] });
  if (!topic.light && !texting.includes('asks-back') && !chance(CHANCE.asking)) return null;
  const unasked = QUESTIONS.filter((question) => !wasAsked(question, scene.said));
  const question = unasked.find(({ back }) => back === topic) ?? unasked[0];
  return question ? say(question.asks) : null;
}

/** Texts beyond the limit join their neighbours, so that nothing the Zoi had to say is cut off. */
function packed(texts: string[], most: number): string[] {
  const spare = Math.max(0, texts.length - most);
  const joined = texts
    .slice(0, spare + 1)
    .reduce((all, text) => `${all}${/\w$/.test(all) ? '.' : ''} ${text}`);
  return [joined, ...texts.slice(spare + 1)];
}

function textsFor(points: Point[], main: Point, scene: Scene, speaker: Speaker): Said {
  const answers = points.flatMap((point) => answerTo(point, speaker) ?? []);
  const dodges = main.sentence.asks ? DODGES : LOST_FOR_WORDS;
  const answer = answers.at(-1) ?? speaker.say(dodges) ?? speaker.say(REMARK.lines ?? {}) ?? SPEECHLESS;
  const texts = [...answers.slice(0, -1), answer].flatMap((said) => said.texts);
  const atRest =
    main.topic.opens &&
    !isCold(scene) &&
    texts.join().length <= ROOM_FOR_MORE &&
    !texts.at(-1)?.endsWith('?');
  const more = atRest ? keepGoing(main, scene, speaker) : null;
  const promise = answers.find((said) => said.do)?.do;
  return { texts: [...texts, ...(more?.texts ?? [])], cue: answer.cue, do: promise };
}

/** The same words from turn to turn unless something was said that changes them: a new opinion is for keeps. */
function feelAfter({ topic }: Point, { opinion, cues }: Scene): string {
  if (cues.includes('sour')) return opinion ?? 'Wary of them';
  return topic.feel ?? opinion ?? 'Glad to hear from them';
}

/** Flirting that was turned down must not feed a romance. */
const toneOf = ({ topic: { tone = 'neutral' } }: Point, { cues }: Scene): string =>
  tone === 'flirty' && cues.includes('noRomance') ? 'neutral' : tone;

/** Every field that a reply may have; the request's schema decides which of them are sent. */
export function replyIn(scene: Scene, speaker: Speaker, mostTexts: number) {
  const { chance, pick, say } = speaker;
  const points = hear(scene);
  const main = points.reduce((_, later) => later);
  const { topic, sentence } = main;
  const said = textsFor(points, main, scene, speaker);
  const offended = topic.tone === 'hostile';
  const smiling = !offended && !isCold(scene) && !UNSMILING.includes(said.cue ?? '');
  const texts = packed([...(offended ? [] : grievanceIn(scene, speaker)), ...said.texts], mostTexts);
  const usesEmoji = scene.me.texting.some((habit) => habit === 'some-emoji' || habit === 'lots-of-emoji');
  if (smiling && usesEmoji && topic.emoji)
    texts[0] = `${texts[0]?.replace(FULL_STOP, '')} ${pick(topic.emoji)}`;
  const shows = (share: number) => offended || (smiling && chance(share));
  return {
    status: 'reply',
    texts,
    thought: say(topic.thoughts ?? PASSING_THOUGHTS)?.texts[0],
    feel: feelAfter(main, scene),
    do: said.do,
    bond: topic.bond && shows(CHANCE.bond) ? { Friendship: topic.bond } : undefined,
    block: topic.blocks,
    tone: toneOf(main, scene),
    react: shows(CHANCE.tapback) ? topic.react : undefined,
    reply_to: sentence.n !== scene.sentences.at(-1)?.n ? sentence.n : undefined,
  };
}
