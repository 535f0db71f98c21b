import { plainName } from '../../core/basics/text';

/** By the languages that Ruza can reply in, and Arabic. Blanks inside them don't count. */
const NOTHING_WORDS = {
  English: 'no none nothing null false n/a na nobody nope undefined notapplicable noreason noblock',
  Spanish: 'ninguno ninguna nada nadie falso',
  French: 'non aucun aucune rien personne faux',
  German: 'nein kein keine keiner keins nichts niemand falsch',
  Italian: 'nessuno nessuna niente nulla',
  Portuguese: 'não nenhum nenhuma ninguém',
  Dutch: 'nee neen geen niets niks niemand onwaar',
  Polish: 'nie brak żaden żadna żadne nic nikt',
  Turkish: 'hayır yok hiç hiçbiri hiçbirşey kimse',
  Russian: 'нет нету не ничего никого никто',
  Korean: '아니 아니요 아니오 아뇨 없음 없어 없다 없어요 해당없음 없습니다',
  Japanese: 'いいえ いや ない なし 無し 無 特になし 該当なし ありません',
  Chinese: '不 否 无 沒有 没有 不是 没',
  Arabic: 'لا لاشيء لايوجد',
};
const NOTHING = new Set(Object.values(NOTHING_WORDS).flatMap((words) => words.split(' ').map(plainName)));
const FINAL_STOP = /[.!。！]$/;
const LONE_MARKS = /^[-–—.…/]*$/;

/** Whether a model filled a field only to say that it has nothing for it: no block, no mood, nobody to save. */
export function saysNothing(value: string): boolean {
  const plain = plainName(value.trim().replace(FINAL_STOP, ''));
  return LONE_MARKS.test(plain) || NOTHING.has(plain);
}
