// @vitest-environment happy-dom

import { beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import { pass } from '../../../tests/support/node';
import { startPanel } from '../../../tests/support/panel';
import { backPressed } from '../../companion/back-button';
import { $, el, isHidden } from '../../core/basics/dom';
import { door } from '../../core/door';
import type { Settings } from '../../core/records/settings-record';
import { askConfirm, confirmShowing } from '../dialogs/confirm';
import { frame } from '../frame';
import { defineScreen, route, type ScreenName, screens, sectionOf } from '../screens';
import { tour } from '../tour';
import { back, goHome, nav, show, tourGo } from '.';
import { aiReady, nudgeYou } from './set-up';

/**
 * A set-up that passes both gates: a name, and an own provider that `aiReady` accepts. The cases
 * below change only the parts they name.
 */
const SET_UP = {
  playerName: 'Sam',
  provider: 'own',
  url: 'http://localhost:1234',
  key: '',
  model: '',
} as const;
/**
 * `startPanel` gets this one object once, so the tests change it in place and never swap it for
 * another.
 */
const settings: Settings = {};
const returnToPhone = vi.fn();

/**
 * Reads the sections and not `route.screen`, so in the middle of a slide it lists both the screen
 * that leaves and the one that comes.
 */
const visible = () => [...screens.keys()].filter((name) => !isHidden($(`scr-${name}`)));
const alert = () => (confirmShowing() ? $('cf-title').textContent : null);

beforeAll(() => {
  startPanel(settings);
  defineScreen({ name: 'hub', depth: 0 });
  for (const name of ['list', 'thread'] as const) defineScreen({ name, needs: ['profile', 'ai'] });
  for (const name of ['profile', 'settings', 'call', 'ai', 'patreon'] as const) defineScreen({ name });
  defineScreen({ name: 'appearance', depth: 2 });
  // `JSON.parse('{')` throws in the step 'draw it', and the redraw then calls `show` from inside
  // the step `redraw`. When the outer 'bring it in' runs, `route.screen` is already 'settings', so
  // 'memory' is never brought in over it.
  defineScreen({ name: 'memory', onShow: () => JSON.parse('{'), redraw: () => show('settings') });
  for (const name of screens.keys()) {
    if (!sectionOf(name)) $('panel').append(Object.assign(el('section'), { id: `scr-${name}` }));
  }
  // The phone app's cover, for its Back button.
  $('panel').append(Object.assign(el('div', 'hidden'), { id: 'young' }));
  vi.spyOn(frame, 'backOut').mockImplementation(returnToPhone);
});

beforeEach(() => {
  // `SET_UP` has no `cloud` or `linkWait`, so without the two undefined values a connection from
  // an earlier test would stay.
  Object.assign(settings, SET_UP, { cloud: undefined, linkWait: undefined });
  // An active tour opens every gate, so the gates can refuse something only while this says false.
  vi.spyOn(tour, 'active').mockReturnValue(false);
  // Empties the stack and shows the hub without a slide. That settles any slide, and closes any
  // dialog, which the test before left behind.
  goHome();
});

describe('moving between screens', () => {
  it('leaves nothing of a slide that another one cut short', async () => {
    nav('settings');
    await pass(100);
    nav('appearance');
    // The second move settles the first slide before it starts its own. The hub is therefore
    // hidden already, and just the two screens of the new slide are left.
    expect(visible().sort()).toEqual(['appearance', 'settings']);
    const takesTaps = (name: ScreenName) => sectionOf(name)?.style.pointerEvents !== 'none';
    expect(visible().filter(takesTaps)).toEqual(['appearance']);
    await pass(400);
    expect(visible()).toEqual(['appearance']);
    // `settle` sets each inline style of a slide back to an empty string, so one left over would
    // show up here.
    for (const name of screens.keys()) expect(sectionOf(name)?.style.cssText).toBe('');
  });

  it('ends a slide whose frames have stalled', async () => {
    // The callback is never called, so no frame can carry the slide to its end. It has to finish
    // without them.
    const stalled = vi.spyOn(globalThis, 'requestAnimationFrame').mockReturnValue(0);
    nav('settings');
    await pass(320 + 250);
    expect(visible()).toEqual(['settings']);
    stalled.mockRestore();
  });

  // Both return from `forward` before it pushes onto the stack: 'credits' because `screens` lacks
  // it, 'hub' because it is the current screen.
  it.each<ScreenName>(['hub', 'credits'])(
    'stays as it is on nav to %s, which shows already or which this host lacks',
    (name) => {
      nav(name);
      expect(route).toMatchObject({ screen: 'hub', stack: [] });
    },
  );

  // The stack is hub, list, thread in both cases. The profile keeps `openId`, so Back finds the
  // thread again. The call sets it to null, so `isPassedOver` drops the thread and the list is
  // next.
  it.each([
    ['profile', 'thread'],
    ['call', 'list'],
  ] as const)('goes back from %s over a conversation to %s', (above, landsOn) => {
    nav('list');
    // Has to come after `nav('list')`, which sets `openId` to null.
    route.openId = '7';
    nav('thread');
    nav(above);
    back();
    expect(route.screen).toBe(landsOn);
  });

  it('walks back through the cards, the screens, then out to the game', () => {
    nav('you');
    // `nav('you')` empties the trail when it comes from another screen, so the earlier card can be
    // added only after it.
    route.profileTrail.push('7');
    back();
    expect(route).toMatchObject({ screen: 'profile', profileId: '7' });
    back();
    expect(returnToPhone).not.toHaveBeenCalled();
    back();
    expect(returnToPhone).toHaveBeenCalledOnce();
  });

  it('still shows a screen whose drawer throws, and follows one that moves on', async () => {
    nav('memory');
    expect(visible()).toEqual(['settings']);
  });

  it('gives a tour jump the stack that Back expects', () => {
    // The depth of 2 takes the first two entries of `wayDown`, whichever screen the tour jumps
    // from.
    tourGo('appearance');
    expect(route.stack).toEqual(['hub', 'settings']);
  });

  it('spends the hardware Back button on a dialog, a screen, then leaving', async () => {
    nav('settings');
    askConfirm();
    expect(backPressed()).toBe('closed');
    await pass(200);
    expect([backPressed(), backPressed()]).toEqual(['back', 'exit']);
  });
});

describe('the set-up gates', () => {
  // The name is checked before the AI, so the first row, which lacks both, gets the profile title.
  // Its name is a blank, which `trim` reduces to nothing.
  it.each<[Settings, string]>([
    [{ playerName: ' ', url: '' }, 'Set up your profile first'],
    [{ url: '' }, 'Choose an AI first'],
    [{ provider: 'cloud' }, 'Link Patreon first'],
    [{ provider: 'cloud', linkWait: { token: 't' } }, "You're in line"],
  ])('refuse a chat with %o, except to the tour', async (missing, title) => {
    Object.assign(settings, missing);
    nav('list');
    await pass(1000);
    expect(alert()).toBe(title);
    expect(route).toMatchObject({ screen: 'hub', stack: [] });
    expect(document.querySelectorAll('.hc-noai .needs-ai')).toHaveLength(3);

    // The settings are still incomplete here; the tour alone makes `lacks` return false.
    vi.spyOn(tour, 'active').mockReturnValue(true);
    nav('list');
    expect(route.screen).toBe('list');
  });

  it('let Back pass what was shut meanwhile, without a question', () => {
    nav('settings');
    nav('list');
    nav('profile');
    // The list loses its AI while it lies in the stack. `popScreen` asks `lacksAny`, which opens
    // no Confirm, and goes on down to the settings.
    settings.url = '';
    back();
    expect([route.screen, route.stack, alert()]).toEqual(['settings', ['hub'], null]);
  });

  it('ask for no name while the settings are still on their way', () => {
    Object.assign(settings, { playerName: '' });
    // Until the settings are read, `profileReady` returns true whatever the name holds.
    const read = vi.spyOn(door.setUp, 'settingsRead').mockReturnValue(false);
    nav('list');
    read.mockRestore();
    expect(route.screen).toBe('list');
  });

  // The second and third rows differ in the model alone: a blank one does not count.
  it.each<[Settings, boolean]>([
    [{}, true],
    [{ url: 'https://ai.example.com/v1', key: 'k', model: ' ' }, false],
    [{ url: 'https://ai.example.com/v1', key: 'k', model: 'm' }, true],
    [{ provider: 'cloud', cloud: { key: 'k' } }, true],
  ])('take %o as an AI that is ready: %s', (connection, ready) => {
    Object.assign(settings, connection);
    expect(aiReady()).toBe(ready);
  });

  // The alert for a missing choice has no `leadsTo`, so Yes falls back on `aiChoice`, which is
  // 'ai' where no 'provider' screen is defined. The link alert names 'patreon' itself.
  it.each([
    [{ url: '' }, 'ai'],
    [{ provider: 'cloud' }, 'patreon'],
  ])('lead from %o to the screen %s', (missing, leadsTo) => {
    Object.assign(settings, missing);
    nav('list');
    $('cf-yes').click();
    expect(route.screen).toBe(leadsTo);
  });

  it('point at the You tile until there is a name', async () => {
    settings.playerName = '';
    nav('settings');
    nav('list');
    $('cf-yes').click();
    // Yes goes to the hub only after `AFTER_CONFIRM_MS`, so the route has not changed right after
    // the click.
    await pass(190);
    expect(route.screen).toBe('hub');
    expect(document.querySelector('.nudge .nudge-glow')).not.toBeNull();

    settings.playerName = 'Sam';
    // Without an argument it keeps the earlier `on`, sees that there is a name now, and lets the
    // glow fade before it removes it.
    nudgeYou();
    await pass(360);
    expect(document.querySelector('.nudge, .nudge-glow')).toBeNull();
  });
});
