/** The phone app's native side, which is not part of this code. These types say only what the page relies on. */
import type { CallSpeech } from './speech';

/** In page pixels. */
export interface Insets {
  /** The status bar's height, and the room that the window already leaves for it. */
  barTop?: number;
  top: number;
  /** The same for the navigation bar. */
  barBottom?: number;
  gapBottom?: number;
  /** The whole screen's height. */
  full: number;
}

/** A list from ElevenLabs or from the player's service at `url`, with the speaking key; or a public file, without. */
export type ListRequest = { kind: 'eleven' | 'eleven-models' } | { kind: 'openai' | 'public'; url: string };

/** Speech, the key vault, the link secret, and the window behind the system bars. */
export interface SpeechPlugin extends CallSpeech {
  linkSecretGet(): Promise<{ value?: string } | undefined>;
  linkSecretSet(secret: { value: string }): Promise<unknown>;
  linkSecretClear(): Promise<unknown>;
  /** Slot "" holds the key of the maker's service. */
  keyStatus(which: { slot: string }): Promise<{ set: boolean }>;
  keySet(key: { value: string; slot?: string }): Promise<unknown>;
  keyClear(which: { slot?: string }): Promise<unknown>;
  keyCopy(slots: { from: string; to: string }): Promise<unknown>;
  voicesList(request: ListRequest): Promise<{ status?: number; body?: string }>;
  /** Asks the maker's service, and no other host, with the key in the vault. */
  apiCall(request: {
    method: string;
    url: string;
    json?: string;
  }): Promise<{ status?: number; body?: string }>;
  getInsets(): Promise<Insets>;
  /** Top to bottom; no colours is the app's own light sky. */
  setBackdrop(paint: { colors: readonly string[]; ms: number }): Promise<unknown>;
  openUrl(page: { url: string }): Promise<unknown>;
}

/** What a notification leads to. */
export interface NotificationTarget {
  key: string;
  app: string;
  other?: string;
  zoi?: string;
  msg?: string;
}

export interface SystemNotification extends NotificationTarget {
  title: string;
  text: string;
  /** For the badge on the app's icon. */
  unread: number;
}

export interface NotifyPlugin {
  /** A newer notification replaces the one with the same key. */
  notify(notification: SystemNotification): Promise<unknown>;
  addListener(event: 'open', listener: (tapped: NotificationTarget) => void): unknown;
  /** The notification whose tap started the app. */
  launch(): Promise<NotificationTarget | null | undefined>;
  permission(): Promise<unknown>;
  clear(which: { key: string }): Promise<unknown>;
  clearAll(): Promise<unknown>;
  /** The phone allows the start only while the app is in front. */
  keepAlive(service: { on: boolean }): Promise<unknown>;
  batterySettings(options: Record<never, never>): Promise<unknown>;
}

export interface AppEvents {
  resume: undefined;
  backButton: undefined;
  appStateChange: { isActive: boolean };
}

/** What the platform offers every app. */
export interface AppBridge {
  addListener<Name extends keyof AppEvents>(
    event: Name,
    listener: (detail: AppEvents[Name]) => void,
  ): unknown;
  exitApp(): Promise<unknown>;
  setBarStyle(bars: { style: 'DARK' | 'LIGHT' }): Promise<unknown>;
}

/** The global `NativeBridge`. A desktop browser has none, and an older app lacks some methods. */
export interface NativeBridge extends Partial<AppBridge> {
  plugins?: { NimblaSpeech?: Partial<SpeechPlugin>; NimblaNotify?: Partial<NotifyPlugin> };
}
