import { devOn } from '../build';

type Writer = (source: string, message: string, data?: unknown) => void;
const writer =
  (level: 'debug' | 'info' | 'warn' | 'error'): Writer =>
  (source, message, data) =>
    console[level](`[Nimbla] ${source}: ${message}`, data ?? '');

export const log = {
  debug: writer('debug'),
  info: writer('info'),
  warn: writer('warn'),
  error: writer('error'),
  setClock(_clock: () => string): void {},
  gameClock: (): string => '',
  text: (_max?: number): string => '',
  clear(): void {},
  flush(): void {},
  redact: (value: unknown): string => String(value),
  chatTextOn: devOn,
};
