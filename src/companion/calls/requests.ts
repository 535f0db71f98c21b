import { link } from '../link';
import type { ArgsOf, OpName, ResultOf } from '../link/protocol/ops';

type CallOp = Extract<OpName, `call.${string}`>;

/**
 * Null when the game was not reached. A request names its call and no Zoi, so that the call outlasts a swap.
 */
export const ask = <Name extends CallOp>(
  op: Name,
  args: ArgsOf<Name>,
): Promise<Partial<ResultOf<Name>> | null> =>
  link.request(op, args).then(
    (answer) => answer ?? {},
    () => null,
  );

/** For a request whose outcome changes nothing here. */
export const tell = <Name extends CallOp>(op: Name, args: ArgsOf<Name>): void => void ask(op, args);
