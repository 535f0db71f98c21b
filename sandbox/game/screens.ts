import type { BlockingReport } from '../../src/core/commands/ui';

const NOT_BLOCKED: BlockingReport = {
  blocked: false,
  loading: false,
  cat_talk: false,
  primary_kind: '',
  primary_detail: '',
  input_block_ui_type: '',
  pause_reasons: [],
  popup_count: 0,
};

const BLOCKING_SCREENS = {
  loading: { blocked: true, loading: true, primary_kind: 'loading' },
  cutscene: { blocked: true, primary_kind: 'level_sequence' },
  popup: { blocked: true, primary_kind: 'popup', popup_count: 1 },
  menu: { blocked: true, primary_kind: 'modal_ui', primary_detail: 'GameMenu' },
  createAZoi: { pause_reasons: ['CharacterCustomization'] },
  guide: { blocked: true, cat_talk: true, primary_kind: 'cat_talk' },
  /** An event's box holds the game although it is not on screen. */
  stuckEvent: { pause_reasons: ['SocialEventPopup'] },
} satisfies Record<string, BlockingReport>;

export type BlockingScreen = keyof typeof BLOCKING_SCREENS;

export const blockingReport = (screen: BlockingScreen | null): BlockingReport => ({
  ...NOT_BLOCKED,
  ...(screen && BLOCKING_SCREENS[screen]),
});

/** Windows that open beside or over the phone. The relationship panel is none: it opens inside the HUD. */
export const WINDOWS = {
  zoiCard: { ui_type: 'CatOperator', layer: 'Game', z_order: 20 },
  cheatBox: { ui_type: 'UserCheat', layer: 'Cheatbox', z_order: 90 },
  otherMod: { ui_type: 'ModWindow', layer: 'Game', z_order: 30 },
  relationships: null,
};

export type GameWindow = keyof typeof WINDOWS;
