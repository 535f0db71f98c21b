/** What has been used of a key that belongs to no membership, and so has no account page. */
import { fill } from '../../../chrome/kit/page';
import { route } from '../../../chrome/screens';
import { fresh } from '../../../core/async';
import { $, setHidden, setNote } from '../../../core/basics/dom';
import { msSince } from '../../../core/basics/numbers';
import { limitRow } from '../../../screens/account/pages/limit-row';
import type { Usage } from '../../../screens/account/rules/usage';
import { providers, qbGame, serviceOption } from '../info';
import { askUsage, USAGE_FRESH_MS } from '../key/service';
import { usageRows } from './rules';

/**
 * Minus infinity makes the first check find the numbers out of date, however short the clock has
 * run.
 */
const NOT_ASKED = { shown: 'loading' as Usage | 'loading' | 'failed', askedAt: Number.NEGATIVE_INFINITY };
/**
 * The tag in about says which key the numbers belong to.
 */
const card = { ...NOT_ASKED, about: '' };

/** Linking a membership always stores a tier. */
const pastedKey = (): boolean => Boolean(serviceOption()?.keySet) && (qbGame() || !serviceOption()?.tier);

/**
 * A preview of either side hides the card, and also stops new questions about usage.
 */
const wanted = (): boolean => pastedKey() && !providers.forced;

export function drawUsage(): void {
  // Without a tag, as when the game is away, the last one stands and the numbers stay. A different
  // tag clears them and the time of asking, so the next refresh asks at once.
  const about = serviceOption()?.keyTag ?? card.about;
  if (about !== card.about) Object.assign(card, NOT_ASKED, { about });
  const { shown } = card;
  const rows = typeof shown === 'string' ? [] : usageRows(shown, Date.now());
  const note = shown === 'failed' ? 'Could not load your usage right now.' : 'Loading...';
  setHidden($('pv-usage'), !wanted());
  setHidden($('pv-usage-card'), rows.length === 0);
  setNote('pv-usage-note', rows.length ? '' : note);
  fill(
    $('pv-usage-card'),
    rows.map(([id, words]) => Object.assign(limitRow(words), { id })),
  );
}

export async function refreshUsage(): Promise<void> {
  if (route.screen !== 'provider') return;
  if (!wanted() || msSince(card.askedAt) < USAGE_FRESH_MS) return drawUsage();
  // Set before the request, so a second call meanwhile finds it recent and only redraws.
  card.askedAt = Date.now();
  // Numbers on show stay while it asks again.
  if (card.shown === 'failed') card.shown = 'loading';
  drawUsage();
  // A new key resets the time of asking, which makes an answer about the old key stale.
  const newest = fresh(() => [card.askedAt]);
  const { status, body } = await askUsage();
  if (!newest()) return;
  // An answer without messages would give no rows, so it counts as failed even with status 200.
  card.shown = status === 200 && body?.messages ? body : 'failed';
  drawUsage();
}
