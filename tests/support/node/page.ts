import { resolve } from 'node:path';
import { GlobalWindow } from 'happy-dom';
import DOMTokenList from 'happy-dom/lib/dom/DOMTokenList.js';
import { vi } from 'vitest';
import { buildMode } from '../../../tools/build-mode';
import { joinLines } from '../../../tools/joined-lines';
import { assemble } from '../../../tools/pages';
import { ORIGIN } from './network';
import { pass, until } from './time';

const CLASSES =
  /^(HTML|SVG|CSS|DOM)|(Event|Observer|Element)$|^(EventTarget|Node|Text|Image|File|FileReader|Blob)$/;
const VALUES = [
  ...['document', 'location', 'history', 'navigator', 'screen', 'localStorage', 'sessionStorage'],
  ...['innerWidth', 'innerHeight', 'devicePixelRatio'],
];
const METHODS = [
  ...['addEventListener', 'removeEventListener', 'dispatchEvent'],
  ...['getComputedStyle', 'getSelection', 'matchMedia', 'scrollTo', 'focus'],
];
const SCRIPTS_AND_STYLES = /<script[\s\S]*?<\/script>|<link[^>]*>/g;
/** By then whatever a tap set moving has come to rest. */
const MOTION_MS = 750;

/** The page has it from the start: loading a file takes real time, which the fake clock would not wait for. */
export const WORD_LIST = joinLines('src/screens/spell/words/words.txt');

/** The tour would get in every test's way. One that wants it removes the key in its `before`. */
const TOUR_SEEN = { hc_tour: '1' };

// As in a browser, a toggle that changes nothing writes nothing. The product's timers make thousands of them, and
// each write would throw away what happy-dom remembers of earlier queries.
DOMTokenList.prototype.toggle = function (token, force) {
  const has = this.contains(token);
  const wanted = force === undefined ? !has : Boolean(force);
  if (wanted !== has) this[wanted ? 'add' : 'remove'](token);
  return wanted;
};

const markups = new Map<string, string>();

function markupOf(file: string): string {
  const build = file + JSON.stringify(buildMode());
  const markup = markups.get(build) ?? assemble(resolve(file)).replace(SCRIPTS_AND_STYLES, '');
  markups.set(build, markup);
  return markup;
}

/** A new window with a host's real markup, as the globals. It has no styles and no layout, and runs no script. */
export function openPage(file: string, stored: Record<string, string> = {}): void {
  const settings = { errorCapture: 'disabled' } as never;
  const opened = new GlobalWindow({ url: ORIGIN, width: 1920, height: 1080, settings });
  const classes = Object.keys(opened).filter((name) => CLASSES.test(name));
  for (const name of [...classes, ...VALUES]) vi.stubGlobal(name, Reflect.get(opened, name));
  for (const name of METHODS) vi.stubGlobal(name, Reflect.get(opened, name).bind(opened));
  vi.stubGlobal('window', globalThis);
  vi.stubGlobal('closePage', () => opened.happyDOM.close());
  vi.stubGlobal('HalcyraSpellWords', WORD_LIST);
  document.write(markupOf(file));
  for (const [key, value] of Object.entries({ ...TOUR_SEEN, ...stored })) localStorage.setItem(key, value);
}

export function mouse(target: EventTarget | null, type: string, clientY = 0): void {
  target?.dispatchEvent(new MouseEvent(type, { bubbles: true, cancelable: true, clientY }));
}

export function key(target: EventTarget, name: string): void {
  target.dispatchEvent(new KeyboardEvent('keydown', { key: name, bubbles: true, cancelable: true }));
}

/** Everything of that kind that is not hidden, and that has these words where they are given. */
export const shown = <E extends HTMLElement>(selector: string, words = ''): E[] =>
  [...document.querySelectorAll<E>(selector)].filter(
    (element) => !element.closest('.hidden, [hidden]') && element.textContent.includes(words),
  );

/** The words of everything of that kind that is not hidden. */
export const read = (selector: string): string[] =>
  shown(selector).map(({ textContent }) => textContent.trim().replace(/\s+/g, ' '));

/** The name of the screen that shows. */
export const screen = (): string =>
  shown('.screen')
    .map(({ id }) => id.replace('scr-', ''))
    .join();

async function theOne<E extends HTMLElement>(selector: string, words?: string): Promise<E> {
  const found = () => shown<E>(selector, words);
  await until(() => found().length > 0, 5000).catch(() => {});
  const [one, another] = found();
  if (!one || another)
    throw new Error(`${found().length} of "${selector}" ${words ?? ''} show on ${screen()}`);
  return one;
}

/** Waits for the one thing of that kind that shows these words, taps it, and lets the motion end. */
export async function tap(selector: string, words?: string): Promise<void> {
  const target = await theOne(selector, words);
  for (const type of ['mousedown', 'mouseup', 'click']) mouse(target, type);
  await pass(MOTION_MS);
}

/** Puts these words in the field in place of its own. Gives the field, for a `key()` to follow. */
export async function fill(selector: string, words: string): Promise<HTMLElement> {
  const field = await theOne<HTMLInputElement>(selector);
  field.focus();
  field.value = words;
  field.dispatchEvent(new Event('input', { bubbles: true }));
  return field;
}
