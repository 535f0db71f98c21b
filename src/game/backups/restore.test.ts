/*
 * Checks when a lost save gets its chats back, when the player is only told of a backup, and when
 * the look for one stops. The table feeds verdictOn directly with an offer and the circumstances.
 * The other cases start a whole host and let time pass, so that timers, loads and answers from the
 * backup module meet in a chosen order; many of them swap in a backup module of their own to count
 * or delay its calls.
 */
import { describe, expect, it, vi } from 'vitest';
import { CAST } from '../../../tests/support/cast';
import { changeBrain, pass, read, SORA, screen, startHost, tap } from '../../../tests/support/node';
import type { Backup, Offer } from '../../core/brain/mod/backups';
import { verdictOn } from './verdict';

/** By then the sandbox has made an automatic backup. */
const BACKED_UP_MS = 181_000;
/**
 * In minutes, 10,080 of them, unlike the waits in this file, which are in milliseconds.
 */
const WEEK = 7 * 24 * 60;
/**
 * The time of 1000 is the edge for the clearing cases: a clearing at 1000 rules this backup out,
 * one at 999 does not.
 */
const BACKUP: Backup = { current: true, at: 1000, slot: 'live', label: 'The Parks', bytes: 10 };

// Each row changes only what differs from a fresh save with no tries and no clearing. The limit is
// 22: with 20 tries counted, 20 + 1 is below it and the look goes on, while 21 + 1 reaches it and
// ends the look.
it.each<[string, Offer, object, object]>([
  ['a backup for an empty save', BACKUP, {}, { next: 'put back' }],
  ['a backup for a save with chats', BACKUP, { fresh: false }, { next: 'ask for a review' }],
  ['a doubtful backup', { ...BACKUP, review: true }, {}, { next: 'ask for a review' }],
  ['a backup from the moment of the clearing', BACKUP, { clearedAt: 1000 }, { next: 'cleared on request' }],
  ['a backup from just after it', BACKUP, { clearedAt: 999 }, { next: 'put back' }],
  ['none at the 21st try', null, { tries: 20 }, { next: 'look again', counts: true }],
  ['none at the 22nd', null, { tries: 21 }, { next: 'nothing to put back' }],
  ['none for a save with chats', null, { fresh: false }, { next: 'nothing to put back' }],
  ['pending, however long', {}, { tries: 99 }, { next: 'look again', counts: true }],
  ['pending on hold', { hold: true }, {}, { next: 'look again', counts: false }],
])('the verdict on %s', (_, offer, circumstances, verdict) => {
  expect(verdictOn(offer, { fresh: true, tries: 0, clearedAt: 0, ...circumstances })).toMatchObject(verdict);
});

describe('the look for a backup', () => {
  it('brings back the chats that a load has lost, and its banner leads to Backups', async () => {
    const host = await startHost({ settings: { tourSeen: true } });
    await host.globals.HalcyraBackup.backupSave?.('manual');
    const { convos } = host.sandbox.savedState();
    await host.openApp();
    host.sandbox.loseChats();
    await pass(1000);
    // Without this, two empty sets of chats would be equal and the next check would prove nothing.
    expect(Object.keys(convos ?? {})).not.toEqual([]);
    expect(host.sandbox.savedState().convos).toEqual(convos);
    expect(read('#bn-text')[0]).toMatch(/^Your chats and memories were restored from the backup/);
    await tap('#banner');
    expect(screen()).toBe('backup');
  });

  it('leaves it to the player when the last backup is from later than the loaded copy', async () => {
    const host = await startHost({ settings: { tourSeen: true } });
    await host.globals.HalcyraBackup.backupSave?.('manual');
    // The automatic backup is made a week on, and the clock then goes back 60 minutes. The loaded
    // copy is thus older than the last backup, and only the banner may follow.
    host.sandbox.jumpClock(WEEK);
    await pass(BACKED_UP_MS);
    host.sandbox.jumpClock(-60);
    host.sandbox.loseChats();
    await pass(1000);
    expect(host.sandbox.savedState().convos ?? {}).toEqual({});
    expect(read('#bn-text')).toEqual([
      'A backup has chats missing from this save. Open Backups to review it.',
    ]);
  });

  it('brings back the newest chats, although older copies were played and backed up since', async () => {
    const host = await startHost({ settings: { tourSeen: true } });
    await pass(BACKED_UP_MS);
    const newest = host.sandbox.savedState();
    // Each round goes a week further back, loads a copy without chats, plays it and waits for its
    // backup. Those backups are made later than the newest one but carry earlier clock times. The
    // jump of two weeks after the loop undoes both steps.
    for (const _ of ['a week ago', 'two weeks ago']) {
      host.sandbox.jumpClock(-WEEK);
      host.sandbox.loadSave('park', {});
      host.globals.HalcyraHost.threads.send(SORA, 'Did we meet?');
      await pass(BACKED_UP_MS);
    }
    host.sandbox.jumpClock(2 * WEEK);
    host.sandbox.loseChats();
    await pass(1000);
    expect(host.sandbox.savedState().convos).toEqual(newest.convos);
  });

  it('runs again for a load, and not for a swap or a household switch', async () => {
    const offer = vi.fn(async () => null);
    const host = await startHost({ brain: { HalcyraBackup: { offer } } });
    expect(host.globals.HalcyraBoot.steps()).toContainEqual(
      expect.objectContaining({ kind: 'chats', state: 'done' }),
    );
    host.sandbox.switchHousehold(CAST.mother);
    // Five seconds outlast the first look at 200 ms and a retry 3 s later, so an unwanted second
    // question would have been counted by now.
    await pass(5000);
    expect(offer).toHaveBeenCalledTimes(1);
    // Unlike the switch, a load has a new number, which opens the closed look again.
    host.sandbox.loadSave('park');
    await pass(5000);
    expect(offer).toHaveBeenCalledTimes(2);
  });

  it('asks late from the 21st try on, and gives up after the 22nd', async () => {
    const offer = vi.fn(async (_: { late: boolean }) => null);
    await startHost({ brain: { HalcyraBackup: { offer, fresh: () => true } }, runMs: 75_000 });
    // Tries 0 to 19 ask early, which makes 20 calls, and tries 20 and 21 ask late. The last comes
    // about 63 s after the first look, so the 75 s run leaves room for a 23rd call to show up.
    expect(offer.mock.calls.map(([{ late }]) => late)).toEqual([...Array(20).fill(false), true, true]);
  });

  it("never puts one save's backup into the save that loaded meanwhile", async () => {
    const restoreSave = vi.fn(async () => ({ ok: true }));
    // The answer takes 4 s, long enough for the other save to load first. By then the look's
    // generation and load number have changed, and the answer is dropped.
    const offer = () => new Promise<Offer>((answer) => setTimeout(answer, 4000, BACKUP));
    const host = await startHost({ brain: { HalcyraBackup: { offer, restoreSave, fresh: () => true } } });
    // The new save's own look gets a pending offer and can restore nothing, so a call of
    // restoreSave could only come from the old look.
    changeBrain({ HalcyraBackup: { offer: async () => ({}) } });
    host.sandbox.loadSave('holt');
    await pass(6000);
    expect(restoreSave).not.toHaveBeenCalled();
  });

  it('waits for a save that the game hands over late', async () => {
    const restoreSave = vi.fn(async () => ({ ok: true }));
    const HalcyraBackup = { offer: async () => BACKUP, restoreSave, fresh: () => true };
    const host = await startHost({ dataLater: true, brain: { HalcyraBackup }, runMs: 10_000 });
    expect(restoreSave).not.toHaveBeenCalled();
    host.deliverState();
    // The look retries every 3 s while the save is unread, without counting these tries, so 5 s
    // are enough for the next one.
    await pass(5000);
    expect(restoreSave.mock.calls).toEqual([[BACKUP]]);
  });

  it('dates an old mark of a clearing, and then leaves older backups alone', async () => {
    const restoreSave = vi.fn(async () => ({ ok: true }));
    const HalcyraBackup = { offer: async () => BACKUP, restoreSave, fresh: () => true };
    const host = await startHost({ state: { hcPrivCleared: true }, brain: { HalcyraBackup } });
    // The plain true is replaced by the present time. That is far above the backup's 1000, so the
    // verdict is that the chats were cleared on request.
    expect(host.sandbox.savedState().hcPrivCleared).toBeGreaterThan(BACKUP.at);
    expect(restoreSave).not.toHaveBeenCalled();
  });

  it('comes again after a question that failed, and waits ten seconds for one without an answer', async () => {
    const restoreSave = vi.fn(async () => ({ ok: true }));
    const offer = vi.fn(async (): Promise<Offer> => BACKUP).mockRejectedValueOnce(new Error('locked'));
    // This promise never settles. The first look gives it up after 10 s, its offer then fails, and
    // the retry 3 s later restores at about 13 s, within the 20 s run. The mark is asked for only
    // once, so the retry does not wait for it again.
    const restartMark = () => new Promise<null>(() => {});
    const HalcyraBackup = { offer, restoreSave, restartMark, fresh: () => true };
    await startHost({ brain: { HalcyraBackup }, runMs: 20_000 });
    expect(restoreSave.mock.calls).toEqual([[BACKUP]]);
  });

  it('puts back what a restarted view held, without asking for an offer', async () => {
    const [offer, restoreSave] = [vi.fn(), vi.fn(async () => ({ ok: true }))];
    const host = await startHost({
      brain: { HalcyraBackup: { offer, restoreSave, restartMark: async () => BACKUP } },
    });
    // The mark is passed on with the number of the present load added, and that is what the
    // restore receives.
    expect(restoreSave.mock.calls).toEqual([[{ ...BACKUP, loadSeq: host.game.loadSeq }]]);
    expect(offer).not.toHaveBeenCalled();
  });
});
