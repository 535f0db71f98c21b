/*
 * Decides which of the other's sentences get an answer, and on what topic. `hear` strips the
 * hello, and `pointOf` takes each sentence down `TOPICS` until one hears it. The points then
 * shrink to an insult alone, to the last two weighty ones, or else to the weightiest of the light
 * ones, with a hello in front where there is room.
 */
import type { Scene } from './scene';
import type { Heard, Sentence, Topic } from './topic';
import { ANYTHING_ELSE } from './topics/anything-else';
import { BANTER } from './topics/banter';
import { CROSSROADS } from './topics/crossroads';
import { ERRANDS } from './topics/errands';
import { CRUELTY, GOOD_WORD } from './topics/fallings-out';
import { FEELINGS, INSULT, RIBBING, THANKS } from './topics/feelings';
import { ANSWER, HANDED_BACK } from './topics/own-questions';
import { PERSON } from './topics/people';
import { DATE, PLANS } from './topics/plans';
import { SECRET } from './topics/secrets';
import { HELLO, SMALL_TALK, THEIR_DOING } from './topics/small-talk';
import { STORY } from './topics/stories';
import { TASTES } from './topics/tastes';
import { YOU_AND_ME } from './topics/you-and-me';
import { GREETING, sentenceOf, withoutHello } from './words';

/** A sentence is about the first topic that hears it. */
const TOPICS: Topic[] = [
  CRUELTY,
  INSULT,
  ...CROSSROADS,
  GOOD_WORD,
  RIBBING,
  ...YOU_AND_ME,
  DATE,
  ...FEELINGS,
  SECRET,
  HANDED_BACK,
  STORY,
  ...ERRANDS,
  ...PLANS,
  ...BANTER,
  ...SMALL_TALK,
  PERSON,
  ...TASTES,
  THEIR_DOING,
  THANKS,
  ANSWER,
  ...ANYTHING_ELSE,
];

const POINTS_ANSWERED = 2;

/** Something the other said that gets an answer. */
export interface Point extends Heard {
  topic: Topic;
  sentence: Sentence;
}

/** The prompt names what can be done. Nobody promises what it leaves out. */
const canDo = ({ prompt }: Scene, deed?: string): boolean => !deed || prompt.includes(`"${deed}"`);

function pointOf(sentence: Sentence, scene: Scene): Point[] {
  for (const topic of TOPICS) {
    const { hears } = topic;
    // A topic's pattern must not have the `g` flag: `test` would then start from where its last
    // match ended and could miss a sentence.
    const found = hears instanceof RegExp ? hears.test(sentence.plain) : hears(sentence, scene);
    const heard: Heard = found === true ? {} : found || {};
    // If the prompt does not offer the deed, the search goes on, and a later topic may still take
    // the sentence.
    if (found && canDo(scene, heard.do)) return [{ ...heard, topic, sentence }];
  }
  return [];
}

/**
 * A question of 10 characters counts 110 and so beats a statement of 60.
 */
const weightOf = ({ sentence }: Point): number => sentence.plain.length + (sentence.asks ? 100 : 0);

/** What the reply answers, in the order it was said. */
export function hear(scene: Scene): Point[] {
  const [first = sentenceOf('')] = scene.sentences;
  const hello: Point = { topic: HELLO, sentence: first };
  const greets = GREETING.test(first.plain);
  const sentences = scene.sentences.map(({ written, n }) =>
    sentenceOf(withoutHello(written, scene.me.first), n),
  );
  // After a greeting, a sentence that was only a hello has no `plain` left and drops out. Of
  // several points on one topic the first stays.
  const points = sentences
    .filter(({ plain, written }) => (greets ? plain : written))
    .flatMap((sentence) => pointOf(sentence, scene))
    .filter((point, at, all) => all.findIndex(({ topic }) => topic === point.topic) === at);

  // Cruelty goes before an insult even when it was said later, and whatever else was said gets no
  // answer.
  const insult =
    points.find(({ topic }) => topic === CRUELTY) ?? points.find(({ topic }) => topic === INSULT);
  if (insult) return [insult];
  const weighty = points.filter(({ topic }) => !topic.light).slice(-POINTS_ANSWERED);
  const answered =
    weighty.length > 0 ? weighty : points.sort((a, b) => weightOf(b) - weightOf(a)).slice(0, 1);
  // Only small talk leaves room for a hello back.
  return answered.length === 0 || (greets && answered.every(({ topic }) => topic.opens))
    ? [hello, ...answered]
    : answered;
}
