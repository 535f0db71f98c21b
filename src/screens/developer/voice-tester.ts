/** Sets a Zoi's flavors by hand and forces their quirks. */
import { drawPicker, openPicker } from '../../chrome/dialogs/picker';
import type { PickerItem } from '../../chrome/dialogs/picker-rows';
import { $ } from '../../core/basics/dom';
import { isZoi } from '../../core/basics/text';
import type { FlavorRow, VoiceBrain } from '../../core/brain/voice';
import { devOn } from '../../core/build';
import { log } from '../../core/log';
import { services } from '../../core/services';
import { type Chat, flavorNote } from './flavor';

const ROWS_MAX = 120;
const FIRST_MESSAGE =
  'Tap a flavor to set it, a quirk to force it. Hand-set values stay in the save but only count in developer mode.';

/** `act` gives the message that then stands under the list. */
type Choice = Omit<PickerItem, 'onPick'> & { act?(): string | undefined };

/**
 * Makes one choice for each option of a trait. `flavor` is the one in effect and gets the check
 * mark, while `pick` is what the game chose, so after a change by hand the two marks can stand on
 * different options.
 */
function optionChoices(voice: VoiceBrain, id: string, row: FlavorRow): Choice[] {
  const { name, trait, options, flavor, pick, hand } = row;
  return options.map((option) => ({
    title: option,
    section: `Flavors: ${name}`,
    checked: option === flavor,
    sub: [option === pick && "(game's pick)", hand && option === flavor && '(set by hand)']
      .filter(Boolean)
      .join(' '),
    act() {
      // Tapping the game's own pick does not hand over its name as a choice made by hand, and the
      // message speaks of going back to the pick.
      voice.devSetFlavor?.(id, trait, option === pick ? '' : option);
      return option === pick
        ? `Back to the game's pick for ${name}.`
        : `${name}: ${option} (set by hand). The next message uses it.`;
    },
  }));
}

function flavorChoices(voice: VoiceBrain, id: string): Choice[] {
  // Traits that are not read yet are told apart from traits without flavors. Both placeholder rows
  // have no `act`, so a tap on them changes nothing.
  if (!voice.devTraitsOf?.(id)) return [{ title: 'Reading their traits...', section: 'Flavors' }];
  const rows = voice.devFlavorRows?.(id) ?? [];
  if (rows.length === 0) return [{ title: 'None of their traits has flavors', section: 'Flavors' }];
  const reset: Choice = {
    title: "Reset to the game's picks",
    section: 'Flavors: reset',
    act() {
      voice.devResetFlavors?.(id);
      return "Flavors are back to the game's picks.";
    },
  };
  const choices = rows.flatMap((row) => optionChoices(voice, id, row));
  // The reset stands after the options, and only while at least one trait is set by hand.
  return rows.some(({ hand }) => hand) ? [...choices, reset] : choices;
}

function quirkChoices(voice: VoiceBrain, id: string): Choice[] {
  // Without growthOf no quirk counts as active, and the list can still be drawn.
  const active = voice.growthOf?.(id).map(({ q }) => q) ?? [];
  // The quirks on offer are the keys of the QUIRK_DAYS table; if there is no table, only the
  // clearing row is left.
  const quirks = Object.keys(voice.QUIRK_DAYS ?? {}).map((quirk): Choice => {
    const checked = active.includes(quirk);
    return {
      title: quirk,
      section: 'Lately (quirks)',
      checked,
      sub: voice.devForced?.(id, quirk) ? '(forced)' : checked ? 'active' : '',
      act: () => voice.devStartQuirk?.(id, quirk, voice.devTraitsOf?.(id)) ?? '',
    };
  });
  const clear: Choice = {
    title: 'Clear all quirks',
    section: 'Lately: clear',
    act() {
      voice.devClearQuirks?.(id);
      return 'All quirks cleared.';
    },
  };
  return [...quirks, clear];
}

export function voiceTester(chat: Chat, id: string): void {
  const voice = services.HalcyraVoice;
  if (!devOn() || !voice?.devFlavorRows || !isZoi(id)) return;
  // Shared by the callbacks below: `message` is what the note shows, and `open` tells a late trait
  // read whether there is still a list to draw.
  const tester = { message: FIRST_MESSAGE, open: true };
  function redraw(): void {
    // The line over the chat is brought up to date even when the picker has been closed meanwhile.
    flavorNote(chat, id);
    if (!tester.open) return;
    // Read before drawing and put back after it, so a tap far down the list does not lose its
    // place.
    const { scrollTop } = $('pk-list');
    drawPicker();
    $('pk-list').scrollTop = scrollTop;
  }
  const asItem = ({ act, ...look }: Choice): PickerItem => ({
    ...look,
    stay: true,
    onPick() {
      // A choice that has no `act`, or whose `act` gives undefined, leaves the earlier message
      // standing.
      tester.message = act?.() ?? tester.message;
      redraw();
    },
  });
  openPicker({
    title: 'Voice tester',
    max: ROWS_MAX,
    // Built anew at each drawing from what the voice brain says then, which is how check marks and
    // the reset row follow a tap.
    items: () => [...flavorChoices(voice, id), ...quirkChoices(voice, id)].map(asItem),
    note: () => tester.message,
    onClose: () => Object.assign(tester, { open: false }),
  });
  // Asked for after the picker is open, so the placeholder shows first. A failed read draws again
  // too.
  if (!voice.devTraitsOf?.(id)) voice.traits?.(id).then(redraw, redraw);
  log.info('voice', `voice tester opened for ${id}`);
}
