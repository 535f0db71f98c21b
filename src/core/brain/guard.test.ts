/*
 * Breaks the brain's members on purpose and checks that the app still starts and still has a text
 * answered. The first test breaks a few before the start. The second takes one answered text as a
 * measure, notes which members it called, then sends the same text again with each of those
 * failing in turn.
 */
import { expect, it, vi } from 'vitest';
import { chatKey } from '../../../sandbox/world/saves/chats';
import { brain, CAST, FELIX, pass, screen, startHost } from '../../../tests/support/node';
import type { Brain } from '.';

/** Nothing may be written without the rules for its content. */
const NEEDED = [
  'HalcyraChat.ageClass',
  'HalcyraChat.contentRules',
  'HalcyraChat.groundingText',
  'HalcyraChat.replyRules',
  'HalcyraChat.romanceRules',
  'HalcyraPrompts.t',
];

it('starts although members fail while the page loads', async () => {
  const fail = () => {
    throw new Error('broken');
  };
  // `getCfg` throws on its first call only and then answers as usual, while the other two throw
  // each time. The empty `running` is there but has no `state` to call.
  const host = await startHost({
    settings: { tourSeen: true },
    brain: {
      HalcyraChat: { getCfg: vi.fn(brain.HalcyraChat?.getCfg).mockImplementationOnce(fail) },
      HalcyraMemory: { setClock: fail },
      HalcyraLiveFeed: { create: fail },
      HalcyraBridge: { running: {} as Brain['HalcyraBridge']['running'] },
    },
  });
  await host.openApp();
  expect(screen()).toBe('hub');
});

it('has a text answered at the first request, whichever member of the brain fails', async () => {
  const { ai, globals, sandbox } = await startHost({ settings: { tourSeen: true } });
  for (const id of [CAST.played, CAST.ten]) sandbox.sleep(id, false);
  const { services } = await import('../services');
  const { isBusy } = await import('../../game/store/chat-state');
  const chat = chatKey(CAST.played, CAST.ten);

  // A module that `services` gives unchanged has no guard, so it is left out. The spies still call
  // through, so the first run works normally and only counts.
  const members = (Object.keys(brain) as (keyof Brain)[])
    .filter((name) => services[name] !== brain[name])
    .flatMap((name) => {
      const module = brain[name] as Record<string, () => unknown>;
      const calls = Object.keys(module).filter((member) => typeof module[member] === 'function');
      return calls.map((member) => ({ name: `${name}.${member}`, member: vi.spyOn(module, member) }));
    });
  const requestsForAText = async (): Promise<number> => {
    const before = ai.requests('reply').length;
    ai.next({ fields: { texts: ['Sure.'], mood: 'happy 2' } });
    globals.HalcyraHost.threads.clear([chat]);
    globals.HalcyraHost.threads.send(FELIX, 'Tea?');
    // Time passes before the first check, so a chat that is not busy yet doesn't end the wait.
    do await pass(1000);
    while (isBusy(chat));
    return ai.requests('reply').length - before;
  };

  expect(await requestsForAText()).toBe(1);
  // Members that the guard lets throw are tried as well, unless `NEEDED` names them.
  const used = members.filter(({ name, member }) => member.mock.calls.length > 0 && !NEEDED.includes(name));
  // With an empty list the loop below would pass without testing anything.
  expect(used.length).toBeGreaterThan(50);
  for (const { name, member } of used) {
    member.mockImplementation(() => {
      throw new Error('broken');
    });
    // The name is on both sides so that a mismatch shows which member was broken.
    expect({ name, requests: await requestsForAText() }).toEqual({ name, requests: 1 });
    member.mockRestore();
  }
});
