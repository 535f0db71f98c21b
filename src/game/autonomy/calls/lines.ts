import { firstName } from '../../../conversations/names';
import type { LiveReadout } from '../../../core/brain/reply';
import { services } from '../../../core/services';
import { sharedCfg } from '../../../core/settings';
import { buildContext } from '../../prompt/gather/context';
import { type CallLine, callMessages } from '../../prompt/write/call-lines';
import { getConv } from '../../store/records';
import { isJailed } from '../../town/deaths-jail';
import { knownGone, tooYoung } from '../../town/world';

/** Undefined when the brain cannot say. */
export const isAsleep = (id: string): Promise<boolean | undefined> =>
  new Promise<LiveReadout | null>((answered) => {
    if (services.HalcyraChat?.context) services.HalcyraChat.context(Number(id), answered, true);
    else answered(null);
  }).then(
    (live) => live?.asleep,
    () => undefined,
  );

/** May the played Zoi ring that Zoi now? Neither the call switch nor the limits apply to the player's own calls. */
export async function callCheck(zoi: string | number): Promise<{ name: string } | { error: string }> {
  const other = String(zoi);
  const conv = getConv(other);
  if (tooYoung(other)) return { error: 'They are too young for a phone.' };
  if (conv?.block) return { error: 'This chat is blocked.' };
  if (knownGone(other)) return { error: 'That number is no longer in service.' };
  const name = firstName(conv, other);
  if (!services.HalcyraChat?.context) return { name };
  if (await isJailed(other)) return { error: `${name} is in jail right now.` };
  return (await isAsleep(other)) ? { error: `${name} is asleep right now.` } : { name };
}

/** The request for `responder`'s next spoken line. `sender` is who was played when the call began. */
export async function callBuildDm(
  sender: string | number,
  responder: string | number,
  spoken: readonly CallLine[],
  direction: string,
  _name?: string,
  reason?: string,
) {
  const [me, them] = [String(sender), String(responder)];
  const conv = getConv(them, true, me);
  if (!conv) throw new Error('a call needs a caller');
  const ctx = await buildContext(conv, them, me, null, sharedCfg());
  return callMessages(conv, ctx, them, spoken, direction, reason);
}
