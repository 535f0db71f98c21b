export const HANDSET_PAGE = '/sandbox/handset/handset.html';

/** The name of the window that the phone has to itself. */
export const OWN_WINDOW = 'handset-window';
