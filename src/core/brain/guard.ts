import { errorText } from '../basics/text';
import { log } from '../log';
import type { Brain } from '.';

type Members = { [Module in keyof Brain]?: readonly (keyof Brain[Module])[] };

/** The guarded modules, and which of their members go on failing, since to go on without them would be worse. */
const MUST_WORK: Members = {
  HalcyraChat: [
    // The content rules need these.
    'ageClass',
    'isYoung',
    'contentRules',
    'romanceState',
    'kinState',
    'romanceRules',
    'groundingText',
    'replyRules',
    // Somebody waits until these call back.
    'context',
    'afterAct',
    // The player is told that something was changed, or that it was all that there is to delete.
    'update',
    'bondSet',
    'bondEdit',
    'bondReset',
    'talkChats',
    'clearTalk',
    'foldTalk',
    'callStart',
  ],
  HalcyraMemory: [
    'mem',
    'save',
    'addItem',
    'forget',
    'forgetAll',
    'saveProfile',
    'setNickname',
    'setNotes',
    'setOpinion',
    'saveContact',
    'removeContact',
    'unsaveContact',
    'maybeFoldConv',
    // While it folds a chat, nothing may be trimmed off that.
    'isFolding',
  ],
  HalcyraNews: ['setKnowledge', 'editItem', 'forget', 'addKnowledge', 'setUnlinked', 'clearAll'],
  HalcyraPlans: ['clearAll'],
  HalcyraPrompts: ['t'],
  // What these give is stored, or used ever after.
  HalcyraBlockHold: ['kindOf', 'holdDays', 'rollUnblock', 'againDays'],
  HalcyraNewsAct: ['create'],
  HalcyraTies: ['warm'],
  HalcyraActions: [],
  HalcyraCalendar: [],
  HalcyraGoodWord: [],
  HalcyraLiveFeed: [],
  HalcyraLooks: [],
  HalcyraPhotoFit: [],
  HalcyraReactions: [],
  HalcyraTextRead: [],
  HalcyraTreat: [],
  HalcyraVoice: [],
};

const guards = new WeakMap<object, object>();
const reported = new Set<string>();

function report(member: string, error: unknown): void {
  if (reported.has(member)) return;
  reported.add(member);
  log.error('brain', `${member} fails, so it counts as missing`, { error: errorText(error) });
}

/** The same call, but nothing instead of a failure, as from a member that is missing. */
function sparing(member: string, call: (...args: unknown[]) => unknown) {
  const failed = (error: unknown) => report(member, error);
  return (...args: unknown[]): unknown => {
    try {
      const answer = call(...args);
      return answer instanceof Promise ? answer.catch(failed) : answer;
    } catch (error) {
      return failed(error);
    }
  };
}

function guard(name: string, module: object, mustWork: readonly PropertyKey[]): object {
  // Not a proxy of the module itself, which could not change what a frozen one gives.
  return new Proxy(Object.create(module), {
    get(_, key) {
      const member = Reflect.get(module, key);
      if (typeof member !== 'function') return member;
      const call = member.bind(module);
      return mustWork.includes(key) ? call : sparing(`${name}.${String(key)}`, call);
    },
    set: (_, key, value) => Reflect.set(module, key, value),
  });
}

/** Guards a module of the brain, so that only what fails in it is missing. Anything else is given as it is. */
export function guardedModule(name: PropertyKey, module: unknown): unknown {
  const mustWork: readonly PropertyKey[] | undefined = Reflect.get(MUST_WORK, name);
  if (!mustWork || typeof module !== 'object' || module === null) return module;
  const known = guards.get(module) ?? guard(String(name), module, mustWork);
  guards.set(module, known);
  return known;
}
