import { turnReader } from '../src/companion/calls/live/reader';
import { type Bench, compare } from './figure';

const FIRST_SENTENCE = '[happy] Oh, I was *just* thinking about you, how funny is that? ';

export default {
  title: 'The streamed answer of a call, in Node',
  async measure() {
    const what = 'From the first sentence to its clip';
    const read = () => turnReader('en', true, () => {}).feed(FIRST_SENTENCE);
    return [await compare(what, read, 'cutting it into words', () => FIRST_SENTENCE.split(' '))];
  },
} satisfies Bench;
