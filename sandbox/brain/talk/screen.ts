import type { Services } from '../../../src/core/services';
import { byId, fill } from '../../page/dom';
import { fullName } from '../../world/person';
import { activityOf } from '../../world/routine';
import { PLAYER } from '../memory/store';
import { globals, keep, town, zoiOf } from '../surroundings';
import { isPlayers, playedId, talkOf } from './chats';
import { wireComposer } from './composer';
import { answer, dotsOf, isOnScreen } from './exchange';
import { react, toggleRemembered } from './marks';
import { drawRow, planRows, type Row, type RowTaps } from './rows';

type Kit = Services['HalcyraChatKit'];

const write = (id: string, words: string): void => fill(byId(id), words, () => [words]);

const firstName = (): string => zoiOf(playedId())?.first ?? 'your Zoi';

function drawHead(): void {
  const zoi = zoiOf(playedId());
  write('hc-name', zoi ? fullName(zoi) : 'Your Zoi');
  write('hc-sub', zoi ? `${zoi.mood} · ${activityOf(town(), zoi).site.name}` : '');
  write('talk-empty-title', `Say hi to ${firstName()}`);
}

function drawPortrait(): void {
  globals.HalcyraPhone?.setPortrait(byId<HTMLImageElement>('hc-avatar'), playedId());
}

function markRead(): void {
  const talk = talkOf(playedId());
  if (!talk?.unread || !isOnScreen(talk.zoi)) return;
  talk.unread = 0;
  keep();
}

/** The texts on the page. One that has not changed keeps its elements, so nothing moves under a finger. */
function drawnTexts(kit: Kit, box: HTMLElement, taps: RowTaps) {
  let drawn = new Map<string, { shows: string; elements: HTMLElement[] }>();
  /** Gives the rows that were not there before. */
  return (rows: Row[], easeIn: boolean): Row[] => {
    const before = drawn;
    drawn = new Map();
    let above: HTMLElement | undefined;
    for (const row of rows) {
      const shows = JSON.stringify(row);
      const old = before.get(row.id);
      const elements = old?.shows === shows ? old.elements : drawRow(kit, row, easeIn && !old, taps);
      if (elements !== old?.elements) {
        if (above) above.after(...elements);
        else box.prepend(...elements);
      }
      drawn.set(row.id, { shows, elements });
      above = elements.at(-1);
    }
    for (const [id, { elements }] of before) {
      if (drawn.get(id)?.elements !== elements) for (const element of elements) element.remove();
    }
    return rows.filter(({ id }) => !before.has(id));
  };
}

/** Takes over the section that the screens laid out. */
export function openScreen(kit: Kit) {
  const box = byId('messages-area');
  const scroll = kit.scroller(box, byId('talk-wrap'));
  const next = { toNewest: false };
  const composer = wireComposer(kit, () => Object.assign(next, { toNewest: true }));
  const drawTexts = drawnTexts(kit, box, { text: openMenu, quote: scroll.scrollTo, retry });

  function retry(): void {
    const talk = talkOf(playedId());
    if (talk) answer(talk);
  }

  function openMenu(id: string, bubble: HTMLElement): void {
    const talk = talkOf(playedId());
    const text = kit.find(talk?.msgs ?? [], id);
    if (!talk || !text) return;
    kit.openMenu(byId('panel'), bubble, {
      mine: isPlayers(text),
      reaction: text.rx?.[PLAYER],
      remembered: text.mem,
      focus: scroll.focus,
      unfocus: scroll.unfocus,
      onResend: text.rc === 'failed' ? retry : undefined,
      onReact: (kind) => react(text, kind),
      onReply: () => composer.replyTo(id, isPlayers(text) ? 'yourself' : firstName(), text.t),
      onRemember: () => toggleRemembered(talk, text),
      onCopy: () => void Promise.resolve(globals.wf?.cli('clipboard.copy', { text: text.t })).catch(() => {}),
    });
  }

  function drawDots(): void {
    const dots = dotsOf(playedId());
    box.querySelector('.typing')?.remove();
    const bubble = kit.typingSlot(`talk:${playedId()}`, dots === 'on', dots === 'pause');
    if (bubble) [...box.querySelectorAll('.msg')].at(-1)?.after(bubble);
  }

  function redraw(opening = false): void {
    globals.HalcyraChatDrawn?.();
    const place = scroll.before();
    const rows = planRows(kit, talkOf(playedId())?.msgs ?? [], firstName());
    const arrived = drawTexts(rows, !opening).flatMap(({ id, mine }) => (mine || opening ? [] : id));
    drawHead();
    drawDots();
    byId('talk-empty').classList.toggle('hidden', rows.length > 0);
    scroll.after(place, arrived, opening || next.toNewest, opening);
    next.toNewest = false;
    markRead();
  }

  return { redraw, drawPortrait, clearDraft: composer.clear, scrollTo: scroll.scrollToMsg };
}
