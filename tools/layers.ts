/**
 * Who may import whom: the folders of `src/`, from the top down. A folder imports only from the rows below its
 * own, so the two hosts, which share a row, never import each other. Types count; tests are exempt.
 *
 * Inside a folder nothing is listed. Its files and sub-folders may import one another in any order that has no
 * circle in it, and so on at every depth.
 */
export const LAYERS = [
  ['entries'],
  ['game', 'companion'],
  ['screens'],
  ['conversations'],
  ['world'],
  ['chrome'],
  ['chatkit'],
  ['ai'],
  ['core'],
];
