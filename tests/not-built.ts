/** The one list of what is not built yet. A line goes with the work that supplies it: see wiring.test.ts. */
export const NOT_BUILT = {
  both: [],
  game: [],
  phone: [],
};
