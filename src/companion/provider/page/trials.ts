/** The model list and the connection test. The game runs both with what was typed, and saves nothing. */
import { route } from '../../../chrome/screens';
import { setText } from '../../../core/basics/dom';
import { modelCount, pickInto, pickModel } from '../../../screens/provider/models';
import { inSeconds } from '../../../screens/provider/words';
import { link } from '../../link';
import type { ArgsOf } from '../../link/protocol/ops';
import { reach, sameProvider } from './changes';
import { boxOf, say, unsay } from './form';

const LOADING = 'Loading models...';
const TESTING = 'Testing...';

/**
 * The one test in progress. Its identity counts: a late answer compares its own object with this
 * one to learn whether it still matters.
 */
let underWay: { button: HTMLElement; wanted(): boolean } | null = null;

/**
 * Asks the game for models and opens the picker. The provider is noted before the request, so an
 * answer that comes after a switch is dropped, and only the loading words are taken back, not
 * newer ones.
 */
export async function choose(
  from: ArgsOf<'provider.models'>,
  onPick: (model: string) => void,
): Promise<void> {
  const wanted = sameProvider();
  say(LOADING, 'busy');
  const answer = await reach(link.request('provider.models', from), undefined, wanted);
  if (!wanted()) return unsay(LOADING);
  if (!answer) return;
  const { ok, error, models, current = '' } = answer;
  say(ok ? '' : `${error || 'Could not load the model list.'} You can still type the model name.`, 'bad');
  // A list that comes late must not open over another screen.
  if (!models?.length || route.screen !== 'provider') return;
  pickModel({ title: 'Model', models, current, note: (total) => `${modelCount(total)}.`, onPick });
}

export const chooseInto = (box: string, from: ArgsOf<'provider.models'>): Promise<void> =>
  choose(from, pickInto(boxOf(box), say, 'Tap Save.'));

/**
 * Gives the button its words back and lets the next test start. Calling it with no test under way
 * does no harm.
 */
function endTest(): void {
  if (underWay) setText(underWay.button, 'Test connection');
  underWay = null;
}

/** A server that hangs keeps nobody from testing the provider that was chosen instead. */
export function dropOldTest(): void {
  if (underWay && !underWay.wanted()) endTest();
}

/**
 * One test runs at a time, whichever button started it; further taps are ignored until it ends or
 * is dropped.
 */
export async function runTest(what: ArgsOf<'provider.test'>, button: HTMLElement): Promise<void> {
  if (underWay) return;
  const test = { button, wanted: sameProvider() };
  underWay = test;
  setText(button, TESTING);
  say(TESTING, 'busy');
  const answer = await reach(
    link.request('provider.test', what),
    'Could not reach the game, or the test took too long. Try again when it is running.',
    test.wanted,
  );
  // The test was dropped while it waited, and perhaps another has begun. The button and the note
  // are no longer its to change.
  if (underWay !== test) return;
  endTest();
  if (answer?.ok)
    say(`Working. It answered in ${inSeconds(answer.ms ?? 0)} s: "${answer.reply ?? ''}"`, 'good');
  else if (answer) say(`Test failed. ${answer.why || 'The test did not go through.'}`, 'bad');
}
