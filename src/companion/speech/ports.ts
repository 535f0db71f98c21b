import { port } from '../../core/port';

/** The screens on which voices and their services are chosen. */
export const voiceSettings = port('the voice settings', 'phone', {
  /** Draws the Voice provider row in Settings. */
  drawListen(): void {},
  /** Draws the Voice provider page, after a key has changed. */
  redrawPage(): void {},
  /** Fills the Voice row of the played Zoi's own card. */
  profileVoice(): void {},
  /** Has the played Zoi's voice made, once a call with them is live. */
  prepareAuto(_callId: string): void {},
});
