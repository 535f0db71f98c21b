/*
 * Drives the developer tools from outside: by taps on the phone's screens, by numbered commands
 * written to the settings store under `dev_in`, and by script batches under `hc_test`. `start`
 * boots a host with the app open, and its `command` writes one record and waits for the answer
 * that carries the same number. The cases then compare the screen, the stored answer or the chats
 * before and after. One table of cases calls `knowsEdit` directly, without a host.
 */
import { expect, it, vi } from 'vitest';
import {
  CAST,
  FELIX,
  JUN,
  LIO,
  MINA,
  pass,
  read,
  SORA,
  screen,
  shown,
  startHost,
  tap,
  until,
} from '../../../tests/support/node';
import { knowsEdit } from './prompt-tool/edit';

// Hoisted so that the variable is set before the imports above are evaluated; a module that reads
// it while loading would otherwise miss it.
vi.hoisted(() => vi.stubEnv('NIMBLA_SHIPPING', 'false'));

async function start(options: Parameters<typeof startHost>[0] = {}) {
  const host = await startHost(options);
  await host.openApp();
  // Counted per host, since the command line skips a record whose number equals the last one it
  // ran.
  let n = 0;
  // Before the first answer nothing is stored, and the text 'null' parses to null, so the wait
  // below goes on instead of throwing.
  const stored = (section: string) => host.sandbox.setting(section, 'result') ?? 'null';
  async function command(name: string, args: object = {}) {
    // The command line stores its answer URI-encoded, so it is decoded before it is parsed.
    const answer = () => JSON.parse(decodeURIComponent(stored('dev_out')));
    host.sandbox.putSetting('dev_in', 'cmd', JSON.stringify({ n: ++n, do: name, ...args }));
    // The previous answer stays in the store until it is overwritten, so the number is what tells
    // a new answer from an old one.
    await until(() => answer()?.n === n);
    return answer();
  }
  return { ...host, stored, command };
}

it('opens after seven quick taps on Version, and every row says what it did', async () => {
  const host = await start();
  host.sandbox.hush(false);
  host.globals.HalcyraPhone.open('settings');
  await pass(500);
  const tapVersion = (times: number) =>
    Array.from({ length: times }, () => shown('#about-build')[0]?.click());
  // Four taps and a pause must not count towards the seven. If they did, the next six would make
  // ten and the screen would be open already, instead of asking for one more.
  tapVersion(4);
  await pass(1500);
  tapVersion(6);
  expect(read('#dev-tap-status')).toEqual(['Tap once more to show developer tools.']);
  tapVersion(2);
  await pass(500);
  expect(screen()).toBe('dev');

  // The rows are tapped in this order. Each text is only a part of the status expected, so names
  // and other changing words are left out.
  const said = {
    'dev-pv2': 'Prompt style is classic from the next text.',
    'dev-newsscan': 'Reading old chats with the small model is off.',
    'dev-block-look': 'Nothing is blocking.',
    'dev-ring': 'Link the phone app first',
    'dev-relup': 'Friendship with ',
    'dev-pro-plan': 'Could text now:',
    'dev-pro-dm': 'may text now',
  };
  for (const [id, words] of Object.entries(said)) {
    await tap(`#${id}`);
    await pass(1000);
    expect(read('#dev-status').join()).toContain(words);
  }

  await tap('#dev-vt');
  await tap('#pk-list .set-row', 'on_guard');
  shown('#pk-list .set-row', 'in_secret')[0]?.click();
  expect(document.getElementById('hc-flavors')?.textContent).toMatch(
    /in_secret \(set by hand\).*on_guard \(forced\)/,
  );
});

it('says that somebody is calling only when the phone rings', async () => {
  const host = await start({ stored: { hc_dev: '1' } });
  await host.pairPhone();
  host.globals.HalcyraPhone.open('dev');
  async function press(zoiCalls: boolean) {
    host.globals.HalcyraHost.cfg.update({ zoiCalls });
    await pass(500);
    await tap('#dev-ring');
    await pass(1000);
    return read('#dev-status').join();
  }
  // The order matters: the second press leaves the phone ringing, and the third relies on that
  // call to be told that someone is already calling.
  expect(await press(false)).toContain('did not ring');
  host.sandbox.hush(false);
  expect(await press(true)).toContain('is calling. Pick up');
  expect(await press(true)).toBe('Someone is already calling.');
});

it('answers each of its 83 commands, with an error where a module is missing, and runs nothing else', async () => {
  const { command } = await start();
  const { devCommands } = await import('./line');
  expect((await import('../../core/wiring')).unsupplied('developer')).toEqual([]);
  // The commands are gathered in a map, so two tables using one name would make the size smaller
  // than 83. Adding a command means raising this number.
  expect(devCommands().size).toBe(83);
  // A name that every plain object inherits must not be found as a command.
  expect(await command('toString')).toEqual({ n: 1, error: 'no such command' });
  expect((await command('ping')).result).toMatchObject({ owner: MINA, panel: true });

  await command('zoiBlocks', { id: FELIX });
  expect((await command('block', { id: FELIX })).result.status).toBe('Blocked you');
  await command('endBlock', { id: FELIX });
  // `endBlock` lifts the block but the record of its times is cleared by `tidy`, which is why
  // `times` is null only after this.
  await command('tidy', { ids: [MINA, FELIX] });
  expect((await command('block', { id: FELIX })).result).toMatchObject({ block: null, times: null });

  const args = {
    id: SORA,
    a: MINA,
    b: SORA,
    zoi: SORA,
    from: SORA,
    to: MINA,
    sel: '#hub-name',
    kind: 'hungUp',
  };
  // All commands start at once with the same arguments, many of which do not suit them, so a
  // refusal is fine. Only a `TypeError` is reported, as the sign of something missing that was
  // used anyway; `editRow` is exempt from that.
  const answers = [...devCommands()].map(async ([name, run]) => {
    try {
      await run({ ...args, text: 'hi', clock: {} } as never);
      return [];
    } catch (failure) {
      return failure instanceof TypeError && name !== 'editRow' ? `${name}: ${failure.message}` : [];
    }
  });
  // Some commands wait before they answer: `evRowRead` can sleep for 0 + 3 + 5 seconds. The time
  // has to pass before the promises are collected.
  await pass(15_000);
  expect((await Promise.all(answers)).flat()).toEqual([]);
});

it('builds a test prompt on a copy of the chat, and keeps probes out of the real treatment', async () => {
  const { command } = await start({
    brain: { HalcyraKnowsTest: { create: (hooks) => ({ prompt: Reflect.get(hooks, 'build') }) as never } },
  });
  const chats = () => JSON.stringify(Reflect.get(globalThis, 'wf').state.convos);
  // Kept as text, because a reference to the live chats would change along with them and the last
  // comparison would prove nothing.
  const before = chats();
  await command('treatPlant', { a: JUN, b: MINA, kind: 'hungUp' });
  // The swap names words that do not occur, so that they must turn up in `missed` instead of being
  // dropped silently.
  const asked = { from: JUN, to: MINA, lines: [{ text: 'Dinner?' }], swap: [['no such words', '']] };
  expect((await command('treatPrompt', asked)).result).toMatchObject({
    kind: 'hungUp',
    fact: expect.stringContaining('hung up'),
  });
  // The hang-up planted above shows in the treatment probe, and must not leak into this prompt for
  // the same receiver.
  const { result } = await command('knowsPrompt', { ...asked, all: true });
  expect(JSON.stringify(result.messages)).toContain('Dinner?');
  expect(JSON.stringify(result.messages)).not.toContain('hung up');
  expect(result.missed).toEqual(['no such words']);
  expect((await command('knowsPrompt', { from: LIO, to: MINA })).error).toBe('too young for a phone');
  expect(chats()).toBe(before);
});

it('runs a batch of scripts once, and goes on after one that fails', async () => {
  const { sandbox, stored } = await start();
  const put = (id: unknown, ...evals: unknown[]) =>
    sandbox.putSetting('hc_test', 'cmd', JSON.stringify({ id, evals }));
  // The first script throws, the wait is not a number, and the third gives a promise. Two results
  // are expected, so the wait adds none and the promise is resolved before it is stored.
  put(7, 'nothing.here', { wait: 'x' }, 'Promise.resolve(__hc.screen())');
  await until(() => JSON.parse(stored('hc_test'))?.done);
  // The same id as a string must count as already run. If it ran, the results would be replaced by
  // the single value of this script.
  put('7', '1');
  await pass(7000);
  expect(JSON.parse(stored('hc_test')).results).toMatchObject([
    { error: expect.any(String) },
    { value: '"hub"' },
  ]);
});

it('answers a Talk probe without touching the chat, and lets no text through a block', async () => {
  const { sandbox, stored, globals } = await start({ state: {} });
  sandbox.putSetting('hc_test', 'cmd', JSON.stringify({ id: 1, probes: [{ text: 'How are you?' }] }));
  await until(() => JSON.parse(stored('hc_test'))?.done);
  expect(JSON.parse(stored('hc_test')).results[0].reply).not.toEqual([]);

  const chat = globals.HalcyraChat;
  chat.devTalkBlock?.(MINA, true);
  Reflect.get(chat, 'talkSend')('Hello?');
  await pass(60_000);
  // A length of one leaves no room for the probe's question and reply, which would have added
  // entries of their own.
  expect(chat.historyLength?.()).toBe(1);
});

// A cut runs from its first mark up to the second, which stays: 'abcdab' cut from 'b' to 'd' loses
// 'bc'. An empty second mark cuts to the end. '$&' must arrive literally, though `String.replace`
// would read it as the matched text. In the last row no 'c' follows the 'd', so nothing is cut and
// 'd' is reported as missed.
it.each([
  [{ cut: [['b', 'd']] }, 'adab', []],
  [{ cut: [['c', '']], swap: [['a', '$&']] }, '$&b', []],
  [{ cut: [['d', 'c']], swap: [['x', 'y']] }, 'abcdab', ['d', 'x']],
])('edits a request by %j', (edits, content, missed) => {
  expect(knowsEdit([{ role: 'user', content: 'abcdab' }], edits as never)).toMatchObject({
    messages: [{ content }],
    missed,
  });
});

it('removes no number in a save that was loaded under the question', async () => {
  const host = await start({ stored: { hc_dev: '1' } });
  const { memory } = host.globals.HalcyraHost;
  const saved = String(CAST.knownWithoutNumber);
  memory.saveContact(MINA, saved, 'player');
  (await import('../../screens/open-profile')).openProfile(saved);
  await until(() => shown('#pf-act-save').length > 0);
  void host.globals.HalcyraHost.people.refreshContacts();
  await until(() => read('#pf-act-save').join().includes('Remove'));
  // The spy starts only after the contact is set up and still calls the real method, so it counts
  // just what the answer to the question causes.
  const remove = vi.spyOn(memory, 'removeContact');
  await tap('#pf-act-save');
  // The save changes while the question is open, so the yes below answers a question about the
  // earlier save and must remove nothing.
  host.sandbox.loadSave('park');
  await pass(5000);
  await tap('#cf-yes');
  expect(remove).not.toHaveBeenCalled();
});
