import { aiLevers } from '../../ai/remote';
import { buttons, note, type Option, type Section } from '../../page/drawer/controls';
import { fullName } from '../../world/person';
import { acquaintances } from '../../world/world';
import { settings } from '../settings/record';
import { globals, kept, town } from '../surroundings';

const text = (id: string, words: string): unknown => globals.HalcyraHost?.threads.send(id, words);

/** A ring is the product's own doing, so the lever asks for one the way a player would, and has the AI agree. */
async function haveRing(id: string): Promise<void> {
  delete kept().hcCallAutonomy;
  await aiLevers(location.origin).next({
    kind: 'reply',
    // In words the phone would take it for a repeat the next time, and ask again.
    texts: ['☎️'],
    fields: { call: true },
  });
  text(id, 'Can you call me?');
}

function withPhones(): Option[] {
  return acquaintances(town(), town().played ?? 0)
    .filter(({ zoi }) => !zoi.dead && !globals.HalcyraHost?.people.tooYoung(String(zoi.id)))
    .map(({ zoi }) => [String(zoi.id), fullName(zoi)]);
}

export function fallingOutSection(): Section {
  let chosen = '';
  const who = (): string => (withPhones().find(([id]) => id === chosen) ?? withPhones()[0])?.[0] ?? '';
  const choose = (id: string): void => {
    chosen = id;
  };
  return {
    title: 'Rings and blocks',
    controls: [
      { kind: 'choice', label: 'Who', options: withPhones, get: who, set: choose },
      buttons(
        ['Have them ring', () => void haveRing(who())],
        ['Get blocked', () => text(who(), 'You are worthless and nobody will ever love you')],
      ),
      {
        kind: 'note',
        text: () =>
          settings.getCfg().phoneLink?.on
            ? 'You text them “Can you call me?”. They answer first, and then they ring.'
            : 'Nothing rings until the phone app is paired.',
      },
      note('A block ends after some game days, or when you text a friend of theirs to “put in a good word”.'),
    ],
  };
}
