/**
 * What other rooms ask of the settings screens, backups and the service checks, none of which is built yet.
 * Each function gives the answer that its callers take as "nothing there".
 */
export {};
