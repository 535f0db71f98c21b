import { vi } from 'vitest';
import { installChrome } from '../../src/chrome/install';
import { $, setHidden } from '../../src/core/dom';
import { door } from '../../src/core/door';
import { publish } from '../../src/core/services';
import type { Settings } from '../../src/core/settings-record';
import { startTimers } from '../../src/core/timers';
import { setUp } from '../../src/game/door/set-up';
import { loadPage } from './page';

/** The real page with only the panel's chrome running, on fake timers. Once for each test file. */
export function startPanel(settings: Settings = {}, install = (): void => {}): void {
  vi.useFakeTimers();
  loadPage();
  for (const id of ['app-root', 'panel']) setHidden($(id), false);
  publish('HalcyraChat', { getCfg: () => settings, update: (patch) => void Object.assign(settings, patch) });
  door.provide('setUp', setUp);
  installChrome();
  install();
  startTimers('game');
  vi.advanceTimersByTime(1);
}

export const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);

export function mouse(target: EventTarget | null, type: string, clientY = 0): void {
  target?.dispatchEvent(new MouseEvent(type, { bubbles: true, cancelable: true, clientY }));
}

export function key(target: EventTarget, name: string): void {
  target.dispatchEvent(new KeyboardEvent('keydown', { key: name, bubbles: true, cancelable: true }));
}
