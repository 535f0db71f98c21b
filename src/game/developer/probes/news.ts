/** Probes of the news record, and of the reactions to it. */
import { textsOf } from '../../../conversations/texts';
import { guarded } from '../../../core/async';
import { call } from '../../../core/command';
import { saveGame } from '../../../core/host-env';
import { services } from '../../../core/services';
import { clock, session } from '../../../core/session';
import { convos } from '../../store/records';
import type { Commands, Id } from '../commands/table';
import {
  type FiledItem,
  filed,
  gossip,
  hub,
  itemsFrom,
  knowerIds,
  knowersWithHow,
  lastRumours,
  newsAct,
  pass,
} from './modules';

/**
 * Reads the news record in the save, plants and removes test items in it, and shows or hurries the
 * reactions waiting on it. Items are read through the shared module helpers; a test item goes in
 * through the news module's own `record`, while removal deletes straight from the saved map and
 * then saves. `newsTest` and `newsTestDrop` belong together, since the first may fix the
 * reactions' dice and the second hands them back. The replay command is apart from this: it runs
 * stored chat texts through the reading module and reports how many it responds to.
 */
const COUNTED_WAYS = ['saw', 'told', 'gossip', 'rumour'];
/**
 * Kinds that `isOutdated` spares however small they are: a `seen:` item of kind `fought` and size
 * 0 stays.
 */
const KEPT_SEEN_KINDS = ['kissed', 'fought', 'argued'];
const ROMANCE = 'known:romance:';

interface TestItem extends Partial<Omit<FiledItem, 'knows'>> {
  /** By Zoi id, how they learned it. */
  knows?: Record<string, string>;
  /** Every roll of the reactions passes, until `newsTestDrop`. */
  sure?: boolean;
}

function tally(words: string[]): Record<string, number> {
  const counts: Record<string, number> = {};
  for (const word of words) counts[word] = (counts[word] ?? 0) + 1;
  return counts;
}

/**
 * A filled `src` wins; an empty or missing one falls back to the key's prefix. A `rumor:` key is
 * reported as `rumour`.
 */
const sourceOf = ({ src, key }: FiledItem): string =>
  src || (key.startsWith('seen:') ? 'seen' : key.startsWith('rumor:') ? 'rumour' : 'other');

/**
 * On day 10, items found on day 9 or 10 are fresh and one from day 8 is not. A missing day on
 * either side turns the difference into NaN, which fails the comparison, so undated items count as
 * not fresh.
 */
const isFresh = ({ found }: FiledItem): boolean =>
  (clock.dayNum ?? Number.NaN) - (found?.day ?? Number.NaN) <= 1;

function step6() {
  const [items, rumours] = [itemsFrom(), lastRumours()];
  const fresh = tally(items.filter(isFresh).map(sourceOf));
  const sources = Object.entries(tally(items.map(sourceOf)));
  // Those who have forgotten an item are left out here, and ways of learning outside
  // `COUNTED_WAYS` are dropped later, so the tally can be smaller than the number of `knows`
  // entries.
  const knowers = items
    .flatMap(({ knows = {} }) => Object.values(knows))
    .filter(({ forgotten }) => !forgotten);
  const decisions = Object.values(newsAct()?.state().decided ?? {});
  return {
    owner: session.ownerId,
    day: clock.dayNum,
    items: items.length,
    bySource: Object.fromEntries(
      sources.map(([source, all]) => [source, { all, fresh: fresh[source] ?? 0 }]),
    ),
    knowers: tally(knowers.map(({ how = '' }) => how).filter((how) => COUNTED_WAYS.includes(how))),
    decided: tally(decisions.map(({ a, status }) => (status ? `${a}:${status}` : a))),
    reactions: hub()?.describe?.() ?? '',
    reactionQueue: (hub()?.queue?.() ?? []).map(({ output, speaker, types, newsKeys = [] }) =>
      [output, speaker, types.join('+'), ...newsKeys.slice(0, 1)].join(':'),
    ),
    gossip: gossip()?.stats() ?? null,
    rumours: rumours && { stamp: rumours.stamp, live: rumours.list?.length ?? 0, cut: rumours.cut },
    luaSeen: null,
  };
}

function newsTest({ key, kind, actor = '', target = '', size, tone, text = '', knows = {}, sure }: TestItem) {
  const news = services.HalcyraNews;
  if (!news?.record) return { error: 'no news' };
  // Set before the item is recorded, so that a roll made during recording already gets 0.
  if (sure) hub()?.setRandom?.(() => 0);
  // An empty way counts as `saw`, and only that way sets the `saw` flag: `{ '7': '' }` becomes Zoi
  // 7 with `how: 'saw', saw: true`, while `told` gives `saw: false`.
  const learnedBy = Object.entries(knows).map(([zoi, way]) => {
    const how = way || 'saw';
    return { zoi, how, from: '', believes: 'yes', saw: how === 'saw' };
  });
  // The `test:` prefix and the `test` source are what `newsTestDrop` finds the item by. Size is
  // checked by type because 0 is a valid size that `||` would turn into 2.
  const id = pass<string>(news, 'record', {
    key: `test:${key || Date.now()}`,
    kind: kind || 'other',
    label: 'test',
    actor,
    target,
    truth: 'true',
    size: typeof size === 'number' ? size : 2,
    tone: tone || 'bad',
    text,
    src: 'test',
    learnedBy,
  });
  const item = filed()?.[id];
  return { id, item: item ? { key: item.key, text: item.text, knows: knowerIds(item) } : null };
}

/** Gives the keys of those that went. */
function dropItems(goes: (item: FiledItem) => boolean): string[] {
  // The filter runs to its end before the first delete, so `isOutdated`, which looks for related
  // items, judges every item against the whole record. Nothing is saved here; the caller must do
  // it.
  const items = filed() ?? {};
  const gone = Object.entries(items).filter(([, item]) => goes(item));
  for (const [id] of gone) delete items[id];
  return gone.map(([, { key }]) => key);
}

function newsTestDrop() {
  if (!filed()) return { gone: [] };
  const gone = dropItems(({ src, key }) => src === 'test' || key.startsWith('test:'));
  const decided = newsAct()?.state().decided ?? {};
  // Decisions are keyed by Zoi id, `|` and item key, so the bar in `|test:` ties the match to the
  // start of the item's key, whichever Zoi decided.
  for (const key of Object.keys(decided)) if (key.includes('|test:')) delete decided[key];
  saveGame();
  guarded('dev', 'clearing the reactions', () => {
    hub()?.setRandom?.(null);
    hub()?.clear?.();
  });
  return { gone };
}

/** What was filed under early rules that would not file it now. */
function isOutdated({ key, kind = '', text = '', size = 0 }: FiledItem, least: number): boolean {
  // A romance is outdated once a marriage with the same ending is known, or a longer romance key
  // exists. The added colon keeps `known:romance:12` from matching itself or `known:romance:123`.
  if (key.startsWith(ROMANCE)) {
    const married = `known:married:${key.slice(ROMANCE.length)}`;
    return itemsFrom().some((other) => other.key === married || other.key.startsWith(`${key}:`));
  }
  if (key.startsWith('read:mem:')) return text.startsWith('Saw ');
  // With `least` 2, a `talked` item of size 1 is small, but another kind is small only at size 0.
  // A missing size counts as 0.
  const small = size < least && (kind === 'talked' || size === 0);
  return key.startsWith('seen:') && small && !KEPT_SEEN_KINDS.includes(kind);
}

async function seenTags() {
  const zoi = await call('entity.reflect', { entity_id: Number(session.ownerId) });
  // Tags may come under either spelling of the field names; one with neither becomes an empty
  // string, which no prefix matches.
  const tags = (zoi?.entityTags ?? zoi?.EntityTags ?? []).map((tag) => tag.value ?? tag.Value ?? '');
  const starting = (prefix: string) => tags.filter((tag) => tag.startsWith(prefix));
  return { stat: starting('nimbla.seenstat|'), seen: starting('nimbla.seen|').slice(-24) };
}

function knowsReplay({ max = 60 }: { max?: number }) {
  const names = session.contacts.map(({ first_name }) => first_name);
  const texts = Object.values(convos()).flatMap(({ msgs }) => textsOf(msgs).flatMap(({ t }) => t || []));
  const fired = texts.filter((text) => pass(services.HalcyraAskRead, 'read', text, names));
  // A percentage with one decimal: 3 of 40 gives 75 after rounding, then 7.5. With no texts the
  // length itself, 0, is the rate, which avoids dividing by zero.
  const rate = texts.length && Math.round((fired.length / texts.length) * 1000) / 10;
  return { texts: texts.length, fired: fired.length, rate, sample: fired.slice(-max) };
}

function reactPeek({ clear, now }: { clear?: boolean; now?: boolean }) {
  const reactions = hub();
  if (!reactions) return { error: 'no reactions' };
  // Clearing comes before the queue is read, so with both flags set only what is still waiting
  // gets its times zeroed.
  if (clear) reactions.clear?.();
  const waiting = reactions.queue?.() ?? [];
  if (now) for (const reaction of waiting) Object.assign(reaction, { notBefore: 0, retryAt: 0 });
  return {
    describe: reactions.describe?.(),
    queue: waiting.map(({ output, speaker, me, types, scope, why, newsKeys = [] }) => {
      return { output, speaker, me, types, scope, why, newsKeys };
    }),
    counts: reactions.counts?.(),
  };
}

export const newsCommands: Commands = {
  step6,
  newsTest,
  newsTestDrop,
  newsDropSeen({ size = 2 }: { size?: number }) {
    // Locked items stay whatever their age or size. Romance and `read:mem:` items can go too, and
    // `size` has no say over those.
    const gone = dropItems((item) => !item.locked && isOutdated(item, size));
    saveGame();
    return { gone };
  },
  newsSeen: ({ count = 12 }: { count?: number }) =>
    itemsFrom('seen:')
      .slice(0, count)
      .map((item) => {
        const { key, kind, size, text: what, actor, target } = item;
        return { key, kind, size, what, actor, target, knows: knowersWithHow(item) };
      }),
  newsOf: ({ id, count = 8 }: { id: Id; count?: number }) =>
    (services.HalcyraNews?.knownBy?.(String(id)) ?? [])
      .slice(0, count)
      .map(({ what, tag, day, key }) => ({ what, tag, day, did: key })),
  seenTags,
  rumours: () => ({
    set: lastRumours(),
    items: itemsFrom('rumor:')
      .slice(0, 20)
      .map((item) => {
        const { key, kind, text, size, tone } = item;
        return { key, kind, text, size, tone, knows: knowerIds(item) };
      }),
  }),
  askedForget: ({ zoi, asker }: { zoi: Id; asker?: Id }) => ({
    dropped: services.HalcyraNewsAct
      ? pass(services.HalcyraNewsAct, 'askedForget', String(zoi), String(asker || 'player'))
      : 0,
  }),
  knowsReplay,
  reactPeek,
};
