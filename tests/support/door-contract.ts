/** What the screens may expect of the door, whichever host stands behind it. Each host runs it on the Parks' save. */
import { expect, it } from 'vitest';
import type { Door } from '../../src/core/door/types';
import { FELIX, LIO, MINA, SORA } from './cast';

/**
 * Handed to each question as its second argument, because a question that runs in another page
 * cannot reach this module's imports.
 */
const IDS = { FELIX, LIO, MINA, SORA };

export interface DoorUnderTest {
  /** The question may run in another page, so it sees nothing but its arguments. */
  ask<T>(question: (door: Door, ids: typeof IDS) => T | Promise<T>, ids: typeof IDS): Promise<T>;
  /** Lets time pass until the game has acted and answered, and the host knows of it. */
  settle(): Promise<unknown>;
}

/**
 * Registers the same tests for whichever host `start` gives. Each test calls `start` anew. The
 * save behind it needs no chat with Felix, an unread chat with Sora that holds a message, and at
 * least one person who has died.
 */
export function doorContract(start: () => Promise<DoorUnderTest>): void {
  async function open() {
    const { ask, settle } = await start();
    const read = <T>(question: (door: Door, ids: typeof IDS) => T | Promise<T>) => ask(question, IDS);
    // Questions drop the promise of a change with `void`, so it is `settle` that waits for the
    // effects. A read after `act` therefore sees the game's answer too.
    const act = (change: (door: Door, ids: typeof IDS) => void) => read(change).then(settle);
    await settle();
    return { read, act };
  }

  it('makes a chat only when it is opened, and lists it only once it holds a text', async () => {
    const { read, act } = await open();
    expect(await read(({ threads }, { FELIX }) => threads.get(FELIX))).toBeNull();
    await act(({ threads }, { FELIX }) => void threads.enter(FELIX));
    expect(await read(({ threads }, { FELIX }) => threads.get(FELIX)?.msgs)).toEqual([]);
    expect(await read(({ threads }) => threads.list().flatMap(({ ids }) => ids))).not.toContain(FELIX);

    await act(({ threads }, { FELIX }) => void threads.send(FELIX, 'hi there'));
    const newest = await read(({ threads }) => threads.list()[0]);
    // An array must match in length as well, so a text that was stored twice fails here.
    expect(newest?.msgs.filter(({ from, k }) => from === MINA && k === 'text')).toMatchObject([
      { t: 'hi there' },
    ]);
    expect(newest?.msgs.some(({ from, k }) => from === FELIX && k === 'text')).toBe(true);
    expect(
      await read(({ threads }, { FELIX }) => [threads.activity(FELIX).idle, threads.writing(FELIX)]),
    ).toEqual([true, null]);
  });

  it('counts a chat as unread until it is marked read', async () => {
    const { read, act } = await open();
    // Only the difference counts, so the save may hold other unread chats: 3 before must become 2,
    // however many messages Sora's chat has.
    const before = await read(({ threads }) => threads.unreadCount());
    await act(({ threads }, { SORA }) => threads.markRead(SORA));
    expect(await read(({ threads }) => threads.unreadCount())).toBe(before - 1);
  });

  it('keeps a tapback and a remembered text, and clears a chat', async () => {
    const { read, act } = await open();
    await act(({ threads }, { SORA }) => {
      threads.tidy(SORA);
      // The id is looked up after the tidying and used in the same turn, so both edits name the
      // message as it stands then.
      const id = threads.get(SORA)?.msgs[0]?.id ?? '';
      threads.react(SORA, id, 'love');
      threads.remember(SORA, id, true);
    });
    const first = await read(({ threads }, { SORA }) => threads.get(SORA)?.msgs[0]);
    expect(first).toMatchObject({ rx: { [MINA]: 'love' }, mem: true });

    // A chat's key is its two ids, sorted and joined with an underscore, so it is the same whoever
    // comes first.
    await act(({ threads }, { MINA, SORA }) => void threads.clear([[MINA, SORA].sort().join('_')]));
    expect(await read(({ threads }, { SORA }) => threads.get(SORA))).toBeNull();
  });

  it('names whoever is played, and the same way through a change', async () => {
    const { read, act } = await open();
    const before = await read(({ people }) => people.played());
    await act(({ threads }, { SORA }) => void threads.send(SORA, 'hi there'));
    expect(before).toContain(MINA);
    expect(await read(({ people }) => people.played())).toBe(before);
  });

  it('knows who is too young and who has died', async () => {
    const { read } = await open();
    // `tooYoung` is passed bare, as `isGone` is below, so a host's methods must work without their
    // `this` and ignore the index that `map` adds.
    expect(await read(({ people }, { LIO, SORA }) => [LIO, SORA].map(people.tooYoung))).toEqual([
      true,
      false,
    ]);
    const gone = await read(async ({ people }) => Object.keys(await people.goneSet()).map(people.isGone));
    // The set folds all answers into one. A single false adds a second member, and an empty list
    // gives an empty set, so both fail.
    expect(new Set(gone)).toEqual(new Set([true]));
    expect(await read(({ people }, { SORA }) => people.isGone(SORA))).toBe(false);
  });

  it('shows a setting and a memory edit at once, and keeps them', async () => {
    const { read, act } = await open();
    const now = ({ cfg, memory }: Door, { MINA, SORA }: typeof IDS) => [
      cfg.get().replyLang,
      memory.nickname(MINA, SORA),
      memory.mem(MINA, SORA)?.summary,
    ];
    // Read in the same turn: on the phone, a snapshot that was already under way knows nothing of the edits.
    const atOnce = await read(({ cfg, memory }, { MINA, SORA }) => {
      cfg.update({ replyLang: 'Dutch' });
      memory.setNickname(MINA, SORA, 'Soso');
      memory.setSummary(MINA, SORA, 'We met at school.');
      memory.save();
      // Spelled out again, since `now` is an outer variable that this question could not see in
      // another page.
      return [cfg.get().replyLang, memory.nickname(MINA, SORA), memory.mem(MINA, SORA)?.summary];
    });
    expect(atOnce).toEqual(['Dutch', 'Soso', 'We met at school.']);
    // Changes nothing, but lets the host settle, so that the next reading shows whether the edits
    // outlast a newer snapshot.
    await act(() => {});
    expect(await read(now)).toEqual(['Dutch', 'Soso', 'We met at school.']);
  });
}
