/*
 * Checks how a pushed session takes over the phone: at once, or only after the lock screen has
 * covered a swap. Each test starts from fresh modules with one owner in place, pushes further
 * sessions, and looks at the session, the order of the save steps and the calls to the mocked lock
 * and navigation. Fake timers decide when the lock counts as closed.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';

/**
 * Hoisted because vi.mock calls run before the imports, and their factories need this object.
 * lockStart gives the token 1 after 240 ms.
 */
const chrome = vi.hoisted(() => ({
  lockStart: vi.fn(() => new Promise((covered) => setTimeout(covered, 240, 1))),
  lockFill: vi.fn(),
  // Called at every takeover, so it has to exist even though no test looks at it.
  lockRename() {},
  goHome: vi.fn(),
}));
vi.mock('../screens/lock', () => chrome);
vi.mock('./banners/young');
vi.mock('../chrome/nav', () => chrome);

/**
 * The module reset empties the waiting push and the last owner, which would otherwise leak between
 * tests. The imports must follow it to share the same new modules, and the listeners come before
 * the first session so that no step is missed.
 */
async function phoneOf(ownerId: string) {
  vi.resetModules();
  const { onSession } = await import('./take-session');
  const { session } = await import('../core/session');
  const { route } = await import('../chrome/screens');
  const { ownerChange, saveLoaded } = await import('../core/lifecycle');
  const steps: string[] = [];
  ownerChange.on('save the card edits', () => steps.push(`saved for ${session.ownerId}`));
  saveLoaded.on('reset the card', () => steps.push('closed unsaved'));
  onSession({ ownerId, saveId: 'S1' });
  route.screen = 'profile';
  return { onSession, session, steps };
}

// The mocks outlive the module reset, so their calls are cleared here.
beforeEach(() => void vi.useFakeTimers().clearAllMocks());
afterEach(() => void vi.useRealTimers().unstubAllGlobals());

// The clock push is laid over the waiting swap, so hour 8 replaces 7 while owner and name stay.
// The empty push changes nothing.
it('swaps under the lock, whatever clock pushes and redraw requests come meanwhile', async () => {
  const { onSession, session, steps } = await phoneOf('1');
  onSession({ ownerId: '2', ownerName: 'Joon', clock: { hour: 7 } });
  onSession({ clock: { hour: 8 }, quiet: true });
  onSession({});
  // Until the lock has closed, the old owner must remain in the session.
  expect(session.ownerId).toBe('1');
  await vi.advanceTimersByTimeAsync(240);
  expect(session).toMatchObject({ ownerId: '2', ownerName: 'Joon', clock: { hour: 8 } });
  // The edits are saved under '1', the hub is opened once, and lockFill gets the token from
  // lockStart.
  expect([steps, chrome.goHome.mock.calls, chrome.lockFill.mock.calls]).toEqual([
    ['saved for 1'],
    [[]],
    [[1]],
  ]);
});

// The session without an owner empties session.ownerId, so the next push finds nobody to swap from
// and skips the lock. The last named owner is still '1', which is why edits are saved for '1' when
// '2' comes, but not when '1' returns. With another save they are closed unsaved.
it.each([
  ['another Zoi', { ownerId: '2' }, ['saved for 1']],
  ['the same Zoi', { ownerId: '1' }, []],
  ['another Zoi of another save', { ownerId: '2', otherSave: true }, ['closed unsaved']],
])('after a session without an owner: %s', async (_, next, expected) => {
  const { onSession, session, steps } = await phoneOf('1');
  onSession({ ownerId: null, saveId: '' });
  onSession(next);
  expect([steps, session.ownerId]).toEqual([expected, next.ownerId]);
  expect(chrome.lockStart).not.toHaveBeenCalled();
});

// With a live call the swap skips the lock and is taken at once, so the absence of goHome is what
// keeps the call in view.
it('leaves a live call on the screen', async () => {
  const { onSession } = await phoneOf('1');
  vi.spyOn((await import('../screens/ports')).calling, 'live').mockReturnValue(true);
  onSession({ ownerId: '2' });
  await vi.advanceTimersByTimeAsync(240);
  expect(chrome.goHome).not.toHaveBeenCalled();
});

// The first name here has two words, so cutting at the first space would give the wrong one.
it("takes the game's word for where a first name ends", async () => {
  const { onSession } = await phoneOf('1');
  const ownerName = 'عبد الله حسن';
  onSession({ ownerId: '1', ownerName, firstNames: { [ownerName]: 'عبد الله' } });
  expect((await import('../core/session')).ownerFirst()).toBe('عبد الله');
});
