import { tieBetween } from '../../../world/world';
import { cuesOf } from '../cues';
import type { Scene } from '../scene';
import type { Lines, Topic } from '../topic';
import { plainOf } from '../words';
import { mayDo } from './errands';

const LEAVES =
  /\b(?:(?:we (?:should|need to|have to)|lets|want to|im) (?:break(?:ing)? up|split up|separate|get(?:ting)? (?:a divorce|divorced))(?! with (?!you))|(?:want|need) a divorce|divorce me|im leaving you|its over between us)\b/;
const INSISTS =
  /^(?:no |yes )?(?:im (?:serious|sure|leaving)|i (?:really )?mean it|its over|ive made up my mind)$/;
const PROPOSES =
  /\b(?:marry me|be my (?:wife|husband)|(?:lets|shall we|should we|we should|want to) get married)\b/;
const ASKS_OUT = /\b(?:be my (?:girlfriend|boyfriend|partner)|(?:go out with|date) me|be a couple)\b/;
const FIGHTS =
  /\b(?:fight me|(?:(?<!dont )want to|lets|ill) fight(?! for| about)|(?:take|settle) this outside|square up)\b/;

const CLOSED_TO_ROMANCE = ['kin', 'minor', 'noRomance', 'sour', 'hurt', 'player'];
const DATES_FROM = 40;
const ANGRY = ['sour', 'hurt', 'cross'];
const NEVER_FIGHT = ['minor', 'kin', 'partner'];

const LETTING_GO: Lines = {
  any: [
    'You really mean it. | All right. I won’t beg.',
    'Then that’s that. | It was good, you know. Most of it.',
    'All right. It’s over. | I’m keeping the good saucepan.',
  ],
};

const FIGHTING_BACK: Lines = {
  any: ['Fine. Outside, now.', 'You asked for it. | Take your glasses off.', 'Gladly. Bring a plaster.'],
};

const saidBefore = ({ before }: Scene): boolean =>
  before.slice(-2).some((text) => LEAVES.test(plainOf(text)));

const isSpouse = ({ world, me, them }: Scene): boolean =>
  tieBetween(world, me.id, them?.id ?? 0).label === 'Spouse';

/** What changes how two people stand for good. Who says yes to it here also says so in "do". */
export const CROSSROADS: Topic[] = [
  {
    hears({ plain }, scene) {
      const again = saidBefore(scene);
      if (!LEAVES.test(plain) && !(again && INSISTS.test(plain))) return null;
      if (!cuesOf(scene).includes('partner')) return null;
      return again && mayDo(scene, 'break up') ? { lines: LETTING_GO, do: 'break up' } : true;
    },
    tone: 'cold',
    feel: 'Hurt that they want to leave',
    lines: {
      warm: ['What? No. Where is this coming from? | Please, talk to me tonight.'],
      dry: ['I’ve read that three times. It keeps saying the same. | Talk to me tonight.'],
      formal: ['I did not see that coming. May we speak about it in person?'],
      any: [
        'Not in a text. | If you mean it, say it to my face.',
        'Where is this coming from? Can we talk about it tonight?',
        'Tell me what’s wrong first. We’ve mended worse.',
        'No. I’m not letting go of us that easily.',
      ],
    },
    thoughts: {
      any: ['How long has {you} been thinking about this?', 'Breathe. It’s only a text. It’s only a text.'],
    },
  },
  {
    hears: LEAVES,
    lines: {
      kin: [
        'You can’t break up with family. I’ve looked into it.',
        'I think that was meant for somebody else. | Are you all right?',
      ],
      minor: ['I think that was meant for somebody else.'],
      player: ['You can’t leave me. You live in my phone.', 'From what? You’re the voice in my head.'],
      any: ['We’d have to be together first.', 'From what? | I think that was meant for somebody else.'],
    },
  },
  {
    hears({ plain }, scene) {
      if (!PROPOSES.test(plain) || !cuesOf(scene).includes('partner')) return null;
      if (isSpouse(scene)) return { cue: 'married' };
      return mayDo(scene, 'get married') ? { cue: 'yes', do: 'get married' } : true;
    },
    tone: 'flirty',
    react: 'love',
    emoji: ['💍', '❤️'],
    lines: {
      married: [
        'We did that already. There was cake.',
        'I said yes the first time. It still stands.',
        'Again? I’d do it again. | Same guests, better band.',
      ],
      yes: [
        'Yes. | YES. Town hall, now, before one of us wakes up!',
        'I thought you’d never ask. Yes!',
        'Yes! | I’m telling everybody.',
      ],
      any: ['Ask me again in person. On one knee, please.', 'One day, yes. Just not by text.'],
    },
    thoughts: { any: ['I’ll remember this text for ever.'] },
  },
  {
    hears({ plain }, scene) {
      if (!ASKS_OUT.test(plain) || scene.friendship < DATES_FROM || !mayDo(scene, 'start dating'))
        return null;
      const isOpen = !cuesOf(scene).some((cue) => cue === 'partner' || CLOSED_TO_ROMANCE.includes(cue));
      return isOpen && { do: 'start dating' };
    },
    tone: 'flirty',
    react: 'love',
    emoji: ['🥰'],
    lines: {
      any: [
        'I’ve been hoping you’d ask. Yes!',
        'Yes. | I’m smiling at my phone like an idiot.',
        'Took you long enough. Yes, please.',
      ],
    },
    thoughts: { any: ['Don’t type anything silly now.'] },
  },
  {
    hears({ plain }, scene) {
      if (!FIGHTS.test(plain)) return null;
      const cues = cuesOf(scene);
      const accepts =
        ANGRY.some((cue) => cues.includes(cue)) && !NEVER_FIGHT.some((cue) => cues.includes(cue));
      return accepts && mayDo(scene, 'fight') ? { lines: FIGHTING_BACK, do: 'fight' } : true;
    },
    lines: {
      sour: ['I have nothing to prove to you.', 'No. Go for a walk.'],
      minor: ['No! We’d both get grounded.', 'Only at video games.'],
      any: [
        'I bruise like a peach. Can we settle it with biscuits?',
        'Let’s not. One of us would cry, and it would be me.',
        'I’ll allow a pillow fight. Nothing above the neck.',
      ],
    },
  },
];
