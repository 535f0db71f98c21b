import { port } from '../../core/port';

const LOCK_GRADIENTS = [
  ['#cfe2fb', '#e5dbf7', '#f6dbe9'],
  ['#fbd9dd', '#fde6cf', '#e3d8f6'],
  ['#cdeee8', '#d5e3fa', '#e6dcf7'],
  ['#f7d8ea', '#e3d6f7', '#d3e3fa'],
  ['#d9f0d9', '#cfe8f0', '#dcdff7'],
  ['#ffe3c4', '#fbd0dc', '#e0d4f5'],
];
export const DARK_SKY = ['#1f2536', '#262238', '#2b2828'];
/** How much of a wallpaper's own colour is left at night. */
const NIGHT_TINT_PERCENT = 12;

/** A place in the table of wallpapers. */
export type Wallpaper = number;

/** The strips of a phone's screen above and below the page. */
export const systemBars = port('the system bars', 'phone', {
  /** Paints them; no colours gives them back. */
  setBackdrop: async (_paint: { colors: readonly string[]; ms: number }): Promise<unknown> => undefined,
  /** The screen's height, and how far below its top edge the page starts. */
  getInsets: async (): Promise<{ top: number; full: number } | null> => null,
});

const walls = {
  painted: new Map<HTMLElement, Wallpaper>(),
  /** What the strips behind a phone's system bars carry. */
  strips: null as Wallpaper | null,
  /** Where the page lies on a phone's screen. */
  geometry: null as { top: number; full: number } | null,
};

export const darkOn = (): boolean => document.documentElement.classList.contains('hc-dark');

export function randomWallpaper(butNot?: Wallpaper): Wallpaper {
  const drawn = Math.floor(Math.random() * LOCK_GRADIENTS.length);
  return drawn === butNot ? (drawn + 1) % LOCK_GRADIENTS.length : drawn;
}

function atNight(colour: string, sky = ''): string {
  const channels = [1, 3, 5].map((at) => {
    const read = (hex: string) => Number.parseInt(hex.slice(at, at + 2), 16);
    const mixed = (NIGHT_TINT_PERCENT * read(colour) + (100 - NIGHT_TINT_PERCENT) * read(sky)) / 100;
    return Math.round(mixed).toString(16).padStart(2, '0');
  });
  return `#${channels.join('')}`;
}

/** Its three colours as the current theme shows them. */
function wallColors(wallpaper: Wallpaper): string[] {
  const colours = LOCK_GRADIENTS[wallpaper] ?? [];
  return darkOn() ? colours.map((colour, stop) => atNight(colour, DARK_SKY[stop])) : colours;
}

export function paintWall(element: HTMLElement, wallpaper: Wallpaper): void {
  const [first, middle = '', last] = wallColors(wallpaper);
  const { geometry } = walls;
  // The phone paints its bars with a straight gradient over the whole screen; ours must meet it without a seam.
  const picture = geometry
    ? {
        backgroundImage: `linear-gradient(180deg, ${first} 0%, ${middle} 50%, ${last} 100%)`,
        backgroundSize: `100% ${geometry.full}px`,
        backgroundPosition: `0 ${-geometry.top}px`,
        backgroundRepeat: 'no-repeat',
      }
    : { backgroundImage: `linear-gradient(160deg, ${first} 0%, ${middle} 55%, ${last} 100%)` };
  Object.assign(element.style, { backgroundColor: middle }, picture);
  walls.painted.set(element, wallpaper);
}

/** Continues a wallpaper behind a phone's system bars; null gives them back. */
export async function paintStrips(wallpaper: Wallpaper | null, ms: number): Promise<void> {
  if (wallpaper === null && walls.strips === null) return;
  walls.strips = wallpaper;
  try {
    await systemBars.setBackdrop({ colors: wallpaper === null ? [] : wallColors(wallpaper), ms });
  } catch {}
}

export function repaintWalls(): void {
  for (const [element, wallpaper] of walls.painted) paintWall(element, wallpaper);
  void paintStrips(walls.strips, 0);
}

export async function refreshWallGeometry(): Promise<void> {
  try {
    const insets = await systemBars.getInsets();
    if (insets && insets.full > 0) walls.geometry = { top: insets.top, full: insets.full };
  } catch {}
}
