import { idThere } from '../../chatkit/thread/rules/ids';
import { errorText } from '../../core/basics/text';
import { minuteOf } from '../../core/clock';
import { door } from '../../core/door';
import { link } from '../link';
import { type ArgsOf, FOR_A_ZOI, type OpName, type ResultOf } from '../link/protocol/ops';
import { copyOf, replica } from '../replica/record';
import type { Entry, Origin } from './rules';

/** Null while no save is loaded or nobody is played. `forOwner` names another Zoi than the one on screen. */
export function originNow(forOwner?: string | null): Origin | null {
  const { saveId, ownerId } = replica.session;
  const { linkId } = link.status();
  return saveId && ownerId && linkId ? { saveId, ownerId: String(forOwner ?? ownerId), linkId } : null;
}

/** The game's minute where `originNow` is. The clock on screen is still the last one's until a swap's lock covers it. */
export const minuteNow = (): number | null => minuteOf(replica.session.clock ?? {});

export const withContext = <Args extends object>(args: Args, origin: Origin | null): Args =>
  origin ? { ...copyOf(args), context: { saveId: origin.saveId, ownerId: origin.ownerId } } : args;

/** With today's ids of the texts it names: the game may have given them ids of its own since. */
export function readdressed<Args extends object>(args: Args): Args {
  const today = Object.entries(args).map(([name, value]) => [name, idThere(value)]);
  return Object.fromEntries(today);
}

/** One request, which says what save and Zoi it is for where that matters. It may reject, as the link does. */
export function ask<Name extends OpName>(op: Name, args: ArgsOf<Name>): Promise<ResultOf<Name>> {
  const addressed = FOR_A_ZOI.test(op) && !args.context ? withContext(args, originNow()) : args;
  return link.request(op, readdressed(addressed));
}

/** The game shows another save or Zoi than the request names. */
export const zoiChanged = (failure: unknown): boolean => errorText(failure) === 'conversation_changed';

const newest = { at: 0 };

/** No two are made at the same time, so that their order can always be told. */
export function newEntry(op: OpName, args: object, origin: Origin): Entry {
  newest.at = Math.max(Date.now(), newest.at + 1);
  const times = { at: newest.at, age: 0, seen: Date.now(), minute: minuteNow() };
  return { op, args: withContext(args, origin), origin, ...times };
}

export const redraw = (): void => door.session.apply({});
