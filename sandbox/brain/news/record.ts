import type { Belief } from '../../../src/core/brain/news';
import { signal } from '../../game/signal';
import { SAVES } from '../../world/saves';
import { keep, kept, town } from '../surroundings';
import { STORIES } from './stories';

export interface Knowing {
  how: 'saw it' | 'heard it' | 'from you';
  believes: Belief;
}

export interface NewsItem {
  what: string;
  day: number;
  /** The ids of those it is about, and of those among them whom the player has unlinked. */
  people: string[];
  unlinked: string[];
  /** By Zoi id. */
  knownTo: Record<string, Knowing>;
}

type News = Record<string, NewsItem>;

declare module '../../../src/core/host-env' {
  interface SaveState {
    /** By key. Absent until something has changed the news that the save began with. */
    hcNews?: News;
  }
}

export const newsChanged = signal();

const knowing = (ids: number[], how: Knowing['how'], believes: Belief) =>
  Object.fromEntries(ids.map((id) => [id, { how, believes }]));

function firstNews(): News {
  const { save } = town();
  const items = STORIES[save].map(([daysAgo, what, { about, saw, heard = [], doubt = [] }], place) => {
    const knownTo = {
      ...knowing(saw, 'saw it', 'yes'),
      ...knowing(heard, 'heard it', 'yes'),
      ...knowing(doubt, 'heard it', 'doubts'),
    };
    const day = SAVES[save].start.day - daysAgo;
    return [`n${place}`, { what, day, people: about.map(String), unlinked: [], knownTo }];
  });
  return Object.fromEntries(items);
}

/** Reading leaves the save as it is. */
export const allNews = (): Readonly<News> => kept().hcNews ?? firstNews();

export function changeNews<Result>(change: (news: News) => Result): Result {
  const news = allNews();
  kept().hcNews = news;
  const result = change(news);
  keep();
  newsChanged.emit();
  return result;
}
