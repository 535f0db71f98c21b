import { askConfirm } from '../../../chrome/dialogs/confirm';
import { actionRow, rowButton, type Tap } from '../../../chrome/kit/buttons';
import { type Child, card, sectionTitle } from '../../../chrome/kit/page';
import { row } from '../../../chrome/kit/rows';
import { ownerFirst } from '../../../core/session';
import { VOICE_GROUPS, VOICES } from '../../speech/catalogue/kokoro';
import { langOf } from '../../speech/speaking/routes';
import { previewMoods, previewVoice } from '../preview';

interface VoiceRow {
  title: string;
  sub?: string;
  /** Left out on a row that is no choice. */
  checked?: boolean;
  onTap?: Tap;
  play?: Tap;
  /** A control that deletes it. It stands before the play button, which keeps its place on every row. */
  remove?: Child;
}

export const voiceRow = ({ play, remove, ...look }: VoiceRow): HTMLElement =>
  row({ ...look, className: 'voice-row', trail: [remove, play && rowButton('call-play', 'Play', play)] });

export const automaticCard = (checked: boolean, choose: Tap): HTMLElement =>
  card(
    voiceRow({
      title: 'Automatic',
      sub: `Picked for you from who ${ownerFirst()} is`,
      checked,
      onTap: choose,
      play: () => previewVoice(''),
    }),
  );

/** A titled card; nothing when it has no rows. */
export const group = (title: string, rows: HTMLElement[]): HTMLElement[] =>
  rows.length > 0 ? [sectionTitle(title), card(...rows)] : [];

/** Only English voices have them. */
export const moodsRow = (voice: string): Child =>
  langOf(voice) === 'en' && actionRow('Hear the moods', () => previewMoods(voice));

export const askToDelete = (msg: string, onYes: () => void): void =>
  askConfirm({ title: 'Delete this voice?', msg, yes: 'Delete', onYes });

function kokoroSub({ gender, grade }: (typeof VOICES)[number], byLanguage: boolean): string {
  const quality = grade ? `Quality ${grade}` : byLanguage ? 'Not graded' : 'Extra voice';
  return byLanguage ? `${gender === 'f' ? 'Woman' : 'Man'} · ${quality}` : quality;
}

/** Every Kokoro voice, in its group. */
export const voiceGroups = (chosen: readonly string[], choose: (id: string) => void): HTMLElement[] =>
  Object.entries(VOICE_GROUPS).flatMap(([prefix, title]) =>
    group(
      title,
      VOICES.filter(({ id }) => id.startsWith(prefix)).map((voice) =>
        voiceRow({
          title: voice.name,
          sub: kokoroSub(voice, prefix.length === 1),
          checked: chosen.includes(voice.id),
          onTap: () => choose(voice.id),
          play: () => previewVoice(voice.id),
        }),
      ),
    ),
  );
