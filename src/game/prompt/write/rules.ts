import { services } from '../../../core/services';
import { present, quotedList, T } from '../../prompt-text';
import { firstTexts } from '../ports';
import type { ReplyContext } from '../reply-context';
import { offeredFields } from './schema';

/** The form of an answer, in the brain's words. */
export function replyRules(ctx: ReplyContext): string[] {
  const options = {
    ...offeredFields(ctx),
    other: ctx.other,
    mood: ctx.canMood,
    bond: ctx.bond,
    plead: ctx.codeRead ? [] : ctx.plead,
    answer: ctx.turn?.answer === true,
  };
  return services.HalcyraChat?.replyRules?.(options) ?? [];
}

/** What kind of text the Zoi starts; it names the rules and the closing nudge. */
export function firstTextKind({ unblock, plan, proactive }: ReplyContext) {
  if (unblock) return 'unblock';
  if (plan) return 'plan';
  return proactive ? 'proactive' : 'initiate';
}

/** The closing rules of a text the Zoi starts. */
export function initiateRules(ctx: ReplyContext): string[] {
  const { name, other, unblock, said = [] } = ctx;
  const kind = firstTextKind(ctx);
  if (kind === 'unblock') {
    return [T('dm.unblock', { name, other, since: unblock?.since ?? '', changes: unblock?.changes ?? '' })];
  }
  const rules = T(`dm.${kind}`, { name, other, event: ctx.initiate });
  if (!ctx.proactive) return [rules];
  const style = firstTexts.proStyle();
  return present(
    rules,
    style && T('proactive.style', { style }),
    said.length > 0 && T('talk.proactive.repeat', { other, said: quotedList(said) }),
  );
}
