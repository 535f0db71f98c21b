/*
 * Holds the words of the alerts that open when a screen needs a player's name or an AI and does
 * not have it. The set-up checks pick an AI alert by its kind, hand its words to the Confirm and
 * use `leadsTo` for where Yes goes. `QB` chooses between two wordings once, when the module loads.
 */
import { QB } from '../../core/build';
import type { ScreenName } from '../screens';

/**
 * Has no `leadsTo`, because `needProfile` handles Yes itself: it goes to the hub and points at the
 * You tile.
 */
export const PROFILE_ALERT = {
  title: 'Set up your profile first',
  msg: 'Your Ruza need to know who you are before you can talk to them. Add your name on your You card.',
  yes: 'Show me',
};

/** What stands between the player and an AI. */
export type AiAlert = 'choice' | 'link' | 'seat' | 'key';

interface Alert {
  title: string;
  msg: string;
  yes: string;
  no?: string;
  /** Where Yes leads, when not to the choice of an AI. */
  leadsTo?: ScreenName;
}

/**
 * Stops in the middle of a sentence, which both wordings of the `choice` message finish.
 */
const PICK_EITHER =
  'Nimbla needs an AI to write your Ruza’ replies; pick either one. Your own provider (OpenAI, Gemini, OpenRouter, a model on your own PC and more)';

export const AI_ALERTS: Record<AiAlert, Alert> = {
  choice: {
    title: 'Choose an AI first',
    msg: QB
      ? `${PICK_EITHER} needs nothing from us. Nimbla AI is the ready-made AI; its key comes from the Nimbla website.`
      : `${PICK_EITHER} needs no Patreon. Patreon is only for Nimbla AI, the ready-made AI.`,
    yes: 'Choose your AI',
  },
  link: {
    title: 'Link Patreon first',
    msg: 'Nimbla AI needs a Patreon link: follow Nimbla on Patreon, then link your account. Or pick your own AI provider instead.',
    yes: 'Link Patreon',
    no: 'Not now',
    leadsTo: 'patreon',
  },
  seat: {
    title: "You're in line",
    msg: 'Your place in line is not ready yet. Nimbla will link you when one opens. You can also pick your own AI provider instead.',
    yes: 'See my place',
    no: 'Not now',
    leadsTo: 'patreon',
  },
  key: {
    title: 'Add your Nimbla AI key',
    msg: 'Nimbla AI needs a key: get one from the Nimbla website, then paste it under Settings > AI text provider. Or pick your own AI provider instead.',
    yes: 'Add key',
    no: 'Not now',
  },
};
