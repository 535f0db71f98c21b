import { guarded, orElse, sameLoad, sleep } from '../../../core/async';
import type { NewsBrain } from '../../../core/brain/social';
import type { NewsItem } from '../../../core/brain/town/news';
import { services } from '../../../core/services';
import { tie } from '../hooks';
import { heldPair, idsAmong, peopleIn } from './rules';

const RETRY_MS = 20_000;
const RETRIES = 3;
const WARMED_ITEMS = 5;

const warm = async (ids: string[]) => services.HalcyraTies?.warm?.(ids);

/** Ends when the tie is known, cannot be read, or has been asked for often enough. */
async function readTie(pair: [string, string], people: string[], stillWanted: () => boolean): Promise<void> {
  for (let retries = 0; stillWanted(); retries++) {
    await warm(idsAmong(...people, ...pair));
    if (retries === RETRIES || tie(...pair)) return;
    await sleep(RETRY_MS);
  }
}

/**
 * The record judges an item by the tie of its two Ruza: a kiss between relatives is no romance. So an item waits
 * until that tie has been read. The two members are replaced on the module itself, where its other callers find them.
 */
export function holdItemsForTies(news: NewsBrain, tiesChanged: () => void): void {
  const record = news.record?.bind(news);
  const knownBy = news.knownBy?.bind(news);
  const warmQuietly = (ids: () => string[]) =>
    void orElse(async () => (await warm(ids())) && tiesChanged(), false);

  function unreadPair(item: NewsItem): [string, string] | null {
    const pair = heldPair(item, Boolean(item.romance || news.isRomance?.(item.kind)));
    return pair && !tie(...pair) ? pair : null;
  }

  async function fileLater(item: NewsItem, pair: [string, string], after?: (filed?: NewsItem) => void) {
    const inSameLoad = sameLoad();
    await orElse(() => readTie(pair, peopleIn(item), inSameLoad), undefined);
    if (!inSameLoad()) return;
    const id = record?.(item);
    if (id && typeof after === 'function' && news.get) after(news.get(id));
  }

  if (record) {
    news.record = (item, after) => {
      const pair = guarded('news', 'the look at a tie', () => unreadPair(item));
      if (pair) {
        guarded('news', 'a held item', () => fileLater(item, pair, after));
        return 'held';
      }
      warmQuietly(() => peopleIn(item));
      return record(item);
    };
  }

  if (knownBy) {
    news.knownBy = (zoi) => {
      const known = knownBy(zoi);
      const items = (news.list?.() ?? []).filter(({ knows }) => knows?.[zoi]).slice(0, WARMED_ITEMS);
      for (const { actor, target } of items) warmQuietly(() => idsAmong(zoi, actor, target));
      return known;
    };
  }
}
