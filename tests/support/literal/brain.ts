/** The brain's modules as they may be too. Each change is one that nobody promised to leave out. */
import { byId } from '../../../sandbox/page/dom';
import type { Backup } from '../../../src/core/brain/mod/backups';
import { literalLink } from './link';
import { globals, whenPublished } from './published';
import { ownTalkView } from './talk';

const LATE_MS = 300;
const NOT_YET = { reading: true } as unknown as Backup;

/** Does its work at once, and answers later. */
const late = <Member>(member: Member): Member =>
  (async (...asked: unknown[]) => {
    const answer = typeof member === 'function' ? await member(...asked) : null;
    return new Promise((arrive) => setTimeout(arrive, LATE_MS, answer));
  }) as Member;

/** Talk needs nobody to tell it that it shows. */
function showByItself(show?: () => void): void {
  const screen = byId('scr-halcyra');
  const look = (): void => {
    if (screen.classList.contains('hidden')) return;
    globals.HalcyraFlavorNote('hc', globals.HalcyraPhone.owner() ?? '');
    show?.();
  };
  new MutationObserver(look).observe(screen, { attributeFilter: ['class'] });
}

/** It may be asked to, as after a change of the clock's form, but not while somebody is tapping on it. */
function refuseToRedraw(): void {
  if (!globals.HalcyraPhone.isVisible('halcyra')) return;
  setTimeout(() => {
    throw new Error('Talk was rebuilt under the finger');
  });
}

/** Before the brain is there. */
export function literalBrain(): void {
  literalLink();
  whenPublished('wf', (wf) => {
    delete wf.stateReady;
    return wf;
  });
  whenPublished('HalcyraTalkScreen', () => ownTalkView);
  whenPublished('HalcyraChat', ({ onShow, getCfg, ...chat }) => {
    showByItself(onShow);
    return {
      ...chat,
      getCfg: () => structuredClone(getCfg()),
      prepareAct() {},
      askAgreed: late(chat.askAgreed),
      act: late(chat.act),
      redraw: refuseToRedraw,
    };
  });
  whenPublished('HalcyraBackup', ({ offer, keyLogText, ...backup }) => {
    let lookedIn: unknown;
    return {
      ...backup,
      async offer(how) {
        const answer = lookedIn === globals.wf.state ? await offer?.(how) : NOT_YET;
        lookedIn = globals.wf.state;
        return answer ?? null;
      },
    };
  });
  whenPublished('HalcyraNews', (news) => ({
    ...news,
    clearAll: late(news.clearAll),
    editItem: late(news.editItem),
  }));
  whenPublished('HalcyraTextRead', ({ blockChance, ...reader }) => reader);
  whenPublished('HalcyraPlans', (plans) => ({ ...plans, clearAll: late(plans.clearAll) }));
}
