const WITH_APOSTROPHE = `don't I'm I've you're they're doesn't didn't isn't wasn't couldn't wouldn't shouldn't
  haven't hasn't aren't weren't what's that's he's she's there's here's you'll they'll you've we've they've`;

/** What people type without its apostrophe, and the fix in lower case. None of them is a word as typed. */
export const CONTR: ReadonlyMap<string, string> = new Map(
  WITH_APOSTROPHE.toLowerCase()
    .split(/\s+/)
    .map((fix) => [fix.replace("'", ''), fix]),
);
