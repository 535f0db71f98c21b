import { link } from '../link';
import type { SpokenAnswer } from '../link/protocol/calls';
import type { ArgsOf, OpName, ResultOf } from '../link/protocol/ops';
import { hangUp } from './hang-up';
import { call } from './state';

type CallOp = Extract<OpName, `call.${string}`>;

/** A game that was restarted, or has loaded another save, knows nothing of the call. */
function endIfGone(id: string, { ok, end, error }: Partial<SpokenAnswer>): void {
  if (ok === false && end && id === call.id) hangUp(error);
}

/**
 * Null when the game was not reached. A request names its call and no Zoi, so that the call outlasts a swap.
 */
export async function ask<Name extends CallOp>(
  op: Name,
  args: ArgsOf<Name> & { id: string },
): Promise<Partial<ResultOf<Name>> | null> {
  const answer = await link.request(op, args).then(
    (given) => given ?? {},
    () => null,
  );
  if (answer) endIfGone(args.id, answer);
  return answer;
}

/** For a request whose outcome changes nothing here. */
export const tell = <Name extends CallOp>(op: Name, args: ArgsOf<Name> & { id: string }): void =>
  void ask(op, args);
