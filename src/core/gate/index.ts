export const gate = {
  front(_ms: number): void {},
  frontOn: (): boolean => false,
  asBg: <T>(work: () => T): T => work(),
  first: <T>(work: () => T): T => work(),
};
