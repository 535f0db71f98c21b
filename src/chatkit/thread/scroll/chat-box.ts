/** A scroll position this close to its goal counts as reached. */
export const THERE_PX = 2;
/** This near its end, a chat follows new texts. */
export const AT_BOTTOM_PX = 40;

/** The text at the top of the view, and how far down the chat it was laid out. */
export interface Anchor {
  id: string;
  offset: number;
}

export const bottomOf = (box: HTMLElement): number => Math.max(0, box.scrollHeight - box.clientHeight);
export const fromBottom = (box: HTMLElement): number => box.scrollHeight - box.scrollTop - box.clientHeight;

/** An element's top edge within the whole chat, in the box's own px even while the panel is drawn scaled. */
export function topInChat(box: HTMLElement, element: Element): number {
  const frame = box.getBoundingClientRect();
  const scale = frame.height / box.offsetHeight || 1;
  return (element.getBoundingClientRect().top - frame.top) / scale + box.scrollTop;
}

export const textsIn = (box: HTMLElement): HTMLElement[] =>
  Array.from(box.querySelectorAll<HTMLElement>('[data-id]'));

export const idOf = (text: HTMLElement | undefined): string => text?.getAttribute('data-id') ?? '';

export const textById = (box: HTMLElement, id: string): HTMLElement | undefined =>
  textsIn(box).find((text) => idOf(text) === id);

export function anchorOf(box: HTMLElement): Anchor | undefined {
  const texts = textsIn(box);
  const viewTop = box.scrollTop;
  let low = 0;
  let high = texts.length - 1;
  while (low < high) {
    const middle = (low + high) >> 1;
    const text = texts[middle];
    if (text && topInChat(box, text) < viewTop) low = middle + 1;
    else high = middle;
  }
  const text = texts[low];
  return text && { id: idOf(text), offset: text.offsetTop };
}

/** How far texts that came or went above an anchor have pushed it. */
export function driftOf(box: HTMLElement, anchor: Anchor | undefined): number {
  const text = anchor && textById(box, anchor.id);
  return text ? text.offsetTop - anchor.offset : 0;
}

/** Tells when a reply bar, a taller composer or a keyboard has covered the end of a chat that was showing it. */
export function onEndCovered(box: HTMLElement, covered: () => void): void {
  if (typeof ResizeObserver !== 'function') return;
  let height = 0;
  new ResizeObserver(() => {
    const lost = height - box.clientHeight;
    height = box.clientHeight;
    if (height > 0 && lost > 0 && fromBottom(box) - lost < AT_BOTTOM_PX) covered();
  }).observe(box);
}
