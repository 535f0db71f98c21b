/*
 * Turns “come to the pier” or “go home” into a deed and a reply. errandIn reads the goal from the
 * sentence, and the topics then try it in order: first the reasons to stay, then the promise to
 * go. The last entry has no deed and serves only when the scene has no `them`.
 */
import { pattern } from '../../../../src/chatkit/pattern';
import { PLACES, type PlaceKey } from '../../../world/places';
import { A_PLACE } from '../invitations';
import type { Heard, Lines, Sentence, Topic } from '../topic';

const ASKING =
  /(?:(?:please|now|just|(?:can|could|will|would) you|(?:do you )?want to|you (?:should|have to)) )*/;
/**
 * The groups here and in ASKING must stay non-capturing, since errandIn takes its captures by
 * position.
 */
const GOING = /(?:(?:come|go|get|head|walk|run)(?: (?:over|down|back|with me))?|(?:meet|join) me)/;
/** Without a day or an hour, so it is meant for now. */
const ERRAND = pattern()`^${ASKING}${GOING} (?:(home)|(?:(?:to|at|in) )?${A_PLACE})(?: please| now| right now| then| with me)*$`;

/**
 * The first capture is “home” and the second the place key within A_PLACE. “Please go home” gives
 * the goal “home”, while a place gives its display name from PLACES. A sentence that does not
 * match yields an empty list, so both are undefined and the result is null.
 */
function errandIn({ plain }: Sentence): Heard | null {
  const [, home, place] = ERRAND.exec(plain) ?? [];
  if (home) return { do: 'go home', slots: { goal: home } };
  return place ? { do: `go to the ${place}`, slots: { goal: PLACES[place as PlaceKey].name } } : null;
}

/** Whoever has one of these to say stays where they are. */
const REFUSALS: Lines = {
  sour: ['For you? No.', 'I’m comfortable where I am, thank you.', 'Go by yourself.'],
  youngStranger: [
    'I’m not allowed. | Also, I don’t really know you.',
    'No thanks. My mum would want a full report.',
  ],
  busy: [
    'Can’t, I’m {doing}. | Ask me again after five?',
    'I’m stuck {where} till five. You go ahead.',
    'Not while I’m {doing}. They do notice.',
  ],
  asleep: ['I’m in bed. The only place I’m going is back to sleep.', 'Now? It’s {time}. No.'],
  jailed: ['I’d love to. | There’s a door in the way.', 'They’re quite firm here about people leaving.'],
  there: ['I’m here already!', 'Look at that, I’m {where} as we speak.'],
};

/**
 * {goal} may be a place name or the bare word “home”, so each line has to read well with either.
 */
const PROMISES: Lines = {
  player: [
    '{goal}? All right, off I go.',
    'On my way. | Was that my idea or yours?',
    'Fine, I could do with the walk.',
    'Going, going. You’re bossy today.',
    'I’d just got comfortable. | Leaving now.',
    '{goal} it is. Watch me go.',
  ],
  youngKin: ['Ok ok, I’m coming.', '{goal}? Fine. Is there food?', 'Putting my shoes on. Stop texting.'],
  warm: ['{goal} it is, I’m on my way!', 'Ooh, yes. Two minutes, I’m putting my shoes on!'],
  dry: ['{goal}. Leaving now.', 'Fine. I was only enjoying myself.'],
  teasing: ['{goal}? This had better be good. | On my way.'],
  formal: ['I shall be at {goal} directly.', 'Certainly. I am putting on my coat.'],
  slang: ['{goal}? Omw.', 'Bet. Leaving now.'],
  any: [
    '{goal} it is, on my way!',
    'I’m putting my shoes on. See you in a minute!',
    'Leaving now. Don’t go anywhere!',
  ],
};

/** "Come to the pier", and for one's own Zoi "Go to the park". */
export const ERRANDS: Topic[] = [
  {
    // The keys of REFUSALS double as conditions: adding one makes everybody with that cue stay
    // put. Being there already is checked first, by place name or, as “home” is no such name, by
    // the home cue. This entry must stay above PROMISES, whose test accepts the same sentences
    // without asking about cues.
    hears(sentence, { cues, place }) {
      const goal = errandIn(sentence)?.slots?.goal;
      const isThere = goal === place || (goal === 'home' && cues.includes('home'));
      return goal !== undefined && (isThere ? { cue: 'there' } : cues.some((cue) => cue in REFUSALS));
    },
    lines: REFUSALS,
  },
  { hears: errandIn, react: 'like', lines: PROMISES },
  {
    // Somebody else can still be invited there.
    hears: (sentence, { them }) => !them && errandIn(sentence) !== null,
    lines: { any: ['Not now. My feet have gone on strike.', 'Maybe later. I’m comfortable here.'] },
  },
];
