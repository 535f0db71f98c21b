/** `npm run bench` prints the whole table; `npm run bench -- thread size` only those parts of it. */
import ai from './ai';
import call from './call';
import contacts from './contacts';
import type { Bench } from './figure';
import idle from './idle';
import load from './load';
import portrait from './portrait';
import rings from './rings';
import size from './size';
import snapshot from './snapshot';
import spell from './spell';
import { HEAD, part } from './table';
import thread from './thread';

const BENCHES: Record<string, Bench> = {
  load,
  thread,
  contacts,
  idle,
  ai,
  portrait,
  snapshot,
  rings,
  call,
  spell,
  size,
};

const asked = process.argv.length > 2 ? process.argv.slice(2) : Object.keys(BENCHES);
const benches = asked.map((name) => {
  const bench = BENCHES[name];
  if (!bench) throw new Error(`No benchmark "${name}". There are: ${Object.keys(BENCHES).join(', ')}.`);
  return bench;
});

console.log(HEAD);
for (const { title, measure } of benches) console.log(part(title, await measure()));
console.log(`Measured in ${Math.round(process.uptime())} s.`);
