import { asText, errorText } from '../../core/basics/text';
import { QB } from '../../core/build';
import { call, cli } from '../../core/command';
import { host } from '../../core/host-env';
import { log } from '../../core/log';
import { services } from '../../core/services';
import { SETTINGS_SECTION } from '../../core/settings';

/** The file system refuses these characters, and the game's refusal names the whole path. */
const PROBE_KEY = 'where<>';

const FOLDER_NOTES = {
  Portraits:
    "The game's portraits of each playthrough's Ruza, copied here by Nimbla. Safe to delete; they come back.",
  Custom_Portraits:
    "Your own contact photos, one folder per playthrough, named <Zoi id>.png. Nimbla shows these instead of the game's portraits.",
};

const found = {
  finder: undefined as { find(): Promise<string | null> } | undefined,
  dataRoot: null as string | null,
};

function tidyPath(path: string): string {
  const parts: string[] = [];
  for (const part of path.split('/')) {
    if (part === '..' && parts.length && parts[parts.length - 1] !== '..') parts.pop();
    else if (part !== '.') parts.push(part);
  }
  return parts.join('/');
}

type WhyNotOpened = { message?: string; error?: string; data?: { message?: string } } | null;

async function refusalOfProbe(mod_id: string | undefined, section: string): Promise<string> {
  try {
    const answer = (await cli('uimod.cfg_save', {
      mod_id,
      section,
      key: PROBE_KEY,
      value: '',
    })) as WhyNotOpened;
    return asText(answer?.message || answer?.error || answer?.data?.message || answer);
  } catch (error) {
    return errorText(error);
  }
}

/** The folder that holds `section`, out of the refused probe's words. */
function folderIn(words: string, section: string) {
  const [before, after] = words.split(`/${section}/${PROBE_KEY}.cfg`);
  const folder = after === undefined ? undefined : before?.match(/Failed to write (.*)$/)?.[1];
  return { folder: folder ?? null, answer: words.slice(0, 200) };
}

async function cfgFolder(): Promise<string | null> {
  const { folder, answer } = folderIn(
    await refusalOfProbe(host.wf?.MOD_ID, SETTINGS_SECTION),
    SETTINGS_SECTION,
  );
  if (!folder) log.info('portraits', 'could not read the data folder', answer);
  return folder;
}

/** The mod's own folder: the only one that the view may load pictures from. */
export async function findAppRoot(): Promise<string | null> {
  found.finder ??= services.HalcyraModFolder?.create({
    call,
    modId: host.wf?.MOD_ID ?? '',
    qb: QB,
    cfgFolder,
    log: (level, message, data) => log[level]('portraits', message, data),
  });
  return (await found.finder?.find()) ?? null;
}

/** The folder that updates of the mod never touch. */
export async function findDataRoot(): Promise<string | null> {
  if (found.dataRoot) return found.dataRoot;
  const mod_id = services.HalcyraBackup?.ID ?? 'Nimbla_Backups';
  const section = (name: string) => services.HalcyraBackup?.section?.(name) ?? name;
  // Writing the notes also makes both folders exist.
  for (const [name, value] of Object.entries(FOLDER_NOTES)) {
    await call('uimod.cfg_save', { mod_id, section: section(name), key: 'about', value });
  }
  // The backup module's section may lead elsewhere ("../Nimbla/Portraits"), and that way belongs to the folder.
  const { folder, answer } = folderIn(await refusalOfProbe(mod_id, section('Portraits')), 'Portraits');
  if (!folder) {
    log.warn('portraits', 'could not find the Nimbla folder in Documents', answer);
    return null;
  }
  found.dataRoot = tidyPath(folder);
  log.info('portraits', 'the Nimbla folder', found.dataRoot.replace(/^.*(?=Documents\/)/, ''));
  return found.dataRoot;
}
