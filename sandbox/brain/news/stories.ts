import type { SaveName } from '../../world/saves';

/** Who it is about, who was there, who has only heard, and who has heard and doubts it. */
type Cast = { about: number[]; saw: number[]; heard?: number[]; doubt?: number[] };

/** What the town is talking about when a save begins. */
export const STORIES: Record<SaveName, [daysAgo: number, what: string, cast: Cast][]> = {
  park: [
    [
      0,
      'Felix bought two coffees and walked toward the clinic.',
      { about: [10], saw: [103, 10], heard: [101, 111], doubt: [9] },
    ],
    [1, "Mina's sketchbook turned up in the fridge.", { about: [101], saw: [102, 104], heard: [105, 123] }],
    [
      1,
      'The tulips that Walter planted have come up.',
      { about: [107], saw: [106], heard: [101, 108, 109, 126] },
    ],
    [
      2,
      'Mina drew Victor as a goose at the spring fair.',
      { about: [101, 120], saw: [101, 120, 121], heard: [103, 112, 115, 117, 119, 122] },
    ],
    [
      3,
      'Sora and Noah were seen holding hands on the pier.',
      { about: [103, 118], saw: [103, 118, 116], heard: [9, 110, 124, 128], doubt: [106] },
    ],
    [
      4,
      'Hana is writing songs for a band with Milo.',
      { about: [105, 122], saw: [105, 122], heard: [102, 113, 114] },
    ],
    [
      5,
      'Gia keeps finding reasons to walk past Kai.',
      { about: [111, 127], saw: [109], heard: [103], doubt: [127] },
    ],
  ],
  holt: [
    [
      1,
      'Marguerite wants her shelves a week early.',
      { about: [106], saw: [101, 106], heard: [102, 103, 107] },
    ],
    [
      3,
      'Petra and Ines had words over the garden fence.',
      { about: [10, 102], saw: [10, 102, 105], heard: [9, 104], doubt: [101] },
    ],
  ],
};
