import { port } from '../../core/port';

/** The bookkeeping of the texts that Ruza start themselves. */
export const firstTexts = port('first texts', 'game', {
  /** Books how one came out. `pick` is the number of the reason that the Zoi took. */
  proPicked(
    _responder: string,
    _pick: number | null,
    _status: string,
    _me: string,
    _unstarted?: boolean,
  ): void {},
  /** Takes one that posted nothing off the day's count, if it was counted. */
  proUncount(_responder: string, _me: string): void {},
  /** The manner line drawn for the latest one. */
  proStyle: (): string => '',
});
