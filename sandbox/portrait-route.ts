/** The game's page puts a save's portraits at this path followed by the save's name. */
export const PORTRAITS_PATH = '/sandbox-portraits/';

/** Names the loaded save. Browsers share cookies between ports, so each sandbox has its own. */
export const portraitCookie = (port: string): string => `sandbox_save_${port}`;
