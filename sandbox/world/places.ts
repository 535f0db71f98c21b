export interface Site {
  /** The game marks open-air sites by "_Out" and a number. */
  id: string;
  name: string;
}

/** The public places, the same in every save. Homes come with the households. */
export const PLACES = {
  school: { id: 'Linden_School01', name: 'Linden School' },
  library: { id: 'Linden_Library01', name: 'Town Library' },
  bakery: { id: 'Linden_Bakery01', name: "Rosa's Bakery" },
  cafe: { id: 'Linden_Cafe01', name: 'Corner Cafe' },
  studio: { id: 'Linden_Office01', name: 'Paperboat Studio' },
  clinic: { id: 'Linden_Clinic01', name: 'Bayside Clinic' },
  police: { id: 'Linden_Police01', name: 'Police Station' },
  park: { id: 'Linden_Park_Out01', name: 'Blossom Park' },
  pier: { id: 'Linden_Pier_Out01', name: 'The Pier' },
} as const satisfies Record<string, Site>;

export type PlaceKey = keyof typeof PLACES;
export const PLACE_KEYS = Object.keys(PLACES) as PlaceKey[];

export const homeSiteId = (household: number): string => `Linden_Home${household}`;
