import { isRecord } from '../../../src/core/basics/text';
import type { Message } from '../../../src/core/records/conversation';
import type { TalkMessage } from '../../../src/core/records/talk';
import { now } from '../../world/world';
import { foldSide, span, start } from '../memory/fold';
import { openMemory, PLAYER, presentLabel } from '../memory/store';
import { settings } from '../settings/record';
import { globals, keep, kept, town } from '../surroundings';
import { clockLabel } from '../words';
import { settleStart } from './bond';

const TEXTS_KEPT = 300;
const FOLD_KEY = 'talk';

export type Text = Message & { id: string };

/** The player's chat with one Zoi. */
export interface Talk {
  zoi: string;
  /** Oldest first, from `PLAYER` or from the Zoi. */
  msgs: Text[];
  unread: number;
  /** An answer is on its way, and is asked for again if the page goes before it has begun. */
  owed: boolean;
  /** The Zoi has blocked the player. Only Developer tools bring it about. */
  blocked?: boolean;
}

declare module '../../../src/core/host-env' {
  interface SaveState {
    /** By Zoi id. */
    hcTalk?: Record<string, Talk>;
  }
}

const isReadable = (text: unknown): text is Text => isRecord(text) && typeof text.t === 'string';

/** Keeps what can be read of a damaged save's chats, and sets them aside as they were found. */
export function mendTalks(): void {
  const state = kept();
  const found = state.hcTalk ?? {};
  const talks = Object.entries(isRecord(found) ? found : {}).map(([zoi, talk]) => {
    const msgs = Array.isArray(talk?.msgs) ? talk.msgs.filter(isReadable) : [];
    return { zoi, msgs, unread: Number(talk?.unread) || 0, owed: Boolean(talk?.owed) };
  });
  const whole = ({ zoi, msgs }: Talk) => found[zoi]?.zoi === zoi && found[zoi].msgs?.length === msgs.length;
  if (isRecord(found) && talks.every(whole)) return;
  state.hcTalk = Object.fromEntries(talks.map((talk) => [talk.zoi, talk]));
  state.hcSetAside = [state.hcSetAside ?? [], { key: 'hcTalk', found }].flat();
  globals.HalcyraLog?.warn('talk', 'damaged parts of the saved chats were set aside');
}

export const allTalks = (): Talk[] => Object.values(kept().hcTalk ?? {});

export const playedId = (): string => globals.HalcyraPhone?.owner() ?? '';

export const talkOf = (zoi: string): Talk | undefined => kept().hcTalk?.[zoi];

export function openTalk(zoi: string): Talk {
  const talk = talkOf(zoi) ?? { zoi, msgs: [], unread: 0, owed: false };
  kept().hcTalk = { ...kept().hcTalk, [zoi]: talk };
  return talk;
}

export const isPlayers = ({ from }: Text): boolean => from === PLAYER;

/** A text as the screens draw it, in the game and on the phone. */
export function asMessage(text: Text): TalkMessage {
  const { id, t: content, rc, time, day, replyTo, mem, bondFx } = text;
  const { [PLAYER]: player, ...others } = text.rx ?? {};
  const rx = text.rx && { zoi: Object.values(others)[0], player };
  return {
    id,
    role: isPlayers(text) ? 'user' : 'assistant',
    content,
    rc,
    time,
    day,
    replyTo,
    mem,
    rx,
    bondFx,
  };
}

/** False for a text that was sent into a block. */
export const hasArrived = ({ rc }: Text): boolean => rc !== 'blocked';

export const newestAsked = ({ msgs }: Talk): Text | undefined =>
  msgs.filter(isPlayers).filter(hasArrived).at(-1);

export const playerName = (): string => settings.getCfg().playerName?.trim() || 'the player';

export function addText(talk: Talk, fields: Pick<Text, 'from' | 't'> & Partial<Text>): Text {
  const moment = now(town());
  const id = fields.id ?? globals.HalcyraChatKit?.newId() ?? '';
  const text: Text = { k: 'text', day: moment.day, time: clockLabel(moment), ...fields, id };
  talk.msgs.push(text);
  settleStart(talk.zoi);
  return text;
}

/** The texts that are not yet memories, as many as a request shows. */
export const historyOf = ({ zoi, msgs }: Talk): Text[] =>
  msgs.slice(start(zoi, PLAYER, FOLD_KEY, msgs.length)).slice(-span(settings.getCfg()));

/** Turns old texts into memories; of a long chat, those then go. True when it folded any. */
export function foldTalk({ zoi, msgs }: Talk, force: boolean): boolean {
  const side = { owner: zoi, about: PLAYER, aboutName: playerName(), key: FOLD_KEY, msgs };
  if (!foldSide(side, span(settings.getCfg()), force, presentLabel())) return false;
  const folded = start(zoi, PLAYER, FOLD_KEY);
  const gone = msgs.splice(0, Math.min(folded, msgs.length - TEXTS_KEPT));
  openMemory(zoi, PLAYER).upto = { [FOLD_KEY]: folded - gone.length };
  keep();
  return true;
}
