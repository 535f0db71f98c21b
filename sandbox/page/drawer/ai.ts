/*
 * Builds the drawer section that makes the AI fail on demand. The controls must answer at once
 * while the server answers later, so they read a local copy, and drawing the status note is what
 * asks for the next one.
 */
import { aiLevers } from '../../ai/remote';
import { buttons, note, type Section } from './controls';

/** The script lives in the server and outlasts the page, so the drawer asks how it stands. */
export function aiSection(): Section {
  const ai = aiLevers(location.origin);
  let known = { down: false, queued: 0, held: 0 };
  async function look(): Promise<void> {
    // A failed request becomes null, which keeps the last known state on show.
    const status = await ai.status().catch(() => null);
    if (status) known = { ...status, down: status.down !== null };
  }
  function standing(): string {
    // Not awaited, so the sentence below tells of an earlier reply and the new one appears at a
    // later refresh.
    void look();
    return `Troubles waiting for a text: ${known.queued}. Answers held back: ${known.held}.`;
  }
  function setDown(down: boolean): void {
    // Set before the server hears of it, or the next refresh would flip the switch back.
    known.down = down;
    void (down ? ai.down() : ai.up());
  }
  return {
    title: 'Make the AI misbehave',
    controls: [
      { kind: 'switch', label: 'Outage', get: () => known.down, set: setDown },
      buttons(
        ['Refuse briefly', () => ai.next({ refuse: 'brief' })],
        ['Daily limit', () => ai.next({ refuse: 'dailyLimit' })],
        ['Stay silent', () => ai.next({ holdAfter: 0 })],
        ['Behave again', () => ai.behave()],
      ),
      { kind: 'note', text: standing },
      note("Each button strikes your next text, as long as the sandbox's own AI is the one answering."),
    ],
  };
}
