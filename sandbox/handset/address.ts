export const HANDSET_PAGE = '/sandbox/handset/handset.html';
