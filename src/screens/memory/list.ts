/** Settings > Memory. */

import { keptList } from '../../chrome/kept-rows';
import { onTap } from '../../chrome/kit/buttons';
import { fill } from '../../chrome/kit/page';
import { infoRow, row, textRow, tile } from '../../chrome/kit/rows';
import { drawSegments, wireSegments } from '../../chrome/kit/segments';
import type { Setting } from '../../chrome/kit/switch';
import { defineScreen, route } from '../../chrome/screens';
import { otherId } from '../../conversations/pair';
import { fresh } from '../../core/async';
import { $, isHidden, setHidden, setText } from '../../core/basics/dom';
import { isZoi } from '../../core/basics/text';
import type { GameMemories } from '../../core/brain/chat';
import type { MemoryRecord } from '../../core/brain/memory';
import { door } from '../../core/door';
import { IN_GAME } from '../../core/host-env';
import { log } from '../../core/log';
import type { MemoryLength } from '../../core/records/settings-record';
import { knownOwnerName, session } from '../../core/session';
import { canSaveCfg, sharedCfg } from '../../core/settings';
import { avatar } from '../../world/portraits/avatar';
import { portraitSources } from '../../world/portraits/sources';
import { openMemory, TALK } from '../open-profile';
import { syncToggles } from '../settings/options/switches';
import { memName } from './names';
import { rememberedLine } from './words';

/**
 * Text for the note under the setting; nothing here is computed from these ranges. The Record type
 * demands an entry for each length.
 */
const MEMLEN_TOKENS: Record<MemoryLength, string> = {
  short: '150-300',
  normal: '300-600',
  long: '600-1,200',
};

type Remembered = [about: string, record: MemoryRecord | null];

const memLen: Setting<MemoryLength> = {
  get() {
    const length = sharedCfg().memLen;
    // Any stored value other than the two shorter ones, a missing one included, reads as long.
    return length === 'short' || length === 'normal' ? length : 'long';
  },
  set(length) {
    // While settings cannot be saved the choice is dropped, with no update and no redraw from
    // here.
    if (!canSaveCfg()) return;
    door.cfg.update({ memLen: length });
    log.info('settings', 'memory length', { length });
    syncMemLen();
  },
};

function syncMemLen(): void {
  const length = memLen.get();
  drawSegments($('set-memlen'), length);
  setText(
    $('memlen-note'),
    `Each chat sends its last ${door.memory.length(length)} texts word for word, about ${MEMLEN_TOKENS[length]} tokens per message. Everything older is kept as memories (a summary and key memories), and a chat is compacted into memories once it grows past that, and every chat once a game week.`,
  );
}

/** Everyone remembered, then everyone who has only been texted. */
function everyone(owner: string): Remembered[] {
  // Ids are turned into strings so that they match those from the chats in the lookup below. The
  // map also keeps insertion order, which puts the remembered people first.
  const people = new Map<string, MemoryRecord | null>(
    door.memory.memList(owner).map(({ about, m }) => [String(about), m]),
  );
  const texted = door.threads.list().map((chat) => otherId(chat));
  // The talk app has no thread of its own in the list, so it joins as one more entry as soon as it
  // has any history.
  for (const about of door.chat.historyLength() > 0 ? [...texted, TALK] : texted) {
    // The check keeps a real record from being overwritten with null when somebody is both
    // remembered and texted.
    if (!people.has(about)) people.set(about, null);
  }
  return [...people];
}

const memoryLine = ([about, record]: Remembered) => ({
  about,
  title: memName(about),
  sub: rememberedLine(record, door.memory.opinion(session.ownerId ?? '', about)?.t),
  sources: portraitSources(about),
});

function memoryRow({ about, title, sub, sources }: ReturnType<typeof memoryLine>): HTMLElement {
  return row({
    title,
    sub,
    oneLine: true,
    lead: about === TALK ? tile('app-talk') : avatar(about, sources, 'rb'),
    chevron: true,
    onTap: () => openMemory(about),
  });
}

/**
 * Two separate lists, because each one fills its own container.
 */
const drawTalk = keptList(memoryRow);
const drawPeople = keptList(memoryRow);

function renderMemSummaries(people: Remembered[]): void {
  // People without a summary yield an empty array, which flatMap drops, so no blank rows appear.
  const rows = people.flatMap(([about, record]) =>
    record?.summary ? textRow(memName(about), record.summary) : [],
  );
  fill($('mem-summaries'), rows.length > 0 ? rows : [infoRow('Nothing summarised yet.')]);
}

function milestoneRows(memories: GameMemories | null): HTMLElement[] {
  const milestones = memories?.data?.milestones;
  // Covers a failed read, which arrives as null, as well as an answer of another shape. An empty
  // array passes and gets its own notice below.
  if (!Array.isArray(milestones)) return [infoRow('Could not read the game.')];
  const rows = milestones.map(({ title, withName, desc }) =>
    row({ title: withName ? `${title} · with ${withName}` : title, sub: desc }),
  );
  // Shown in the reverse of the order the game gives them.
  return rows.length > 0 ? rows.reverse() : [infoRow('No milestones yet.')];
}

async function renderGameMemories(owner: string): Promise<void> {
  const show = (rows: HTMLElement[]) => fill($('mem-milestones'), rows);
  if (!IN_GAME || !isZoi(owner) || !door.has('chat', 'gameMemories'))
    return show([infoRow('Available in game.')]);
  show([infoRow('Reading the game...')]);
  // Taken before the wait. If the owner or the screen has changed by the time the game answers,
  // the answer is thrown away and cannot land on another Zoi's page.
  const stillWanted = fresh(() => [session.ownerId, route.screen]);
  // A rejected read becomes null, so the page says it could not read the game instead of staying
  // on the waiting line.
  const memories = await door.chat.gameMemories(owner).catch(() => null);
  if (stillWanted()) show(milestoneRows(memories));
}

function renderMemory(): void {
  const owner = session.ownerId ?? '';
  const all = owner ? everyone(owner) : [];
  const talk = all.filter(([about]) => about === TALK);
  const people = all.filter(([about]) => about !== TALK);
  syncToggles();
  syncMemLen();
  // Not awaited: the rest of the page is drawn at once and the milestones follow when they arrive.
  void renderGameMemories(owner);
  // With no known name the heading is set to that empty result, so it never reads as a bare "'s
  // memories".
  setText($('mem-owner'), knownOwnerName() && `${knownOwnerName()}'s memories`);
  renderMemSummaries(all);
  for (const part of [$('mem-talk-sec'), $('mem-talk')]) setHidden(part, talk.length === 0);
  // Hidden when talk is the sole entry. With nobody at all it stays visible, because the notice
  // about having no memories is put there.
  for (const part of [$('mem-people-sec'), $('mem-people')])
    setHidden(part, all.length > 0 && people.length === 0);
  drawTalk($('mem-talk'), talk.map(memoryLine));
  if (all.length > 0) drawPeople($('mem-people'), people.map(memoryLine));
  else fill($('mem-people'), [infoRow('No memories yet. Long chats are summarised into memories here.')]);
}

function wireFold(head: HTMLElement, body: HTMLElement): void {
  onTap(head, () => {
    // Read before the change, so a hidden body gives true: it is then shown, the head gets its
    // open class and aria-expanded becomes "true".
    const open = isHidden(body);
    setHidden(body, !open);
    head.classList.toggle('open', open);
    head.setAttribute('aria-expanded', String(open));
  });
}

export function installMemoryList(): void {
  // The redraw builds the whole page from current data, so the wiring below is needed once and
  // attaches to elements that stay in place.
  defineScreen({ name: 'memory', depth: 2, redraw: renderMemory });
  wireSegments($('set-memlen'), memLen);
  wireFold($('mem-milestones-head'), $('mem-milestones'));
  wireFold($('mem-summaries-head'), $('mem-summaries'));
}
