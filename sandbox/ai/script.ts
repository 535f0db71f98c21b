import type { Refusal, RefusalName } from './refusals';
import { type ChatRequest, kindOf, type RequestKind } from './request';

/** What the service does with one request. Whatever a step leaves unsaid happens as usual. */
export interface Step {
  /** The request it waits for. Unless said, any but those that the brain makes in the background. */
  kind?: RequestKind;
  /** Once unless said. */
  times?: number;

  /** A well-formed reply with just these texts. */
  texts?: string[];
  /** More of that reply, or another status: `{ thought: 'Hm.', react: 'love' }`. Never held to the schema. */
  fields?: Record<string, unknown>;
  /** The model's very words instead; a list is the pieces that they stream in. */
  raw?: string | string[];
  refuse?: RefusalName | Refusal;
  /** The stream ends in an error event with this message, and without its end mark. */
  streamError?: string;
  /** Drops the connection without a word. */
  hangUp?: boolean;

  /** The service's own time before the answer starts. A browser on a fake clock is better served by `holdAfter`. */
  waitMs?: number;
  /** Sends this many pieces, and the rest at `release()`. With 0 the service is silent until then;
   * the app's time-out for that runs in real time, whatever the page's clock does. */
  holdAfter?: number;
}

export const BACKGROUND: RequestKind[] = ['summary', 'decision', 'warmup'];
/** A long session must not fill the server's memory with prompts. */
const REQUESTS_KEPT = 500;

const waitsFor = (step: Step, kind: RequestKind): boolean =>
  step.kind ? step.kind === kind : !BACKGROUND.includes(kind);

/** What one server has been told to do, and what it was asked. */
export function createScript() {
  const steps: Step[] = [];
  const asked: ChatRequest[] = [];
  const held: (() => void)[] = [];
  let standing: RefusalName | null = null;
  let usual: Step = {};

  /** Arguments and results are plain data: they travel over HTTP. */
  const levers = {
    /** Queues what happens to the next requests, a step for each. */
    next(...more: Step[]): void {
      steps.push(...more.flatMap((step) => Array<Step>(step.times ?? 1).fill(step)));
    },
    /** What happens to a request for which no step is queued. */
    usually(step: Step): void {
      usual = step;
    },
    /** Refuses every request until `up()`. */
    down(refusal: RefusalName = 'outage'): void {
      standing = refusal;
    },
    up(): void {
      standing = null;
    },
    /** Lets every held answer go on. */
    release(): void {
      for (const goOn of held.splice(0)) goOn();
    },
    /** Back to normal: no steps, no outage, nothing held. The record stays. */
    behave(): void {
      steps.length = 0;
      usual = {};
      levers.up();
      levers.release();
    },
    /** The bodies that arrived, oldest first. */
    requests: (kind?: RequestKind): ChatRequest[] => asked.filter((body) => !kind || kindOf(body) === kind),
    status: () => ({ down: standing, queued: steps.length, held: held.length }),
  };

  /** Records the request and gives its step. An outage uses no step up. */
  function stepFor(request: ChatRequest): Step {
    if (asked.push(request) > REQUESTS_KEPT) asked.shift();
    if (standing) return { refuse: standing };
    const kind = kindOf(request);
    const at = steps.findIndex((step) => waitsFor(step, kind));
    return (at >= 0 && steps.splice(at, 1)[0]) || (waitsFor(usual, kind) ? usual : {});
  }

  const released = (): Promise<void> => new Promise((goOn) => held.push(goOn));

  return { levers, stepFor, released };
}

export type Script = ReturnType<typeof createScript>;
