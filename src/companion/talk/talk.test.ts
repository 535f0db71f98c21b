/*
 * Plays the phone's Talk screen against a pretend game, from the tap on its tile to the words on
 * the page. `inTalk` seeds the game's state and opens the screen; a test then taps and types like
 * a player, and `game.push` or `game.pushRaw` brings news from the game. `game.answer` sets how
 * requests end, and `game.ops` and `game.sent` tell what the phone asked for. The waits with
 * `pass` give news and timers time to reach the page before it is read.
 */
import { expect, it } from 'vitest';
import {
  failWith,
  fill,
  JUN,
  key,
  pass,
  read,
  SORA,
  shown,
  startCompanion,
  tap,
} from '../../../tests/support/node';
import type { TalkMessage } from '../../core/records/talk';
import type { TalkPart } from '../link/protocol/snapshot';

/**
 * The tests spread these two into variants, so neither has a day or a mark of its own.
 */
const ASKED: TalkMessage = { id: 'a', role: 'user', content: 'How are you?', rc: 'read' };
const REPLY: TalkMessage = { id: 'b', role: 'assistant', content: 'Sleepy' };

/**
 * An empty string means that no box is open, which is how the tests check that nothing was
 * refused.
 */
const box = (): string => read('#cf-title, #cf-msg').join(': ');

/**
 * The state is changed before the phone starts, so the first snapshot already holds it.
 * `Object.assign` leaves the parts of Talk that a test does not name at their defaults.
 */
async function inTalk(talk: Partial<TalkPart>) {
  const phone = await startCompanion({ before: ({ state }) => Object.assign(state.talk, talk) });
  await tap('.hub2-tile[data-app="halcyra"]');
  return phone;
}

/**
 * The first tap opens the menu of the bubble with these words, and the second picks from it.
 */
async function choose(text: string, action: string): Promise<void> {
  await tap('#messages-area .bubble', text);
  await tap('.menu-item', action);
}

it('draws every kind of message, and leaves the rows alone while only the time moves', async () => {
  const thought: TalkMessage = { id: 't', role: 'thought', content: 'Nosy.' };
  // A thought alone still counts as an empty chat, so the title that invites the player to speak
  // is expected beside it.
  const { game } = await inTalk({ history: [thought] });
  expect(read('#hc-name, #hc-sub, #talk-empty-title')).toEqual([
    'Mina Park',
    'Corner Cafe',
    'Say something to Mina.',
  ]);
  // This goes out by itself, without a snapshot, so the dots must come from the typing message
  // alone. They also take the place of the empty title.
  game.pushRaw({ type: 'typing', scope: 'talk', on: true });
  await pass(50);
  expect([shown('.typing').length, read('#talk-empty-title')]).toEqual([1, []]);

  // Two failed texts show that each gets its own retry mark while the note 'Tap to try again'
  // appears once: the checks below expect two marks and one note.
  const failed = ['x', 'y'].map((id): TalkMessage => ({ ...ASKED, id, rc: 'failed' }));
  const history = [
    { ...ASKED, day: 7, rc: 'blocked' as const },
    { ...REPLY, bondFx: [{ kind: 'Friendship' as const, d: 2 }] },
    thought,
    ...failed,
  ];
  game.push({ talk: { ...game.state.talk, history, unread: true } });
  await pass(50);
  await tap('.thought');
  expect(read('#messages-area :is(.day-divider, .nd-sub, .note, .thought-label)')).toEqual([
    'Yesterday',
    'This person has blocked you.',
    'Friendship +2',
    "Mina's thought",
    'Tap to try again',
  ]);
  // The snapshot said nothing of typing, so the dots are gone, and its unread flag led to exactly
  // one `talk.seen`.
  expect([shown('.typing').length, shown('.rc.retry').length, game.ops(/seen/).length]).toEqual([0, 2, 1]);

  // With unread off, `markSeen` has nothing to do, so the clock is the one thing that changes
  // next.
  game.push({ talk: { ...game.state.talk, unread: false } });
  await pass(50);
  const rows = shown('#messages-area > *');
  game.session({ clock: { ...game.state.session.clock, minute: 6 } });
  await pass(50);
  // The rows are compared as elements, not by their words, so a chat rebuilt with the same text
  // would fail. The thought opened earlier must also still be open.
  expect(shown('#messages-area > *').every((row, n) => row === rows[n])).toBe(true);
  expect(shown('.thought.open')).toHaveLength(1);
});

it('sends a reply by the button, holds the burst while typing, and retries with the words', async () => {
  const { game } = await inTalk({ history: [ASKED] });
  // `game.answer` gives back the answers it replaces, and they are kept to let the second try
  // succeed.
  const usual = game.answer({ 'talk.send': failWith('no') });
  await choose('How are you?', 'Reply');
  expect(read('.reply-who')).toEqual(['Replying to yourself']);
  await fill('#chat-input', 'Any');
  await pass(1000);
  key(await fill('#chat-input', 'Anyone? '), 'Enter');
  await pass(50);
  // Enter has sent nothing on the phone, and the two bursts of typing have given one hold between
  // them.
  expect(game.ops(/talk/)).toEqual(['talk.hold']);

  await tap('#send-btn');
  game.answer(usual);
  await tap('.undelivered');
  const [first, again] = game.sent('talk.send');
  // The second request must match the first in full, its id included, so a retry is the same text
  // again and not a new one. The page accordingly shows it once.
  expect([first, again]).toMatchObject([{ text: 'Anyone?', replyTo: 'a' }, first]);
  expect([game.ops(/talk/).pop(), read('#messages-area .bubble')]).toEqual([
    'talk.retry',
    ['How are you?', 'Anyone?'],
  ]);
});

it('edits a text and tries a reply again only with the game’s consent', async () => {
  const { game } = await inTalk({
    history: [ASKED, REPLY],
    reroll: { id: 'b', text: 'How are you?', left: 2, max: 3 },
  });
  async function edit(words: string): Promise<string[]> {
    await choose('How', 'Edit');
    await fill('#cf-input', words);
    await tap('#cf-yes');
    return [...read('.me .bubble'), box()];
  }
  // Blank words close the box without a request, and the bubble keeps its text.
  expect([await edit('  '), game.sent('talk.edit')]).toEqual([['How are you?', ''], []]);
  // The two kinds of failure are both covered: an answer that says no, and a request that gets no
  // answer in time.
  game.answer({ 'talk.edit': { ok: false }, 'talk.reroll': failWith('timeout') });
  expect(await edit('How now?')).toEqual(['How are you?', 'Not done: That text could not be changed.']);
  // This closes the 'Not done' box, which would otherwise still be open for the next edit.
  await tap('#cf-yes');
  game.answer({ 'talk.edit': { ok: true } });
  expect(await edit('How now?')).toEqual(['How now?', '']);

  await choose('Sleepy', 'Try again');
  expect(box()).toContain('2 of 3 tries left');
  await tap('#cf-yes');
  expect([game.sent('talk.reroll'), box()]).toEqual([
    [{ text: 'How are you?' }],
    'Not done: The game did not answer in time, so it may not have been saved.',
  ]);
});

it('still finds a text that was answered, edited or marked just as the game gave it an id of its own', async () => {
  const { game } = await inTalk({});
  // The send is answered without an id, so the phone learns the game's own id from the snapshot
  // that `copyComes` pushes.
  game.answer({ 'talk.send': null, 'talk.edit': { ok: true } });
  async function copyComes(id: string, content: string): Promise<void> {
    game.state.talk.history?.push({ id, role: 'user', content, rc: 'read' });
    game.push();
    await pass(50);
  }
  async function say(words: string): Promise<void> {
    await fill('#chat-input', words);
    await tap('#send-btn');
  }
  await say('Hi');
  await choose('Hi', 'Reply');
  // The reply was begun on the phone's copy of 'Hi', and the game's copy arrives before it is
  // sent. The request must name 'own1', and the quote must still be drawn.
  await copyComes('own1', 'Hi');
  await say('Anyone?');
  expect(read('.me .quote')).toHaveLength(1);
  await choose('Anyone?', 'Edit');
  await fill('#cf-input', 'Hello?');
  // Here the edit box is open while the id changes, which is why `saveEdit` translates the id on
  // saving and not on opening.
  await copyComes('own2', 'Anyone?');
  await tap('#cf-yes');
  expect(read('#messages-area .me .bubble').at(1)).toBe('Hello?');
  await say('Well?');
  await tap('#messages-area .bubble', 'Well?');
  // The same again with an open menu: 'Remember' is tapped after the copy has come and must reach
  // 'own3'.
  await copyComes('own3', 'Well?');
  await tap('.menu-item', 'Remember');
  expect([game.sent('talk.send')[1]?.replyTo, game.ops(/edit|remember/)]).toEqual([
    'own1',
    ['talk.edit', 'talk.remember'],
  ]);
  expect([game.sent('talk.edit')[0]?.id, game.sent('talk.remember')[0]?.id]).toEqual(['own2', 'own3']);
  expect(shown('.me .mark')).toHaveLength(1);
});

it('does not mark the next Zoi’s texts as seen under a swap', async () => {
  const { game, door } = await inTalk({});
  // The replica now holds the next Zoi's chat while the session still names the former one.
  // `onScreen` is false in that gap, so the unread flag must survive.
  game.session({ ownerId: JUN }, { talk: { ...game.state.talk, history: [REPLY], unread: true } });
  await pass(2000);
  expect([door.chat.unread(), game.sent('talk.seen')]).toEqual([true, []]);
});

it('stops the dots when the game goes, and keeps the words while it has nobody played', async () => {
  const { game } = await inTalk({ history: [ASKED], typing: true });
  expect(shown('.typing')).toHaveLength(1);
  game.setOpen(false);
  await pass(100);
  expect(shown('.typing')).toEqual([]);
  game.setOpen(true);
  // With nobody played the text is not sent, and the box must keep it so that the player need not
  // type it again.
  game.session({ ownerId: null });
  await pass(100);
  await fill('#chat-input', 'Anyone?');
  await tap('#send-btn');
  expect([shown<HTMLTextAreaElement>('#chat-input')[0]?.value, read('#bn-text')]).toEqual([
    'Anyone?',
    ['Nobody is played right now.'],
  ]);
});

it('locks a chat’s composer while the played Zoi writes, and frees it when the game goes', async () => {
  const { game } = await startCompanion();
  await tap('.hub2-tile[data-app="list"]');
  await tap('#thread-list .row', 'Sora');
  // `writing` is keyed by Zoi id and carries the unfinished words, which the locked composer shows
  // as they stand.
  game.pushRaw({ type: 'typing', scope: 'dm', writing: { [SORA]: 'On my w' } });
  await pass(50);
  expect(read('.replying #msg-writing')).toEqual(['On my w']);
  game.setOpen(false);
  await pass(50);
  expect(shown('.replying')).toEqual([]);
});
