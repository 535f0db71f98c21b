/*
 * Runs the companion app against a simulated game and checks which requests reach the game, what
 * the phone shows, what stays in localStorage and what the dialog says. Edits go in through
 * `phone.door`, while `game` closes or opens the link, sets answers and pushes snapshots. Most
 * cases close the game, make an edit, let time pass so that it is stored, perhaps restart, and
 * then open the game and compare. The order matters, since a change to the game's state counts as
 * made in the meantime only if it comes after the phone's edit. The last case calls `aged`
 * directly, with no app around it.
 */
import { expect, it, vi } from 'vitest';
import {
  chatOf,
  failWith,
  JUN,
  MINA,
  pass,
  read,
  SORA,
  shown,
  silence,
  slowly,
  startCompanion,
  tap,
} from '../../../tests/support/node';
import type { Message } from '../../core/records/conversation';
import { aged, type Entry } from './rules';
import { leftOverWords } from './words';

const DAY = 86_400_000;
/**
 * Title and message of the dialog as one string, such as 'Not done: Busy.'. With no dialog open it
 * gives an empty string, which is how a case checks that nothing was said.
 */
const box = (): string => read('#cf-title, #cf-msg').join(': ');
/**
 * A key that is absent reads as null, because the fallback is the JSON word and not an empty
 * string, which would make the parser throw.
 */
const stored = (key: string) => JSON.parse(localStorage.getItem(key) ?? 'null');

/**
 * One sentence serves several causes: a deletion that the game refuses, a setting that was
 * overruled and words on a card that the game has replaced since.
 */
const KEPT_IN_VAIN = 'Not done: A change kept while the game was away did not go through.';

/**
 * An outbox row as it lies in storage, without `at`, `age` and `seen`. `fields` comes last, so it
 * can replace anything, even `origin` with undefined, which JSON.stringify then leaves out. The
 * save's id doubles as the value, so rows can be told apart.
 */
const entry = (saveId: string, fields: object = {}) => ({
  op: 'memory.setNotes',
  args: { about: SORA, value: saveId, context: { saveId, ownerId: MINA } },
  origin: { saveId, ownerId: MINA, linkId: 'L1' },
  ...fields,
});

it('shows an edit made with the game closed after a restart, and then sends it', async () => {
  let phone = await startCompanion();
  const { game } = phone;
  game.setOpen(false);
  phone.door.memory.addItem(MINA, SORA, 'Likes tea', { pinned: false });
  // This differs from the first item only in its capitals. It must count as the same memory: one
  // item is shown below and one `memory.addItem` goes out.
  phone.door.memory.addItem(MINA, SORA, 'likes TEA');
  phone.door.memory.togglePin(MINA, SORA, 'Likes tea');
  phone.door.memory.setNickname(JUN, SORA, 'not Mina’s');
  await pass(100);
  phone = await phone.restart();
  expect(phone.door.memory.memList(MINA)).toMatchObject([
    { m: { items: [{ t: 'Likes tea', pinned: true }] } },
  ]);
  // The nickname was given for Jun, so Mina's stays empty. Its request must still carry Jun as
  // owner when it is sent later, although Mina is the one being played.
  expect(phone.door.memory.nickname(MINA, SORA)).toBe('');
  game.setOpen(true);
  await pass(200);
  expect(game.ops(/memory/)).toEqual(['memory.addItem', 'memory.togglePin', 'memory.setNickname']);
  expect([
    game.sent('memory.togglePin')[0].pinned,
    game.sent('memory.setNickname')[0].context.ownerId,
  ]).toEqual([true, JUN]);
});

it('shows the last words of a card after a kill before the long copy of the game was written', async () => {
  // Five characters 60,000 times make 300,000, enough to keep the game's copy from being stored
  // within the 100 ms before the restart. The card's new words must therefore survive without that
  // copy.
  const looks = { [JUN]: { lasting: 'tall '.repeat(60_000), current: '' } };
  const phone = await startCompanion({ before: ({ state }) => Object.assign(state, { looks }) });
  phone.game.setOpen(false);
  phone.door.memory.saveProfile(SORA, { looks: 'Red hair' });
  await pass(100);
  const { door } = await phone.restart();
  expect(door.memory.profile(SORA)).toEqual({ looks: 'Red hair' });
});

it('shows and sends an edit again when the app was killed before the game had answered', async () => {
  let phone = await startCompanion();
  const { game } = phone;
  game.answer({ 'memory.setNotes': silence });
  phone.door.memory.setNotes(MINA, SORA, 'Sings well');
  await pass(5000);
  game.answer({ 'memory.setNotes': null });
  game.setOpen(false);
  phone = await phone.restart({ runMs: 500 });
  expect(phone.door.memory.notes(MINA, SORA)).toBe('Sings well');
  game.setOpen(true);
  await pass(500);
  // Two requests are right here. The phone got no answer to the first and cannot know whether it
  // arrived, so the entry stays stored and goes out again, with the same value.
  expect(game.sent('memory.setNotes').map(({ value }) => value)).toEqual(['Sings well', 'Sings well']);
  expect(stored('hc_outbox')).toEqual([]);
});

it('sends no edit again after a kill when the game has answered a later one', async () => {
  const phone = await startCompanion();
  const { game, door } = phone;
  // Only the later edit gets an answer. If the older one were sent again after the restart, it
  // would put 'old words' over 'new words', so the game must see two requests and not three.
  game.answer({ 'memory.setNotes': ({ value }) => (value === 'old words' ? silence() : null) });
  door.memory.setNotes(MINA, SORA, 'old words');
  door.memory.setNotes(MINA, SORA, 'new words');
  await pass(1000);
  await phone.restart({ runMs: 500 });
  expect(game.sent('memory.setNotes').map(({ value }) => value)).toEqual(['old words', 'new words']);
});

it('puts a change behind what waits for the same Zoi, and shows it after a restart too', async () => {
  let phone = await startCompanion();
  const { game } = phone;
  game.setOpen(false);
  phone.door.memory.setNotes(MINA, SORA, 'old words');
  phone.door.threads.send(SORA, 'dinner?');
  await pass(100);
  // The reaction names the text by the id it has on the phone while the game has yet to hear of
  // it. It can only make sense to the game after `threads.send`, which the expected order checks.
  const [text] = phone.door.threads.get(SORA)?.msgs.slice(-1) ?? [];
  phone.door.threads.react(SORA, text?.id ?? '', 'haha');
  phone.door.memory.setNickname(MINA, SORA, 'Sunny');
  phone = await phone.restart();
  expect(phone.door.memory.nickname(MINA, SORA)).toBe('Sunny');

  game.setOpen(true);
  // The wait is this short so that 'new words' is written while the queue may still be emptying.
  // It has to join the end: overtaking the earlier entry would leave 'old words' as the final
  // value.
  await pass(15);
  phone.door.memory.setNotes(MINA, SORA, 'new words');
  await pass(300);
  expect(game.ops(/send|react|memory/)).toEqual([
    'memory.setNotes',
    'threads.send',
    'threads.react',
    'memory.setNickname',
    'memory.setNotes',
  ]);
  expect(game.sent('memory.setNotes').map(({ value }) => value)).toEqual(['old words', 'new words']);
});

it('keeps what was read and deleted while the game was closed, and speaks of a deletion that fails', async () => {
  const { game, door, globals } = await startCompanion();
  const unread: Message = { id: 'm2', from: SORA, k: 'text', t: 'Well?', ai: true, rc: 'delivered' };
  // This text stands above the one that was read, so its turning up later in Sora's chat is no
  // news and her chat is still marked read. Jun's chat gets `m3` below the read text, so marking
  // it read would hide something unseen, and no request goes out for it.
  const old = { ...unread, id: 'm0' };
  const threads = { ...chatOf(SORA, unread), ...chatOf(JUN, unread) };
  game.push({ threads, calls: [{ id: 'c1', secs: 60, lines: [] }] });
  await pass(50);
  game.setOpen(false);
  await pass(1000);
  for (const zoi of [SORA, JUN]) door.threads.markRead(zoi);
  await pass(100);
  globals.HalcyraPhone.open('call');
  await tap('#cl-recent .set-row');
  await tap('#cg-delete');
  await tap('#cf-yes');
  await pass(100);
  expect(read('#status-text')).toEqual(['Game closed · texts will wait']);
  // What Jun writes now has not been read.
  Object.assign(game.state.threads, chatOf(SORA, old, unread), chatOf(JUN, unread, { ...unread, id: 'm3' }));
  game.answer({ 'threads.markRead': failWith('no'), 'call.delete': failWith('no') });
  game.setOpen(true);
  await pass(200);
  expect([game.sent('threads.markRead').map(({ other }) => other), game.ops(/delete/), box()]).toEqual([
    [SORA],
    ['call.delete'],
    KEPT_IN_VAIN,
  ]);
});

it('makes an edit wait for its own Zoi in a game that takes no others, without holding up the rest', async () => {
  const { game, door } = await startCompanion({ before: (game) => Object.assign(game.state, { caps: {} }) });
  // Rejects with the very words that `zoiChanged` looks for, so the phone can tell a wrong Zoi
  // from a real failure and keep the edit.
  const picky = ({ context }: { context: { ownerId: string } }) =>
    context.ownerId === game.state.session.ownerId || Promise.reject('conversation_changed');
  game.answer({ 'memory.setNotes': picky });
  game.setOpen(false);
  door.memory.setNotes(JUN, SORA, 'Jun’s');
  door.memory.setNotes(MINA, SORA, 'Mina’s');
  await pass(100);
  game.setOpen(true);
  await pass(200);
  // A further snapshot with Mina still played must not set off another try. The final list has
  // Jun's edit just twice: the refused attempt, and the one after the switch to Jun.
  game.push();
  await pass(200);
  expect(stored('hc_outbox')).toMatchObject([{ args: { value: 'Jun’s' }, strict: true }]);
  game.session({ ownerId: JUN });
  await pass(200);
  expect(game.sent('memory.setNotes').map(({ value }) => value)).toEqual(['Jun’s', 'Mina’s', 'Jun’s']);
});

it('says once why a change was not done, and forgets only what the game has forgotten', async () => {
  const { game, door } = await startCompanion();
  door.memory.setSummary(MINA, SORA, 'Old friends');
  const cases = [
    [failWith('game_offline'), 'The game is closed: Open the game, then try again.'],
    [silence, 'Not done: The game did not answer in time, so it may not have been saved.'],
    [failWith('no'), 'Not done: That did not go through.'],
    [{ ok: false, error: 'Busy.' }, 'Not done: Busy.'],
  ] as const;
  game.answer({
    'memory.forgetAll': () => slowly(500, { ok: false, error: 'Too soon after the first box.' }),
  });
  for (const [answer, words] of cases) {
    game.answer({ 'memory.forget': answer });
    const done = door.memory.forget(MINA, SORA);
    // Its failure comes after 500 ms, behind the first box, and must not replace the words there.
    // It is left out of the silent case, where the first failure comes only after some twenty
    // seconds and this one would open its box before it.
    if (answer !== silence) door.memory.forgetAll();
    await pass(answer === silence ? 22_100 : 2100);
    // A failed Forget resolves with `ok: false` and does not reject, and the summary stays until
    // the game has agreed.
    expect([box(), await done, door.memory.mem(MINA, SORA)?.summary]).toEqual([
      words,
      { ok: false },
      'Old friends',
    ]);
    await tap('#cf-yes');
  }
  game.answer({ 'memory.forget': { ok: true } });
  door.memory.forget(JUN, SORA);
  await pass(100);
  expect(game.sent('memory.forget').pop()?.context).toMatchObject({ ownerId: JUN });
  expect(door.memory.mem(MINA, SORA)?.summary).toBe('Old friends');
  door.memory.forget(MINA, SORA);
  await pass(100);
  expect([box(), door.memory.mem(MINA, SORA)?.summary]).toEqual(['', '']);
});

it('keeps a plain setting pending until the game has that very value, and stores no other', async () => {
  let phone = await startCompanion();
  const { game } = phone;
  game.setOpen(false);
  phone.door.cfg.update({ theme: 'dark', lastingOn: true, key: 'sk-secret' });
  // This edit makes the phone write its cached copy too, so the search through the whole of
  // localStorage below also covers that copy and not just the pending settings.
  phone.door.memory.setNotes(MINA, SORA, 'writes the cached copy');
  await pass(100);
  expect([stored('hc_cfg_pending'), JSON.stringify({ ...localStorage }).includes('sk-secret')]).toEqual([
    { theme: 'dark' },
    false,
  ]);

  game.answer({ 'cfg.update': () => slowly(1000, null) });
  game.setOpen(true);
  phone = await phone.restart({ runMs: 500 });
  expect([phone.door.cfg.get().theme, game.sent('cfg.update')]).toEqual([
    'dark',
    [{ patch: { theme: 'dark' } }],
  ]);
  // The first patch is still unanswered here, about 500 of its 1000 ms having passed. After 800
  // more its answer is in, but it was for 'dark' and must not clear the pending 'light'. Another
  // 500 ms bring the second answer, and only then is nothing pending. `deathOn` is not stored as
  // pending, and this patch names its save.
  phone.door.cfg.update({ theme: 'light', deathOn: true });
  await pass(800);
  expect(stored('hc_cfg_pending')).toEqual({ theme: 'light' });
  await pass(500);
  expect([stored('hc_cfg_pending'), game.sent('cfg.update')[1].context.saveId]).toEqual([null, 'S1']);
});

it('counts a setting as taken whose answer came too late, once the game shows it', async () => {
  const { game, door } = await startCompanion();
  game.answer({ 'cfg.update': silence });
  door.cfg.update({ theme: 'dark' });
  await pass(21_000);
  // Showing 'dark' once settles the setting although its request timed out. The 'light' that
  // follows is then a change made in the game and must win; a setting still held as pending would
  // cover it.
  for (const theme of ['dark', 'light'] as const) {
    game.push({ cfg: { ...game.state.cfg, theme } });
    await pass(100);
  }
  expect([door.cfg.get().theme, stored('hc_cfg_pending')]).toEqual(['light', null]);
});

it('lets what was changed in the game later win over a setting that waits', async () => {
  const { game, door } = await startCompanion();
  game.push({ cfg: { ...game.state.cfg, playerAge: '30' } });
  await pass(100);
  game.setOpen(false);
  door.cfg.update({ replyLang: 'Spanish', playerAge: '31', playerPhoto: 'noon', playerPhotoAt: 12 });
  door.cfg.update({ playerAge: '32', playerName: 'Rob' });
  door.cfg.update({ playerName: 'Bobby' });
  await pass(100);
  // The age is '31' here, a value that the phone itself had given before '32', so it does not
  // count as changed in the game and '32' is sent. 'Dutch' and the photo of 18, later than the
  // phone's 12, did not come from the phone, so the game's values stay.
  Object.assign(game.state.cfg, {
    replyLang: 'Dutch',
    playerAge: '31',
    playerPhoto: 'eve',
    playerPhotoAt: 18,
  });
  game.setOpen(true);
  await pass(200);
  expect(game.sent('cfg.update')).toEqual([{ patch: { playerAge: '32', playerName: 'Bobby' } }]);
  expect(door.cfg.get()).toMatchObject({ replyLang: 'Dutch', playerPhoto: 'eve' });
  expect(box()).toBe(KEPT_IN_VAIN);
});

it.each([false, true])(
  'keeps an edit under way that an older snapshot lacks, and whoever adds to it loses nothing (after a restart: %s)',
  async (isRestarted) => {
    let phone = await startCompanion();
    const { game } = phone;
    game.answer({ 'memory.setNotes': silence, 'memory.addItem': silence });
    if (isRestarted) game.setOpen(false);
    phone.door.memory.setNotes(MINA, SORA, 'Likes tea.');
    phone.door.memory.addItem(MINA, SORA, 'Met at the pier');
    await pass(100);
    if (isRestarted) phone = await phone.restart();
    game.setOpen(true);
    // The snapshot comes while both requests are unanswered and holds neither edit. The phone must
    // lay them over it again, with the note whole and the item there once, not lost and not
    // doubled.
    game.push();
    await pass(100);
    const { memory } = phone.door;
    expect([memory.notes(MINA, SORA), memory.mem(MINA, SORA)?.items.length]).toEqual(['Likes tea.', 1]);
  },
);

it('does not make an edit twice over the copy that the phone has kept', async () => {
  let phone = await startCompanion();
  phone.game.setOpen(false);
  phone.door.memory.addItem(MINA, SORA, 'Likes tee');
  // The kept copy already says 'Likes tea'. Adding 'Likes tee' to it again at the start would
  // leave two items, as the correction would find its old words only in the second.
  phone.door.memory.setItemTexts(MINA, SORA, ['Likes tea'], ['Likes tee']);
  await pass(100);
  phone = await phone.restart();
  expect(phone.door.memory.mem(MINA, SORA)?.items).toMatchObject([{ t: 'Likes tea' }]);
});

it('looks for newer words on a card also where the game names its day only after them', async () => {
  const { game, door } = await startCompanion();
  const { clock } = game.state.session;
  const profiles = (looks: string) => ({ memory: { ...game.state.memory, profiles: { [SORA]: { looks } } } });
  game.push(profiles('Short hair'));
  await pass(100);
  game.setOpen(false);
  door.memory.saveProfile(SORA, { looks: 'Red hair' });
  await pass(100);
  game.session({ clock: { ...clock, dayNum: null } }, profiles('Long hair'));
  game.setOpen(true);
  await pass(200);
  // This snapshot brings the day but no memory. The check that was put off while `dayNum` was null
  // has to run now, against the 'Long hair' that came earlier.
  game.pushRaw({ type: 'snapshot', data: { session: { ...game.state.session, clock } } });
  await pass(200);
  expect([game.sent('memory.saveProfile'), box()]).toEqual([[], KEPT_IN_VAIN]);
});

it('drops what was typed on a card when other words were written there in the game since', async () => {
  let phone = await startCompanion();
  const { game } = phone;
  const people = (notes: string) => ({
    [SORA]: { nickname: '', opinion: null, notes, savedBy: '', mem: null },
  });
  const tell = (notes: string, looks: string) =>
    Object.assign(game.state.memory, {
      people: people(notes),
      profiles: { [SORA]: { looks, sections: [{ id: 's1', t: 'Job', v: 'Nurse' }] } },
    });
  tell('', 'Short hair');
  game.push();
  await pass(100);
  game.setOpen(false);
  await pass(100);
  phone.door.memory.saveProfile(SORA, { looks: 'Red hair' });
  // A section is compared by title and value together, 'Job Nurse' before the edit. The game still
  // says that, so this edit goes out, while the `looks` edit is dropped because 'Long hair' is
  // neither the old text nor the phone's.
  phone.door.memory.saveProfile(SORA, { sections: { s1: { v: 'Doctor' } } });
  for (const words of ['Likes tea', 'Likes green tea']) phone.door.memory.setNotes(MINA, SORA, words);
  await pass(100);
  phone = await phone.restart();
  phone.door.memory.setNickname(MINA, SORA, 'Sunny');
  await pass(100);
  // The first of the two notes had reached the game all the same.
  tell('Likes tea', 'Long hair');
  game.setOpen(true);
  await pass(300);
  expect(game.sent('memory.saveProfile').map(({ patch }) => Object.keys(patch))).toEqual([['sections']]);
  // Two notes waited and one is sent, the later taking the place of the earlier. The game's 'Likes
  // tea' is among the words the phone gave, so it does not count as written there by someone else.
  expect([game.sent('memory.setNotes').length, game.sent('memory.setNickname').length]).toEqual([1, 1]);
  expect(phone.door.memory.profile(SORA).looks).toBe('Long hair');
  expect(box()).toBe(KEPT_IN_VAIN);
});

it('keeps changes for the newest copy of the save while one of another day is open, but for no hours', async () => {
  const { game, door } = await startCompanion();
  const { clock } = game.state.session;
  const notes = (words: string) => {
    const sora = { nickname: '', opinion: null, notes: words, savedBy: '', mem: null };
    return { memory: { ...game.state.memory, people: { [SORA]: sora } } };
  };
  game.setOpen(false);
  door.threads.react(SORA, 'm1', 'love');
  door.memory.setNotes(MINA, SORA, 'Sings well');
  door.threads.send(SORA, 'Dinner?');
  await pass(100);
  // The older copy has other notes, yet that must not make the waiting edit outdated: the words to
  // compare with are those of the newer copy. Nothing is sent on an unknown day or on day 1; once
  // the day is right again, a different hour is no reason to wait.
  game.session({ clock: { ...clock, dayNum: null } }, notes('From last week'));
  game.setOpen(true);
  await pass(200);
  game.session({ clock: { ...clock, dayNum: 1 } });
  await pass(200);
  expect(game.ops(/react|memory|send/)).toEqual([]);
  game.session({ clock: { ...clock, hour: 9 } }, notes(''));
  await pass(200);
  expect(game.ops(/react|memory|send/)).toEqual(['threads.react', 'memory.setNotes', 'threads.send']);
});

it('keeps an edit of a card while another save is open, whose card says something else', async () => {
  const { game, door } = await startCompanion();
  const cards = (looks: string) => ({
    memory: { ...game.state.memory, profiles: { [SORA]: { looks } } },
  });
  game.push(cards('Short hair'));
  await pass(100);
  game.setOpen(false);
  door.memory.saveProfile(SORA, { looks: 'Red hair' });
  await pass(100);
  game.session({ saveId: 'S2' }, cards('A hat'));
  game.setOpen(true);
  await pass(200);
  // Known words are kept by save, so neither 'A hat' nor this edit in S2 touches what waits for
  // S1. 'Red hair' goes out once S1 is back with the text it was written over.
  door.memory.saveProfile(SORA, { looks: 'No hat' });
  await pass(200);
  game.session({ saveId: 'S1' }, cards('Short hair'));
  await pass(200);
  expect(game.sent('memory.saveProfile').map(({ patch }) => patch.looks)).toEqual(['No hat', 'Red hair']);
});

it('never puts an edit that waited for a newer copy over what was typed in the older one since', async () => {
  const { game, door } = await startCompanion();
  const { clock } = game.state.session;
  game.setOpen(false);
  door.memory.setNotes(MINA, SORA, 'old words');
  await pass(100);
  game.session({ clock: { ...clock, dayNum: 1 } });
  game.setOpen(true);
  await pass(200);
  // Typed later than the waiting edit and sent at once. When the newer copy opens, 'old words'
  // must be gone from the queue, or it would arrive last and win.
  door.memory.setNotes(MINA, SORA, 'new words');
  await pass(200);
  game.session({ clock });
  await pass(200);
  expect(game.sent('memory.setNotes').map(({ value }) => value)).toEqual(['new words']);
});

it('keeps the title of a section whose text is written while the day is unknown', async () => {
  const { game, door } = await startCompanion();
  const { clock } = game.state.session;
  Object.assign(game.state.memory, {
    profiles: { [SORA]: { sections: [{ id: 's1', t: 'Job', v: 'Nurse' }] } },
  });
  game.push();
  await pass(100);
  game.setOpen(false);
  door.memory.saveProfile(SORA, { sections: { s1: { t: 'Work' } } });
  await pass(100);
  game.session({ clock: { ...clock, dayNum: null } });
  game.setOpen(true);
  await pass(200);
  // Both patches concern the same section, but one has only a title and the other only a value.
  // Replacing the first with the second, as happens with whole notes, would lose 'Work', so both
  // are sent in order.
  door.memory.saveProfile(SORA, { sections: { s1: { v: 'Doctor' } } });
  await pass(100);
  game.session({ clock });
  await pass(300);
  expect(game.sent('memory.saveProfile').map(({ patch }) => patch.sections.s1)).toEqual([
    { t: 'Work' },
    { v: 'Doctor' },
  ]);
});

it('drops what was typed on a card before an unlink when the game has newer words at the next link', async () => {
  const phone = await startCompanion();
  const { game, door, globals } = phone;
  const looks = (words: string) =>
    Object.assign(game.state.memory, { profiles: { [SORA]: { looks: words } } });
  looks('Short hair');
  game.push();
  await pass(100);
  game.setOpen(false);
  await pass(100);
  door.memory.saveProfile(SORA, { looks: 'Red hair' });
  await pass(100);
  globals.HalcyraLink.forget();
  looks('Long hair');
  game.setOpen(true);
  // The new link id belongs to another link, yet the edit is still compared with the card. It
  // loses to 'Long hair', and nothing about it may stay in storage afterwards.
  await phone.restart({ stored: { hc_link_id: 'L2' }, runMs: 1000 });
  expect([game.sent('memory.saveProfile'), localStorage.getItem('hc_rewritten')]).toEqual([[], null]);
});

it('looks for newer words on a card also when another Zoi is played by now', async () => {
  const { game, door } = await startCompanion();
  Object.assign(game.state.memory, { profiles: { [SORA]: { looks: 'Short hair' } } });
  game.push();
  await pass(100);
  game.setOpen(false);
  await pass(100);
  door.memory.saveProfile(SORA, { looks: 'Red hair' });
  door.memory.setNotes(MINA, SORA, 'Likes tea');
  await pass(100);
  Object.assign(game.state.memory, { profiles: { [SORA]: { looks: 'Long hair' } } });
  game.session({ ownerId: JUN });
  game.setOpen(true);
  await pass(300);
  expect(game.sent('memory.saveProfile')).toEqual([]);
  // Cards belong to the save, so the phone can compare 'Long hair' itself and drops that edit.
  // Mina's notes are not told while Jun is played, so the request carries `was`, the words that
  // the game may replace: the empty text from before and the new one.
  expect(game.sent('memory.setNotes')).toMatchObject([{ value: 'Likes tea', was: ['', 'Likes tea'] }]);
});

it('keeps the theme that was chosen before the first link', async () => {
  const { game, door } = await startCompanion({
    stored: { hc_link_secret: '', hc_link_id: '' },
    // The game starts with another theme, so the choice made on the phone would be lost if the
    // first snapshot simply won.
    before: ({ state }) => Object.assign(state.cfg, { theme: 'light' }),
  });
  door.cfg.update({ theme: 'dark' });
  await pass(100);
  game.sendRaw('{"t":"paired","secret":"s"}');
  game.setOpen(true);
  await pass(500);
  expect(game.sent('cfg.update')).toEqual([{ patch: { theme: 'dark' } }]);
});

it('takes no setting along to the game that the phone is linked to next', async () => {
  const phone = await startCompanion();
  phone.game.setOpen(false);
  phone.door.cfg.update({ playerName: 'Robin', theme: 'dark' });
  await pass(100);
  phone.globals.HalcyraLink.forget();
  phone.game.setOpen(true);
  // Pending settings hold for one link only. Under another link id they are neither sent nor kept,
  // unlike an edit of a card, which is still checked there.
  const { game } = await phone.restart({ stored: { hc_link_secret: 'other', hc_link_id: 'L2' } });
  expect([game.sent('cfg.update'), stored('hc_cfg_pending')]).toEqual([[], null]);
});

it('says that something was not done only once the box is closed in which the player is typing', async () => {
  const { game, door } = await startCompanion();
  // The refusal comes 500 ms late, so the player's own box is open by then and the message has to
  // wait behind it.
  game.answer({ 'memory.setNotes': () => slowly(500, null).then(failWith('no')) });
  door.memory.setNotes(MINA, SORA, 'Sings well');
  (await import('../../chrome/dialogs/confirm')).askConfirm({
    title: 'Edit your text',
    input: { value: 'How' },
  });
  await pass(3000);
  expect(read('#cf-title')).toEqual(['Edit your text']);
  await tap('#cf-no');
  await pass(500);
  expect(box()).toBe('Not done: That did not go through.');
});

it('puts a switch of one save back when the game is closed, and says so', async () => {
  const { game, door, globals } = await startCompanion();
  game.push({ cfg: { ...game.state.cfg, deathOn: true } });
  await pass(100);
  game.setOpen(false);
  globals.HalcyraNav('autonomy');
  await tap('[data-opt="deathOn"]');
  await pass(100);
  expect([door.cfg.get().deathOn, box()]).toEqual([
    true,
    'The game is closed: Open the game, then try again.',
  ]);
  // The setting and its drawn switch are checked apart, since the tap could leave the switch off
  // while the value is back on.
  expect(shown('[data-opt="deathOn"][aria-checked="true"]')).toHaveLength(1);
});

it('stops counting the texts for another Zoi or save after a week, and gives them up after two months', async () => {
  const text = (saveId: string, days: number, ownerId = MINA) => ({
    ...{ op: 'threads.send', args: {}, scope: 'dm', key: SORA, msg: { t: 'Hi' } },
    ...{ origin: { saveId, ownerId, linkId: 'L1' }, at: 1, age: days * DAY, seen: Date.now() },
  });
  const edit = { ...entry('new'), at: 1, age: DAY, seen: Date.now() };
  const entries = [
    text('new', 1),
    text('week', 8),
    text('S1', 1, JUN),
    text('S1', 8, JUN),
    text('S1', 61, JUN),
    edit,
  ];
  const { game, globals } = await startCompanion({ stored: { hc_outbox: JSON.stringify(entries) } });
  const count = vi.fn();
  globals.HalcyraOutbox.onChange(count);
  // The count covers all six entries. The one aged 61 days is still there for three rounds and
  // gone after the fourth. The callback's number is 2: the texts of one day for the save 'new' and
  // for Jun. Those of eight days no longer count there, and the edit is not a text.
  for (const left of [6, 6, 6, 5]) {
    game.push();
    await pass(21_000);
    expect(globals.HalcyraOutbox.count()).toBe(left);
  }
  expect(count).toHaveBeenLastCalledWith(2);
  expect(box()).toBe('Not done: A text or change kept for another save for over two months was not sent.');
});

it('drops at the start what an older version left for nobody, and its Forgets', async () => {
  const entries = [entry('S1', { origin: undefined }), entry('S1', { op: 'memory.forget' }), entry('S1')];
  const { game } = await startCompanion({ stored: { hc_outbox: JSON.stringify(entries) }, runMs: 500 });
  expect([box(), game.ops(/memory/)]).toEqual([`Not done: ${leftOverWords(1, 1)}`, ['memory.setNotes']]);
  // The line above builds its expectation with `leftOverWords` itself, so the sentence is also
  // checked in plain words: one entry without an origin and one Forget make two.
  expect(box()).toContain(
    '2 texts or changes kept by an older version of the app were not sent, a Forget among them;',
  );
});

// Figures are in days, looked at on day 100. An entry with no age gets one from `at`, but 90 days
// become 59, short of two months. A jump of 365 days adds just one, so 2 becomes 3, and a clock
// set back adds nothing. The result is true where an age is first given or a week is passed, as
// from 6.5 to 7.5.
it.each([
  ['no age, made 90 days ago', { at: 10 }, 59, true],
  ['no age, made in the future', { at: 101 }, 0, true],
  ['the clock jumped ahead', { age: 2, seen: -265 }, 3, false],
  ['the clock was set back', { age: 2, seen: 130 }, 2, false],
  ['a week is reached', { age: 6.5, seen: 99 }, 7.5, true],
])('ages an entry on day 100: %s', (_, days, age, worthStoring) => {
  const waiting = Object.fromEntries(
    Object.entries(days).map(([field, n]) => [field, n * DAY]),
  ) as unknown as Entry;
  // `aged` writes the new age into the entry, so it has to run before `waiting.age` is read; array
  // elements are evaluated from left to right.
  expect([aged(waiting, 100 * DAY), waiting.age / DAY]).toEqual([worthStoring, age]);
});
