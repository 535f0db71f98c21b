import { host, saveGame } from '../../core/host-env';
import { type SessionPush, session } from '../../core/session';
import { incomingForPhone } from '../social/rings/ring';
import { threadsForPhone } from '../store/held-form';
import { tooYoung, world } from '../town/world';

const SAVE_ID_TAILS = 36 ** 3;

/** Lets the phone app tell saves apart. A save gets its id with its first snapshot. */
function saveId(): string {
  const state = host.wf?.state;
  if (!state) return '';
  if (state.hcSaveId) return state.hcSaveId;
  state.hcSaveId = `S${Date.now().toString(36)}${Math.floor(Math.random() * SAVE_ID_TAILS).toString(36)}`;
  saveGame();
  return state.hcSaveId;
}

/** The screens' share of what the game tells the phone app. It holds their live records: read, never change. */
export function phoneSnapshot() {
  const { ownerId, ownerName, clock, contacts, known } = session;
  const young = Object.keys(world.ageById).filter(tooYoung);
  const told: SessionPush = {
    ownerId,
    saveId: saveId(),
    ownerName,
    clock,
    contacts,
    known,
    tooYoung: tooYoung(ownerId),
    incoming: incomingForPhone(),
  };
  return {
    session: told,
    threads: threadsForPhone(),
    people: { young: Object.fromEntries(young.map((id) => [id, true])), gone: world.goneIds ?? {} },
  };
}
