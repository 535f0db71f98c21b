/*
 * Recognises talk about somebody else in town and decides how the Zoi speaks of them. PERSON first
 * has personIn settle who is meant, by first name, by a family word or by a closing "him" or
 * "her". It then fills the slots from that person's current activity, traits and likes, and cueFor
 * weighs the wording against both speakers' ties to choose a group of lines.
 */
import { literal, wholeWords } from '../../../../src/chatkit/pattern';
import { activityOf } from '../../../world/routine';
import { isFamily } from '../../../world/ties';
import { acquaintances, everyone, tieBetween, type Zoi } from '../../../world/world';
import type { Scene } from '../scene';
import type { Sentence, Topic } from '../topic';
import { sentenceOf } from '../words';
import { isConsoling } from './feelings';

const DEAR_FROM = 50;

/** The game's labels, and what people say. */
const RELATIVES: Record<string, string> = {
  Mother: 'mum|mom|mother',
  Father: 'dad|father',
  Spouse: 'husband|wife',
  Brother: 'brother',
  Sister: 'sister',
  Son: 'son',
  Daughter: 'daughter',
  Dating: 'boyfriend|girlfriend',
};

/**
 * Looks through the acquaintances of one Zoi for a tie whose label has a family word right after
 * the given opening. Labels that RELATIVES lacks are passed over, and with two brothers the first
 * one listed is taken.
 */
function relativeIn(plain: string, whose: string, of: Zoi | undefined, { world }: Scene): Zoi | undefined {
  return acquaintances(world, of?.id ?? 0).find(({ tie }) => {
    const words = RELATIVES[tie.label];
    return words && new RegExp(`\\b${whose} (?:${words})\\b`).test(plain);
  })?.zoi;
}

function personIn({ plain }: Sentence, scene: Scene): Zoi | undefined {
  const { world, me, them, before } = scene;
  // "Do you like her?" is about whom the last text named.
  const last = /\b(?:him|her)$/.test(plain) && before.at(-1);
  // Emptying the earlier texts ends the recursion after one step. If the last text names nobody,
  // the result is undefined and the current text is not searched.
  if (last) return personIn(sentenceOf(last), { ...scene, before: [] });
  const others = everyone(world).filter(({ id }) => id !== me.id && id !== them?.id);
  // What a parent calls "dad" is the child's.
  const yours = ['Mother', 'Father'].includes(scene.tie.label) ? '(?:your|is|hows|wheres|seen)' : 'your';
  // A first name beats a family word, and the optional s lets "annas" stand for "anna's". "Your"
  // is looked up among the Zoi's own ties and "my" among the other's.
  const found =
    others.find(({ first }) => wholeWords(`${literal(first)}s?`).test(plain)) ??
    relativeIn(plain, them ? yours : 'y?our', me, scene) ??
    relativeIn(plain, '(?:my|our|is|hows|wheres|miss|seen)', them, scene);
  // A relative is found without the exclusion above, so this second lookup drops one who turns out
  // to be a party to the chat.
  return others.find(({ id }) => id === found?.id);
}

/**
 * The first check that holds decides, so their order is the ranking. Death comes before
 * everything, and a statement becomes gossip before any tie is looked at. The checks below that
 * one therefore see only questions.
 */
function cueFor(who: Zoi, { plain, asks }: Sentence, { world, me, them }: Scene): string {
  const tie = tieBetween(world, me.id, who.id);
  const isTheirs = isFamily(tieBetween(world, them?.id ?? 0, who.id));
  const relative = isFamily(tie) ? 'ours' : 'theirs';
  if (who.dead) return 'gone';
  if (/\bsays? (?:hi|hey|hello)\b/.test(plain)) return 'greeting';
  if (!asks || /^did you (?:hear|know)\b/.test(plain)) return 'gossip';
  if (/\b(?:where|wheres|see|seen)\b/.test(plain)) return 'sought';
  if (tie.values.Friendship < 0) return 'disliked';
  // The lookahead lets "is anna ok" fall through to the checks on the tie, while "is anna coming"
  // stops here. The Zoi answers as a relative only if the person is family of the other; for the
  // rest they decline to guess.
  if (/^(?:is|was|(?:what )?did|does|has|will|why)\b(?!.*\b(?:ok|okay|well)$)/.test(plain))
    return isTheirs ? relative : 'guessed';
  if (tie.label === 'Crush') return 'crush';
  if (tie.label === '...') return isTheirs ? 'theirs' : 'unknown';
  if (/\b(?:how is|hows|doing|up to)\b/.test(plain)) return 'askedAfter';
  // Family is dear at any friendship that is not negative. For others 50 is enough and 49 gives
  // "known".
  return isFamily(tie) || tie.values.Friendship >= DEAR_FROM ? 'dear' : 'known';
}

/** Somebody else in town. */
export const PERSON: Topic = {
  hears(sentence, scene) {
    const who = personIn(sentence, scene);
    // While the Zoi is consoling, a mere mention of a name is left alone. A question, or talk of
    // somebody dead, still gets through.
    if (!who || (isConsoling(scene) && !sentence.asks && !who.dead)) return null;
    const { doing, site } = activityOf(scene.world, who);
    const [he, him] = who.gender === 'Male' ? ['he', 'him'] : ['she', 'her'];
    const [trait, passion] = [who.traits[0]?.toLowerCase(), who.likes[0]];
    const slots = { who: who.first, he, him, trait, passion, theirDoing: doing, theirPlace: site.name };
    return { cue: cueFor(who, sentence, scene), slots };
  },
  lines: {
    gone: [
      'I think about {him} all the time. | Anything to do with {passion} and I well up.',
      'I miss {him} too. Nobody was ever so {trait}.',
    ],
    greeting: ['Hello back! Give {him} my love.', 'Say hello from me.'],
    gossip: [
      '{who}? Really? | I want details.',
      'That is so like {who}.',
      'Does {who} know you’re telling me this?',
    ],
    sought: ['At this hour? Try {theirPlace}. {he}’s probably {theirDoing}.', 'My money’s on {theirPlace}.'],
    disliked: ['Must we talk about {who}?', 'The less I hear about {him}, the better my day goes.'],
    guessed: ['With {who}? Anything’s possible.', 'You’d have to ask {him}. I’m staying out of it.'],
    ours: [
      'Last I heard, {he} was {theirDoing}.',
      'I’ll ask {him}. | If I get more than a grunt, you’ll be the first to know.',
      'You know {him}. Your guess is as good as mine.',
    ],
    crush: [
      '{who}? Why, did {he} say something about me?',
      'I have no particular opinion. | {he}’s wonderful.',
    ],
    unknown: ['I only know {who} by sight. Seems {trait}?', 'We’ve barely spoken. What’s {he} like?'],
    theirs: [
      'You know {him} better than I do. | Why, what has {he} done?',
      'Your {who}? Very {trait}, from what I’ve seen.',
    ],
    askedAfter: [
      '{he}’s well! Still going on about {passion}.',
      'Same as ever. Probably {theirDoing} as we speak.',
    ],
    dear: [
      'I’d do anything for {who}. | Even sit through more about {passion}.',
      '{who} is {trait} to the bone, and I wouldn’t change {him}.',
      'I’m biased. I think {he}’s wonderful.',
      '{who}? One of my favourite people, {passion} and all.',
    ],
    known: [
      'I like {who}. Very {trait}. | Just don’t get {him} onto {passion}.',
      'We get on fine. Why, what have you heard?',
    ],
  },
};
