import { guarded } from '../../../core/async';
import { services } from '../../../core/services';
import { clock, session } from '../../../core/session';
import { knowsChanged } from '../../../screens/people/card/install';
import { proTies } from '../../town/ties';
import { isMarriedPair } from '../../town/world';
import { tie } from '../hooks';
import { holdItemsForTies } from './held';
import { age, named, nameOf } from './hooks';
import { ageWord, NEWS_TIE } from './rules';
import { offerSeen } from './seen-offer';

function tieWord(a: string, b: string): string {
  if (isMarriedPair(a, b)) return 'partner';
  const other = (a === session.ownerId && b) || (b === session.ownerId && a);
  return (other && NEWS_TIE[proTies()?.[other]?.kind ?? '']) || tie(a, b);
}

/** A listener runs inside the call that changed the record, which its failure must not break. */
export function onNewsChange(name: string, listener: () => unknown): void {
  services.HalcyraNews?.onChange?.(() => void guarded('news', name, listener));
}

/** Lets the news record see the clock, the ages, the ties and the names. */
export function newsRecordSetup(): void {
  const news = services.HalcyraNews;
  if (!news) return;
  news.setClock?.(() => (clock.hour === null ? null : clock));
  news.setAges?.((id) => ageWord(age(id)));
  news.setTies?.((a, b) => tieWord(String(a), String(b)));
  news.setNames?.(nameOf);
  news.setRoster?.(named);
  if (services.HalcyraTies) holdItemsForTies(news, knowsChanged);
  onNewsChange('the Knows tab', knowsChanged);
  onNewsChange('the offer of witnessed news', offerSeen);
  offerSeen();
}
