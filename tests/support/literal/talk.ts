/*
 * Draws the talk into elements the page already has, and hands back ways to redraw, clear and
 * scroll it. The source gives the history, the typing state and the menu's actions, the kit gives
 * the pieces. The button and Enter both pass the text and the reply to the source, then start
 * over. Kit and elements are looked up once per call, so they must exist before it.
 */
import { byId, make } from '../../../sandbox/page/dom';
import type { TalkMessage } from '../../../src/core/records/talk';
import type { TalkSource } from '../../../src/screens/talk/view';
import { globals } from './published';

/** Talk drawn by the brain's own hand, from the pieces of the chat kit. Each drawing makes every row anew. */
export function ownTalkView(source: TalkSource) {
  const { HalcyraChatKit: kit } = globals;
  const area = byId('messages-area');
  const box = byId<HTMLTextAreaElement>('chat-input');
  const scroll = kit.scroller(area, byId('talk-wrap'));
  const reply = kit.replyBar(byId('input-area'));

  function rowOf(message: TalkMessage): HTMLElement {
    const { id = '', role, content, rx = {} } = message;
    const mine = role === 'user';
    // `{ player: 'haha' }` becomes one badge with `mine: true`; a side whose kind is empty gives
    // none.
    const given = Object.entries(rx).flatMap(([side, kind]) =>
      kind ? { kind, mine: side === 'player' } : [],
    );
    const bubble = make('div', { className: 'bubble' }, kit.richText(content), kit.badges(given, id));
    bubble.onclick = () =>
      kit.openMenu(byId('panel'), bubble, {
        mine,
        reaction: rx.player,
        remembered: message.mem,
        ...source.menuExtras(message),
        onReact: (kind) => source.react(message, kind),
        onReply: () => reply.set(id, mine ? 'yourself' : source.scene().first, content),
        onRemember: () => source.remember(message, !message.mem),
      });
    const row = make('div', { className: `msg ${mine ? 'me' : 'them'}` }, bubble);
    row.dataset.id = id;
    return row;
  }

  function draw(): void {
    // Must come before the rows are replaced, as `after` is given the place measured on the old
    // ones.
    const place = scroll.before();
    const dots = source.dots() === 'on' ? [kit.typingBubble()] : [];
    area.replaceChildren(...source.scene().history.map(rowOf), ...dots);
    scroll.after(place);
  }

  function startOver(): void {
    box.value = '';
    reply.clear();
    draw();
  }

  function send(): void {
    // Text and reply are read first, because `startOver` empties both.
    source.send(box.value, reply.get());
    startOver();
  }

  byId('send-btn').onclick = send;
  box.onkeydown = (event) => {
    if (event.key !== 'Enter') return;
    event.preventDefault();
    send();
  };
  return { draw, open: draw, startOver, scrollTo: scroll.scrollToMsg };
}
