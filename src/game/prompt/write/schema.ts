import type { ReplyFields } from '../../../chatkit/model/fields';
import { replySchema } from '../../../chatkit/model/schema';
import { services } from '../../../core/services';
import type { ReplyContext } from '../reply-context';

const ALL_FIELDS: ReplyFields = {
  act: true,
  save: true,
  about: true,
  texterMood: true,
  call: true,
  replyTo: true,
  react: true,
  block: true,
};

/** The optional fields chosen for this reply; all of them when nothing chose. */
const dmFields = (ctx: ReplyContext): ReplyFields => ctx.fields ?? ALL_FIELDS;

/** The chosen fields that this reply may also use. The rules and the schema both go by it, so they agree. */
export function offeredFields(ctx: ReplyContext): ReplyFields {
  const chosen = dmFields(ctx);
  return {
    ...chosen,
    act: chosen.act && ctx.act && ctx.canAct,
    save: chosen.save && ctx.canSave,
    call: chosen.call && ctx.canCall,
    block: chosen.block && ctx.canBlock && !ctx.codeRead,
  };
}

/** The reply's JSON schema, for a provider that can hold a model to one. */
export function dmSchema(ctx: ReplyContext): ReturnType<typeof replySchema> {
  if (ctx.unblock) return replySchema({ kind: 'unblock', waitDays: true, keepBond: true });
  if (ctx.initiate) return replySchema({ kind: 'initiate', reason: Boolean(ctx.proactive && !ctx.plan) });
  const { bond, turn } = ctx;
  const offered = offeredFields(ctx);
  const inTheGame = Boolean(services.HalcyraActions);
  return replySchema({
    ...offered,
    kind: 'reply',
    mood: ctx.canMood && inTheGame,
    act: offered.act && inTheGame,
    bond,
    about: bond && offered.about,
    texterMood: bond && offered.texterMood,
    tone: bond,
    plead: !ctx.codeRead && ctx.plead.length > 0,
    maxTexts: turn?.maxTexts,
    thought: turn?.thought,
    answer: turn?.answer === true,
  });
}
