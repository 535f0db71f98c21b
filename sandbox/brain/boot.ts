/*
 * Tracks the steps of starting up and draws them as a card of rows. begin and the three endings go
 * through write, which stores the step under its kind and calls the handlers; draw builds the card
 * from the same map. A step must begin before it can end, and finished needs at least one step.
 */
import type { BootBrain, BootStep } from '../../src/core/brain/mod/boot';
import { fill, make } from '../page/dom';

/** With more rows than this, the finished ones are gathered into one line. */
const ROWS_THAT_FIT = 6;
const KINDS_WITH_ICON = [
  'save',
  'zoi',
  'contacts',
  'chats',
  'lua',
  'keys',
  'settings',
  'backup',
  'portraits',
];

type Step = BootStep & { line: string };
type Look = Parameters<BootBrain['draw']>[1];

const piece = (className: string, ...children: (Node | string)[]) => make('div', { className }, ...children);
const icon = (name: string) => make('img', { src: `icons/boot-${name}.svg`, alt: '' });

const MARKS: Record<string, () => Node> = {
  done: () => icon('tick'),
  going: () => icon('arc'),
  skipped: () => piece('boot-dash'),
};

const isOver = ({ state }: Step): boolean => state !== 'going';

function row({ kind, state, line, note = '' }: Step, dark: boolean): HTMLElement {
  // An unknown kind in the dark look gives icons/boot-generic-dk.svg.
  const picture = (KINDS_WITH_ICON.includes(kind) ? kind : 'generic') + (dark ? '-dk' : '');
  return piece(
    `boot-row ${state}`,
    piece('boot-chip', icon(picture)),
    piece('boot-line', line),
    piece('boot-note', note),
    piece('boot-mark', MARKS[state]?.() ?? ''),
  );
}

function card(steps: Step[], { long, dark }: Look): HTMLElement {
  // With seven steps, four of them done, the card shows '4 done' and three rows. Skipped and kept
  // steps stay as rows, though the count above them treats them as over.
  const gathered = steps.length > ROWS_THAT_FIT ? steps.filter(({ state }) => state === 'done') : [];
  return piece(
    long ? 'boot-card long' : 'boot-card',
    piece(
      'boot-band',
      piece('boot-title', long ? 'Taking longer than usual' : 'Getting your phone ready'),
      piece('boot-count', `${steps.filter(isOver).length} of ${steps.length}`),
    ),
    gathered.length > 0 ? piece('boot-fold', `${gathered.length} done`) : '',
    ...steps.filter((step) => !gathered.includes(step)).map((step) => row(step, dark)),
  );
}

export function createBoot(): BootBrain {
  const steps = new Map<string, Step>();
  const handlers: (() => void)[] = [];
  let since = 0;

  function write(step: Step): void {
    // Only the first write sets the time; later ones leave it until restart clears it.
    since ||= Date.now();
    steps.set(step.kind, step);
    for (const handler of handlers) handler();
  }

  const endAs = (state: string) => (kind: string, note?: string) => {
    // An ending without a beginning is ignored. The line stays, but the note is replaced, even by
    // undefined.
    const begun = steps.get(kind);
    if (begun) write({ ...begun, state, note });
  };
  const all = (): Step[] => [...steps.values()];

  return {
    begin: (kind, line) => write({ kind, line, state: 'going' }),
    done: endAs('done'),
    skipped: endAs('skipped'),
    kept: endAs('kept'),
    going: (kind) => steps.get(kind)?.state === 'going',
    steps: all,
    since: () => since,
    finished: () => steps.size > 0 && all().every(isOver),
    restart() {
      steps.clear();
      since = 0;
    },
    onChange: (handler) => void handlers.push(handler),
    draw: (into, look) => fill(into, [all(), look], () => [card(all(), look)]),
  };
}
