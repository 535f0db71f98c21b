import { isCloud, type Provider } from '../providers/providers';
import { CLOUD_RULES } from './explain-cloud';
import { OWN_RULES, VERTEX_KEY_RULE } from './explain-own';
import { type Explanation, firstThatFits } from './explain-rule';

/** The player's words and the retry hints for a failed request; null leaves the provider's message to the log. */
export function explain(
  cfg: Provider,
  status: number,
  body?: string | null,
  gateway = false,
): Explanation | null {
  if (!cfg) return null;
  const rules = [VERTEX_KEY_RULE, ...(isCloud(cfg) ? CLOUD_RULES : OWN_RULES)];
  return firstThatFits(rules, { cfg, status, body: body ?? '', gateway: Boolean(gateway) });
}
