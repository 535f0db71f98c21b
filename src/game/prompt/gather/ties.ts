import type { KinState, RomanceState } from '../../../core/brain/reply';
import { services } from '../../../core/services';
import { ageKnown, romanceAgesOk } from '../../town/world';
import type { Standing } from '../reply-context';
import type { Occasion } from './occasion';
import { type Stats, tierOf } from './relationship';
import { spared } from './spared';

/** Whether two Ruza are family, and whether romance may be. Whatever could not be read keeps romance closed. */
export type TieRead = Pick<Standing, 'kinState' | 'romanceState'>;

const ROMANCE_ANSWERS: readonly RomanceState[] = ['none', 'kin', 'off', 'pref'];
const KIN_ANSWERS: readonly RomanceState[] = ['none', 'kin'];

/** "off" and "pref" are only ever said of a pair known not to be family. */
const KIN_STATE: Record<RomanceState, KinState> = {
  none: 'none',
  off: 'none',
  pref: 'none',
  kin: 'kin',
  unknown: 'unknown',
};

export async function readTie({ responder, sender }: Occasion): Promise<TieRead> {
  const chat = services.HalcyraChat;
  const answer = await spared<RomanceState>(
    () => (chat?.romanceState ? chat.romanceState(responder, sender) : chat?.kinState?.(responder, sender)),
    'unknown',
  );
  const understood = chat?.romanceState ? ROMANCE_ANSWERS : KIN_ANSWERS;
  const romanceState = understood.includes(answer) ? answer : 'unknown';
  return { romanceState, kinState: KIN_STATE[romanceState] };
}

export const romanceBarred = ({ romanceState }: TieRead, { responder, sender }: Occasion): boolean =>
  romanceState !== 'none' || !romanceAgesOk(responder, sender);

/** Sets the kin word, and takes the tier "romance" from a pair for whom there may be none. */
export async function settleKin(ctx: Standing, { responder, sender }: Occasion, stats: Stats): Promise<void> {
  const word = await spared(() => services.HalcyraChat?.kinOf?.(responder, sender), '');
  ctx.kin = word || (ctx.kinState === 'kin' ? 'family' : '');
  if (ctx.tier !== 'romance') return;
  if (ctx.kin) ctx.tier = 'family';
  else if (ctx.romanceState !== 'none') ctx.tier = tierOf(stats, true);
}

/** Family gets the kin wording instead of a stated reason, and an unread age or tie gets neither. */
export function gateRomance(ctx: Standing, occasion: Occasion): void {
  const { responder, sender, twoRuza } = occasion;
  if (!twoRuza) return;
  const ruledOut = ctx.romanceState === 'off' || ctx.romanceState === 'pref';
  const wrongAges = ageKnown(responder) && ageKnown(sender) && !romanceAgesOk(responder, sender);
  ctx.romanceOpen = !ctx.kin && !romanceBarred(ctx, occasion);
  ctx.romanceOff = !ctx.kin && (ruledOut || wrongAges);
}
