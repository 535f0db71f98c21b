/** What the app stores. The sandbox's pages share one origin, so its keys are kept apart from the game's. */
export const APP_STORAGE = 'handset:app:';

/** A `localStorage` that holds only the app's own keys. */
export function ownStorage(shared: Storage): Storage {
  const keys = () =>
    Object.keys(shared).flatMap((key) =>
      key.startsWith(APP_STORAGE) ? [key.slice(APP_STORAGE.length)] : [],
    );
  const own: Storage = {
    getItem: (key) => shared.getItem(APP_STORAGE + key),
    setItem: (key, value) => shared.setItem(APP_STORAGE + key, value),
    removeItem: (key) => shared.removeItem(APP_STORAGE + key),
    clear: () => keys().forEach(own.removeItem),
    key: (index) => keys()[index] ?? null,
    get length() {
      return keys().length;
    },
  };
  return own;
}
