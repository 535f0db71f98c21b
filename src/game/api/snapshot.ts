import { saveRead } from '../../core/host-env';
import { saveId } from '../../core/save-id';
import { type SessionPush, session } from '../../core/session';
import { clearedTexts } from '../exchange/arrivals';
import { incomingForPhone } from '../social/rings/ring';
import { threadsForPhone } from '../store/held-form';
import { tooYoung, world } from '../town/world';

/** The screens' share of what the game tells the phone app. It holds their live records: read, never change. */
export function phoneSnapshot() {
  const { ownerId, ownerName, clock, contacts, known, firstNames } = session;
  const young = Object.keys(world.ageById).filter(tooYoung);
  const told: SessionPush = {
    ownerId,
    // While the next save is still being read, a text for the last one would go down with its record.
    saveId: saveRead() ? saveId() : '',
    ownerName,
    clock,
    contacts,
    known,
    firstNames,
    tooYoung: tooYoung(ownerId),
    incoming: incomingForPhone(),
    cleared: clearedTexts(),
  };
  return {
    session: told,
    threads: threadsForPhone(),
    people: { young: Object.fromEntries(young.map((id) => [id, true])), gone: world.goneIds ?? {} },
  };
}
