import { pattern } from '../../../../src/chatkit/pattern';
import { A_PLACE, PLACES, type PlaceKey } from '../../../world/places';
import { cuesOf } from '../cues';
import type { Scene } from '../scene';
import type { Lines, Topic } from '../topic';

type Goal = PlaceKey | 'home';

/** The prompt names what can be done. What it leaves out is switched off. */
export const mayDo = ({ prompt }: Scene, deed: string): boolean => prompt.includes(`"${deed}"`);

const ASKING =
  /(?:(?:ok|now|just|quick|please|can you|could you|will you|would you|(?:do you )?want to|would you like to|you (?:should|have to|need to)|i (?:want|need) you to|why dont you) )*/;
const GOING =
  /(?:(?:come|go|get|head|walk|run|hurry)(?: (?:on|over|down|up|out|along|back|straight|here|with me))*|(?:meet|join|find) me)/;
const AT_ONCE =
  /(?: (?:please|now|right now|right away|quick(?:ly)?|asap|then|with me|for (?:a|an|some) \w+))*/;

/** Without a day or an hour, so it is meant for now. */
const TO_A_PLACE = pattern()`^${ASKING}${GOING} (?:(?:to|at|by|in) )?${A_PLACE}${AT_ONCE}$`;
const HOME = pattern()`^${ASKING}${GOING} home${AT_ONCE}$`;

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
  warm: ['{goal}? I’m on my way!', 'Ooh, yes. Two minutes, I’m putting my shoes on!'],
  dry: ['{goal}. Leaving now.', 'Fine. I was only enjoying myself.'],
  teasing: ['{goal}? This had better be good. | On my way.'],
  formal: ['{goal}? I shall be there directly.', 'Certainly. I am putting on my coat.'],
  slang: ['{goal}? Omw.', 'Bet. Leaving now.'],
  any: [
    '{goal}? On my way!',
    'I’m putting my shoes on. See you in a minute!',
    'Leaving now. Don’t go anywhere!',
  ],
};

function whyNot(scene: Scene, at: Goal): string | undefined {
  const cues = cuesOf(scene);
  const reasons: Record<string, boolean> = {
    asleep: scene.doing === 'sleeping',
    jailed: scene.doing === 'serving a sentence',
    there: at === 'home' ? cues.includes('home') : scene.place === PLACES[at].name,
  };
  return [...cues, ...Object.keys(reasons).filter((cue) => reasons[cue])].find((cue) => REFUSALS[cue]);
}

/** "Come to the pier", and for one's own Zoi "Go to the park". */
export const ERRAND: Topic = {
  hears({ plain }, scene) {
    const at = HOME.test(plain) ? 'home' : (TO_A_PLACE.exec(plain)?.[1] as Goal | undefined);
    if (!at) return null;
    const [deed, goal] = at === 'home' ? ['go home', at] : [`go to the ${at}`, PLACES[at].name];
    if (!mayDo(scene, deed)) return null;
    const cue = whyNot(scene, at);
    return cue ? { cue } : { lines: PROMISES, do: deed, slots: { goal } };
  },
  react: 'like',
  lines: REFUSALS,
};
