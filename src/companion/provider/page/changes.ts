/** Switching, saving and deleting. Each is one request, which fails at once while the game is away. */
import { host } from '../../../ai/providers/providers';
import { route } from '../../../chrome/screens';
import { fresh } from '../../../core/async';
import type { ProviderOption } from '../../../core/records/provider-info';
import { savedPresetWords } from '../../../screens/provider/words';
import { link } from '../../link';
import type { Outcome } from '../../link/protocol/op';
import { failureWords, timedOut } from '../../outbox/words';
import { activePreset, customOption, ownOption, providers, readInfo, serviceOption } from '../info';
import { boxOf, discard, formAsSent, formSaved, formTexts, say, timeoutAsSent } from './form';
import { load } from './load';

/** A burst of switches is followed by one read. */
const READ_AFTER_SWITCH_MS = 1200;

const UNREACHED = 'Could not reach the game. Try again when it is running.';

const OTHER_PROVIDER = 'Your game uses another provider by now. Look at it, then save again.';

const change = {
  /** A switch or a save is on its way, and another is ignored. */
  busy: false,
  /** The service was in use when the player chose an own provider here. */
  leftService: false,
  reload: undefined as ReturnType<typeof setTimeout> | undefined,
  switches: 0,
};

/** Gives a function that is true until the player switches to another provider, which a late answer is not about. */
export const sameProvider = () => fresh(() => [change.switches]);

/** Null when the game was not reached, which the note then says. An empty answer is a refusal. */
export async function reach<Answer>(
  request: Promise<Answer>,
  words = UNREACHED,
  wanted = () => true,
): Promise<Partial<Answer> | null> {
  try {
    return (await request) ?? {};
  } catch {
    if (wanted()) say(words, 'bad');
    return null;
  }
}

/** After a time-out the game may have made the change. It counts as refused, and the page reads what is true. */
function unsure<Answer extends Outcome>(failure: unknown): Answer {
  if (!timedOut(failure)) throw failure;
  return { ok: false, error: failureWords(failure) } as Answer;
}

/** The page shows the new side at once, before the game has answered. */
export async function use({ id, kind, name }: ProviderOption): Promise<void> {
  if (change.busy) return;
  change.busy = true;
  change.switches++;
  change.leftService ||= kind === 'custom' && Boolean(serviceOption()?.active);
  say(`Switching to ${name}...`, 'busy');
  const options = providers.info?.options ?? [];
  const inUse = options.filter(({ active }) => active);
  for (const option of options) option.active = option.id === id;
  // What was typed for the provider before it is not this one's.
  if (kind === 'preset') discard();
  providers.draw();

  const answer = await reach(link.request('provider.use', { id }).catch(unsure));
  change.busy = false;
  if (answer) settleChoice();
  clearTimeout(change.reload);
  if (!answer) {
    for (const option of options) option.active = inUse.includes(option);
    providers.draw();
    await load();
  } else if (answer.ok) {
    say(`Now using ${name}.`, 'good');
    change.reload = setTimeout(load, READ_AFTER_SWITCH_MS);
  } else {
    say(answer.error || 'That provider could not be switched to.', 'bad');
    await load();
  }
}

/**
 * The player leaves the page. After a mere look at the own provider, which has no address, the service writes on; a
 * game that is away hears of it once it is back. It is asked first, because the address may have been typed there.
 */
export async function leaveChoice(): Promise<void> {
  if (change.busy || !change.leftService || !(await readInfo())) return;
  if (change.busy || route.screen === 'provider') return;
  const [own, service] = [customOption(), serviceOption()];
  if (service && own?.active && !own.host) void use(service);
  else change.leftService = false;
}

/** The game has answered. The player may have left the page before. */
export function settleChoice(): void {
  if (route.screen !== 'provider') void leaveChoice();
}

/** The game's answer when it has saved; else null, with the reason in the note. */
export async function save<Answer extends Outcome>(
  send: () => Promise<Answer>,
): Promise<Partial<Answer> | null> {
  if (change.busy) return null;
  change.busy = true;
  say('Saving...', 'busy');
  const answer = await reach(send().catch(unsure<Answer>), 'Could not reach the game. Nothing was saved.');
  change.busy = false;
  if (!answer || answer.ok) return answer;
  say(answer.error || 'That could not be saved.', 'bad');
  await load();
  return null;
}

export async function savePreset(asNew: boolean, done?: () => void): Promise<void> {
  const sent = formTexts();
  const form = { ...formAsSent(), ...timeoutAsSent(), name: boxOf('pv-name').value.trim() };
  // The game replaces the preset of that name, also by a new one.
  const was = (!asNew && activePreset()?.name) || '';
  const ownName = form.name || host(form.url.trim()) || (ownOption()?.host ?? '');
  const saved = await save(async () => {
    // A key that was typed for one provider must not go to another company's address.
    const sameOwn = fresh(() => [ownOption()?.id, ownOption()?.host]);
    if (!(await readInfo())) throw new Error('the game does not answer');
    if (!sameOwn()) return { ok: false, error: OTHER_PROVIDER };
    return link.request('provider.savePreset', { ...form, asNew, was });
  });
  if (!saved) return;
  formSaved(sent);
  await load();
  say(savedPresetWords({ name: saved.name || ownName, asNew, openKey: saved.openKey }), 'good');
  done?.();
}

export async function deletePreset({ id, name }: ProviderOption): Promise<void> {
  const answer = await reach(link.request('provider.delete', { id }).catch(unsure));
  if (!answer) return;
  await load();
  if (answer.ok === false) say(answer.error || 'That could not be deleted.', 'bad');
  else say(`Deleted "${name}".`);
}

export async function setServiceModel(model: string): Promise<void> {
  const answer = await reach(link.request('provider.model', { model }).catch(unsure));
  if (!answer) return;
  if (answer.ok) say(`Model: ${model}.`, 'good');
  else say(answer.error || 'That model could not be set.', 'bad');
  await load();
}
