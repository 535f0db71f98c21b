/*
 * Draws people as avatars, both for this page and for the app. A person's look fixes hair, skin
 * and clothing, the mood picks the expression, and the id seeds what is left open, so the same
 * person comes out the same each time. The page uses the drawing directly as an image address. For
 * the app, a cookie names the save first, then everybody in it is converted to PNG and sent as one
 * JSON album keyed by id.
 */
import * as avataaars from '@dicebear/avataaars';
import { createAvatar } from '@dicebear/core';
import { PORTRAITS_PATH, portraitCookie } from '../portrait-route';
import type { Look, Mood, Person } from '../world/person';
import { SAVES, type SaveName } from '../world/saves';
import { make } from './dom';

const PORTRAIT_PX = 128;

/**
 * Colours here and in the lists below have no leading #, which is the form the avatar library
 * accepts.
 */
const HAIR: Record<Look[1], string> = {
  black: '2f2433',
  brown: '6b4434',
  auburn: 'a8532f',
  blonde: 'dcb872',
  pink: 'f59ab8',
  grey: 'a9a4b4',
};
const SKIN: Record<Look[2], string> = {
  pale: 'ffdfc4',
  light: 'f5c9a4',
  tan: 'dda273',
  brown: 'b97a4c',
  dark: '86553a',
};
const BACKDROPS = ['ffd9e8', 'ffe6c6', 'd3f3e3', 'cfe2ff', 'e2d8fb', 'fff1bd'];
const CLOTHES = ['8b74e0', '5aa2e0', 'f08aa5', '57b894', 'f2b15c', '4a5578', 'ee7f6d'];

type Face = Pick<avataaars.Options, 'mouth' | 'eyes' | 'eyebrows'>;

/**
 * Names every part of the face, so a mood lists just what differs: Bored changes mouth and eyes
 * and keeps these eyebrows. A mood without an entry shows this face unchanged.
 */
const FRIENDLY: Face = { mouth: ['default'], eyes: ['default'], eyebrows: ['defaultNatural'] };
const FACES: Partial<Record<Mood, Face>> = {
  Happy: { mouth: ['smile'] },
  Excited: { mouth: ['smile'], eyes: ['happy'], eyebrows: ['raisedExcitedNatural'] },
  Relaxed: { mouth: ['twinkle'] },
  Flirty: { mouth: ['smile'], eyes: ['wink'] },
  Amused: { mouth: ['smile'], eyebrows: ['upDownNatural'] },
  Bored: { mouth: ['serious'], eyes: ['side'] },
  Tired: { mouth: ['twinkle'], eyebrows: ['sadConcernedNatural'] },
  Annoyed: { mouth: ['serious'], eyebrows: ['angryNatural'] },
};

/** The address of a drawing of somebody. */
export function portraitOf({ id, mood, look }: Person): string {
  const [top, hairColour, skin, clothing, extra] = look;
  const hair = [HAIR[hairColour]];
  // The mood is spread after the friendly face so that it wins. One-entry lists leave the seed no
  // choice, and a probability of 100 or 0 turns glasses and facial hair from chance into a fixed
  // trait. The backdrop goes round by id: 8 % 6 is 2, which gives d3f3e3.
  return createAvatar(avataaars, {
    ...FRIENDLY,
    ...FACES[mood],
    seed: `zoi-${id}`,
    size: PORTRAIT_PX,
    scale: 108,
    translateY: 2,
    backgroundColor: [BACKDROPS[id % BACKDROPS.length] ?? ''],
    top: [top],
    hairColor: hair,
    hatColor: CLOTHES,
    skinColor: [SKIN[skin]],
    clothing: [clothing],
    clothesColor: CLOTHES,
    clothingGraphic: ['pizza', 'diamond'],
    accessories: ['round', 'prescription02'],
    accessoriesColor: ['4a4560'],
    accessoriesProbability: extra === 'glasses' ? 100 : 0,
    facialHair: [extra === 'beard' ? 'beardLight' : 'moustacheFancy'],
    facialHairColor: hair,
    facialHairProbability: extra === 'beard' || extra === 'moustache' ? 100 : 0,
  }).toDataUri();
}

async function asPng(person: Person): Promise<[id: number, base64: string]> {
  const drawing = make('img', { src: portraitOf(person) });
  // The canvas can paint the drawing only once it is decoded. A picture that fails to decode
  // rejects here and, through Promise.all, stops the whole album.
  await drawing.decode();
  const canvas = make('canvas', { width: PORTRAIT_PX, height: PORTRAIT_PX });
  canvas.getContext('2d')?.drawImage(drawing, 0, 0, PORTRAIT_PX, PORTRAIT_PX);
  // Keeps what follows the comma of the data URL, which is the bare base64 text.
  return [person.id, canvas.toDataURL().replace(/^.*,/, '')];
}

/** Makes the app's picture folder show this save's people. */
export async function servePortraits(save: SaveName): Promise<void> {
  // biome-ignore lint/suspicious/noDocumentCookie: it must hold for the very next request, and the Cookie Store API is asynchronous
  document.cookie = `${portraitCookie(location.port)}=${save}; path=/; SameSite=Strict`;
  // The whole album is ready before anything is sent, so a failure leaves the cookie changed but
  // uploads nothing.
  const album = Object.fromEntries(await Promise.all(SAVES[save].people.map(asPng)));
  await fetch(PORTRAITS_PATH + save, { method: 'PUT', body: JSON.stringify(album) });
}
