/*
 * Tests how milestone reactions reach the player as texts, and what the reactions hub is told
 * about ties and deaths. Apart from the first test, a fake hub takes the place of the real one and
 * records the hooks and the text output it is given, which the tests then call directly. The
 * sandbox refuses or delays game answers and swaps the save, to show what happens when a read
 * fails or comes too late.
 */
import { expect, it, vi } from 'vitest';
import {
  CAST,
  changeBrain,
  FELIX,
  JUN,
  LIO,
  MINA,
  pass,
  SORA,
  settled,
  startHost,
  until,
} from '../../../tests/support/node';
import type { Reaction, ReactionHooks, ReactionOutput } from '../../core/brain/town/news';

const plan = (me: string, speaker: string, more?: Partial<Reaction>): Reaction => ({
  me,
  speaker,
  types: ['wedding'],
  why: 'They got married.',
  ...more,
});

async function startWithHub() {
  const hub = { use: vi.fn(), output: vi.fn() };
  const host = await startHost({
    settings: { tourSeen: true },
    brain: { HalcyraReactions: { hub } },
    runMs: 6000,
  });
  const hooks: ReactionHooks = hub.use.mock.lastCall?.[0];
  // The first argument is the name of the output, so the ready and send functions are the second.
  const dm: ReactionOutput = hub.output.mock.lastCall?.[1];
  return { ...host, hooks, dm, ...(await import('../store/records')) };
}

it('somebody who only watches the town hears of a promotion within minutes', async () => {
  const host = await startHost({ settings: { tourSeen: true, textFirst: false } });
  host.sandbox.hush(false);
  host.sandbox.jumpClock(19);
  host.sandbox.holdClock(false);
  await until(() =>
    Object.values(host.wf.state.convos ?? {}).some(({ msgs }) => msgs.some(({ t }) => /senior/i.test(t))),
  );
});

it('says whether a reaction may start, and sends it to whoever it is for', async () => {
  const { dm, ai, sandbox, getConv } = await startWithHub();
  // The pairs follow the order of the checks in reactDmReady, from an id that is no person to a
  // free chat. A "drop" ends the reaction, while "wait" leaves it open.
  const words = [
    ['talk', FELIX, 'drop:no one to text'],
    [MINA, String(CAST.townsperson), 'drop:no longer in the phone'],
    [JUN, LIO, 'drop:too young'],
    [JUN, String(CAST.blocker), 'go'],
    [MINA, SORA, 'wait'],
    [MINA, FELIX, 'go'],
  ] as const;
  expect(words.map(([me, speaker]) => [me, speaker, dm.ready(plan(me, speaker))])).toEqual(words);

  ai.next({ texts: ['Congratulations!'] });
  const sending = dm.send(plan(JUN, FELIX, { style: 'Be brief.' }));
  expect(await settled(sending)).toMatchObject({ status: 'reply', shown: 1 });
  expect(JSON.stringify(ai.requests('initiate'))).toContain(
    'They got married. The manner of this text: Be brief.',
  );
  expect(getConv(FELIX, false, JUN)).toMatchObject({ names: { [JUN]: 'Jun Park' }, unread: { [JUN]: true } });
  // The text just sent is still unread by JUN, so a second one from the same sender has to wait.
  expect(dm.ready(plan(JUN, FELIX))).toBe('wait');

  changeBrain({ HalcyraChat: { callBusy: () => true } });
  expect(dm.ready(plan(MINA, FELIX))).toBe('wait');

  const dropped = { status: 'dropped', shown: 0 };
  expect(await settled(dm.send(plan(MINA, FELIX, { isCurrent: () => false })))).toEqual(dropped);
  // The name lookup takes 2000 ms and the other save arrives after 500, so the send finds itself
  // in a different load. It must stop before it opens a chat, which the null at the end confirms.
  sandbox.delay('entity.get_character_info', 2000);
  const overtaken = dm.send(plan(String(CAST.townsperson), FELIX));
  await pass(500);
  sandbox.loadSave('holt', {});
  expect(await settled(overtaken)).toEqual(dropped);
  expect(getConv(FELIX, false, String(CAST.townsperson))).toBeNull();
});

it('reads a tie once a minute, tells a failed read from no tie, and knows who died', async () => {
  const { hooks, sandbox, sent } = await startWithHub();
  const reads = () => sent('relationships.list').filter(({ owner_id }) => owner_id === Number(JUN)).length;
  sandbox.refuse('relationships.list');
  await expect(settled(hooks.tie(JUN, LIO))).rejects.toThrow('the tie could not be read');
  await pass(5000);
  // Counts two requests for three calls: the refused one, which was not kept, and one good read
  // that the last call reuses.
  expect([await settled(hooks.tie(JUN, LIO)), await settled(hooks.tie(JUN, LIO)), reads()]).toEqual([
    'family',
    'family',
    2,
  ]);
  expect([await settled(hooks.tie(MINA, SORA)), await settled(hooks.tie(MINA, '999'))]).toEqual(['best', '']);
  expect(hooks.contacts()).toContainEqual(expect.objectContaining({ id: JUN, kind: 'partner' }));
  expect(await settled(hooks.whoDied(MINA))).toBe(String(CAST.dead));
  // With a second death there is no single person to name, so the answer turns empty.
  sandbox.kill(CAST.mother);
  expect(await settled(hooks.whoDied(MINA))).toBe('');
});
