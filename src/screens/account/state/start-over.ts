import { keyStartsOver } from './key';
import { dropLimits } from './limits';
import { dropKeyNews, patNewsSet } from './news';
import { dropPrivacy, privacyInSight, privRefresh } from './privacy';
import { inSight } from './redraw';
import { linkOvertaken } from './sign-in';
import { dropStrikes, strikesRefresh } from './strikes';

/**
 * Another key is saved, or none. Nothing that was judged, fetched or said about the one before stays, and no late
 * answer about it is taken. An open page asks anew.
 */
export function accountStartsOver(news = ''): void {
  keyStartsOver();
  dropLimits();
  dropPrivacy();
  dropStrikes();
  linkOvertaken();
  dropKeyNews();
  if (news) patNewsSet(news);
  if (privacyInSight()) void privRefresh(true);
  if (inSight('patreon')) void strikesRefresh();
}
