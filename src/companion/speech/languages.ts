import { capitalised } from '../../chatkit/words';
import { sharedCfg } from '../../core/settings';

/** By name, as the player chooses or types it. The first of a language is the one that its voices speak. */
const LOCALE: Record<string, string> = {
  English: 'en-US',
  Spanish: 'es-ES',
  French: 'fr-FR',
  German: 'de-DE',
  Italian: 'it-IT',
  Portuguese: 'pt-BR',
  'Brazilian Portuguese': 'pt-BR',
  'European Portuguese': 'pt-PT',
  Dutch: 'nl-NL',
  Polish: 'pl-PL',
  Turkish: 'tr-TR',
  Russian: 'ru-RU',
  Korean: 'ko-KR',
  Japanese: 'ja-JP',
  Chinese: 'zh-CN',
  'Simplified Chinese': 'zh-CN',
  'Traditional Chinese': 'zh-TW',
  Arabic: 'ar-SA',
  Czech: 'cs-CZ',
  Danish: 'da-DK',
  Finnish: 'fi-FI',
  Greek: 'el-GR',
  Hebrew: 'he-IL',
  Hindi: 'hi-IN',
  Hungarian: 'hu-HU',
  Indonesian: 'id-ID',
  Norwegian: 'nb-NO',
  Romanian: 'ro-RO',
  Swedish: 'sv-SE',
  Thai: 'th-TH',
  Ukrainian: 'uk-UA',
  Vietnamese: 'vi-VN',
  Bulgarian: 'bg-BG',
  Catalan: 'ca-ES',
  Croatian: 'hr-HR',
  Malay: 'ms-MY',
  Serbian: 'sr-RS',
  Slovak: 'sk-SK',
  Slovenian: 'sl-SI',
};

/** For listening and speaking: the language that the Ruza are told to reply in, else the voice's, else the phone's. */
export function callLocale(voiceLanguage = ''): string {
  const phone = navigator.language || 'en-US';
  const chosen = LOCALE[capitalised(sharedCfg().replyLang?.trim() ?? '')];
  if (!chosen) return Object.values(LOCALE).find((locale) => locale.startsWith(`${voiceLanguage}-`)) ?? phone;
  return chosen.slice(0, 2) === phone.slice(0, 2) ? phone : chosen;
}

/** As a transcription service takes it: in two letters or not at all, and with one Norwegian for the phones' two. */
export function callLanguage(): string {
  const [language = ''] = callLocale().split('-');
  if (/^n[bn]$/.test(language)) return 'no';
  return language.length === 2 ? language : '';
}
