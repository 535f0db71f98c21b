/*
 * Answers what each Zoi knows of the town's news and lets the player edit it. Reads go through
 * knownTo, which joins an item with how that Zoi learnt of it and whether they believe it. Edits
 * go through changeNews, which stores the news in the save, calls keep and tells the listeners,
 * even when the item asked for was not there.
 */
import type { Belief, KnownItem } from '../../../src/core/brain/news';
import type { NewsBrain } from '../../../src/core/brain/social';
import { now } from '../../world/world';
import { readout } from '../readout';
import { town } from '../surroundings';
import { capital } from '../words';
import { allNews, changeNews, type NewsItem, newsChanged } from './record';

const BELIEF_WORDS: Record<Belief, string> = {
  yes: 'Believes it',
  doubts: 'Doubts it',
  no: 'Does not believe it',
};

/** Newest first. */
const knownTo = (id: string) =>
  Object.entries(allNews())
    .flatMap(([key, item]) => (item.knownTo[id] ? [{ key, ...item, ...item.knownTo[id] }] : []))
    .sort((a, b) => b.day - a.day);

/**
 * Shapes the items for display. A day later than the present one counts as zero days ago.
 */
const knownBy = (id: string): KnownItem[] =>
  knownTo(id).map(({ key, what, day, people, unlinked, how, believes }) => ({
    key,
    what,
    people,
    unlinked,
    tag: how,
    day: capital(readout.daysAgo(Math.max(0, now(town()).day - day))),
    believes: BELIEF_WORDS[believes],
    believesKey: believes,
    firstHand: how === 'saw it',
  }));

/** False when there is no such item. */
const changeItem = (key: string, change: (item: NewsItem) => unknown): boolean =>
  changeNews(({ [key]: item }) => {
    // The item is changed in place, so what the callback returns is ignored.
    if (item) change(item);
    return item !== undefined;
  });

export const news = {
  knownBy,
  onChange: (hook) => newsChanged.on(hook),

  /** What concerns those they are texting, and whatever the player has told them. */
  knowsFor: (id, about, count) =>
    knownTo(id)
      .filter(
        ({ how, people, unlinked }) =>
          how === 'from you' || about.some((one) => people.includes(one) && !unlinked.includes(one)),
      )
      .slice(0, count)
      .map(({ what, believes }) => (believes === 'yes' ? what : `${what} (${BELIEF_WORDS[believes]}.)`)),

  // Rewrites the item for everyone who knows it, since the text is shared; only belief is held per
  // Zoi.
  editItem: (key, { text }) => changeItem(key, (item) => Object.assign(item, { what: text })),
  setKnowledge: (id, key, { believes }) =>
    changeItem(key, ({ knownTo }) => Object.assign(knownTo[id] ?? {}, { believes })),
  // Only this Zoi forgets; the item stays for the others.
  forget: (id, key) => changeItem(key, ({ knownTo }) => delete knownTo[id]),

  // Each delete gives true, so the filter keeps every key and its length is the number removed.
  // The empty record stays in the save, which is why the opening stories do not come back.
  clearAll: () => changeNews((items) => Object.keys(items).filter((key) => delete items[key]).length),

  setUnlinked: (key, id, unlinked) =>
    changeItem(key, (item) => {
      // Taking the id out first means that unlinking twice still lists it once.
      const others = item.unlinked.filter((other) => other !== id);
      item.unlinked = unlinked ? [...others, id] : others;
    }),

  addKnowledge: (id, { text, people, believes }) =>
    changeNews((items) => {
      // Without as const, how would widen to string and no longer fit the type of Knowing.
      const knownTo = { [id]: { how: 'from you', believes } } as const;
      items[`n${Object.keys(items).length}`] = {
        what: text,
        day: now(town()).day,
        people,
        unlinked: [],
        knownTo,
      };
    }),
} satisfies NewsBrain;
