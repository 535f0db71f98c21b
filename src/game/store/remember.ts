import { snippet } from '../../chatkit/thread/bubbles/tapbacks';
import { firstName } from '../../conversations/names';
import { keyOf, otherId } from '../../conversations/pair';
import { guarded } from '../../core/async';
import { dayLabel } from '../../core/clock';
import { door } from '../../core/door';
import { log } from '../../core/log';
import type { Conversation, Message } from '../../core/records/conversation';

const QUOTE_MAX = 180;

/** Pins a line in what one remembers of another. If that fails, whatever the line tells of happens all the same. */
export function pinLine(zoi: string, about: string, line: string): void {
  guarded('memory', 'pinning a line', () => door.memory.addItem(zoi, about, line, { pinned: true }));
}

/** Pins a text in the memory of both Ruza, or takes it out again. */
export function rememberDm(conv: Conversation, message: Message, on: boolean): void {
  if (!door.has('memory', 'addItem')) return;
  for (const zoi of conv.ids) {
    const who = zoi === message.from ? 'I' : firstName(conv, message.from);
    const line = `${who} said: "${snippet(message.t, QUOTE_MAX)}"`;
    if (on) door.memory.addItem(zoi, otherId(conv, zoi), line, { pinned: true, day: dayLabel() });
    else door.memory.removeItemByText(zoi, otherId(conv, zoi), line);
  }
  message.mem = on;
  door.memory.save();
  log.info('memory', on ? 'player remembered a text' : 'player forgot a remembered text', {
    conv: keyOf(conv),
  });
}
