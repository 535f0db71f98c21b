import { isRecord } from '../../../src/core/basics/text';

/** The fields of these names, and of anything but a record nothing. */
export const only = (names: string, given: unknown) =>
  isRecord(given)
    ? Object.fromEntries(Object.entries(given).filter(([name]) => names.split(' ').includes(name)))
    : undefined;
