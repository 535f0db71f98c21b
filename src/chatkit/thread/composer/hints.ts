import { el, setHidden } from '../../../core/basics/dom';

/** The game's web view draws no placeholder text, so each field gets a hint line laid over it. */
export type HintedField = (HTMLInputElement | HTMLTextAreaElement) & { _ph?: HTMLElement };

const SYNC_MS = 400;
const SHOW_AT_ONCE = ['input', 'keyup', 'change', 'focus', 'blur'];
/** The view does not always follow these with an input event; Backspace, for one. */
const SHOW_ONCE_LANDED = ['keydown', 'keypress', 'paste'];
/** Inputs of the profile card, whose hint shows only while their row is edited. */
const PROFILE_INPUTS = ['pf-input', 'pf-title-input'];

/** Every wrapped field: whether it has been in the page, and whether its hint is hidden. */
const fields = new Map<HintedField, { wasInPage: boolean; filled: boolean }>();

function syncHint(target: EventTarget | null): void {
  const field = target as HintedField | null;
  if (!field?._ph) return;
  const filled = field.value !== '';
  const known = fields.get(field);
  // Every field is asked a few times a second, and nearly always nothing has changed.
  if (known?.filled === filled) return;
  if (known) known.filled = filled;
  setHidden(field._ph, filled);
}

/** Where the platform has no setter to wrap, the periodic sync updates the hint. */
function followWrites(field: HintedField): void {
  const { get, set } = Object.getOwnPropertyDescriptor(Object.getPrototypeOf(field), 'value') ?? {};
  if (!get || !set) return;
  Reflect.defineProperty(field, 'value', {
    configurable: true,
    get,
    set(value: string) {
      set.call(field, value);
      syncHint(field);
    },
  });
}

function wrap(field: HintedField): void {
  const words = field.getAttribute('placeholder') ?? '';
  field.setAttribute('data-ph', words);
  field.removeAttribute('placeholder');

  const onCard = PROFILE_INPUTS.some((name) => field.classList.contains(name));
  const host = el('div', onCard ? 'ph-host pfi' : 'ph-host');
  field.parentNode?.insertBefore(host, field);
  host.appendChild(field);
  field._ph = host.appendChild(el('div', 'ph', words));
  field._ph.addEventListener('mousedown', (event) => {
    event.preventDefault();
    field.focus();
  });

  followWrites(field);
  fields.set(field, { wasInPage: document.body.contains(field), filled: false });
  syncHint(field);
}

/** Gives a hint line to every field with a placeholder inside `scope`. */
export function placeholders(scope?: ParentNode | null): void {
  const found = (scope ?? document).querySelectorAll<HintedField>(
    'textarea[placeholder], input[placeholder]',
  );
  for (const field of Array.from(found)) if (!field._ph) wrap(field);
}

/** Changes the words that show while the field is empty. */
export function setHint(field: HintedField, words: string): void {
  field.setAttribute(field._ph ? 'data-ph' : 'placeholder', words);
  if (field._ph) field._ph.textContent = words;
}

/** Brings every hint in step with its field's value, and forgets fields that have left the page. */
export function syncPlaceholders(): void {
  const { body } = document;
  fields.forEach((known, field) => {
    if (body.contains(field)) known.wasInPage = true;
    else if (known.wasInPage) fields.delete(field);
    syncHint(field);
  });
}

export function installHints(): void {
  for (const type of SHOW_AT_ONCE) document.addEventListener(type, ({ target }) => syncHint(target), true);
  for (const type of SHOW_ONCE_LANDED) {
    document.addEventListener(type, ({ target }) => setTimeout(() => syncHint(target), 0), true);
  }
  placeholders();
  // The kit also serves pages that never start the app's timers, so it keeps its own.
  setInterval(syncPlaceholders, SYNC_MS);
}
