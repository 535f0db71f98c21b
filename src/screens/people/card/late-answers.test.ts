/** A restless player on a slow game. Every answer and every typed word says whose it is: "[park 103]". */
import { expect, it } from 'vitest';
import {
  brain,
  CAST,
  changeBrain,
  FELIX,
  fill,
  GRACE,
  JUN,
  MINA,
  pass,
  read,
  SORA,
  screen,
  shown,
  slowly,
  startHost,
  tap,
} from '../../../../tests/support/node';

/**
 * Each test walk makes this many random moves.
 */
const STEPS = 60;
const SLOWEST_MS = 900;
/** Ids that both saves have, for other people. */
const PEOPLE = [MINA, JUN, SORA, GRACE, FELIX];
/**
 * The fields that the walk types into. The memory store wrappers below cover each of them.
 */
const ROWS = ['facts', 'secrets', 'pre.fears', 'nick', 'note.you'];
/** The played Zoi alone keeps these. */
const OWNERS_ROWS = ['nick', 'note.you'];

const anyTime = () => Math.random() * SLOWEST_MS;
const anyOf = <T>(things: readonly T[]) => things[Math.floor(Math.random() * things.length)];
/**
 * Does nothing when no such element is shown, so a move that is impossible right now is simply
 * skipped.
 */
const click = (selector: string) => anyOf(shown(selector))?.click();

async function slowGame() {
  const host = await startHost({ settings: { tourSeen: true } });
  await host.openApp();
  // The mark joins the save and the id, since the same id is another person in the other save.
  const whose = (id: unknown) => `[${host.game.world.save} ${id}]`;
  // The mark is made when the question is asked and only the answer is delayed, so an answer that
  // arrives after a save change still carries the save it was asked in.
  const late =
    <T>(answer: (mark: string) => T) =>
    (id: unknown) =>
      slowly(anyTime(), answer(whose(id)));
  changeBrain({
    HalcyraChat: { profileFacts: late((home) => ({ home })) },
    HalcyraLooks: { parts: late((mark) => ({ lasting: `- Hair: ${mark}`, current: `- ${mark}: a scar` })) },
    HalcyraVoice: {
      traits: late((name) => ({ nature: { id: name, name }, ambition: name, school: name })),
      likesNow: late((mark) => ({ like: [mark], dislike: [] })),
    },
  });

  /** What reached the memory store: each as the place where it was filed, and the words. */
  const stored: string[] = [];
  // The real functions are taken before they are replaced, so the wrappers can pass each call on
  // to them.
  const { saveProfile, setNickname, setNotes } = brain.HalcyraMemory;
  const ownersText = (usual: typeof setNotes) => (owner: string, id: string, text: string) => {
    stored.push(`${whose(id)} by ${owner}: ${text}`);
    return usual?.(owner, id, text);
  };
  changeBrain({
    HalcyraMemory: {
      setNickname: ownersText(setNickname),
      setNotes: ownersText(setNotes),
      saveProfile(id, patch) {
        // One of three fields is recorded, matching the rows facts, secrets and pre.fears.
        stored.push(`${whose(id)}: ${patch.facts ?? patch.secrets ?? patch.sections?.fears?.v}`);
        return saveProfile?.(id, patch);
      },
    },
  });
  return { ...host, whose, stored };
}

it.each([1, 2])('keeps every answer and every typed word with its own person (walk %i)', async () => {
  const { sandbox, game, whose, stored } = await slowGame();
  // Imported only now, so that the modules are the ones the started host uses.
  const { route } = await import('../../../chrome/screens');
  const { door } = await import('../../../core/door');
  const { session } = await import('../../../core/session');
  const { openProfile } = await import('../../open-profile');
  const typed: string[] = [];
  const seen = new Set<string>();
  const rowIsOpen = () => shown('.pf-row.editing').length > 0;

  async function type(): Promise<void> {
    const name = anyOf(ROWS) ?? '';
    const row = `[data-edit="${name}"]`;
    // Skips a row that is already open, so words typed there earlier are not overwritten and
    // missed in the count.
    if (screen() !== 'profile' || shown(`${row}.editing`).length > 0) return;
    // Built in the same form as the entries in stored, before any wait, so the two lists can be
    // compared directly.
    const place = whose(route.profileId) + (OWNERS_ROWS.includes(name) ? ` by ${session.ownerId}` : '');
    // The running count makes each text unique, and the first name gives the card somebody to link
    // to.
    const words = `${whose(route.profileId)} ${typed.length} ${sandbox.zoi(Number(anyOf(PEOPLE))).first}`;
    click(`${row} .pf-value`);
    await fill(`${row} .pf-input`, words);
    typed.push(`${place}: ${words}`);
  }

  function load(): void {
    // The one way to lose words: in the other save the open row's id is somebody else's.
    if (rowIsOpen()) typed.pop();
    // Switches to whichever of the two saves is not loaded.
    sandbox.loadSave(game.world.save === 'park' ? 'holt' : 'park');
  }

  const visit = () => openProfile(anyOf(PEOPLE));
  // Eleven entries with equal chances, so repeats set the weight: visiting and typing come up
  // three times in eleven each, loading once.
  const moves = [
    ...[visit, visit, visit, type, type, type, load],
    () => click('#scr-profile .pf-link'),
    () => click('#scr-profile .pf-tab'),
    () => click('#scr-profile .back-btn'),
    () => sandbox.play(sandbox.played() === CAST.played ? CAST.spouse : CAST.played),
  ];

  function expectOnePerson(): void {
    if (screen() !== 'profile') return;
    const marks =
      read('#pf-name, #scr-profile .pf-kv, #scr-profile .pf-value')
        .join()
        .match(/\[\w+ \d+\]/g) ?? [];
    // Any mark of another person, or of the same id in the other save, fails the walk.
    expect(marks.filter((mark) => mark !== whose(route.profileId))).toEqual([]);
    for (const mark of marks) seen.add(mark);
    // The names are the earlier save's until the game has answered.
    if (!door.people.contactsRead()) return;
    const { first, last } = sandbox.zoi(Number(route.profileId));
    const nickname = brain.HalcyraMemory.nickname?.(session.ownerId ?? '', route.profileId ?? '');
    // Besides the full name and the nickname, the two general titles are allowed.
    expect([`${first} ${last}`, nickname, 'Unknown', 'Your Zoi']).toContain(read('#pf-name')[0]);
  }

  for (let step = 0; step < STEPS; step++) {
    sandbox.clearFaults();
    // Old delays are cleared first, then forty new ones are set, each with its own random length,
    // so answers can overtake one another.
    for (let command = 0; command < 40; command++) sandbox.delay('*', anyTime());
    await anyOf(moves)?.();
    for (let glance = 0; glance < 3; glance++) {
      // Each glance waits under 300 ms while an answer may take up to 900, so many answers land
      // during later moves.
      await pass(anyTime() / 3);
      expectOnePerson();
    }
  }
  // Leaves the last card first, so that a row still open there is stored before the lists are
  // compared.
  openProfile('player');
  // Order counts as well: nothing may be lost, stored twice or filed under another person or
  // owner.
  expect(stored).toEqual(typed);
  // Needs more than five different marks, so a walk in which hardly any answer reached the screen
  // does not pass.
  expect(seen.size).toBeGreaterThan(PEOPLE.length);
});

it("gives up the earlier save's name, with a row open and for somebody who is dead in this one", async () => {
  const { sandbox, openApp } = await startHost({ save: 'holt' });
  await openApp();
  const { openProfile } = await import('../../open-profile');
  await tap('.hub2-tile[data-app="people"]');
  openProfile(SORA);
  await pass(1000);
  // Holds back the next two contact reads, so the row below is opened while the names are still
  // the earlier save's.
  sandbox.delay('contacts.get_all', 2000, { times: 2 });
  sandbox.loadSave('park');
  await tap('[data-edit="facts"] .pf-value');
  // Long enough for both delayed reads to end, one after the other.
  await pass(8000);
  // The name must change to this save's while the open row stays open.
  expect([read('#pf-name'), shown('.pf-row.editing').length]).toEqual([['Sora Lindqvist'], 1]);
  openProfile(CAST.dead);
  await pass(1000);
  // The dead Zoi must not keep the name that the id had in the earlier save.
  expect(read('#pf-name')).not.toEqual(['Tomas Reyes']);
});
