import { isRecord } from '../../core/basics/text';
import { device } from '../../core/host-env';

/** Texts by Zoi id, kept in the phone's storage under one key. */
export class Stored extends Map<string, string> {
  constructor(private readonly key: string) {
    super();
  }

  /** Whatever cannot be read starts empty. */
  load(): void {
    const stored = device.getJson(this.key);
    for (const [id, text] of Object.entries(isRecord(stored) ? stored : {}))
      if (typeof text === 'string') this.set(id, text);
  }

  /** False when the storage is full. Only so many of the newest may be kept for the next start. */
  save(newest = this.size): boolean {
    const kept = [...this].slice(Math.max(0, this.size - newest));
    return device.setJson(this.key, Object.fromEntries(kept));
  }

  forget(): void {
    this.clear();
    device.remove(this.key);
  }
}
