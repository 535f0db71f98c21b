/*
 * Drives the data pages as a player would, by tapping rows in a started app and reading the words
 * on the page. Most tests open a page through `openSettingsPage`, swap in a slow or broken brain
 * module or load another save, and then check both the status line and what the save still holds.
 * The phone cases start a companion instead. Time moves through `pass` and `until`, so the order
 * of taps, swaps and waits is part of what is tested.
 */
import { describe, expect, it, vi } from 'vitest';
import { GRACE, MINA } from '../../../tests/support/cast';
import {
  changeBrain,
  delayBrain,
  pass,
  read,
  screen,
  shown,
  startCompanion,
  startHost,
  tap,
  until,
} from '../../../tests/support/node';
import type { Later } from '../../core/brain/later';

/**
 * Throws during the call itself, while `fails` below hands back a rejected promise; code that
 * guards against one may still let the other through.
 */
const breaks = () => {
  throw new Error('broken');
};
const fails = () => Promise.reject(new Error('broken'));
const KEY = 'sk-typed-by-the-player-123456';

/**
 * The given options are spread last, so a `settings` among them replaces the default object whole,
 * `tourSeen` included. `chats` reads the saved state anew at each call, which lets a test compare
 * before and after.
 */
async function openSettingsPage(row: string, options: Parameters<typeof startHost>[0] = {}) {
  const host = await startHost({ settings: { tourSeen: true }, ...options });
  await host.openApp();
  await tap('.hub2-tile[data-app="settings"]');
  await tap(row);
  return { ...host, chats: () => Object.keys(host.sandbox.savedState().convos ?? {}) };
}

/**
 * Taps a row and then the yes of the dialog it opens. With `words`, the row is chosen by its text,
 * as in a picker list.
 */
async function confirmed(selector: string, words?: string): Promise<void> {
  await tap(selector, words);
  await tap('#cf-yes');
}

const talkWith = (zoi: string) => ({ zoi, unread: 0, msgs: [{ id: 'a', k: 'text', from: zoi, t: 'Hi' }] });
/**
 * Two Talk chats with one text each, for tests that need more than one Zoi to clear or reset.
 */
const TWO_TALKS = { state: { hcTalk: { [MINA]: talkWith(MINA), [GRACE]: talkWith(GRACE) } } };

describe('Backups', () => {
  it('brings back chats and settings, and leaves the key nowhere in the clear', async () => {
    const host = await openSettingsPage('#set-backup-row');
    const { cfg, threads } = host.globals.HalcyraHost;
    const chats = host.chats();
    expect(read('#bk-last')).toEqual(['Last backup: never']);
    // Set before the backup is made, so that the key has a chance to end up in the files searched
    // below.
    cfg.update({ own: { url: 'https://ai.test/v1', key: KEY } });
    await tap('#bk-now');
    expect(read('#bk-status')[0]).toMatch(/^Backed up \(\d+ KB\)\.$/);

    // From here the live state is spoiled on purpose, so that whatever is found afterwards must
    // have come from the backup.
    threads.clear(chats);
    cfg.update({ own: {} });
    // Written after the backup, so it must be gone once the chats are restored: a restore that
    // merged into the live state would leave it there.
    host.wf.state.hcPrivCleared = Date.now();
    await tap('#bk-restore');
    await confirmed('#pk-list .set-row', 'Backed up by you');
    expect(host.chats()).toEqual(chats);
    expect(host.sandbox.savedState()).not.toHaveProperty('hcPrivCleared');
    // Chats and settings are separate entries in the list, so the restore is run twice, and the
    // key is back after the second.
    await tap('#bk-restore');
    await confirmed('#pk-list .set-row', 'AI settings');
    expect(cfg.get().own?.key).toBe(KEY);

    const files = ['settings', 'keys'].map((name) =>
      host.game.settings.get('Backups', name, 'Nimbla_Backups'),
    );
    // Both files must exist first; otherwise the search for the key would pass with nothing to
    // look through.
    expect(files.every(Boolean)).toBe(true);
    expect([...files, host.globals.HalcyraLog.text()].join()).not.toContain(KEY);
  });

  it('restores and deletes nothing of one save once another has loaded', async () => {
    const host = await openSettingsPage('#set-backup-row');
    await tap('#bk-now');
    await tap('#bk-restore');
    await until(() => shown('#pk-list').length > 0);
    // The switch comes while the list is open, so the row tapped next belongs to the save that was
    // left.
    host.sandbox.loadSave('holt');
    // Taken after the switch, so the comparison below is about the chats of the newly loaded save.
    const chats = host.chats();
    await confirmed('#pk-list .set-row', 'Backed up by you');
    expect(read('#bk-status')).toEqual(['The game save changed. Choose the backup again.']);
    expect(host.chats()).toEqual(chats);

    // The two rows differ on purpose. Deleting one save's backups must stop when the save changes,
    // while deleting those of every save does not depend on which one is loaded.
    for (const [row, words] of [
      ['#bk-clear', 'The game save changed.'],
      ['#bk-clear-all', 'Backups of every save deleted.'],
    ] as const) {
      await tap(row);
      host.sandbox.loadSave('park');
      await tap('#cf-yes');
      expect(read('#bk-status')[0]).toContain(words);
    }
  });

  it('says of no save that it was backed up because the last one was', async () => {
    const host = await openSettingsPage('#set-backup-row');
    await tap('#bk-now');
    host.sandbox.loadSave('holt');
    // No tap follows the switch, so the page has to drop the old save's words by itself within
    // this time.
    await pass(5000);
    expect([screen(), ...read('#bk-last, #bk-status')]).toEqual(['backup', 'Last backup: never']);
  });

  it('does not take a list that cannot be read for an empty one', async () => {
    await openSettingsPage('#set-backup-row', { brain: { HalcyraBackup: { list: () => Promise.reject() } } });
    await tap('#bk-restore');
    expect(read('#bk-status')).toEqual(['The list of backups could not be read. Try again in a moment.']);
    // A dash stands for not known, as opposed to "never", which would claim that there is no
    // backup.
    expect(read('#bk-last')).toEqual(['Last backup: -']);
  });

  // Every case gives a label, the broken module members, the row to tap, where to read, and how
  // each text found there starts. A failed settings backup still counts as backed up, whereas
  // failed chats do not; unreadable settings still leave the chat backups on offer.
  it.each<[string, object, string, string, string[]]>([
    ['the settings', { backupSettings: fails }, '#bk-now', '#bk-status', ['Backed up']],
    ['the chats', { backupSave: fails }, '#bk-now', '#bk-status', ['That did not work. Try again.']],
    [
      'a full disk',
      { backupSave: async () => ({ ok: false, error: 'The disk is full.' }) },
      '#bk-now',
      '#bk-status',
      ['The disk is full.'],
    ],
    ['an empty list', { list: async () => null }, '#bk-restore', '#bk-status', ['The list of backups could']],
    [
      'a settings backup',
      { savedSettings: fails },
      '#bk-restore',
      '#pk-list .set-title, #pk-note',
      ['Backed up by you', 'Your settings backup could not be read.'],
    ],
  ])('says what came of it when the brain fails with %s', async (_, broken, row, where, words) => {
    await openSettingsPage('#set-backup-row');
    // One good backup is made before the module is broken, so that the list has a row to show in
    // the last case.
    await tap('#bk-now');
    await pass(100);
    changeBrain({ HalcyraBackup: broken });
    await tap(row);
    await pass(500);
    // Each expected string is just a part of the text, but the number of texts must match exactly.
    expect(read(where)).toEqual(words.map((start) => expect.stringContaining(start)));
  });
});

// Both lists are fetched with a delay of five seconds. The player leaves meanwhile, and the wait
// of six seconds outlasts the answer, so a picker that opened late would be seen.
it.each([
  ['backups', '#set-backup-row', '#bk-restore', () => delayBrain('HalcyraBackup', 'savedSettings', 5000)],
  ['Ruza to reset', '#set-forget-row', '#fg-bond-one', () => delayBrain('HalcyraChat', 'talkChats', 5000)],
])('opens no late list of %s over the page to which the player has gone', async (_, page, row, beSlow) => {
  const host = await openSettingsPage(page, TWO_TALKS);
  // Gives the backup case something to list, and has to come before the module is slowed down.
  await host.globals.HalcyraBackup.backupSave?.('manual');
  beSlow();
  await tap(row);
  host.globals.HalcyraPhone.open?.('list');
  await pass(6000);
  expect([screen(), read('#pk-title')]).toEqual(['list', []]);
});

// The companion is the phone app without the game's own storage, so the page has to point to the
// PC rather than report a failure.
it('says on the phone, which keeps no backups, where they are made', async () => {
  const { globals } = await startCompanion();
  globals.HalcyraNav('backup');
  await pass(500);
  await tap('#bk-now');
  expect(read('#bk-status')).toEqual(['Only the game on your PC can do this.']);
});

describe('Clear data', () => {
  it('clears what each row names, and no chat', async () => {
    const host = await openSettingsPage('#set-forget-row', { stored: { hc_spell_learned: '["zoiling"]' } });
    const { memory } = host.globals.HalcyraHost;
    const chats = host.chats();
    // Two memories about different subjects, so that forgetting one can be seen to leave the
    // other. The subject `talk` is listed as Robin here.
    for (const about of [GRACE, 'talk']) memory.addItem(MINA, about, 'Likes tulips');
    await tap('#fg-mem-one');
    await confirmed('#pk-list .set-row', 'Robin');
    expect(read('#fg-status')).toEqual(['Mina forgot Robin.']);
    expect(memory.memList(MINA).map(({ about }) => about)).toEqual([GRACE]);

    // Makes the plans answer late, so the words must wait for the count instead of taking a
    // promise for it.
    delayBrain('HalcyraPlans', 'clearAll', 10);
    // The order matters: plans and news are cleared twice in a row, first with something to clear
    // and then with nothing left.
    for (const [row, words] of [
      ['#fg-mem-all', 'Every Zoi forgot everyone.'],
      ['#fg-spell', 'Learned words cleared.'],
      ['#fg-plans', 'All plans cleared.'],
      ['#fg-plans', 'There were no plans to clear.'],
      ['#fg-knows', 'What every Zoi knows was cleared.'],
      ['#fg-knows', 'There was nothing to clear.'],
    ] as const) {
      await confirmed(row);
      expect(read('#fg-status')).toEqual([words]);
    }
    await tap('#fg-mem-one');
    // The clearing of every memory above has emptied the list, so the row opens a plain message
    // where it opened a picker before.
    expect(read('#cf-msg')).toEqual(['Mina does not remember anyone yet.']);
    expect(localStorage.getItem('hc_spell_learned')).toBe('[]');
    expect(host.chats()).toEqual(chats);
  });

  // A refusal may be an answer or a throw, and the player should read the same words after either.
  it.each([
    ['refuses', () => ({ ok: false })],
    ['fails', breaks],
  ])('says so when the brain %s to forget, or to clear a chat', async (_, refuse) => {
    const brain = { HalcyraMemory: { forgetAll: refuse }, HalcyraChat: { clearTalk: refuse } };
    await openSettingsPage('#set-forget-row', { ...TWO_TALKS, brain });
    await confirmed('#fg-mem-all');
    expect(read('#fg-status')).toEqual(['That did not work. Try again.']);
    await tap('#set-clear');
    await tap('#clear-all');
    await confirmed('#clear-go');
    expect(read('#cleardms-status')).toEqual(['That did not work. Try again.']);
  });

  it('leaves no word on the phone of what was done before, once the game is closed', async () => {
    const { game, globals } = await startCompanion();
    globals.HalcyraNav('forget');
    await pass(500);
    await confirmed('#fg-mem-all');
    expect(read('#fg-status')).toEqual(['Every Zoi forgot everyone.']);
    // The first round left a success on the status line. After closing, the joint read below finds
    // the dialog title and no status text, which proves that the old words were wiped by the tap.
    game.setOpen(false);
    await confirmed('#fg-mem-all');
    expect(read('#cf-title, #fg-status')).toEqual(['The game is closed']);
  });

  it('reports a reset as the game answered it', async () => {
    await openSettingsPage('#set-forget-row', TWO_TALKS);
    for (const [answer, words] of [
      [
        async () => ({ ok: false, count: 0, offline: true }),
        'The game is closed. Try again when it is open.',
      ],
      [() => Promise.reject(), 'That did not work. Try again.'],
      [() => ({ ok: true, count: 1 }), 'Where you stand with Mina Park starts over.'],
    ] as const) {
      // A new mock per round, so the recorded calls are those of this answer alone: one call, for
      // Mina.
      const bondReset = vi.fn<() => Later<{ ok: boolean; count: number }>>(answer);
      changeBrain({ HalcyraChat: { bondReset } });
      await tap('#fg-bond-one');
      await confirmed('#pk-list .set-row', 'Mina');
      expect([bondReset.mock.calls, read('#fg-status')]).toEqual([[[MINA]], [words]]);
    }
  });
});

describe('Clear chats', () => {
  it('clears the picked chats only, and none of a save that loaded meanwhile', async () => {
    const host = await openSettingsPage('#set-forget-row');
    const count = host.chats().length;
    await tap('#set-clear-dms');
    await tap('#cleardms-list .set-row', 'Sora');
    await confirmed('#clear-go');
    expect(read('#cleardms-status')[0]).toMatch(/^Cleared the chat with Sora \w+\.$/);
    expect(host.chats()).toHaveLength(count - 1);

    // The load comes between the question and the yes, so this yes must delete nothing and the
    // count stays where the first clear left it.
    await tap('#clear-all');
    await tap('#clear-go');
    host.sandbox.loadSave('park');
    await tap('#cf-yes');
    expect(host.chats()).toHaveLength(count - 1);
  });

  it('holds a second clear back while the first waits, and says nothing after a refusal', async () => {
    // Both answers arrive after five seconds, one accepting and one refusing; the extra argument
    // of `setTimeout` is handed to `answer`.
    const clearTalk = vi.fn(
      (who: string) => new Promise((answer) => setTimeout(answer, 5000, { ok: who === MINA })),
    );
    await openSettingsPage('#set-forget-row', { ...TWO_TALKS, brain: { HalcyraChat: { clearTalk } } });
    await tap('#set-clear');
    await tap('#clear-all');
    await confirmed('#clear-go');
    await tap('#clear-go');
    expect(read('#cleardms-status')).toEqual(['Still clearing the last ones.']);
    await pass(5000);
    // Two calls are the two chats of the first clear. Had the second tap gone through, there would
    // be more.
    expect(clearTalk).toHaveBeenCalledTimes(2);
    // One refusal among the answers is enough to withhold the success words, and the redraw has
    // dropped the picks.
    expect([read('#cleardms-status'), read('#clear-go')]).toEqual([[], ['Pick chats to clear']]);
  });
});

describe('Troubleshooting', () => {
  it('copies the log between the icon line and the key history, whatever cannot be read', async () => {
    const host = await openSettingsPage('#set-trouble-row', { runMs: 13_000 });
    // The copied text has to stay complete in its other parts while the key history is empty,
    // unreadable or without its module.
    for (const [HalcyraBackup, end] of [
      [{}, 'Key history: empty'],
      [{ keyLogText: () => Promise.reject() }, 'Key history: could not be read'],
      [undefined, 'Key history: not available'],
    ] as const) {
      changeBrain({ HalcyraBackup });
      await tap('#log-copy');
      // `[^]*` runs across line breaks and `.` does not, so the icon part must fit on one line
      // while the log may span many. The `$` pins the key history to the very end.
      expect(host.sandbox.clipboard()).toMatch(
        RegExp(`^Phone icon: .*\n\nNimbla[^]*\n\nTexting first:\n[^]*\n\n${end}$`),
      );
    }
    expect(host.sandbox.clipboard().match(/the Lua part/g)).toHaveLength(1);
    host.sandbox.refuse('clipboard.copy');
    await tap('#log-copy');
    expect(read('#log-status')).toEqual(['Could not copy the log. Try again.']);
  });

  it('says what a refresh of the pictures found', async () => {
    const host = await openSettingsPage('#set-trouble-row');
    // The first case keeps the usual answers and demands a count of at least 1; the others replace
    // one answer each, to tell having no portraits from having no readable saves.
    for (const [answers, words] of [
      [{}, /^Pictures refreshed \([1-9]\d*\)\.$/],
      [{ 'gedcom.export': { portraits_copied: 0 } }, /^The game has no portraits saved yet/],
      [{ 'game.list_saves': {} }, /^Could not read the game's saves/],
    ] as const) {
      host.answer(answers);
      await pass(5000);
      await tap('#pics-refresh');
      // The status is read once the busy look has gone, or the words of the running refresh would
      // be taken for its result.
      await until(() => shown('#pics-status.busy').length === 0);
      expect(read('#pics-status')[0]).toMatch(words);
    }
  });
});
