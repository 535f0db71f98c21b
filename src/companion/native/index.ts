import { services } from '../../core/services';
import type { AppBridge, AppEvents, NativeBridge, NotifyPlugin, SpeechPlugin } from './plugins';

declare module '../../core/services' {
  interface Services {
    NativeBridge: NativeBridge;
  }
}

/** A plugin counts as present only when it offers the method that the caller needs. */
const lookUp =
  <Plugin>(find: () => Partial<Plugin> | undefined) =>
  <Method extends keyof Plugin>(needed: Method): (Partial<Plugin> & Pick<Plugin, Method>) | null => {
    const plugin = find();
    return typeof plugin?.[needed] === 'function' ? (plugin as Partial<Plugin> & Pick<Plugin, Method>) : null;
  };

/** Look a plugin up for each call: `speech('keySet')?.keySet({ value })`. */
export const speech = lookUp<SpeechPlugin>(() => services.NativeBridge?.plugins?.NimblaSpeech);
export const notifier = lookUp<NotifyPlugin>(() => services.NativeBridge?.plugins?.NimblaNotify);
export const appBridge = lookUp<AppBridge>(() => services.NativeBridge);

/** No plugin promises an end. Whoever would hold something up by waiting for one gives up after this long. */
export const PLUGIN_MS = 30_000;

/** Makes a native call at once. One that throws or fails gives nothing. */
export async function quietly<T>(call: () => T): Promise<Awaited<T> | undefined> {
  try {
    return await call();
  } catch {
    return undefined;
  }
}

export function onAppEvent<Name extends keyof AppEvents>(
  event: Name,
  listener: (detail: AppEvents[Name]) => void,
): void {
  void quietly(() => appBridge('addListener')?.addListener(event, listener));
}
