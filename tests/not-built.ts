/** The one list of what is not built yet. A line goes with the work that supplies it: see wiring.test.ts. */
export const NOT_BUILT = {
  both: [],
  game: ['screen: phoneapp', 'step of the Settings list: draw the phone app row'],
  phone: ['screen: gamelink'],
};
