import { device } from '../../../core/host-env';
import { gameReport } from '../host';
import { cut } from '../rules/answers';
import { BACKUPS_KEPT } from '../rules/privacy';
import { kdView } from './key';
import { drawLinkRows } from './redraw';
import { accessOff } from './strikes';

const STORED_AS = 'hc_pat_news';
const PAT_NEWS_MS = 86_400_000;
const NEWS_MAX = 300;

/** One sentence on what just happened to the link. */
const patNews = { text: '', at: 0 };

export function readNews(): void {
  const stored = device.getJson<typeof patNews>(STORED_AS);
  Object.assign(patNews, { text: cut(stored?.text, NEWS_MAX), at: Number(stored?.at) || 0 });
}

export function patNewsSet(text: string): void {
  Object.assign(patNews, { text: cut(text, NEWS_MAX), at: Date.now() });
  device.setJson(STORED_AS, patNews);
  drawLinkRows();
}

/** A warning about the player's data holds whichever key is saved, and whether or not it works. */
const isOfTheKey = (text: string): boolean => text !== BACKUPS_KEPT;

export function dropKeyNews(): void {
  if (isOfTheKey(patNews.text)) patNewsSet('');
}

export function patNewsNow(): string {
  const own = Date.now() < patNews.at + PAT_NEWS_MS ? patNews.text : '';
  const news = own || (gameReport.read()?.news ?? '');
  // Over a key that does not work, "Nothing to do" would contradict the page.
  return (kdView() || accessOff()) && isOfTheKey(news) ? '' : news;
}
