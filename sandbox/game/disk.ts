const PREFIX = 'sandbox:';

export type Backing = Pick<Storage, 'getItem' | 'setItem'>;

/** What the game keeps between runs. */
export interface Disk {
  read(name: string): string | null;
  write(name: string, text: string): void;
}

/** A file that the browser's storage has no room for lasts until the page goes. */
export function openDisk(backing?: Backing): Disk {
  const written = new Map<string, string>();
  return {
    read: (name) => written.get(name) ?? backing?.getItem(PREFIX + name) ?? null,
    write(name, text) {
      written.set(name, text);
      try {
        backing?.setItem(PREFIX + name, text);
      } catch {}
    },
  };
}

export function readJson<T>(disk: Disk, name: string): T | null {
  try {
    return JSON.parse(disk.read(name) ?? 'null');
  } catch {
    return null;
  }
}
