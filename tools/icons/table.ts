/**
 * Maps each icon name to the recipe for drawing it: a glyph, a weight and one or two colours. A
 * row gets its colours by spreading a day and night pair, which fills the third and fourth places
 * of the tuple, or by giving one colour, which leaves the fourth place absent and so makes no
 * twin. The rows for tiles go through a helper that fixes the weight and looks the colour up by
 * tint. Everything is plain data worked out once as the module loads, so the pairs and the helper
 * have to stand above the table that uses them.
 */
export type Weight = 'regular' | 'bold' | 'fill' | 'duotone';

/** A glyph of the Phosphor set, its weight and its colour; a second colour makes the "-dk" twin. */
export type Icon = readonly [glyph: string, weight: Weight, colour: string, dark?: string];

// The palette's colours, by day and by night.
const INK = ['#2b2750', '#f0edfb'] as const;
/**
 * `as const` matters on these pairs: it keeps the length at exactly two, so `...SOFT` fits the
 * last two places of an `Icon`. As a plain `string[]` the spread could have any length, and the
 * rows would no longer type-check.
 */
const SOFT = ['#5a5480', '#bdb7d9'] as const;
/**
 * Used in two ways. `...FAINT` gives a row both colours, as in `chevron-right`, while `FAINT[0]`
 * gives the day colour alone, as in `x-grey` and `rc-sent`, which therefore have no twin. A change
 * to the first value reaches both kinds of row, a change to the second only the spread ones.
 */
const FAINT = ['#9892b8', '#928daf'] as const;
/**
 * Spread into a row it gives, for `chevron-purple`, `['caret-right', 'bold', '#6448c8',
 * '#c4b3ff']`.
 */
const ACCENT = ['#6448c8', '#c4b3ff'] as const;
/**
 * `trash` and `rc-failed` write their own red, `#ec5f66`, so a change here does not reach them.
 */
const DANGER = ['#e5484d', '#ff8d92'] as const;
/**
 * `rel-business` repeats the first value as a literal and has no twin, so it has to be changed
 * separately if the two are to stay alike.
 */
const AMBER = ['#e8a13a', '#f0bb68'] as const;
/**
 * `rel-friend` and `app-dms` hold the same day blue as a literal, without the night one, and do
 * not follow a change made here.
 */
const LINK = ['#4a90e2', '#8dbcf7'] as const;
/** For an icon without a twin: it reads on both grounds. */
const EITHER = '#8b6cf0';

/** The ink that goes with each tint of a row's tile. Tiles keep their colours at night. */
const ON_TILE = { lilac: '#7a5ae0', pink: '#d4568f', peach: '#d27a24', mint: '#219a6f', blue: '#3f7fd9' };

/**
 * Returns three places and no fourth, since a tile looks the same by night and its ink needs no
 * twin: `onTile('heart', 'pink')` gives `['heart', 'duotone', '#d4568f']`. A tint that is not a
 * key of `ON_TILE` fails to compile, so a new tint needs its ink there first.
 */
const onTile = (glyph: string, tint: keyof typeof ON_TILE): Icon => [glyph, 'duotone', ON_TILE[tint]];

/** Every `icons/<name>.svg` that the page asks for. */
export const ICONS: Record<string, Icon> = {
  // The panel
  check: ['check', 'bold', '#ffffff'],
  'arrow-left': ['caret-left', 'bold', ...INK],
  'app-backup': ['clock-counter-clockwise', 'bold', '#3aa979'],
  'chevron-right': ['caret-right', 'bold', ...FAINT],
  'chevron-purple': ['caret-right', 'bold', ...ACCENT],
  'fold-chev': ['caret-down', 'bold', ...SOFT],
  'move-up': ['arrow-up', 'bold', ...SOFT],
  'move-down': ['arrow-down', 'bold', ...SOFT],
  'pencil-v2': ['pencil-simple', 'bold', ...SOFT],
  'check-blue-v2': ['check', 'bold', ...LINK],
  'check-circle': ['check-circle', 'fill', EITHER],
  'call-mic': ['microphone', 'fill', '#ffffff'],
  'call-play': ['play', 'fill', ...ACCENT],
  'call-pause': ['pause', 'fill', ...ACCENT],
  trash: ['trash', 'bold', '#ec5f66'],
  search: ['magnifying-glass', 'bold', '#908ab0'],
  'block-chip': ['prohibit', 'bold', ...DANGER],
  'block-slash': ['prohibit', 'bold', ...SOFT],
  'block-slash-danger': ['prohibit', 'bold', ...DANGER],
  compose: ['note-pencil', 'bold', ...INK],
  'compose-purple': ['note-pencil', 'bold', ...ACCENT],
  'boot-save': ['floppy-disk', 'duotone', ...ACCENT],
  'boot-zoi': ['user-circle', 'duotone', ...ACCENT],
  'boot-contacts': ['address-book', 'duotone', ...ACCENT],
  'boot-chats': ['chats-circle', 'duotone', ...ACCENT],
  'boot-lua': ['device-mobile', 'duotone', ...ACCENT],
  'boot-keys': ['key', 'duotone', ...ACCENT],
  'boot-settings': ['gear-six', 'duotone', ...ACCENT],
  'boot-backup': ['clock-counter-clockwise', 'duotone', ...ACCENT],
  'boot-portraits': ['image', 'duotone', ...ACCENT],
  'boot-generic': ['sparkle', 'duotone', ...ACCENT],
  'boot-tick': ['check', 'bold', '#fff'],
  'boot-arc': ['circle-notch', 'bold', EITHER],
  // Settings
  'set-ai': ['sparkle', 'duotone', EITHER],
  'set-appearance': onTile('palette', 'pink'),
  'set-patreon': onTile('heart', 'pink'),
  'set-version': onTile('info', 'blue'),
  'set-voiceprov': onTile('waveform', 'peach'),
  'set-phoneapp': onTile('device-mobile', 'blue'),
  'set-gamelink': onTile('link', 'blue'),
  'set-convo': onTile('chats-circle', 'blue'),
  'set-autonomy': onTile('person-simple-walk', 'mint'),
  'set-memory': onTile('brain', 'lilac'),
  'set-backup': onTile('clock-counter-clockwise', 'mint'),
  'set-status': onTile('pulse', 'blue'),
  'set-trouble': onTile('wrench', 'peach'),
  'set-forget': onTile('broom', 'pink'),
  'set-replay': onTile('graduation-cap', 'lilac'),
  'set-credits': onTile('hand-heart', 'peach'),
  // People
  'act-talk-v2': ['chat-teardrop-dots', 'fill', '#ffffff'],
  'act-message-v2': ['chat-circle', 'fill', '#ffffff'],
  'act-add-v2': ['user-plus', 'fill', '#ffffff'],
  'act-remove-v2': ['user-minus', 'fill', '#ffffff'],
  'act-memory': ['brain', 'fill', '#ffffff'],
  'act-call': ['phone', 'fill', '#ffffff'],
  'rel-friend': ['smiley', 'fill', '#4a90e2'],
  'rel-romance': ['heart', 'fill', '#ef4a7b'],
  'rel-business': ['briefcase', 'fill', '#e8a13a'],
  'rel-family': ['house', 'fill', '#3aa979'],
  'pf-photo-edit': ['pencil-simple', 'fill', '#ffffff'],
  'no-contacts': ['address-book', 'duotone', EITHER],
  'mem-pin': ['push-pin', 'bold', '#908ab0'],
  'mem-pinned': ['push-pin', 'fill', EITHER],
  // Chats
  send: ['arrow-up', 'bold', '#ffffff'],
  'no-phone': ['device-mobile-slash', 'duotone', ...FAINT],
  wave: ['hand-waving', 'duotone', EITHER],
  thought: ['cloud', 'duotone', '#a288f7'],
  mark: ['bookmark-simple', 'fill', EITHER],
  'x-grey': ['x', 'bold', FAINT[0]],
  'th-call': ['phone', 'fill', EITHER],
  'th-more': ['dots-three-outline', 'fill', EITHER],
  'rc-sent': ['check', 'bold', FAINT[0]],
  'rc-delivered': ['checks', 'bold', FAINT[0]],
  'rc-read': ['checks', 'bold', '#35b37e'],
  'rc-failed': ['warning-circle', 'fill', '#ec5f66'],
  'rx-love': ['heart', 'fill', '#ffffff'],
  'rx-like': ['thumbs-up', 'fill', '#ffffff'],
  'rx-dislike': ['thumbs-down', 'fill', '#ffffff'],
  'rx-haha': ['smiley', 'fill', '#ffffff'],
  'rx-emph': ['exclamation-mark', 'bold', '#ffffff'],
  'rx-question': ['question-mark', 'bold', '#ffffff'],
  'rx-love-c': ['heart', 'fill', '#f4588e'],
  'mn-forget': ['bookmark-simple', 'fill', EITHER],
  'jump-down-v2': ['arrow-down', 'bold', ...ACCENT],
  'mn-copy': ['copy', 'regular', ...INK],
  'mn-remember': ['bookmark-simple', 'regular', ...INK],
  'mn-reply': ['arrow-bend-up-left', 'regular', ...INK],
  'mn-resend': ['arrow-clockwise', 'regular', ...INK],
  'rx-like-c': ['thumbs-up', 'fill', ...LINK],
  'rx-dislike-c': ['thumbs-down', 'fill', ...SOFT],
  'rx-haha-c': ['smiley', 'fill', ...AMBER],
  'rx-emph-c': ['exclamation-mark', 'bold', ...DANGER],
  'rx-question-c': ['question-mark', 'bold', ...ACCENT],
  // The tour's example
  'rx-like-g': ['thumbs-up', 'fill', FAINT[0]],
  'rx-dislike-g': ['thumbs-down', 'fill', FAINT[0]],
  'rx-haha-g': ['smiley', 'fill', FAINT[0]],
  'rx-emph-g': ['exclamation-mark', 'bold', FAINT[0]],
  'rx-question-g': ['question-mark', 'bold', FAINT[0]],
  // The hub
  'app-talk': ['chat-teardrop-dots', 'fill', EITHER],
  'app-dms': ['chats-circle', 'fill', '#4a90e2'],
  'hub-talk': ['chat-teardrop-dots', 'fill', '#ffffff'],
  'hub-dms': ['chats-circle', 'fill', '#ffffff'],
  'hub-contacts': ['users', 'fill', '#ffffff'],
  'hub-settings': ['gear-six', 'fill', '#ffffff'],
};
