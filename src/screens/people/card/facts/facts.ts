/*
 * Fills the fact rows of a profile card from answers that arrive at different times. Each box is
 * first laid out with all its labels, then rowsOf gives back a function that writes single rows as
 * answers land. The brain's facts and the voice's traits are asked for separately, and the Studied
 * row needs both. Requests go through landed together with their card.
 */
import { capitalised } from '../../../../chatkit/words';
import { $ } from '../../../../core/basics/dom';
import { isZoi } from '../../../../core/basics/text';
import type { ProfileFacts } from '../../../../core/brain/chat';
import type { Likes, Traits } from '../../../../core/brain/voice';
import { door } from '../../../../core/door';
import { services } from '../../../../core/services';
import { clock } from '../../../../core/session';
import { hubDate } from '../../../today/date';
import { kvRows, kvValue } from '../../rows/values';
import { type Card, landed } from '../open-card';
import { listWords, namesOf, pronounWords, schoolOf } from './facts-words';

const ABOUT = ['Age', 'Pronouns', 'Birthday', 'Home', 'Work', 'Studied'] as const;
const LIKES = ['Likes', 'Dislikes', 'Leans toward'] as const;
const SKILLS = ['Best at', 'Working toward'] as const;
const NATURE = ['Nature', 'Characteristics', 'Life goal'] as const;

/** Lays a box out for an answer that is on its way, and gives the function that writes some of its rows. */
function rowsOf<Label extends string>(
  rowsBox: HTMLElement,
  labels: readonly Label[],
  stacked: boolean,
  atFirst: Partial<Record<Label, string>> = {},
) {
  kvRows(
    rowsBox,
    labels.map((label) => [label, atFirst[label]]),
    stacked,
    true,
  );
  return (values: Partial<Record<Label, string>>): void => {
    // A row is written only if its label is among the values, even with undefined; the others keep
    // what they show. { Studied: 'College' } touches only index 5.
    for (const [index, label] of labels.entries())
      if (label in values) kvValue(rowsBox, index, values[label]);
  };
}

const hasTraits = ({ id }: Card): boolean => isZoi(id) && door.has('voice', 'traits');

function onTraits(card: Card, draw: (traits: Traits) => void): void {
  if (hasTraits(card))
    landed(
      card,
      'traits',
      () => door.voice.traits(card.id),
      (traits) => traits && draw(traits),
    );
}

function birthdayOf({ born, birthday }: ProfileFacts): string | undefined {
  // The date is looked up by its distance from today: born on day 130 with today at 128 asks for
  // 2. Without a day number or a season, the birthday text is used.
  const date = typeof born === 'number' && clock.dayNum !== null ? hubDate(born - clock.dayNum) : null;
  return date?.season ? `${date.season} ${date.n}` : birthday;
}

function drawAbout(card: Card): void {
  const job = card.contact?.job_name;
  // The job from the contact shows at once and stays the fallback if the facts name no work.
  const write = rowsOf($('pf-about-rows'), ABOUT, false, { Work: job });
  // Either answer may name a school. A dash is written only when both have answered, so a redraw does not blink.
  const schools: { facts?: string; traits?: string } = hasTraits(card) ? {} : { traits: '' };
  // Remembers each answer in schools. An empty one alone writes nothing, since the other may still
  // name a school; if both name one, the facts win.
  function takeSchool(answer: typeof schools): void {
    const { facts, traits } = Object.assign(schools, answer);
    if (facts || traits || (facts !== undefined && traits !== undefined)) write({ Studied: facts || traits });
  }
  function takeFacts(facts: ProfileFacts | null | undefined): void {
    if (!facts) return;
    write({
      Age: facts.stage,
      Pronouns: pronounWords(facts.pronouns),
      Birthday: birthdayOf(facts),
      Home: facts.home,
      Work: facts.work || job,
    });
    takeSchool({ facts: schoolOf(facts) });
  }
  // The own player card has no Zoi id, so no facts are asked for there.
  if (isZoi(card.id)) landed(card, 'facts', () => services.HalcyraChat?.profileFacts?.(card.id), takeFacts);
  onTraits(card, ({ school }) => takeSchool({ traits: capitalised(school ?? '') }));
}

const likeRows = (likes?: Partial<Likes> | null) => ({
  Likes: listWords(likes?.like),
  Dislikes: listWords(likes?.dislike),
});

function drawLikes(card: Card): void {
  const write = rowsOf($('pf-likes-rows'), LIKES, true);
  // Written only when both lists are there; otherwise the likes from the traits stay.
  const takeFresh = (likes: Likes | null) => likes?.like && likes.dislike && write(likeRows(likes));
  onTraits(card, ({ likes, values }) => {
    // Core and top values are joined into one line, and a missing list counts as empty.
    write({ ...likeRows(likes), 'Leans toward': listWords([values?.core ?? [], values?.top ?? []].flat()) });
    // The brain keeps the traits, and the player may have changed the likes in the game since.
    landed(card, 'likes', () => door.voice.likesNow(card.id), takeFresh);
  });
}

function drawSkills(card: Card): void {
  // Both rows come from the traits alone, so they stay as first laid out when there are none.
  const write = rowsOf($('pf-skills-rows'), SKILLS, true);
  onTraits(card, ({ skills, ambition }) =>
    write({ 'Best at': namesOf(skills), 'Working toward': capitalised(ambition ?? '') }),
  );
}

export function drawProfileFacts(card: Card): void {
  drawAbout(card);
  drawLikes(card);
  drawSkills(card);
}

export function drawWhoTheyAre(card: Card): void {
  const write = rowsOf($('pf-pers-rows'), NATURE, true);
  onTraits(card, ({ nature, chars, life }) => {
    // Nature decides for all three rows: without it, characteristics and life goal are not written
    // either.
    if (nature) write({ Nature: nature.name, Characteristics: namesOf(chars), 'Life goal': life?.name });
  });
}
