export type Weight = 'regular' | 'bold' | 'fill' | 'duotone';

/** A glyph of the Phosphor set, its weight and its colour; a second colour makes the "-dk" twin. */
export type Icon = readonly [glyph: string, weight: Weight, colour: string, dark?: string];

/** Every `icons/<name>.svg` that the page asks for. */
export const ICONS: Record<string, Icon> = {
  // The panel
  // Chats
  // The hub
  'hub-talk': ['chat-teardrop-dots', 'fill', '#ffffff'],
  'hub-dms': ['paper-plane-tilt', 'fill', '#ffffff'],
  'hub-contacts': ['users', 'fill', '#ffffff'],
  'hub-settings': ['gear-six', 'fill', '#ffffff'],
};
