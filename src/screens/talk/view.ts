import { pop } from '../../chatkit/thread/bubbles/tapbacks';
import { typingSlot } from '../../chatkit/thread/bubbles/typing';
import { openMenu } from '../../chatkit/thread/menu/menu';
import { ensureIds, find } from '../../chatkit/thread/rules/ids';
import { scroller } from '../../chatkit/thread/scroll/scroller';
import { keptRows } from '../../chrome/kept-rows';
import { chatDrawn } from '../../chrome/keyboard';
import { $, setHidden, setText } from '../../core/basics/dom';
import { copyText } from '../../core/command';
import { door } from '../../core/door';
import type { TapbackKind } from '../../core/records/conversation';
import type { TalkMessage } from '../../core/records/talk';
import { session } from '../../core/session';
import { sayNotNow, wireComposer } from '../chat/composer';
import { drawRow, type RowTaps } from '../chat/draw-row';
import type { Row } from '../chat/rows';
import { isPlayers, planTalk, type TalkScene } from './plan';

/** The actions of the message menu that not every text has. */
type MenuExtras = Partial<Record<'onResend' | 'onReroll' | 'onEdit', () => void>>;

/** Whoever holds the chat: the brain in the game, the replica on the phone. The view draws after each action. */
export interface TalkSource {
  scene(): TalkScene;
  dots(): 'on' | 'off' | 'pause';
  send(words: string, replyTo: string | null): void;
  hold(): void;
  retry(): void;
  react(message: TalkMessage, kind: TapbackKind | null): void;
  remember(message: TalkMessage, on: boolean): void;
  menuExtras(message: TalkMessage): MenuExtras;
  /** The chat slides until the menu fits around its bubble. */
  slidesForMenu?: boolean;
}

let inUse = false;

/** False while the brain draws Talk by itself. */
export const isDrawnHere = (): boolean => inUse;

/** Takes over Talk's chat and composer. */
export function talkView(source: TalkSource) {
  inUse = true;
  const box = $('messages-area');
  const scroll = scroller(box, $('talk-wrap'));
  const rows = keptRows<Row>();
  /** Not the session, which stays with the earlier Zoi until the lock hides a swap: a text would go out as the next one. */
  const played = () => door.people.played();
  /** `seen` counts the messages of the last drawing: later ones ease in. */
  const next = { force: false, instant: true, seen: Infinity, chat: played() };

  const messageBy = (id: string) => find(source.scene().history, id);

  function act(action: () => void): void {
    action();
    draw();
  }

  function openTextMenu(id: string, bubble: HTMLElement): void {
    const message = messageBy(id);
    if (!message) return;
    const mine = isPlayers(message);
    openMenu($('panel'), bubble, {
      mine,
      reaction: message.rx?.player,
      remembered: Boolean(message.mem),
      ...(source.slidesForMenu && { focus: scroll.focus, unfocus: scroll.unfocus }),
      ...source.menuExtras(message),
      onReact(kind) {
        if (kind) pop(id, true);
        act(() => source.react(message, kind));
      },
      onReply: () => composer.replyTo(id, mine ? 'yourself' : source.scene().first, message.content),
      onRemember: () => act(() => source.remember(message, !message.mem)),
      onCopy: () => void copyText({ text: message.content }).catch(() => {}),
    });
  }

  const taps: RowTaps = {
    text: openTextMenu,
    quote: scroll.scrollTo,
    retry: () => act(source.retry),
    thought(id, cloud) {
      const thought = messageBy(id);
      if (thought) thought.open = cloud.classList.toggle('open');
      rows.forget(cloud);
    },
  };

  const composer = wireComposer({
    area: $('input-area'),
    box: $('chat-input'),
    button: $('send-btn'),
    chat: played,
    holds: (id) => messageBy(id) !== null,
    open() {
      if (session.ownerId === null) sayNotNow('Nobody is played right now.');
      return session.ownerId !== null;
    },
    hold: source.hold,
    send(words, replyTo) {
      next.force = true;
      act(() => source.send(words, replyTo));
    },
  });

  function drawRows(scene: TalkScene, fresh: readonly TalkMessage[]): boolean {
    const freshIds = new Set(fresh.map(({ id }) => id));
    for (const kept of Array.from(box.querySelectorAll('.fresh'))) kept.classList.remove('fresh');
    const drawn = rows.elementsFor(planTalk(scene), (row) =>
      drawRow(row, freshIds.has(row.id), 'talk', taps),
    );
    const dots = typingSlot(`talk:${session.ownerId}`, source.dots() === 'on', source.dots() === 'pause');
    rows.place(box, dots ? [...drawn, dots] : drawn);
    return drawn.length > 0 || dots !== null;
  }

  function draw(): void {
    chatDrawn();
    composer.follow();
    const place = scroll.before();
    const scene = source.scene();
    ensureIds(scene.history);
    const fresh = scene.history.slice(next.seen);
    setHidden($('talk-empty'), drawRows(scene, fresh));
    setText($('talk-empty-title'), `Say something to ${scene.first}.`);
    const arrived = fresh.flatMap(({ id = '', role }) => (role === 'assistant' ? id : []));
    scroll.after(place, arrived, next.force || next.instant, next.instant);
    Object.assign(next, { force: false, instant: false, seen: scene.history.length });
  }

  return {
    draw,
    scrollTo: scroll.scrollToMsg,
    /** Draws the chat at its newest message. */
    open(): void {
      next.instant = true;
      draw();
    },
    /** Another chat comes next. While it is the same one, the brain wants its box emptied. */
    startOver(): void {
      const chat = played();
      if (chat && chat === next.chat) composer.clear();
      else composer.follow();
      Object.assign(next, { instant: true, seen: Infinity, chat });
    },
  };
}
