/*
 * Boils a scene down to what lines are chosen and filled by. `cuesOf` tests the two people, their
 * tie, the last text and certain phrases of the prompt, and returns the names of the cues that
 * hold, in order of weight. `isCold` and `voicesOf` work from that list, so they need a scene that
 * already has its cues. `slotsOf` supplies the words for the gaps in a line.
 */
import type { Mood } from '../../world/person';
import { PLACES } from '../../world/places';
import { isPupil } from '../../world/routine';
import { isFamily, PARTNERS } from '../../world/ties';
import type { Scene } from './scene';
import { type Slots, VOICES, type Voice } from './topic';
import { isInsult } from './topics/feelings';
import { asMine, GREETING, plainOf } from './words';

const SOUR_UP_TO = -10;
const CLOSE_FROM = 55;

const MOOD_CUES: Partial<Record<Mood, string>> = {
  Sad: 'down',
  Tired: 'tired',
  Tense: 'cross',
  Annoyed: 'cross',
  Bored: 'bored',
};

/** What the Zoi calls somebody who is this to them. */
const CALLED: Record<string, string> = { Mother: 'Mum', Father: 'Dad', Grandmother: 'Gran' };

export const nameFor = ({ tie, themName }: Scene): string => CALLED[tie.label] ?? themName;

/**
 * Home is whatever place is not among the named ones, so it needs no entry in `PLACES`.
 */
const isHome = ({ place }: Pick<Scene, 'place'>): boolean =>
  !Object.values(PLACES).some(({ name }) => name === place);

/** What holds in the scene, the weightiest first. */
export function cuesOf(scene: Omit<Scene, 'cues'>): string[] {
  const { me, them, tie, prompt, friendship, doing, hour } = scene;
  const last = scene.before.at(-1) ?? '';
  const young = isPupil(me) || prompt.includes('You are under eighteen');
  const minor = young || Boolean(them && isPupil(them)) || prompt.includes('under eighteen');
  const closeness = /^Closeness to .+?: (\w+)/m.exec(prompt)?.[1];
  // If either of the two is a minor, `partner` stays false, whatever the tie or the closeness
  // says.
  const partner = !minor && (PARTNERS.includes(tie.label) || closeness === 'romance');
  const kin = isFamily(tie) && !PARTNERS.includes(tie.label);
  const sour = friendship <= SOUR_UP_TO;
  const hurt = isInsult(last) || /^hurt/i.test(scene.opinion ?? '');
  // Romance is open only if the prompt holds this very sentence, and a friendship of -10 or an
  // insult in the last text closes it even then.
  const closed = sour || hurt || !prompt.includes('Neither of you has a partner.');
  const holding: Record<string, boolean> = {
    sour,
    youngKin: young && kin,
    youngStranger: young && !kin && !(them && isPupil(them)),
    kin,
    minor,
    young,
    partner,
    stranger: closeness === 'stranger',
    noRomance: closed && !partner,
    hurt,
    close: friendship >= CLOSE_FROM,
    housemate: me.household > 0 && me.household === them?.household,
    greeted: last !== '' && plainOf(last).replace(GREETING, '') === '',
    // Only at first is it news that the voice has a phone.
    player: !them && closeness === 'stranger',
    [MOOD_CUES[me.mood] ?? 'content']: true,
    busy: scene.busy,
    asleep: doing === 'sleeping',
    jailed: doing === 'serving a sentence',
    home: isHome(scene),
    jobless: !me.job,
    wet: /weather outside: (?:rain|snow)/i.test(prompt),
    daytime: hour >= 8 && hour < 19,
  };
  // The keys come out in the order in which they are written above, so moving a field there
  // changes its rank. A pupil in the family gets `youngKin` before `kin`, `minor` and `young`.
  return Object.keys(holding).filter((cue) => holding[cue]);
}

export const isCold = ({ cues }: Scene): boolean => cues.includes('sour') || cues.includes('hurt');

export function voicesOf(scene: Scene): Voice[] {
  const { texting } = scene.me;
  // Coldness outranks the Zoi's own style of texting. An empty list at the end means that the
  // style names no voice.
  if (isCold(scene)) return ['dry'];
  const stated = VOICES.filter((voice) => texting.includes(voice));
  if (stated.length > 0) return stated;
  if (texting.includes('exclaims')) return ['warm', 'teasing'];
  return texting.includes('no-emoji') ? ['dry'] : [];
}

function placeWords(scene: Scene): string {
  if (isHome(scene)) return 'at home';
  if (scene.place === PLACES.school.name) return 'at school';
  return `at the ${scene.place.split(' ').at(-1)?.toLowerCase()}`;
}

/** What any line may mention. `pick` draws one of the Zoi's likes or dislikes. */
export function slotsOf(scene: Scene, pick: (list: string[]) => string): Slots {
  const { me, hour, minute, weekday } = scene;
  const likes = me.likes.map(asMine);
  // The daypart goes by blocks of six hours: 3 gives evening, 9 morning, 15 afternoon and 21
  // evening. In `likes` only the last comma becomes "and", as in "a, b and c".
  return {
    me: me.first,
    you: nameFor(scene),
    doing: scene.doing === 'sleeping' ? 'trying to sleep' : asMine(scene.doing),
    where: placeWords(scene),
    job: me.job?.name.toLowerCase(),
    work: me.job && asMine(me.job.doing),
    pastime: asMine(me.pastime[1]),
    like: pick(likes),
    likes: likes.join(', ').replace(/, (?!.*, )/, ' and '),
    dislike: pick(me.dislikes.map(asMine)),
    daypart: ['evening', 'morning', 'afternoon', 'evening'][Math.floor(hour / 6)],
    time: `${hour}:${String(minute).padStart(2, '0')}`,
    weekday,
  };
}
