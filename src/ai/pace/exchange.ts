import { errorText } from '../../core/basics/text';
import { log } from '../../core/log';
import type { Answer, ExchangeHooks, ExchangeResult } from './hooks';

type Notice = 'receipt' | 'typing' | 'text' | 'drafting' | 'gathered' | 'absorbed' | 'stage';
type Hook = Notice | 'finish' | 'cancelled';
type Args<A extends Answer, Name extends Hook> = Parameters<NonNullable<ExchangeHooks<A>[Name]>>;

/**
 * The life of one exchange. Once it has ended or was cancelled, its timers are cleared and no hook is
 * called. A pending `wait` then never resolves, which is what stops a walk that is under way.
 */
export interface Exchange<A extends Answer> {
  hooks: ExchangeHooks<A>;
  isOver(): boolean;
  tell<Name extends Notice>(name: Name, ...args: Args<A, Name>): void;
  /** Gives the function that drops this timer. */
  after(ms: number, work: () => void): () => void;
  wait(ms: number): Promise<void>;
  /** True when the walk must stop. It ends the exchange if the player has texted since the request. */
  overtaken(): boolean;
  end(result: ExchangeResult<A>): void;
  cancel(): void;
}

export function openExchange<A extends Answer>(hooks: ExchangeHooks<A>): Exchange<A> {
  const timers = new Set<ReturnType<typeof setTimeout>>();
  let over = false;

  function call(name: Hook, args: readonly unknown[]): void {
    try {
      const hook = hooks[name];
      if (hook) Reflect.apply(hook, hooks, args);
    } catch (error) {
      if (name !== 'stage') log.error(hooks.tag, `the ${name} hook threw`, { error: errorText(error) });
    }
  }

  function closeWith(lastHook: 'finish' | 'cancelled', ...args: unknown[]): void {
    if (over) return;
    over = true;
    for (const timer of timers) clearTimeout(timer);
    call(lastHook, args);
  }

  const exchange: Exchange<A> = {
    hooks,
    isOver: () => over,
    tell(name, ...args) {
      if (!over) call(name, args);
    },
    after(ms, work) {
      if (over) return () => {};
      const timer = setTimeout(work, ms);
      timers.add(timer);
      return () => {
        clearTimeout(timer);
        timers.delete(timer);
      };
    },
    wait: (ms) => new Promise((wake) => exchange.after(ms, wake)),
    overtaken() {
      // An older answer shown after a newer text would make that text look answered.
      if (!over && hooks.superseded?.()) {
        call('typing', [false]);
        log.info(hooks.tag, 'newer texts arrived after the request; answering the next burst');
        exchange.end({ status: 'superseded', texts: [] });
      }
      return over;
    },
    end: (result) => closeWith('finish', result),
    cancel: () => closeWith('cancelled'),
  };
  return exchange;
}
