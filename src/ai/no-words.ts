const WORDLESS = /^[\s.…·•,;:!?'"`~*_\-–—()[\]]*$/;

/** True for a text of nothing but punctuation, such as the "..." that a model writes for silence. */
export const noWords = (text: string | null | undefined): boolean => WORDLESS.test(text ?? '');
