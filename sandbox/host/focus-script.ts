import type { Host } from '../../src/core/host-env';

const isTextBox = (target: EventTarget | null): boolean =>
  target instanceof HTMLTextAreaElement || target instanceof HTMLInputElement;

/** The game's own script in the view: it asks for the keyboard while a text box has the focus. */
export function installFocusScript(scope: Host): void {
  // Looked up at each call, because the mod watches these messages by wrapping `engine.call`.
  const request = (message: object) => scope.engine?.call('_uimod_request', JSON.stringify(message));
  const keyboard = (focused: boolean) => (event: FocusEvent) => {
    if (!isTextBox(event.target)) return;
    request({
      type: 'event',
      event: 'ui.set_keyboard_focus',
      params: JSON.stringify({ focused }),
      promiseId: 0,
    });
  };
  document.addEventListener('focus', keyboard(true), true);
  document.addEventListener('blur', keyboard(false), true);

  // The first click after the pointer comes back into the view asks for the view's focus.
  let pointerWasAway = true;
  document.documentElement.addEventListener('mouseleave', () => {
    pointerWasAway = true;
  });
  document.addEventListener('mousedown', () => {
    if (pointerWasAway) request({ type: 'view', action: 'focus' });
    pointerWasAway = false;
  });
}
