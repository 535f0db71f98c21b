/*
 * Carries the outcome of a reply into the game: an act by the responder, and plans read out of the
 * talk. Both exported functions take the Ending of one exchange and reach the game through
 * optional services, so they do nothing when a service is absent. startAction puts its promise in
 * end.acting and waits for it, with end.lasting recording that something may last. readPlans
 * compares the open plans of the pair before and after its read, and marks the shown texts only if
 * they differ.
 */
import { render } from '../../../chrome/screens';
import { firstName } from '../../../conversations/names';
import { isZoi } from '../../../core/basics/text';
import type { PlanTalk } from '../../../core/brain/modules';
import type { ActTags } from '../../../core/brain/reply';
import { nowLabel } from '../../../core/clock';
import { saveGame } from '../../../core/host-env';
import { isOn } from '../../../core/records/settings-record';
import { services } from '../../../core/services';
import { clock } from '../../../core/session';
import { sharedCfg } from '../../../core/settings';
import { dmActReport } from '../../prompt/gather/act-note';
import { chatOf } from '../../store/chat-state';
import type { Ending } from '../state/ending';
import { agreeOptions, askedNow, askedNowMsgs } from '../state/exchange';
import { reopenTryAgain } from './chat';

type Run = (tags: ActTags | null | undefined) => Ending['acting'];

/** What the Zoi sets out to do: code's verdict if there is one, else the reply's "do", else what its words agreed to. */
function actionOf(end: Ending, run: Run): Ending['acting'] {
  // The first source that has something to say wins. A verdict of no returns null at once, even if
  // the reply carries a "do" or its words agree to something.
  const { responder, res } = end;
  const brain = services.HalcyraChat;
  const { verdict } = end.attempt;
  if (verdict) return verdict.yes ? run(verdict.tags) : null;
  const tags = brain?.tagsOf?.(res.do, null);
  if (tags) return run(tags);
  if (!end.answered) return null;
  // An agreement check that the reply already holds is used as it is, so checkAct does not run a
  // second time for the same words.
  if (res.agree) return res.agree.then(run);
  return brain?.checkAct?.(responder, askedNow(end), res.texts ?? [], { ...agreeOptions(end), run });
}

/** The check for an agreement may take a while, and find none: the reply can then be tried again. */
export async function startAction(end: Ending): Promise<void> {
  const { conv, sender, responder } = end;
  const brain = services.HalcyraChat;
  const mayAct = end.seen && !end.event && isOn(sharedCfg(), 'act') && isZoi(responder);
  if (!mayAct || !brain?.act) return;

  // The report is built before any check runs, so it describes the chat as it stood when the reply
  // came.
  const report = dmActReport(conv, responder, sender);
  // A promise in end.acting does not prove that anything happens, since a check that finds no
  // agreement is a promise too. Only this flag tells the two apart.
  let acts = false;
  end.acting = actionOf(end, (tags) => {
    // The tags may arrive long after the reply, so the load is compared at that moment and not
    // when the check began.
    if (!tags || !end.inSameLoad()) return null;
    acts = true;
    return brain.act?.(tags, responder, report);
  });
  if (!end.acting) return;
  end.lasting.add('an action');
  try {
    await end.acting;
  } finally {
    // This also runs when the promise rejects, and the rejection still goes on to the caller.
    if (!acts) reopenTryAgain(end, 'an action');
  }
}

function planTalk(end: Ending): PlanTalk {
  const { conv, sender, responder, res } = end;
  const [asker, answerer] = [firstName(conv, sender), firstName(conv, responder)];
  // The asked texts keep their own day and time, while the reply's lines all get the present one.
  const asked = askedNowMsgs(end).map(({ t, day, time }) => ({ who: asker, text: t, day, time }));
  const now = { day: clock.dayNum ?? undefined, time: nowLabel() };
  const replied = (res.texts ?? []).map((text) => ({ who: answerer, text, ...now }));
  const names = { [sender]: asker, [responder]: answerer };
  return { madeIn: 'dm', owner: sender, other: responder, lines: [...asked, ...replied], names };
}

/** Differs once a plan of the pair was made or changed. */
function planSignature({ sender, responder }: Ending): string {
  try {
    // Plan ids, revisions, statuses and times are joined per plan. If plan 7 goes from revision 1
    // to 2, its part changes from 7:1 to 7:2 and the signatures differ.
    return (services.HalcyraPlans?.open?.(sender) ?? [])
      .filter((plan) => [plan.owner, ...(plan.with ?? [])].map(String).includes(responder))
      .map(({ id, rev, status, at }) => [id, rev, status, at].join(':'))
      .join('|');
  } catch {
    // A failed read counts as having no plans, so it cannot stop the exchange.
    return '';
  }
}

/** A reply that made a plan cannot be tried again, since the plan would stay: Try again waits for this read. */
export async function readPlans(end: Ending): Promise<void> {
  const { why, sender, responder, shown } = end;
  const plans = services.HalcyraPlans;
  if (!end.answered || why === 'milestone' || why === 'unblock') return;
  if (!plans?.spot || !isZoi(responder) || sender !== end.played) return;

  const chat = chatOf(end.key);
  // The object serves as a token: a later read puts its own in chat.planRead, and the identity
  // test below then keeps this one from clearing it.
  const read = { at: Date.now() };
  // This has to be taken before spot runs, or a new plan would be in both signatures and go
  // unnoticed.
  const before = planSignature(end);
  if (shown.length > 0) chat.planRead = read;
  await plans.spot(planTalk(end));
  if (chat.planRead === read) chat.planRead = undefined;
  if (shown.length === 0 || !end.inSameChat() || planSignature(end) === before) return;
  for (const text of shown) text.planMade = true;
  saveGame();
  render();
}
