const DATABASE = 'sandbox-vault';
const SHELF = 'keys';
const KEY_NAME = 'settings';
const CIPHER = 'AES-GCM';
const NONCE_BYTES = 12;

const answerOf = <T>(request: IDBRequest<T>): Promise<T> =>
  new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });

/** The key that this browser already keeps, or else `fresh`, which it keeps from now on. */
async function keptKey(fresh: CryptoKey): Promise<CryptoKey> {
  const opening = indexedDB.open(DATABASE);
  opening.onupgradeneeded = () => opening.result.createObjectStore(SHELF);
  const shelf = (await answerOf(opening)).transaction(SHELF, 'readwrite').objectStore(SHELF);
  const found = await answerOf<CryptoKey | undefined>(shelf.get(KEY_NAME));
  if (!found) await answerOf(shelf.put(fresh, KEY_NAME));
  return found ?? fresh;
}

/** Scripts can use it but never read it. Where the browser keeps nothing, it lasts as long as the tab. */
async function findKey(): Promise<CryptoKey> {
  const fresh = await crypto.subtle.generateKey({ name: CIPHER, length: 256 }, false, ['encrypt', 'decrypt']);
  return keptKey(fresh).catch(() => fresh);
}

let found: Promise<CryptoKey> | undefined;

function vaultKey(): Promise<CryptoKey> {
  found ??= findKey();
  return found;
}

export async function seal(text: string): Promise<string> {
  const iv = crypto.getRandomValues(new Uint8Array(NONCE_BYTES));
  const sealed = await crypto.subtle.encrypt(
    { name: CIPHER, iv },
    await vaultKey(),
    new TextEncoder().encode(text),
  );
  return btoa(String.fromCharCode(...iv, ...new Uint8Array(sealed)));
}

/** Rejects when the text was sealed under another key. */
export async function unseal(sealed: string): Promise<string> {
  const bytes = Uint8Array.from(atob(sealed), (char) => char.charCodeAt(0));
  const iv = bytes.slice(0, NONCE_BYTES);
  const plain = await crypto.subtle.decrypt({ name: CIPHER, iv }, await vaultKey(), bytes.slice(NONCE_BYTES));
  return new TextDecoder().decode(plain);
}
