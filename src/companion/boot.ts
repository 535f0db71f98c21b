import { $ } from '../core/basics/dom';
import { errorText } from '../core/basics/text';
import { device, host, type Params } from '../core/host-env';
import type { Settings } from '../core/records/settings-record';
import { onBackButton } from './back-button';
import { link } from './link';
import { onAppEvent } from './native';
import { followInsets, followTheme } from './system-bars';

const storeKey = ({ section, key }: Params) => `hccfg:${section}:${key}`;

/** The commands that the phone answers itself. */
const ON_THE_PHONE: Record<string, (params: Params) => Promise<unknown>> = {
  async 'clipboard.copy'({ text }) {
    try {
      await navigator.clipboard.writeText(String(text ?? ''));
      return { success: true };
    } catch {
      return { success: false };
    }
  },
  async 'uimod.cfg_save'(params) {
    device.set(storeKey(params), String(params.value));
    return { success: true };
  },
  async 'uimod.cfg_load'(params) {
    const value = device.get(storeKey(params));
    if (value === null) throw new Error(`Key not found: [${params.section}] ${params.key}`);
    return { value };
  },
};

async function askGame(cmd: string, params: Params): Promise<unknown> {
  try {
    return link.started() ? await link.request('cli', { cmd, params }) : null;
  } catch (error) {
    return { success: false, message: errorText(error) };
  }
}

/** A change that the game has not taken yet wins over the game's last word. */
function savedTheme(): unknown {
  const pending = device.getJson<Settings>('hc_cfg_pending')?.theme;
  return typeof pending === 'string' ? pending : device.getJson<{ cfg: Settings }>('hc_snapshot')?.cfg?.theme;
}

const loads = { seen: 0 };

/** The phone has no load of its own: it counts one whenever the game tells of another save. */
export const countLoad = (): void => void loads.seen++;

/** Makes the page a phone's, and gives the screens the host that the game's UI-mod scripts give them there. */
export function bootPhone(): void {
  document.documentElement.classList.add('hc-phone');
  followInsets();
  if (savedTheme() === 'dark') document.documentElement.classList.add('hc-dark');
  followTheme();
  onAppEvent('backButton', onBackButton);
  host.wf = {
    MOD_ID: 'Halcyra_5C2E91A4',
    APP_NAME: 'phone',
    root: $('app-root'),
    content: $('content'),
    // The game keeps the saved data.
    state: {},
    save() {},
    loadSeq: () => loads.seen,
    cli: (command, params = {}) => ON_THE_PHONE[command]?.(params) ?? askGame(command, params),
  };
}
