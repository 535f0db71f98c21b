import { session } from '../src/core/session';
import { pickCaller } from '../src/game/autonomy/calls/roll';
import { pickWeighted, proContactWeight } from '../src/game/autonomy/draw';
import { PRO_RATES } from '../src/game/autonomy/first-texts/rates';
import { proCandidates } from '../src/game/autonomy/first-texts/roll';
import { getConv } from '../src/game/store/records';
import { world } from '../src/game/town/world';
import { ME, manyTexts } from '../tests/support/long-chat';
import { type Bench, compare } from './figure';

const TOWN = 5000;
const CONTACTS = 500;
const TEXTS = 50;
const FIRST_ID = 1000;

/** The dearest case: everybody may ring or text, and is close enough for their silence to be weighed. */
function fillTown(): void {
  const ids = Array.from({ length: TOWN }, (_, i) => FIRST_ID + i);
  session.ownerId = ME;
  Object.assign(session.clock, { dayNum: 2000, hour: 12, minute: 0 });
  Object.assign(world.ageById, Object.fromEntries(ids.map((id) => [id, 'Adult'])));
  session.contacts = ids
    .slice(0, CONTACTS)
    .map((entity_id) => ({ entity_id, first_name: 'Ada', last_name: 'Kim', relationship_label: 'Cousin' }));
  for (const { entity_id } of session.contacts)
    getConv(entity_id, true)?.msgs.push(...manyTexts(TEXTS).map((text) => ({ ...text, from: ME })));
}

export default {
  title: `A minute's roll in a town of ${TOWN}, with ${CONTACTS} contacts and ${TEXTS} texts with each`,
  async measure() {
    fillTown();
    const pick = () => pickCaller(ME, 2000 * 1440);
    if (!pick()) throw new Error('nobody may ring');
    const openEach = () => session.contacts.map(({ entity_id }) => getConv(entity_id));
    const now = 2000 * 1440;
    const pickTexter = () =>
      pickWeighted(proCandidates(now), (contact) => proContactWeight(contact, now, PRO_RATES.normal));
    if (!pickTexter()) throw new Error('nobody may text');
    return [
      await compare('Choosing who rings', pick, 'finding each chat', openEach),
      await compare('Choosing who texts first', pickTexter, 'finding each chat', openEach),
    ];
  },
} satisfies Bench;
