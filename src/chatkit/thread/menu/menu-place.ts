/** All in px, relative to the host's top left corner. */
export interface MenuBoxes {
  host: Size;
  bubble: { left: number; top: number; right: number; bottom: number };
  /** Zero while not laid out. */
  bar: Size;
  card: Size;
  mine: boolean;
}

interface Size {
  width: number;
  height: number;
}

export interface Spot {
  top: number;
  /** From the host's edge on the bubble's side. */
  inset: number;
  /** The corner it grows from. */
  origin: string;
}

interface MenuPlaces {
  side: 'left' | 'right';
  copyTop: number;
  bar: Spot;
  card: Spot;
}

export const MENU_MARGIN = 12;
const GAP = 8;
const USUAL_BAR: Size = { width: 260, height: 44 };
const USUAL_CARD: Size = { width: 200, height: 132 };

const sizeOr = (size: Size, usual: Size): Size => ({
  width: size.width || usual.width,
  height: size.height || usual.height,
});

export const offHost = ({ host, bubble }: MenuBoxes): boolean =>
  bubble.bottom < GAP || bubble.top > host.height - GAP;

/** The tapback bar goes over the bubble and the card under it, or both over it when there is no room below. */
export function menuPlaces(boxes: MenuBoxes): MenuPlaces {
  const { host, bubble, mine } = boxes;
  const bar = sizeOr(boxes.bar, USUAL_BAR);
  const card = sizeOr(boxes.card, USUAL_CARD);

  const cardBelow = bubble.bottom + GAP + card.height <= host.height - MENU_MARGIN;
  const cardTop = cardBelow ? bubble.bottom + GAP : bubble.top - GAP - card.height;
  const barTop = (cardBelow ? bubble.top : cardTop) - GAP - bar.height;
  const down = Math.max(0, MENU_MARGIN - barTop);
  // Moved down under a tall bubble, the card would leave the host: it lies over the bubble's end instead.
  const lowestCardTop = host.height - MENU_MARGIN - card.height;

  const side = mine ? 'right' : 'left';
  const edge = Math.max(MENU_MARGIN, mine ? host.width - bubble.right : bubble.left);
  const inset = ({ width }: Size) => Math.min(edge, Math.max(MENU_MARGIN, host.width - width - MENU_MARGIN));
  return {
    side,
    copyTop: bubble.top + down,
    bar: { top: barTop + down, inset: inset(bar), origin: `${side} bottom` },
    card: {
      top: Math.min(cardTop + down, lowestCardTop),
      inset: inset(card),
      origin: `${side} ${cardBelow ? 'top' : 'bottom'}`,
    },
  };
}
