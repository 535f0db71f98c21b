export interface View {
  /** What the game's view shows of the app. Written by gamephone. */
  mode: 'none' | 'tile' | 'panel';
  /** From the panel's opening to the end of its close; always on in the phone app. Written by gamephone. */
  panelOpen: boolean;
  /** One of the game's own screens is up and the app has stepped aside. Written by gamephone. */
  gameBlocked: boolean;
  /** The start's reads, or a swap's, are over. Written by gamephone, which tells the icon. */
  appReady: boolean;
  /** The swap lock screen is up. Written by screens/lock. */
  lockShown: boolean;
  /** The start-up cover is up, or still sliding away. Written by the cover. */
  coverShown: boolean;
  /** The cover was started over for a save load and has not ended. Written by the cover. */
  coverReload: boolean;
}

/** What the player can see of the app right now. Work that nobody would see asks here first. */
export const view: View = {
  mode: 'none',
  panelOpen: false,
  gameBlocked: false,
  appReady: false,
  lockShown: false,
  coverShown: false,
  coverReload: false,
};
