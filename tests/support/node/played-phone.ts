/*
 * Plays the phone's side of pairing over two connections. The first asks the relay for a code,
 * which goes into the game's settings as its token, and is answered with a secret. The second
 * signs in with that secret and carries the requests. The game must already be running.
 */
import type { Relay } from '../../../sandbox/relay/relay';
import type { ArgsOf, OpName, ResultOf } from '../../../src/companion/link/protocol/ops';
import type { Push } from '../../../src/companion/link/protocol/snapshot';
import { services } from '../../../src/core/services';
import { playEnd, RELAY_URL } from './sockets';
import { until } from './time';

const ANSWER_MS = 60_000;

/** Pairs the running game with a phone that the test plays. */
export async function pairPlayedPhone(relay: Relay) {
  const asking = playEnd(relay, { role: 'phone', pair: true });
  await until(() => asking.last('code') !== undefined);
  const token = String(asking.last('code')?.code);
  // Without `HalcyraHost` this does nothing, and the next wait fails after a minute on the fake
  // clock.
  services.HalcyraHost?.cfg.update({ phoneLink: { on: true, url: RELAY_URL, token } });
  await until(() => asking.last('paired') !== undefined);
  asking.socket.close();
  const phone = playEnd(relay, { role: 'phone', secret: asking.last('paired')?.secret });
  await until(() => phone.last('presence')?.game === true);
  let asked = 0;

  return {
    ...phone,
    pushes: () => phone.heard.flatMap(({ t, msg }) => (t === 'push' ? [msg as Push] : [])),
    /** Lets time pass until the game answers. Rejects with the game's word. */
    async request<Name extends OpName>(op: Name, args?: ArgsOf<Name>): Promise<ResultOf<Name>> {
      // Numbered from `q1`, so that an answer is matched to its request even when pushes or other
      // answers come between.
      const id = `q${++asked}`;
      const answer = () => phone.heard.find((frame) => frame.t === 'res' && frame.id === id);
      phone.say({ t: 'req', id, op, args: args ?? {} });
      await until(() => answer() !== undefined, ANSWER_MS);
      if (answer()?.error) throw new Error(String(answer()?.error));
      return answer()?.result as ResultOf<Name>;
    },
  };
}
