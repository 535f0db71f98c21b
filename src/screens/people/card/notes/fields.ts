import type { ProfileText } from '../../../../core/brain/memory';
import type { RowLook } from '../../rows/controls';

type Field = RowLook & { label: string; part: string };

const field = (part: string, label: string, hint: string, max = 1000): Field => ({ part, label, hint, max });

/** The plain texts of a person's profile record, each with the card that holds its row. */
export const TEXTS: Record<ProfileText, Field> = {
  looks: field(
    'pf-looks-card',
    'More about how they look',
    'e.g. tall, broad shoulders, freckles on the arms',
  ),
  personality: field('pf-pers-card', 'Add to their personality', 'e.g. texts in lowercase, protective'),
  facts: field('pf-back-card', 'Facts and backstory', 'e.g. grew up by the sea, afraid of dogs', 2000),
  samples: field('pf-sample-card', 'Lines they would send', 'e.g. omg stop. fine, one more', 800),
  secrets: field('pf-secret-card', 'Only they know', 'e.g. never finished school'),
};

/** The ready-made sections, by id. The label is also the title that is stored. */
export const PRESETS: Record<string, Field> = {
  fears: field('pf-extra-card', 'Fears', 'e.g. deep water, being forgotten'),
  hobbies: field('pf-extra-card', 'Hobbies', 'e.g. pottery, long walks at night'),
  people: field('pf-extra-card', 'People who matter', 'e.g. a sister overseas, an old rival'),
  home: field('pf-extra-card', 'Home and past', 'e.g. a small town, a rough move at twelve'),
  speech: field('pf-extra-card', 'How they talk', 'e.g. dry humour, trails off when nervous'),
};

export const NICKNAME: RowLook = {
  label: 'Nickname',
  hint: 'How you have them saved',
  max: 40,
  single: true,
};

/** `about` is "you" on the player's own card. */
export const theirNoteHint = (about = 'them'): string => `How they feel about ${about}, in their own words`;
export const yourNoteHint = (about = 'them'): string =>
  `e.g. secretly jealous of ${about}, owes ${about} money, trusts ${about} with anything`;

export const THEIR_NOTE: RowLook = { hint: theirNoteHint(), max: 400 };
export const YOUR_NOTE: RowLook = { hint: yourNoteHint(), max: 1000 };
