import { isRecord } from '../../../src/core/basics/text';
import { playedId } from '../talk/chats';
import { callAnswers } from './ops/calls';
import { cardAnswers } from './ops/cards';
import { chatAnswers } from './ops/chats';
import { gameAnswers } from './ops/game';
import { memoryAnswers } from './ops/memory';
import { providerAnswers } from './ops/providers';
import { type Answers, fail, need, phone, record, text, zoi } from './reach';

const EVERY_OP: Answers<string> = {
  ...gameAnswers,
  ...chatAnswers,
  ...memoryAnswers,
  ...cardAnswers,
  ...callAnswers,
  ...providerAnswers,
};

const ANSWERS = new Map(Object.entries(EVERY_OP));

/** Ids repeat across saves, so nothing is done for another save. Only memories can be edited for another Zoi. */
function ownerFor(op: string, context: unknown): string {
  if (context === undefined) return playedId();
  const { saveId, ownerId } = isRecord(context) ? context : fail('bad_request');
  const fitsZoi = op.startsWith('memory.') || zoi(ownerId) === playedId();
  const fitsSave = saveId === need(phone().phoneSnapshot)().session.saveId;
  return fitsSave && fitsZoi ? zoi(ownerId) : fail('conversation_changed');
}

/** Does one request of the phone. It rejects with the word that the phone is told. */
export async function perform(op: unknown, args: unknown): Promise<unknown> {
  const answer = ANSWERS.get(text(op)) ?? fail('unknown_op');
  const given = record(args) as { context?: unknown };
  return answer(given as never, ownerFor(text(op), given.context));
}
