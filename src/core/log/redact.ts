type Rule = readonly [found: RegExp, becomes: string | ((found: string) => string)];

const ACCOUNT_ID = /(game_uid\\?"?\s*[:=]\s*\\?"?)([0-9a-f]{32})/gi;
/** Between a name and its value: a colon or an equals sign, in plain text, in JSON, or in JSON inside JSON. */
const IS = String.raw`\\?["']?\s*[:=]\s*\\?["']?`;
const KEY_NAMES = 'key|api_key|apiKey|authorization|Authorization';
const KEY_HEADERS = 'x-api-key|X-Api-Key|x-goog-api-key|X-Goog-Api-Key';

const hideMixed = (word: string) => (/\d/.test(word) && /[a-f]/i.test(word) ? '<hash>' : word);

/** In this order, each over the whole text. */
const RULES: readonly Rule[] = [
  [/Bearer\s+[^\s"',}]+/gi, 'Bearer ***'],
  [/\b(sk|pk|rk|key|gsk|xai|hf)[-_][\w-]{6,}/g, '$1-***'],
  [/[0-9a-f]{40,}/gi, '<hash>'],
  // A hash that was cut short with the text it stood in.
  [/\b[0-9a-f]{16,}$/i, hideMixed],
  [new RegExp(String.raw`((?:token|secret)${IS})[\w.~+/-]{12,}`, 'gi'), '$1***'],
  [/\/\/[^/?#\s"']+@/g, '//***@'],
  [new RegExp(String.raw`(\\"(?:${KEY_NAMES})\\"\s*:\s*\\")[^"\\]*`, 'g'), '$1***'],
  [new RegExp(String.raw`"(${KEY_NAMES}|${KEY_HEADERS})"\s*:\s*"(?:[^"\\]|\\.)*"`, 'g'), '"$1":"***"'],
  [new RegExp(String.raw`(\bapi[_-]?key${IS})[^\s"',;}\\]+`, 'gi'), '$1***'],
  [/([?&][\w-]*key=)[^&\s"'\\]+/gi, '$1***'],
  [/\bAIza[\w-]{20,}/g, 'AIza***'],
  // A user folder may hold blanks when a separator ends it; otherwise it ends with the word.
  [/(\bUsers[\\/]+)[^\\/"<>|\r\n:*?]+(?=[\\/"<>|\r\n]|$)/gi, '$1<user>'],
  [/(\bUsers[\\/]+)[^\\/"<>|\s:*?]+/gi, '$1<user>'],
  [ACCOUNT_ID, '$1<game_uid>'],
];

/** Seen beside their label once, they are hidden wherever they turn up later. */
const accountIds = new Set<string>();

/** Anything shorter is a stand-in such as "none", and hiding it would garble ordinary words. */
const KEY_MIN_LENGTH = 12;
const keysInUse = new Set<string>();

/** A provider may say a key back in its refusal, in a shape that no rule knows. */
export function hideInLog(key: string): void {
  if (key.length >= KEY_MIN_LENGTH) keysInUse.add(key);
}

/** Takes keys, tokens, hashes, user folders and the game's account id out of a text. */
export function redact(value: unknown): string {
  let text = String(value);
  for (const key of keysInUse) text = text.split(key).join('***');
  // Learned first: an id that ends the text would be taken for a hash and never be known.
  for (const [, , id = ''] of text.matchAll(ACCOUNT_ID)) accountIds.add(id.toLowerCase());
  for (const [found, becomes] of RULES) {
    text = typeof becomes === 'string' ? text.replace(found, becomes) : text.replace(found, becomes);
  }
  for (const id of accountIds) text = text.replace(new RegExp(id, 'gi'), '<game_uid>');
  return text;
}
