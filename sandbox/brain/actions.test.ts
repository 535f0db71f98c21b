/*
 * Plays chats through a hosted game and checks what the replies do to the town: where a Zoi goes,
 * which ties change and who holds a phone. startTown() wraps the host with helpers, and its text()
 * returns only when the phone has come out and gone away again, so a test can read the world
 * straight after it.
 */
import { expect, it } from 'vitest';
import { CAST, pass, startHost, until } from '../../tests/support/node';

const PIER = 'The Pier';

/** Mina texts somebody, and the answer is in. */
async function startTown(settings = {}) {
  const host = await startHost({ settings });
  const { sandbox, game, globals } = host;
  const text = async (id: number, words: string) => {
    globals.HalcyraHost.threads.send(String(id), words);
    // Without this first wait the second would pass at once, as no phone is out yet.
    await until(() => game.phonesOut.has(id));
    await until(() => game.phonesOut.size === 0);
  };
  // A tie is read from one side, so tests ask in both directions.
  const tie = (from: number, to: number) => sandbox.tie(from, to).label;
  return { ...host, text, tie, siteOf: (id: number) => sandbox.zoi(id).activity.site.name };
}

it('sends whoever says yes to the place for an hour, and nobody who is at work', async () => {
  const { sandbox, text, siteOf } = await startTown();
  const before = siteOf(CAST.mother);
  await text(CAST.mother, 'Come to the pier');
  await text(CAST.spouse, 'Come to the pier');
  expect([CAST.mother, CAST.spouse].map(siteOf)).toEqual([PIER, 'Bayside Clinic']);
  // The errand lasts an hour, so this jump should end it and bring her back to where she was
  // before.
  sandbox.jumpClock(60);
  expect([before, siteOf(CAST.mother)]).toEqual(['Blossom Park', 'Blossom Park']);
});

it("sends one's own Zoi from VELLADM", async () => {
  const { globals, siteOf } = await startTown();
  Reflect.get(globals.HalcyraChat, 'talkSend')('Go to the pier');
  await until(() => siteOf(CAST.played) === PIER);
});

it('ends a marriage only once the other has given up on it, and frees both for somebody else', async () => {
  const { sandbox, text, tie } = await startTown({ lastingOn: true });
  sandbox.setBond(CAST.ten, CAST.played, 'Friendship', 60);
  await text(CAST.spouse, 'i think we should break up');
  await text(CAST.spouse, 'no sorry, i dont want to break up');
  await text(CAST.spouse, 'sorry i said we should break up');
  await text(CAST.spouse, 'im serious');
  await text(CAST.ten, 'go out with me?');
  // One request, taken back and then merely mentioned, must not end the marriage, and while it
  // lasts the friend stays a friend.
  expect([CAST.spouse, CAST.ten].map((id) => tie(CAST.played, id))).toEqual(['Spouse', 'Friend']);
  await text(CAST.spouse, 'i think we should break up');
  await text(CAST.spouse, 'I want a divorce');
  expect([tie(CAST.played, CAST.spouse), tie(CAST.spouse, CAST.played)]).toEqual(['Ex', 'Ex']);
  await text(CAST.ten, 'go out with me?');
  expect([tie(CAST.played, CAST.ten), tie(CAST.ten, CAST.played)]).toEqual(['Dating', 'Dating']);
});

it('has nobody hold a phone after a load, or with that switched off', async () => {
  const { sandbox, game, globals } = await startTown();
  // Does not wait for the answer, since the save has to be loaded while the phone is still out.
  const send = () => globals.HalcyraHost.threads.send(String(CAST.mother), 'hello');
  send();
  await until(() => game.phonesOut.has(CAST.mother));
  sandbox.loadSave('holt');
  await pass(20_000);
  expect(game.phonesOut.size).toBe(0);
  globals.HalcyraChat.update({ phone: false });
  sandbox.loadSave('park');
  await pass(5000);
  send();
  await pass(2000);
  expect(game.phonesOut.size).toBe(0);
});
