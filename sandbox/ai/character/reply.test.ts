/*
 * Rehearses chats with the people of the sandbox and checks what they answer. Each chat test sets
 * a stage with `rehearse`, sends texts through the chat it gets and looks at the texts or fields
 * that come back. The tables at the top tie single answers to what they depend on, such as mood,
 * plans, memory, ties and age. The later tests mostly follow one chat over several turns, since
 * they are about what must hold between turns: steady feelings, other words at each new try and no
 * repeats in a long talk. One test leaves chats aside and checks how activities are worded.
 */
import { describe, expect, it } from 'vitest';
import { nearCopies } from '../../../src/chatkit/repeats/copies';
import { rehearse, type Stage } from '../../../tests/support/rehearsal';
import { DAY_MINUTES } from '../../world/calendar';
import { fullName } from '../../world/person';
import { activityOf } from '../../world/routine';
import { SAVE_NAMES, SAVES } from '../../world/saves';
import { everyone, newWorld } from '../../world/world';
import { ACTIVITIES } from './invitations';

/**
 * "no way!!" and "really?" say nothing by themselves, so their answers have to draw on this
 * earlier text.
 */
const GOSSIP = { said: ['MINA', 'felix just ordered TWO coffees and walked toward the clinic 👀'] };

/**
 * Both a direct question and a bare mention of a marathon have to bring this out.
 */
const SECRET = { live: 'Only you know, and do not give away lightly: She is training for a marathon.' };

/**
 * The Zoi has told this already, so "any news?" must be met with the admission that there is
 * nothing more.
 */
const NEWS_IN_MEMORY = { live: '- I said: "he was wearing the good cardigan, too" (Tuesday 13:05)' };

/**
 * Two plans at different hours, so that an answer shows which was meant: "at 8 on Wednesday" is
 * the dinner, "at 7" the karaoke.
 */
const PLANS = {
  live: 'Plan with Mina: Karaoke, today at 19:00, Corner Cafe.\nPlan with Mina: Dinner, on Wednesday at 20:00, The Pier.',
};

/**
 * A plain "hi" must be answered without a word about this call.
 */
const DECLINED = { live: '- I rang Mina, who declined the call' };

const CALLED_OFF = { live: 'Called off with Mina: Dinner, on Wednesday at 20:00, The Pier.' };

/**
 * The runs of "hi", "ok" and "why?" send the same text several times over, where a fixed answer
 * would show up as a repeat. The split leaves spaces and line breaks around the texts, hence the
 * `trim`.
 */
const FORTY_TURNS =
  `hi; how are you?; good, you?; what are you doing?; where are you?; how is work?; any news?; really?;
  haha; I bought a bike; it is red; do you like jazz?; tea or coffee?; want to get dinner tonight?; at 7?; great;
  how is Felix?; I had a bad day; my boss yelled at me; thanks; you are the best; I love you; hi; hi; hi; ok; ok; ok;
  why?; why?; why?; you are an idiot; sorry; tell me a joke; lol; how are you?; how are you?; 👍; 안녕; bye`
    .split(';')
    .map((text) => text.trim());

describe('a Zoi of the sandbox', () => {
  // Only the answer to the last text of a row is matched; the texts before it lead up to it.
  // Alternatives in a pattern allow for the different lines that may be drawn, and a pattern that
  // starts with `^(?!` names what the answer must not contain.
  it.each<[who: string, says: string[], answer: RegExp, stage?: Stage]>([
    ['Sora Lindqvist', ['no way!!'], /for Amara/, GOSSIP],
    ['Sora Lindqvist', ['Hey Sora, wyd?'], /painting the counter/i, { live: 'Doing: painting the counter' }],
    ['Sora Lindqvist', ['how are you?'], /low today|better days|my best|mostly down/i, { live: 'Mood: Sad' }],
    ['Sora Lindqvist', ['wanna get dinner tomorrow at 7?'], /dinner tomorrow at 7/i],
    ['Sora Lindqvist', ['what time was dinner again?'], /at 8 on Wednesday/, PLANS],
    ['Sora Lindqvist', ['can we make it 9'], /at 9/i, PLANS],
    ['Sora Lindqvist', ['when r we having dinner'], /at 8 on Wednesday/, PLANS],
    ['Jun Park', ['date night friday?'], /Friday/],
    ['Hana Park', ['coffee?', 'at 8?', 'where?'], /parents|homework/, { other: 'Victor Hale' }],
    ['Sora Lindqvist', ['sorry i cant make it', 'friday at 9?'], /friday at 9/i, CALLED_OFF],
    ['Sora Lindqvist', ['dinner?', 'how are you today?'], /^(?!.*today (?:works|it is|suits))/i, PLANS],
    ['Sora Lindqvist', ['sure, tea at 5?'], /at 5/i, { said: ['Are you around later?'] }],
    ['Felix Brandt', ['i want to die', 'ok'], /^(?!.*(?:plan|wait|set off))/],
    ['Sora Lindqvist', ['what r u doing tonight?'], /at 7|from 7/, PLANS],
    ['Sora Lindqvist', ['are you free wednesday?'], /at 8|from 8/, PLANS],
    ['Felix Brandt', ['heard u got coffee for amara', 'do u like her??'], /about me|wonderful/],
    ['Rosa Marino', ['do u have any cinnamon buns left'], /be quick|last one/i],
    ['Jun Park', ['im ok lol u?'], /upright|so far today/i],
    ['Sora Lindqvist', ['i think i like someone'], /who|name|know/i],
    ['Sora Lindqvist', ['r u at the pier yet?'], /at the pier/i],
    ['Sora Lindqvist', ['I bought a new bike'], /you bought a new bike/i],
    ['Sora Lindqvist', ['do you like decaf?'], /can't stand|don't bring up/i],
    ['Sora Lindqvist', ['haha you are terrible'], /keep texting|lost without|accurate/i],
    ['Sora Lindqvist', ['do you have a secret?'], /“She is training for a marathon”/, SECRET],
    ['Sora Lindqvist', ['ever thought of a marathon?'], /training for a marathon/, SECRET],
    ['Sora Lindqvist', ['do you have a secret?'], /open book|no secrets/i],
    ['Jun Park', ['can you feed my fish?'], /feed your fish/],
    ['Grace Yoon', ['I miss dad'], /\bhim\b/],
    ['Hana Park', ['is dad home?'], /doing his rounds|ask him|know him/],
    ['Jun Park', ['has hana done her homework?'], /in class|ask her|know her/],
    ['Jun Park', ['hi'], /^(?!.*(?:ring|pick up))/, DECLINED],
    ['Victor Hale', ['coffee?'], /don't think so|indefinitely|no\./i],
    ['Felix Brandt', ['my cat is sick', 'Priya says it is my own fault'], /no wonder|a lot|told me/i],
    ['Mina Park', ['who am I?'], /Robin/, { other: 'Robin' }],
    ['Sora Lindqvist', ['any news?'], /everything so far|Nothing more/, NEWS_IN_MEMORY],
    ['Jun Park', ['r u mad at me?'], /^(?:No|With you\? No|We're fine)/],
    ['Jun Park', ['are you mad at me?'], /tired|no sleep/, { live: 'Mood: Tired' }],
    ['Jun Park', ['your so annoying', 'are we ok?'], /A bit|I was|in an hour/],
    ['Victor Hale', ['are you mad at me?'], /Yes|give it away|know why|say no/],
    ['Jun Park', ['do u love me'], /Every day|More than|You know I do|Since the day/],
    ['Jun Park', ['what do u think about our son'], /Lio|he's wonderful/],
    ['Mina Park', ['what do u think about our son'], /Lio|he's wonderful/, { other: 'Robin' }],
    ['Wren Holt', ['what do u think about our son'], /a fan|soft spot/, { other: 'Elias Holt' }],
    ['Jun Park', ['tell me something funny'], /oysters|anti-gravity|no eyes|facial hair/],
    ['Jun Park', ['who are you texting?'], /^You|favourite person/],
    ['Rosa Marino', ['can you hear me?'], /clear|I'm here|working|word/],
    ['Rosa Marino', ['i think someone is following me'], /police|busy/],
    ['Rosa Marino', ['can i tell u a secret'], /vault|between you and me|lips/],
    ['Rosa Marino', ['gn'], /nap|sleep well|curtains|dreams/i],
    ['Leila Haddad', ['drinks thurs?', 'actually thurs doesnt work, fri?'], /^Friday/],
    ['Yuki Tanaka', ['come over tonight?', 'im too tired, lets cancel'], /shame|owe me/],
    ['Bruno Castell', ['i hurt my back', 'its pretty bad'], /no wonder|a lot|told me/i],
    ['Arthur Bell', ['did u hear grace got a drum kit'], /^That is so like|details|does grace/i],
    ['Arthur Bell', ['can i borrow ur ladder'], /go ahead|just this once/i],
    ['Elias Holt', ['what do you do for fun?'], /wooden boats|black coffee/i, { other: 'Ines Holt' }],
  ])('%s answers %j', (who, says, answer, stage) => {
    const chat = rehearse(who, stage);
    // One chat takes the texts in turn, so "actually thurs doesnt work, fri?" is heard as a change
    // to the drinks proposed just before.
    const replies = says.map((text) => chat.text(text).texts.join(' '));
    expect(replies.at(-1)).toMatch(answer);
  });

  it.each([
    ['Hana Park', 'Mina Park', /meant for somebody else|family|forget/],
    ['Milo Hale', 'Mina Park', /^No\.|stop/],
    ['Mina Park', 'Milo Hale', /^No\.|stop/],
    ['Felix Brandt', 'Mina Park', /but no|not like that|Friends/],
  ])('%s turns down romance with %s', (who, other, refusal) => {
    const { texts, bond, react, tone } = rehearse(who, { other }).text('kiss me');
    expect(texts.join(' ')).toMatch(refusal);
    // A refusal leaves nothing behind but its words: no change to the bond, no reaction and a
    // neutral tone.
    expect([bond, react, tone]).toEqual([undefined, undefined, 'neutral']);
  });

  // `undefined` marks words that must lead to no deed although all four are on offer. "Come to the
  // pier at 8" differs from the row above it by its hour alone, and Victor Hale, who will not come
  // along, does agree to fight.
  it.each([
    ['Grace Yoon', 'Come to the pier', 'go to the pier'],
    ['Grace Yoon', 'Come to the pier at 8', undefined],
    ['Victor Hale', 'Come to the pier', undefined],
    ['Noah Adeyemi', 'will you marry me?', 'get married', 'Sora Lindqvist'],
    ['Felix Brandt', 'will you marry me?', undefined],
    ['Amara Okafor', 'go out with me?', 'start dating', 'Felix Brandt'],
    ['Hana Park', 'fight me', undefined],
    ['Victor Hale', 'fight me', 'fight'],
  ])('%s, asked "%s", sets out to %s', (who, words, deed, other?: string) => {
    // A deed is on offer only if the prompt holds its name in double quotes. The sentence about
    // partners is needed as well, since without it the scene counts as closed to romance.
    const live = '"go to the pier", "get married", "start dating", "fight"\nNeither of you has a partner.';
    expect(rehearse(who, { other, live, schema: { act: true } }).text(words).do).toBe(deed);
    // With the offers gone, the same words must set nothing in motion.
    expect(rehearse(who, { other, schema: { act: true } }).text(words).do).toBeUndefined();
  });

  it('takes an insult to heart, and otherwise feels the same from turn to turn', () => {
    const chat = rehearse('Rosa Marino');
    // Three harmless texts must give one and the same `feel`, so the set has a single member. They
    // have to come before the insult, which changes `feel` in this same chat.
    expect(new Set(['hello', 'thanks', 'I bought a hat'].map((text) => chat.text(text).feel)).size).toBe(1);
    // The praise in the first sentence does not soften the reply, because `hear` answers an insult
    // alone.
    expect(chat.text('I love your buns. You are so stupid though')).toMatchObject({
      tone: 'hostile',
      bond: { Friendship: -2 },
      feel: expect.stringMatching(/hurt/i),
    });
  });

  it('quotes the text it answers when that is not the newest', () => {
    // Both texts go in one call, which makes "lol" the newest, so the 1 has to stand for the
    // question.
    expect(rehearse('Jun Park').text('where are you?', 'lol').reply_to).toBe(1);
  });

  it('packs a whole answer into the texts it is allowed, and sends only the fields on offer', () => {
    // Everything switched off here must be absent from the reply. `feel` is not switched off and
    // therefore stays among the expected keys.
    const schema = { maxTexts: 1, thought: false, bond: false, tone: false, react: false };
    const reply = rehearse('Sora Lindqvist', { ...GOSSIP, schema }).text('really?');
    expect(Object.keys(reply)).toEqual(['status', 'texts', 'feel']);
    // The pattern asks for the name and the later detail in the same text, so an answer that was
    // cut to fit one text would fail.
    expect(reply.texts).toEqual([expect.stringMatching(/Amara.*on his hand/)]);
  });

  it.each(['i had a bad day', 'how r u?', 'wanna get dinner tomorrow at 7?', 'do you like me?'])(
    'answers %j in other words at every Try again, though the phone had cut and misspelt the last',
    (text) => {
      // The longest sentence counts as the core of a reply; of two equally long ones the earlier
      // wins.
      const mainOf = (reply: string) =>
        reply.split(/(?<=[.!?]) /).reduce((one, next) => (next.length > one.length ? next : one));
      // Keeps only the core and swaps the third and fourth letters of its first word of four or
      // more, so that "about" becomes "abuot". `isEchoOf` compares words by their sorted letters
      // and so still recognises it.
      const cutAndMisspelt = (reply: string) => mainOf(reply).replace(/\b(\w\w)(\w)(\w)/, '$1$3$2');
      for (const who of ['Sora Lindqvist', 'Jun Park', 'Felix Brandt', 'Grace Yoon']) {
        const chat = rehearse(who);
        const replies = [chat.text(text), ...[1, 2, 3].map(() => chat.tryAgain(cutAndMisspelt))];
        const said = replies.map(({ texts }) => mainOf(texts.join(' ')));
        // The first answer and three further tries make four cores, which must all differ. The
        // joined list is the message shown when they do not.
        expect(new Set(said).size, said.join('\n')).toBe(said.length);
      }
    },
  );

  it.each(['Victor Hale', 'Hana Park', 'Rosa Marino'])('%s never runs out of help', (who) => {
    const chat = rehearse(who);
    const replies = [chat.text('i think someone is following me'), ...[1, 2, 3].map(() => chat.tryAgain())];
    // Each of the four replies is checked, since the search for other words must not cost the
    // person the help.
    for (const { texts } of replies) expect(texts.join(' ')).toMatch(/police|busy/);
  });

  it('can always get "back to" what it was doing', () => {
    // The first word has to end in "ing": "sharing a pizza" fits, while "at home" would not.
    const unfit = (doings: string[]) => doings.filter((doing) => !/^\w+ing\b/.test(doing));
    expect(unfit(ACTIVITIES.map(({ doing }) => doing))).toEqual([]);
    for (const save of SAVE_NAMES) {
      const world = newWorld(save);
      // A function, because the activities must be worked out again each time the clock has moved.
      const doings = () => everyone(world).map((zoi) => activityOf(world, zoi).doing);
      // Goes through a week hour by hour, which takes in nights, weekdays and the weekend. `end`
      // is fixed once at the start, as the loop moves `world.minute` itself.
      for (const end = world.minute + 7 * DAY_MINUTES; world.minute < end; world.minute += 60)
        expect(unfit(doings())).toEqual([]);
    }
  });

  // Takes the people at 2, 7, 12 and so on from each save, a sample of about a fifth.
  const townsfolk = Object.values(SAVES).flatMap(({ people }) => people.filter((_, at) => at % 5 === 2));
  it.each([...townsfolk.map(fullName), 'Victor Hale', 'Jun Park'])(
    '%s never repeats in forty turns',
    (who) => {
      // With one text a turn, Jun Park has to fit a whole answer into it, while the others may
      // spread theirs over three.
      const chat = rehearse(who, { schema: { maxTexts: who === 'Jun Park' ? 1 : 3 } });
      const said: string[] = [];
      for (const text of FORTY_TURNS) {
        const { texts } = chat.text(text);
        // Looks back over ten texts, not ten turns: at three texts a turn that is a little more
        // than three turns. The new texts join `said` only after this check, or they would be
        // compared with themselves.
        expect(nearCopies(texts, said.slice(-10), ['Mina Park'], { worn: true })).toEqual([]);
        // Braces and bars belong to the raw lines, as slots and as breaks between texts, so none
        // may reach the chat; nor may a turn come out empty.
        expect(texts.join()).not.toMatch(/[{}|]|undefined|^$/);
        said.push(...texts);
      }
    },
  );
});
