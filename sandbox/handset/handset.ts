/** The phone that the companion app runs on: its state, its native plugins and its levers. It knows no page. */
import { CLOUD } from '../../src/ai/providers/cloud';
import type {
  AppBridge,
  Insets,
  NativeBridge,
  NotificationTarget,
  NotifyPlugin,
  SpeechPlugin,
  SystemNotification,
} from '../../src/companion/native/plugins';
import { signal } from '../game/signal';
import { createCallSpeech } from './speech';
import type { SpeechHardware } from './speech/hardware';

export const BARS = { top: 28, bottom: 40 };

/** The vault's unnamed slot is "key", and its slot "tts" is "keytts". */
type Slot = 'link' | `key${string}`;

/** What the phone needs from wherever it is simulated. */
export interface Hardware {
  keystore: { get(slot: Slot): Promise<string>; set(slot: Slot, value: string): Promise<void> };
  screenHeight(): number;
  /** One request with the given key as its authorisation. */
  ask(method: string, url: string, key: string): Promise<{ status: number; body: string }>;
  openUrl(url: string): void;
  speech: SpeechHardware;
}

export function createHandset(hardware: Hardware) {
  const state = {
    app: 'front' as 'front' | 'background' | 'closed',
    notifications: [] as SystemNotification[],
    keepAlive: false,
    barStyle: 'LIGHT',
    backdrop: [] as readonly string[],
    launchedBy: null as NotificationTarget | null,
  };
  const changed = signal();
  const listeners: { event: string; listener(detail: never): void }[] = [];
  const calls: { method: string; args: unknown }[] = [];
  const failing = new Set<string>();

  function change(fields: Partial<typeof state>): void {
    Object.assign(state, fields);
    changed.emit();
  }

  function emit(name: string, detail?: unknown): void {
    for (const { event, listener } of [...listeners]) if (event === name) listener(detail as never);
  }

  const addListener = (event: string, listener: (detail: never) => void) =>
    void listeners.push({ event, listener });

  const allBut = (key: string) => state.notifications.filter((shown) => shown.key !== key);

  const insets = (): Insets => ({
    barTop: BARS.top,
    top: 0,
    barBottom: BARS.bottom,
    gapBottom: 0,
    full: hardware.screenHeight(),
  });

  const { keystore } = hardware;

  const callSpeech = createCallSpeech(hardware.speech, emit, (slot) => keystore.get(`key${slot}`));

  const speech: SpeechPlugin = {
    ...callSpeech.plugin,
    addListener,
    linkSecretGet: async () => ({ value: await keystore.get('link') }),
    linkSecretSet: ({ value }) => keystore.set('link', value),
    linkSecretClear: () => keystore.set('link', ''),
    keyStatus: async ({ slot }) => ({ set: (await keystore.get(`key${slot}`)) !== '' }),
    keySet: ({ value, slot = '' }) => keystore.set(`key${slot}`, value),
    keyClear: ({ slot = '' }) => keystore.set(`key${slot}`, ''),
    async keyCopy({ from, to }) {
      const key = await keystore.get(`key${from}`);
      if (!key) throw new Error('nokey');
      await keystore.set(`key${to}`, key);
    },
    // No outside voice service is reached from here, so the built-in lists stand.
    voicesList: async () => ({ status: 404, body: '' }),
    async apiCall({ method, url }) {
      if (!url.startsWith(`${CLOUD.url}/`)) throw new Error("the key goes only to the maker's service");
      return hardware.ask(method, url, await keystore.get('key'));
    },
    getInsets: async () => insets(),
    setBackdrop: async ({ colors }) => change({ backdrop: colors }),
    openUrl: async ({ url }) => hardware.openUrl(url),
  };

  const notify: NotifyPlugin = {
    addListener,
    notify: async (shown) => change({ notifications: [shown, ...allBut(shown.key)] }),
    clear: async ({ key }) => change({ notifications: allBut(key) }),
    clearAll: async () => change({ notifications: [] }),
    launch: async () => state.launchedBy,
    permission: async () => ({ granted: true }),
    batterySettings: async () => {},
    async keepAlive({ on }) {
      if (on && state.app !== 'front') throw new Error('the app is not in front');
      change({ keepAlive: on });
    },
  };

  const platform: AppBridge = {
    addListener,
    exitApp: async () => levers.close(),
    setBarStyle: async ({ style }) => change({ barStyle: style }),
  };

  /** Every call is noted, without the secret it may carry, and fails when a lever says so. */
  function watched<Plugin extends object>(plugin: Plugin): Plugin {
    const methods = Object.entries(plugin).map(([method, run]) => [
      method,
      async (...args: unknown[]) => {
        // A page still runs its listeners while it is being torn down.
        if (state.app === 'closed') return;
        if (method !== 'addListener')
          calls.push({ method, args: /(secret|key)Set$/i.test(method) ? {} : args[0] });
        if (failing.has(method)) throw new Error(`${method} failed`);
        return run(...args);
      },
    ]);
    return Object.fromEntries(methods);
  }

  const levers = {
    ...callSpeech.levers,
    back: (): void => void (state.app === 'front' && emit('backButton')),
    /** The Home button. */
    background(): void {
      if (state.app !== 'front') return;
      change({ app: 'background' });
      emit('appStateChange', { isActive: false });
    },
    /** A tap on the app's icon. */
    foreground(): void {
      const was = state.app;
      change({ app: 'front' });
      if (was !== 'background') return;
      emit('appStateChange', { isActive: true });
      emit('resume');
    },
    /** Kills the app. Its storage and its notifications stay. */
    close(): void {
      listeners.length = 0;
      callSpeech.silence();
      change({ app: 'closed', keepAlive: false, backdrop: [], barStyle: 'LIGHT', launchedBy: null });
    },
    /** The newest one, unless a key is given. */
    tapNotification(key?: string): void {
      const tapped = state.notifications.find((shown) => key === undefined || shown.key === key);
      if (!tapped) return;
      change({ notifications: allBut(tapped.key), launchedBy: state.app === 'closed' ? tapped : null });
      levers.foreground();
      emit('open', tapped);
    },
    fail: (method: string, on = true): void => void (on ? failing.add(method) : failing.delete(method)),
    /** The argument of each call of that native method, oldest first. */
    calls: (method: string) => calls.filter((call) => call.method === method).map(({ args }) => args),
    vault: keystore.get,
    status: () => state,
  };

  return {
    state,
    changed,
    levers,
    /** For a newly started app. The listeners of the one before it are gone. */
    nativeBridge(): NativeBridge {
      listeners.length = 0;
      return {
        ...watched(platform),
        plugins: { NimblaSpeech: watched(speech), NimblaNotify: watched(notify) },
      };
    },
  };
}

export type Handset = ReturnType<typeof createHandset>;

declare global {
  /** In the handset's page. */
  var handset: Handset;
}
