/** The one list of what is not built yet. A line goes with the work that supplies it: see wiring.test.ts. */
export const NOT_BUILT = {
  both: [],
  game: [
    'HalcyraPhone.proForce',
    'HalcyraPhone.proPlan',
    'port: first texts',
    'port: the view of first texts',
    'screen: phoneapp',
    'step of a load: forget texting first',
    'step of a load: ready the event rows',
    'step of a load: reset the witnesses',
    'step of the Settings list: draw the phone app row',
    'timer: Ruza text first',
  ],
  phone: ['screen: gamelink'],
};
