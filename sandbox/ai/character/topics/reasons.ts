import type { Lines } from '../topic';

/** What a Zoi writes for a reason that the prompt gives. A named group of the pattern fills the slot of that name. */
export const FOR_A_REASON: [reason: RegExp, lines: Lines][] = [
  [
    /^You were promoted to (?<rank>[^.]+)/,
    {
      formal: ['Some news, {you}: they have made me {rank}. I wanted you to hear it from me.'],
      any: [
        'I got promoted!! You are texting a {rank}, {you}. Please act impressed.',
        'Guess who just made {rank}? You’re the first person I’m telling.',
      ],
    },
  ],
  [
    /was promoted to (?<rank>[^.]+)/,
    {
      any: [
        '{rank}!! So proud of you, {you}. When are we celebrating?',
        'A little bird says you made {rank}. Congratulations! How does it feel?',
      ],
    },
  ],
  [
    /^(?<who>\S+) .*has died/,
    {
      any: [
        'I’m so sorry about {who}. Is there anything at all I can do?',
        'I can’t believe {who} is gone. How are you holding up, {you}?',
      ],
    },
  ],
  [
    /has just unblocked/,
    {
      sour: ['Oh, I exist again. Lucky me.'],
      any: ['So I’m allowed to text again? What was that about, {you}?', 'You blocked me. Are we all right?'],
    },
  ],
  [
    /should know: (?<news>.+)/,
    { any: ['You didn’t get this from me, but: {news}', 'Have you heard? {news}'] },
  ],
  [
    /really good at (?<skill>.+) lately/,
    { any: ['Not to brag, but I have got rather good at {skill}. Want a demonstration?'] },
  ],
  [
    /got no answer/,
    { any: ['Tried ringing you earlier. Is everything all right?', 'You didn’t pick up. All okay?'] },
  ],
  [
    /how they are doing/,
    {
      youngKin: ['{you}, is your day going okay?', 'How’s your {weekday}, {you}? Mine is endless.'],
      kin: [
        'Have you eaten properly today, {you}? Be honest.',
        'You crossed my mind. Are you looking after yourself?',
      ],
      any: ['How is your {weekday} treating you, {you}?', 'You crossed my mind. Are you doing all right?'],
    },
  ],
  [
    /^You miss/,
    {
      any: [
        'This {daypart} would be a lot better with you in it.',
        'Nobody here gets my jokes. When do I get to see you?',
        'I miss your face, {you}. That’s the whole text.',
      ],
    },
  ],
  [
    /doing something with/,
    {
      any: [
        'Walk on the pier tomorrow evening? Say yes.',
        'Are you free this weekend, {you}? I vote for coffee and a very long catch-up.',
        'I need an afternoon of {like}. Are you in? Which day suits you?',
      ],
    },
  ],
  [
    /is up to and ask/,
    {
      any: ['What are you up to this {daypart}, {you}?', 'Distract me. What does your {weekday} look like?'],
    },
  ],
  [
    /^You want a date/,
    {
      any: [
        'Fancy dinner tomorrow at seven, you and me and no phones?',
        'Can I take you out this weekend? You pick the evening.',
      ],
    },
  ],
  [
    /^You love/,
    {
      any: [
        'No reason for this text. I love you, {you}.',
        'Still my favourite person. Thought you should know.',
      ],
    },
  ],
  [
    /needling/,
    {
      any: [
        'Still at it, {you}? I admire the optimism.',
        'Do let me know when you’re on time for something. I’d like to frame it.',
      ],
    },
  ],
  [
    /smugly/,
    {
      any: [
        'Marvellous day. Everything went my way. How was yours, {you}?',
        'People keep complimenting my work. Exhausting. You wouldn’t know.',
      ],
    },
  ],
];
