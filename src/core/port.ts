export type Port<T> = Readonly<T> & { join(parts: Partial<T>): void };

/**
 * The few functions a room needs from one it may not import. Until the other room joins it, each
 * gives its "nothing there" answer.
 */
export function port<T extends object>(nothingThere: T): Port<T> {
  const functions = { ...nothingThere, join: (parts: Partial<T>) => void Object.assign(functions, parts) };
  return functions;
}
