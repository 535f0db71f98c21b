/** The line over a chat that says what makes this Zoi's voice. */

import { $, el, isHidden, setHidden } from '../../core/basics/dom';
import { isZoi } from '../../core/basics/text';
import type { Flavor, Growth } from '../../core/brain/voice';
import { devOn } from '../../core/build';
import { services } from '../../core/services';

const FLASH_MS = 1400;

/** Talk, or a direct chat. */
export type Chat = 'hc' | 'th';

interface Line {
  element: HTMLElement;
  id: string;
  flashTimer?: ReturnType<typeof setTimeout>;
}

/**
 * Filled by addFlavorLines. Until then flavorNote finds no line and returns without doing
 * anything.
 */
const lines: Partial<Record<Chat, Line>> = {};
/**
 * Keyed by Zoi id and shared by both chats. An entry stops a second request, and a failed read
 * also ends as "done", so it is not asked again.
 */
const traitsRead = new Map<string, 'asked' | 'done'>();

/**
 * An empty list can mean that the traits are still being read or that they have no flavors; `done`
 * tells the two apart.
 */
function flavorText(flavors: Flavor[], done: boolean): string {
  if (flavors.length === 0)
    return done ? 'Flavors: none (none of their traits has flavors)' : 'Flavors: reading their traits...';
  const each = flavors.map(({ name, flavor, hand }) => `${name} · ${flavor}${hand ? ' (set by hand)' : ''}`);
  return `Flavors: ${each.join(', ')}${flavors.some(({ rerolled }) => rerolled) ? ' (re-rolled)' : ''}`;
}

/**
 * Without a growthLabel, a cause such as "lost_job" with strength 2 reads "(lost job, strength
 * 2)". A forced quirk shows no strength.
 */
function quirkWords({ q, m = '', s }: Growth): string {
  const cause = services.HalcyraVoice?.growthLabel?.(m) ?? m.replace(/_/g, ' ');
  return `${q} (${cause}${s && cause !== 'forced' ? `, strength ${s}` : ''})`;
}

function askTraits(chat: Chat, id: string): void {
  const voice = services.HalcyraVoice;
  if (!voice?.traits || traitsRead.has(id)) return;
  // Marked before the read starts, because settled calls flavorNote, which comes back here while
  // the flavors are still empty. The mark ends that circle.
  traitsRead.set(id, 'asked');
  const settled = () => {
    traitsRead.set(id, 'done');
    // The line may have moved on to another Zoi during the read, and must not be drawn back to
    // this one.
    if (lines[chat]?.id === id) flavorNote(chat, id);
  };
  voice.traits(id).then(settled, settled);
}

function flash(line: Line): void {
  line.element.classList.add('flash');
  // A second change within the 1400 ms starts the time anew; otherwise the older timer would cut
  // the new flash short.
  clearTimeout(line.flashTimer);
  line.flashTimer = setTimeout(() => line.element.classList.remove('flash'), FLASH_MS);
}

export function flavorNote(chat: Chat, zoi: string | number): void {
  const [line, voice, id] = [lines[chat], services.HalcyraVoice, String(zoi)];
  if (!line) return;
  const { element } = line;
  // Set before the line may be hidden, so a tap and a late trait read both compare with the newest
  // Zoi.
  line.id = id;
  if (!devOn() || !voice?.flavorsOf || !isZoi(id)) return setHidden(element, true);
  const [flavors, quirks] = [voice.flavorsOf(id), voice.growthOf?.(id) ?? []];
  if (flavors.length === 0) askTraits(chat, id);
  // "nothing" is said only when flavors are missing too. With flavors but no quirks, the whole
  // "Lately" part is left out.
  const lately = quirks.map(quirkWords).join(', ') || (flavors.length === 0 ? 'nothing' : '');
  const text = flavorText(flavors, traitsRead.get(id) === 'done') + (lately && ` · Lately: ${lately}`);
  // Compared before the text is replaced, and a line that was hidden appears without a flash.
  if (!isHidden(element) && element.textContent !== text) flash(line);
  element.textContent = text;
  setHidden(element, false);
}

export function addFlavorLines(onTap: (chat: Chat, id: string) => void): void {
  const messages = { hc: $('talk-wrap'), th: $('th-wrap') };
  for (const chat of ['hc', 'th'] as const) {
    const line = { element: el('button', 'dev-flavors hidden'), id: '' };
    line.element.id = `${chat}-flavors`;
    // The id is read at the time of the tap, since flavorNote keeps changing it on this same
    // object.
    line.element.addEventListener('click', () => onTap(chat, line.id));
    messages[chat].before(line.element);
    lines[chat] = line;
  }
}
