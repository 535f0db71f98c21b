/*
 * Sets up, on demand, the object that suggests a move from a text, and connects it to the rest of
 * the app. suggestLive creates it, keeps it on the suggest service itself and hands the same
 * object to later callers. The other functions here reach it as callbacks: one loads the library
 * of moves, one tells whether an action can be done, and one puts a short question to the AI
 * queue.
 */
import type { ReplySchema } from '../../ai/chat-options';
import { chat } from '../../ai/queue';
import { orElse } from '../../core/async';
import type { Later } from '../../core/brain/later';
import { call } from '../../core/command';
import { services } from '../../core/services';
import { loadAiConfig } from '../../core/settings';
import { T } from '../prompt-text';
import { logOf } from './hooks';

/** The brain's library of moves lies beside the page. It is large, so it loads only when a move is wanted. */
const MOVES_SCRIPT = 'moves.js';
const PICK_TOKENS = 80;

let moveLoad: Promise<object | undefined> | null = null;

export function moveLib(): Promise<object | undefined> {
  if (services.HalcyraMoves) return Promise.resolve(services.HalcyraMoves);
  // The promise is kept, so calls made while the script loads share one script tag. A failed load
  // clears it again, and the next call starts afresh.
  moveLoad ??= new Promise((loaded, failed) => {
    const script = document.createElement('script');
    script.onload = () => loaded(services.HalcyraMoves);
    script.onerror = () => {
      moveLoad = null;
      script.remove();
      failed(new Error(`could not load ${MOVES_SCRIPT}`));
    };
    script.src = MOVES_SCRIPT;
    document.head.appendChild(script);
  });
  return moveLoad;
}

/** An answer that cannot be had allows the action. */
async function canDo(what: string, who: unknown, doer: unknown, targetId: unknown): Promise<boolean> {
  const prepare = () => services.HalcyraActions?.prepare?.(what, who, String(doer), what, targetId);
  return !(await orElse(prepare, {})).end;
}

async function askForPick(prompt: string, user: string, schema: ReplySchema, young: Later<unknown>) {
  // Both are waited for together, and nothing is sent before the young flag is known, since the
  // request carries it.
  const [cfg, isYoung] = await Promise.all([loadAiConfig(), young]);
  const messages = [
    { role: 'system', content: prompt },
    { role: 'user', content: user },
  ] as const;
  return chat(cfg ?? {}, [...messages], {
    tag: 'act',
    maxTokens: PICK_TOKENS,
    role: 'decision',
    schema,
    young: Boolean(isYoung),
  });
}

/** The one instance that works out which move a text suggests, for Talk and the DMs alike. */
export function suggestLive(): object | null {
  const { HalcyraSuggest: suggest, HalcyraCastRules: rules } = services;
  // Nothing is stored in this case, so a later call can still succeed once both services are
  // there.
  if (!suggest || !rules) return null;
  if (suggest.live) return suggest.live;
  const reader = rules.reader({
    call,
    romance: (a: string, b: string) => services.HalcyraChat?.romanceState?.(a, b) ?? 'unknown',
  });
  suggest.live = suggest.create({
    call,
    peek: (a: string, b: string) => reader.peek(a, b),
    zoi: (id: string) => reader.zoi(id),
    moves: moveLib,
    t: T,
    canDo,
    englishGate: (text: string[]) => services.HalcyraChat?.askedFor?.(text) ?? false,
    log: logOf('suggest'),
    ask: askForPick,
  });
  return suggest.live;
}
