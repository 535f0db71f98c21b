// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { connectNetwork } from './support/node/network';
import { loadPage } from './support/page';

/** What the brain and the game's end of the link call on `HalcyraPhone`. */
const PHONE_API = `
  askedLine knownFirstNames voiceByCode treatFact aiReady saveByName setPortrait open openProfile openYou
  needProfile whereAmI isVisible refreshHub notify openFrom viewing owner dev ownerName playthrough
  playthroughPending worldRead providerInfo providerUse providerModels providerTest providerSave
  providerSavePreset providerCloudSave providerUnlink voiceKey privacy usage strikes providerDelete
  providerSetModel redraw portraitUrl portraitCrop calendarForPhone planCancelFromPhone zoiPhoto setZoiPhoto
  photoVersions serviceStatus callCheck callBuildDm callEnded treatTalk treatStatus callSettingsChanged
  answerCall declineCall portraitStamp writingNow phoneSnapshot ownerTooYoung goneNow namesNow marriedNow
  spouseNow jobNow housematesNow proForce proPlan`;

/**
 * The imports sit inside functions so that an entry loads when it is called, after the page and
 * the globals are in place. For the game, the log entry loads before the game's.
 */
const ENTRIES = {
  game: () => import('../src/entries/log').then(() => import('../src/entries/game')),
  phone: () => import('../src/entries/phone'),
};

/**
 * Boots one host and lists what it lacks. The core modules are imported after the entry, from the
 * same module registry, so they are the copies that the entry filled; an import at the top of the
 * file would hold another set once the modules are reset.
 */
async function missingIn(host: keyof typeof ENTRIES): Promise<string[]> {
  loadPage(host);
  connectNetwork({});
  vi.stubGlobal('HalcyraRelayConfig', {});
  await ENTRIES[host]();
  const { services } = await import('../src/core/services');
  const { unsupplied } = await import('../src/core/wiring');
  const asked = host === 'game' ? PHONE_API.trim().split(/\s+/) : ['setWriting'];
  // `in` asks whether the name exists, whatever its value. Without a `HalcyraPhone`, each asked
  // name counts as absent.
  const absent = asked.filter((name) => !(name in (services.HalcyraPhone ?? {})));
  return [...unsupplied(host), ...absent.map((name) => `HalcyraPhone.${name}`)];
}

// Without the reset, what one host registered would still stand when the next case loads its own.
beforeEach(() => void vi.useFakeTimers().resetModules());
afterEach(() => void vi.useRealTimers());

it.each(['game', 'phone'] as const)('%s: every step, timer, port and screen is supplied', async (host) => {
  expect(await missingIn(host)).toEqual([]);
});

it('refuses a second step, timer, port or screen of the same name', async () => {
  // The whole game is loaded first, so that the step, timer, port and screen below are taken
  // already.
  await missingIn('game');
  const { saveLoaded } = await import('../src/core/lifecycle');
  const { onTimer } = await import('../src/core/timers');
  const { frame } = await import('../src/chrome/frame');
  const { defineScreen } = await import('../src/chrome/screens');
  const again = [
    () => saveLoaded.on('redraw', () => {}),
    () => onTimer('contacts', () => {}),
    () => frame.join(frame),
    () => defineScreen({ name: 'hub' }),
  ];
  for (const register of again) expect(register).toThrow(/registered twice/);
});
