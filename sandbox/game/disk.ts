const PREFIX = 'sandbox:';

export type Backing = Pick<Storage, 'getItem' | 'setItem'>;

/** What the game keeps between runs. */
export interface Disk {
  read(name: string): string | null;
  write(name: string, text: string): void;
}

/** A file that the browser's storage has no room for waits in memory, and goes with the next write that fits. */
export function openDisk(backing?: Backing, onFull?: () => void): Disk {
  const written = new Map<string, string>();
  const waiting = new Map<string, string>();

  function store(name: string, text: string): void {
    try {
      backing?.setItem(PREFIX + name, text);
      waiting.delete(name);
    } catch {}
  }

  return {
    read: (name) => written.get(name) ?? backing?.getItem(PREFIX + name) ?? null,
    write(name, text) {
      const wasFull = waiting.size > 0;
      written.set(name, text);
      waiting.set(name, text);
      for (const file of waiting) store(...file);
      if (waiting.size > 0 && !wasFull) onFull?.();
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
