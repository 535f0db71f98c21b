/*
 * Runs the troubleshooting screen, which shows the facts of the installation, copies or clears the
 * log, and refreshes the contact pictures. What differs between hosts comes in through
 * `TroubleFacts`. Without its `game` part, the icon row and the pictures are hidden and the game's
 * sections are left out of the copied log. Log actions report in one status line, and the picture
 * refresh has its own.
 */
import { askConfirm } from '../../chrome/dialogs/confirm';
import { onTap } from '../../chrome/kit/buttons';
import { setStatus } from '../../chrome/kit/states';
import { defineScreen } from '../../chrome/screens';
import { fresh, orElse } from '../../core/async';
import { $, setHidden, setText } from '../../core/basics/dom';
import { BUILD_NO, VERSION } from '../../core/build';
import { copyText } from '../../core/command';
import { host } from '../../core/host-env';
import { log } from '../../core/log';
import { services } from '../../core/services';
import { backupWord } from './settings';

const LOG_COPY_MAX = 40_000;

/** What only one host knows. */
export interface TroubleFacts {
  /**
   * `name` labels the row, and `state` is asked anew at each drawing.
   */
  link: { name: string; state(): string };
  /** The provider in use. The phone has to ask the game, and gives null when that is away. */
  provider(): string | Promise<string | null>;
  /** Present with a game around the page. */
  game?: {
    iconText(): string;
    iconLine(): string;
    textingFirst(): string;
    /** How many were copied; null when the saves could not be read. */
    refreshPortraits(): Promise<number | null>;
  };
}

async function drawTrouble({ link, provider, game }: TroubleFacts): Promise<void> {
  setText($('tr-version'), (VERSION || '-') + (BUILD_NO ? ` · build ${BUILD_NO}` : ''));
  setText($('tr-link-key'), link.name);
  setText($('tr-link'), link.state());
  setText($('tr-backup'), backupWord());
  setText($('tr-icon'), game?.iconText() ?? '-');
  for (const id of ['tr-icon-row', 'tr-pics']) setHidden($(id), !game);
  // Comes last because the answer may take a while on the phone, and the lines above are filled in
  // by then. A null answer shows as a dash.
  setText($('tr-ai'), (await provider()) ?? '-');
}

/**
 * Without a backup service the history is "not available"; with one that gives no text it "could
 * not be read". Both give a line for the copied log, so whoever reads it can tell the two apart.
 */
async function keyHistory(): Promise<string> {
  const backup = services.HalcyraBackup;
  if (!backup) return 'Key history: not available';
  return (await orElse(() => backup.keyLogText?.(), '')) || 'Key history: could not be read';
}

function textingSection(view: () => string): string {
  // An error while the view is read costs this section alone, and the rest of the log can still be
  // copied.
  try {
    return `Texting first:\n${view()}`;
  } catch {
    return 'Texting first: could not be read';
  }
}

const sayOfLog = (words: string, look: 'good' | 'bad'): void => setStatus($('log-status'), words, look);

/**
 * A failed copy ends in the status line just as a good one does, so callers need not wait or
 * catch.
 */
function copy(text: string, copied: string, notCopied: string): void {
  copyText({ text }).then(
    () => sayOfLog(copied, 'good'),
    () => sayOfLog(notCopied, 'bad'),
  );
}

async function copyLog({ game }: TroubleFacts): Promise<void> {
  // Written before `log.text` is read, so that the copied text can include this entry.
  log.info('log', 'Player copied the log');
  const texting = game && textingSection(game.textingFirst);
  const history = await keyHistory();
  // Without a game, the icon line and the texting section are undefined. The filter removes them,
  // so no blank gaps are left between the sections.
  copy(
    [game?.iconLine(), log.text(LOG_COPY_MAX), texting, history].filter(Boolean).join('\n\n'),
    'Log copied. Paste it into a message to send it.',
    'Could not copy the log. Try again.',
  );
}

/**
 * The failure text spells out the folder, so the player can still read it off the screen when the
 * clipboard refuses.
 */
const copyLogFolder = () =>
  copy(
    log.modsFolder(),
    `Copied. Paste it into File Explorer's address bar, open the folder named ${host.wf?.MOD_ID || 'Halcyra'} (it may sit inside another folder there), then ui > phone > log.`,
    `Could not copy it. The folder is ${log.modsFolder()}`,
  );

const confirmClearLog = () =>
  askConfirm({
    title: 'Clear the log?',
    msg: 'This deletes everything in the troubleshooting log. Only do this if the mod author asked you to.',
    onYes() {
      log.clear();
      sayOfLog('Log cleared.', 'good');
    },
  });

/**
 * Counts the runs of `refreshPictures`, so that an older run can tell that a newer one has
 * started.
 */
let refreshes = 0;

async function refreshPictures({ game }: TroubleFacts): Promise<void> {
  if (!game) return;
  const line = $('pics-status');
  // A second tap abandons this run, which then has no result to report.
  refreshes++;
  // Taken after the count goes up, so that it stands for this run. If run 2 starts while run 1
  // still waits, run 1 finds the count at 2 and stops, and run 2 reports.
  const newest = fresh(() => [refreshes]);
  setStatus(line, 'Looking for portraits...', 'busy');
  const found = await game.refreshPortraits();
  // Stands between the wait and the log line, so an abandoned run leaves neither a log entry nor a
  // status.
  if (!newest()) return;
  log.info('portraits', 'player refreshed the contact pictures', { found: found ?? 0 });
  // Zero and null part ways here: 12 reports success with the number, null means the saves could
  // not be read, and 0 means that there was nothing in them to copy.
  if (found) setStatus(line, `Pictures refreshed (${found}).`, 'good');
  else if (found === null)
    setStatus(line, "Could not read the game's saves. Save the game once, then tap again.", 'bad');
  else
    setStatus(
      line,
      'The game has no portraits saved yet. It makes them when it saves, so save the game once and tap again.',
    );
}

export function installTrouble(facts: TroubleFacts): void {
  // The facts are gathered each time the screen is shown.
  defineScreen({ name: 'trouble', depth: 2, onShow: () => drawTrouble(facts) });
  onTap($('pics-refresh'), () => refreshPictures(facts));
  onTap($('log-copy'), () => copyLog(facts));
  onTap($('log-folder-copy'), copyLogFolder);
  onTap($('log-clear'), confirmClearLog);
}
