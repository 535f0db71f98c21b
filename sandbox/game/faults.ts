import type { Params } from '../../src/core/host-env';

/** The ways in which the game turns a command down. */
export const REFUSALS = {
  answer: { rejects: false, message: 'The game refused the command' },
  rejection: { rejects: true, message: 'The game refused the command' },
  rateAnswer: { rejects: false, message: '요청 제한' },
  rateRejection: { rejects: true, message: 'rate limit exceeded' },
};

export type Refusal = keyof typeof REFUSALS;

export interface FaultScope {
  /** How many commands it strikes: one unless said. */
  times?: number | 'always';
  /** Only commands with these parameters. */
  params?: Params;
}

export type Mishap = { kind: 'refuse'; how: Refusal } | { kind: 'delay'; ms: number } | { kind: 'silence' };

/** `command` is a name, a family such as "ui.*", or "*" for all. */
export type Fault = { command: string } & FaultScope & Mishap;

function strikes(fault: Fault, command: string, params: Params): boolean {
  const named = fault.command.endsWith('*')
    ? command.startsWith(fault.command.slice(0, -1))
    : command === fault.command;
  return named && Object.entries(fault.params ?? {}).every(([name, value]) => params[name] === value);
}

/** The oldest fault that waits for this command, used up by one. */
export function takeFault(faults: Fault[], command: string, params: Params): Fault | undefined {
  const fault = faults.find((waiting) => strikes(waiting, command, params));
  if (!fault || fault.times === 'always') return fault;
  fault.times = (fault.times ?? 1) - 1;
  if (fault.times <= 0) faults.splice(faults.indexOf(fault), 1);
  return fault;
}
