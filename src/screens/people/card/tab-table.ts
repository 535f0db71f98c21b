/** The player's card, the played Zoi's, or another Zoi's. */
export type CardKind = 'you' | 'own' | 'zoi';

/**
 * `parts` names elements that are already on the page, so their order here does not decide the
 * order on screen.
 */
export interface Tab {
  id: string;
  title: string;
  /** By element id. They show in the order of the page. */
  parts: readonly string[];
}

const tab = (id: string, title: string, ...parts: string[]): Tab => ({ id, title, parts });

export const FIRST_TAB = 'overview';

const FACTS = ['pf-about-card', 'pf-family-card', 'pf-looks-card'];
const BACKSTORY = ['pf-back-card', 'pf-extra-card', 'pf-sample-card', 'pf-secret-card', 'pf-custom-card'];
/**
 * Used for other Zois and for the player, but not on the played Zoi's own card, as these are notes
 * by that Zoi and about someone else.
 */
const NOTES = ['pf-notes', 'pf-notes-note'];

const MIND = tab('mind', 'Personality', 'pf-pers-card', 'pf-quirks-card', 'pf-likes-card', 'pf-skills-card');
const NOW = tab('now', 'Now', 'pf-doing-card', 'pf-now-card', 'pf-lately-card');
/**
 * Kept out of the table because it depends on more than the kind of card; `PF_ALL` therefore has
 * to add it by hand.
 */
const KNOWS = tab('knows', 'Knows', 'pf-knows-card');

/**
 * The same part may sit under different tabs: 'pf-looks-card' is in the overview for a Zoi but has
 * its own tab for the player.
 */
const PF_TABS: Record<CardKind, readonly Tab[]> = {
  zoi: [
    tab(FIRST_TAB, 'Overview', 'pf-stand-card', ...FACTS, 'pf-plans-card'),
    MIND,
    NOW,
    tab('notes', 'Notes', ...BACKSTORY, ...NOTES),
  ],
  own: [
    tab(FIRST_TAB, 'Overview', ...FACTS, 'pf-voice-card'),
    MIND,
    NOW,
    tab('story', 'Backstory', ...BACKSTORY),
  ],
  you: [
    tab(FIRST_TAB, 'Overview', 'pf-bond-card', 'pf-bond-note', ...NOTES),
    tab('about', 'About you', 'pf-you-card', 'you-status'),
    tab('looks', 'Looks', 'pf-looks-card'),
  ],
};

/**
 * The extra tab goes last and into a new array, so the shared table stays as it is: another Zoi
 * has four tabs, or five with it. The player's card stays at three either way.
 */
export const pfTabsFor = (kind: CardKind, withKnows: boolean): readonly Tab[] =>
  withKnows && kind !== 'you' ? [...PF_TABS[kind], KNOWS] : PF_TABS[kind];

/** Every part that the tabs show or collapse. */
export const PF_ALL = [...new Set([...Object.values(PF_TABS).flat(), KNOWS].flatMap(({ parts }) => parts))];
