/*
 * Drives the two chat boxes, `#msg-input` and `#chat-input`, in a started game or phone app, and
 * checks what stays in the box, what is quoted and what gets sent. `inGame` opens the app with the
 * tour already seen and adds helpers that open a thread, go to the talk page or change the played
 * Zoi. The tests then read the screen with `words` and `quoted`, and the outgoing side from the
 * recorded AI requests or game operations.
 */
import { expect, it } from 'vitest';
import {
  CAST,
  FELIX,
  fill,
  JUN,
  key,
  MINA,
  pass,
  read,
  SORA,
  screen,
  shown,
  startCompanion,
  startHost,
  tap,
  until,
} from '../../../tests/support/node';
import { convKey } from '../../conversations/pair';

const words = () => shown<HTMLTextAreaElement>('#msg-input, #chat-input').map(({ value }) => value);
const quoted = () => read('.reply-who, .reply-what');

async function inGame(options: Parameters<typeof startHost>[0] = {}) {
  const host = await startHost({ settings: { tourSeen: true }, ...options });
  await host.openApp();
  // Imported here and not at the top, so that this file does not load the screens before the host
  // has started.
  const { openThread } = await import('../messages/open-thread');
  const { goHome, nav } = await import('../../chrome/nav');
  async function toChat(other: string): Promise<void> {
    openThread(other);
    await pass(500);
  }
  async function toTalk(): Promise<void> {
    goHome();
    nav('halcyra');
    await pass(1000);
  }
  async function play(id: number): Promise<void> {
    host.sandbox.play(id);
    await until(() => screen() === 'hub');
    await pass(5000);
    // A composer sends nothing while the lock is shown, so it is taken away before the test goes
    // on.
    (await import('../lock')).hideLock();
  }
  return { ...host, toChat, toTalk, play };
}

it('keeps what was typed, and what it answers, with its own chat until a load', async () => {
  const { toChat, toTalk, play, sandbox, ai, globals } = await inGame();
  const { threads } = globals.HalcyraHost;
  await toChat(SORA);
  const { startReply } = await import('../messages/thread/composer');
  const answered = threads.get(SORA)?.msgs.at(-1)?.id ?? '';
  startReply(answered, 'Sora', 'Do you like me?');
  await fill('#msg-input', 'I love you');
  await toChat(FELIX);
  expect([words(), quoted()]).toEqual([[''], []]);
  // Felix's box is empty, so this Enter must not send the draft for Sora. The empty list of
  // `reply` requests near the end of the test checks it.
  key(shown('#msg-input')[0] as HTMLElement, 'Enter');
  await toTalk();
  await fill('#chat-input', 'Hello Mina');

  await play(CAST.spouse);
  await toTalk();
  expect(words()).toEqual(['']);
  await toChat(SORA);
  expect(words()).toEqual(['']);

  await play(CAST.played);
  await toTalk();
  expect(words()).toEqual(['Hello Mina']);
  // The played Zoi stays the same here. The new owner alone makes the talk another chat, so its
  // draft makes way.
  globals.HalcyraChat.setOwner?.(MINA);
  expect(words()).toEqual(['']);
  await toChat(SORA);
  expect([words(), quoted()]).toEqual([['I love you'], ['Replying to Sora', 'Do you like me?']]);
  // The quoted text goes with the cleared thread, so the quote is dropped, while the typed words
  // stay.
  threads.clear([convKey(MINA, SORA)]);
  await toChat(SORA);
  expect([words(), quoted()]).toEqual([['I love you'], []]);

  // A load changes `gameLoadSeq`, which empties the drafts that were waiting as well as the box.
  sandbox.loadSave('park');
  await pass(5000);
  await toChat(SORA);
  expect([words(), quoted(), ai.requests('reply')]).toEqual([[''], [], []]);

  // Nobody is played after this load, so the text has no chat name to be kept under. It belongs to
  // the screen it was typed on, and is dropped when Felix's thread opens.
  await toChat(JUN);
  sandbox.loadSave('park');
  sandbox.play(null);
  await fill('#msg-input', 'I miss you');
  await toChat(FELIX);
  expect(words()).toEqual(['']);
});

it('takes what is typed as soon as a chat is open, or the question that it opened with is answered', async () => {
  const { toChat, toTalk } = await inGame();
  const focused = () => document.activeElement?.id;
  await toChat(SORA);
  expect(focused()).toBe('msg-input');
  await toTalk();
  // The question is already open when `focusOnArrival` looks, so the focus waits for the answer.
  // Picking a row only leads on to a second step, and the box gets the cursor after `#cf-yes`.
  expect([read('#pk-title'), focused()]).toEqual([['How do you know Mina?'], '']);
  await tap('#pk-list .set-row', 'Close friends');
  expect(focused()).toBe('');
  await tap('#cf-yes');
  expect(focused()).toBe('chat-input');
});

type InGame = Awaited<ReturnType<typeof inGame>>;

/** Each gives what ends it. */
const NOT_YET: [string, (host: InGame) => () => void][] = [
  ['handed over the save', ({ deliverState }) => deliverState],
  [
    'named anybody in it',
    ({ deliverState, sandbox }) => {
      // The save itself has arrived here, but with nobody played the composer still gets no chat
      // name until `play`.
      deliverState();
      sandbox.loadSave('park');
      sandbox.play(null);
      return () => sandbox.play(CAST.played);
    },
  ],
];

it.each(NOT_YET)('keeps a text that is sent before the game has %s, and says why', async (_, wait) => {
  const host = await inGame({ dataLater: true });
  await host.toChat(SORA);
  const goOn = wait(host);
  const box = await fill('#msg-input', 'Lunch?');
  key(box, 'Enter');
  expect([words(), read('#bn-text')]).toEqual([['Lunch?'], ['Your save is still being read']]);
  goOn();
  await pass(3000);
  // A refused text is not queued: `submit` leaves it in the box, so it takes a second Enter to
  // send it.
  key(box, 'Enter');
  await until(() => host.ai.requests('reply').length > 0);
  expect(words()).toEqual(['']);
});

it('sends no half word when Enter ends a Korean or Japanese syllable', async () => {
  const { toChat } = await inGame();
  await toChat(SORA);
  const box = await fill('#msg-input', '안녕');
  // The composer returns on `isComposing` before it prevents the default or submits, so the word
  // stays in the box.
  box.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', isComposing: true }));
  expect(words()).toEqual(['안녕']);
});

// Text typed as one Zoi must not go out as the next, from either box. With `ms` at 100 the click
// comes 110 ms after the session changes, which is 100 ms after the push arrives.
it.each([0, 100, 200])('sends nothing as the next Zoi %i ms after a swap on the phone', async (ms) => {
  for (const [tile, box, button] of [
    ['halcyra', '#chat-input', '#send-btn'],
    ['list', '#msg-input', '#btn-send'],
  ] as const) {
    const { game } = await startCompanion();
    await tap(`.hub2-tile[data-app="${tile}"]`);
    if (tile === 'list') await tap('#thread-list .row', 'Sora');
    await fill(box, 'Love you, Mina');
    game.session({ ownerId: JUN });
    // The push takes 10 ms to arrive.
    await pass(10 + ms);
    document.querySelector<HTMLElement>(button)?.click();
    await pass(1000);
    expect(game.ops(/send$/)).toEqual([]);
  }
});
