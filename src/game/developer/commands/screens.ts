/** The commands that drive and read the screens. */
import { back } from '../../../chrome/nav';
import { route } from '../../../chrome/screens';
import { isHidden } from '../../../core/basics/dom';
import { brief, errorText } from '../../../core/basics/text';
import { BUILD_NO } from '../../../core/build';
import { callAny } from '../../../core/command';
import type { Params } from '../../../core/host-env';
import { services } from '../../../core/services';
import { session } from '../../../core/session';
import { view } from '../../../core/view';
import { openThread } from '../../../screens/messages/open-thread';
import { openProfile, reloadCard } from '../../../screens/open-profile';
import { openTab } from '../../../screens/people/card/tabs';
import { boxOf, endEdit, startEdit } from '../../../screens/people/rows/edit';
import { openPanel } from '../../gamephone/view/panel';
import { type Commands, type Id, refuse } from './table';

const MATCHES_LISTED = 12;

/**
 * `refuse` returns `never`, so what comes out here is typed as an element and callers need no null
 * check.
 */
const byId = (id: string) => document.getElementById(id) ?? refuse(`no element ${id}`);
const matching = (sel: string) =>
  document.querySelector<HTMLElement>(sel) ?? refuse(`nothing matches ${sel}`);
const textOf = (element: Element, max: number) => (element.textContent ?? '').slice(0, max);

/** The game's view has no `click()`. */
function devTap(element: Element): void {
  // The event has to bubble, or a listener placed on a parent of the element would not hear it.
  element.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true }));
}

function showPanel(): void {
  // An open panel is left as it is, so a command does not open it a second time.
  if (!view.panelOpen) openPanel();
}

export function showThread(id: Id): void {
  showPanel();
  openThread(id, true);
}

function editRow({
  sel,
  type,
  finish,
  keep,
}: {
  sel: string;
  type?: string;
  finish?: boolean;
  keep?: boolean;
}) {
  // These lookups stand outside the `try`: a wrong selector fails the whole command, while a
  // failure during the edit still returns the steps taken so far.
  const row = matching(sel);
  const input = boxOf(row);
  const shown = row.querySelector('.pf-value') ?? refuse('the row shows no value');
  // Each call takes a snapshot of the same row, input and value elements, found once at the start,
  // so comparing two steps shows what changed between them.
  const step = (what: string) => ({
    what,
    cls: row.className,
    hidden: input.className,
    value: input.value,
    shown: textOf(shown, 80),
  });
  const steps = [step('before')];
  try {
    startEdit(row);
    steps.push(step('after startEdit'));
    // An empty string is typed too, which is how a field is cleared; only a missing `type` skips
    // this step.
    if (type !== undefined) {
      input.value = type;
      steps.push(step('typed'));
    }
    if (finish) {
      // Leaving `keep` out counts as true, and only an explicit false ends the edit without
      // keeping it.
      endEdit(row, keep !== false);
      steps.push(step('after endEdit'));
    }
    return { steps };
  } catch (failure) {
    // The last entry of `steps` shows how far the edit got before it failed.
    return { steps, error: brief(errorText(failure), 600) };
  }
}

export const screenCommands: Commands = {
  ping: () => ({
    build: BUILD_NO,
    owner: session.ownerId,
    name: session.ownerName,
    panel: view.panelOpen,
    contacts: session.contacts.map(({ entity_id, first_name }) => `${entity_id} ${first_name}`),
  }),
  open() {
    showPanel();
    return { panel: true };
  },
  // Unlike `card`, this makes sure that the panel is open and then reloads the card after opening
  // the profile.
  profile({ id }: { id: Id }) {
    showPanel();
    openProfile(id);
    reloadCard();
  },
  thread: ({ id }: { id: Id }) => showThread(id),
  card: ({ id }: { id: Id }) => openProfile(id),
  goBack: () => void back(),
  where: () => ({
    screen: route.screen,
    profileId: route.profileId,
    trail: [...route.profileTrail],
    panel: view.panelOpen,
    owner: session.ownerId,
    tab: openTab(),
  }),

  tap: ({ id }: { id: string }) => devTap(byId(id)),
  tapSel: ({ sel }: { sel: string }) => devTap(matching(sel)),
  tapText({ box, text }: { box: string; text: string }) {
    // Only direct children of the box are candidates, but their text includes that of everything
    // nested in them. The first match in document order is tapped.
    const child = [...byId(box).children].find(({ textContent }) => textContent?.includes(text));
    devTap(child ?? refuse(`nothing says ${text}`));
  },
  editRow,

  read: ({ ids = [] }: { ids?: string[] }) =>
    Object.fromEntries(
      ids.map((id) => {
        // An id with no element gives null in the answer instead of failing the command, so one
        // read can also show what is absent.
        const element = document.getElementById(id);
        return [id, element && { text: textOf(element, 400), hidden: isHidden(element) }];
      }),
    ),
  readSel({ sel }: { sel: string }) {
    const found = [...document.querySelectorAll<HTMLInputElement>(sel)];
    // `found` below counts all the matches, while the details stop at twelve.
    const items = found.slice(0, MATCHES_LISTED).map((element) => ({
      cls: element.className,
      value: element.matches('input, textarea') ? element.value : undefined,
      text: textOf(element, 200),
    }));
    return { found: found.length, items };
  },

  async cli({ cmd, params = {}, max = 300 }: { cmd: string; params?: Params; max?: number }) {
    const began = Date.now();
    // The reply is cut as text, so a long one ends in the middle and can no longer be parsed as
    // JSON. Raise `max` to get it whole.
    const reply = JSON.stringify(await callAny(cmd, params)).slice(0, max);
    return { ms: Date.now() - began, reply };
  },
  // Either the service or its method may be absent, and the tool still gets an answer with a
  // reason.
  keepForRestart: () => services.HalcyraBackup?.keepForRestart?.() ?? { ok: false, why: 'no backups' },
};
