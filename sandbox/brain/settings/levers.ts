/*
 * Builds the drawer section in which the player picks who writes the texts and sets their own
 * name. The controls keep no values themselves: they read the settings record, and each edit goes
 * through one function that updates it and then redraws the phone. A typed address, key and model
 * wait under `own` until the player's button copies them to the top-level fields.
 */
import type { Connection, Settings } from '../../../src/core/records/settings-record';
import { buttons, type Control, note, type Section } from '../../page/drawer/controls';
import { globals } from '../surroundings';
import { builtInAi, settings } from './record';

function change(patch: Partial<Settings>): void {
  settings.update(patch);
  globals.HalcyraPhone?.redraw();
}

const typed = (): Connection => settings.getCfg().own ?? {};

function field(name: 'url' | 'key' | 'model', label: string, hint: string): Control {
  // The update replaces `own` as a whole, so the other typed fields are spread in first or they
  // would be lost.
  const set = (value: string) => change({ own: { ...typed(), [name]: value } });
  return { kind: 'text', label, hint, secret: name === 'key', get: () => typed()[name] ?? '', set };
}

function useOwn(): void {
  // Slashes at the end of the address are cut: one ending in "v1//" is stored ending in "v1".
  const { url = '', key = '', model = '' } = typed();
  change({ provider: 'own', url: url.replace(/\/+$/, ''), key, model });
}

function whoWrites(): string {
  const { provider, url, model } = settings.getCfg();
  if (provider === 'cloud') return "The sandbox's own service writes the texts.";
  if (!url || !model) return 'Nobody writes the texts: a provider needs an address and a model.';
  return `${model} at ${globals.HalcyraNet?.host(url)} writes the texts.`;
}

export const aiSection = (): Section => ({
  title: 'The AI and you',
  controls: [
    { kind: 'note', text: whoWrites },
    field('url', 'Address', 'http://localhost:11434/v1'),
    field('key', 'Key', 'none for a local model'),
    field('model', 'Model', "the model's name"),
    buttons(['Use this provider', useOwn], ['Back to the built-in one', () => change(builtInAi())]),
    note('The key is stored encrypted, in this browser only.'),
    {
      kind: 'text',
      label: 'Your name',
      get: () => settings.getCfg().playerName ?? '',
      set: (playerName) => change({ playerName }),
    },
    buttons(['Clear your name', () => change({ playerName: '' })]),
  ],
});
