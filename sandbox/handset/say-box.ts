/** The box under the phone in which to type what one would say on a call. */
import { make } from '../page/dom';
import type { Handset } from './handset';

const LOOK_MS = 100;

/** Stands in for the finger too: it presses the record button, and again once the phone is listening. */
function speakInto(app: Document, { levers }: Handset, words: string): void {
  const doing = (className: string) => app.getElementById('scr-call')?.classList.contains(className);
  const press = () => app.getElementById('cl-ptt')?.dispatchEvent(new Event('pointerdown'));
  const waiting = setInterval(() => {
    if (!doing('ph-live')) return clearInterval(waiting);
    if (!doing('ac-listening')) return press();
    clearInterval(waiting);
    levers.say(words);
    press();
  }, LOOK_MS);
  setTimeout(() => clearInterval(waiting), 100 * LOOK_MS);
}

/** `phoneWindow` gives the window of the handset's page, while there is one. */
export function sayBox(phoneWindow: () => (Window & { handset?: Handset }) | null | undefined): HTMLElement {
  const hint = 'On a call, type what you say and press Enter';
  const box = make('input', { id: 'say-box', placeholder: hint, ariaLabel: hint, autocomplete: 'off' });
  box.onkeydown = ({ key }) => {
    const phone = phoneWindow();
    const app = phone?.frames[0]?.document;
    if (key !== 'Enter' || !box.value.trim() || !app || !phone?.handset) return;
    speakInto(app, phone.handset, box.value);
    box.value = '';
  };
  return box;
}
