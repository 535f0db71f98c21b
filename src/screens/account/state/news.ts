import { device } from '../../../core/host-env';
import { gameReport } from '../host';
import { cut } from '../rules/answers';
import { drawLinkRows } from './redraw';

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

export const patNewsNow = (): string =>
  (Date.now() - patNews.at < PAT_NEWS_MS && patNews.text) || (gameReport.read()?.news ?? '');
