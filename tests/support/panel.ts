import { vi } from 'vitest';
import { installChrome } from '../../src/chrome/install';
import { $, setHidden } from '../../src/core/basics/dom';
import { door } from '../../src/core/door';
import type { Settings } from '../../src/core/records/settings-record';
import { publish } from '../../src/core/services';
import { startTimers } from '../../src/core/timers';
import { setUp } from '../../src/game/door/set-up';
import { loadPage } from './page';

/** The chrome alone, for its own tests that put other screens or another keyboard around it. Once for each file. */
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
