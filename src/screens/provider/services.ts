import { host } from '../../ai/providers/providers';
import { GROUPS, OPENAI_COMPATIBLE, SERVICES, type Service } from '../../ai/providers/services';
import { openPicker } from '../../chrome/dialogs/picker';

const ENCRYPTED = SERVICES.filter(({ url }) => url?.startsWith('https:')).map(({ url }) => host(url));

/** Trimmed, without the slashes at its end, and encrypted where the table knows that the service can be. */
export function tidyUrl(typed: string): string {
  const url = typed.trim().replace(/\/+$/, '');
  return ENCRYPTED.includes(host(url).toLowerCase()) ? url.replace(/^http:/i, 'https:') : url;
}

/** The row of the provider table whose own address this is. */
export const serviceAt = (url: string): Service | undefined =>
  SERVICES.find((row) => row.url?.toLowerCase() === tidyUrl(url).toLowerCase());

/** What the address box holds after that pick: an address that the player typed is theirs to keep. */
export const urlAfterPick = (picked: Service, typed: string): string =>
  picked.url ?? (serviceAt(typed) ? '' : typed);

function serviceSub(service: Service): string | undefined {
  if (service === OPENAI_COMPATIBLE) return 'Any service that copies the OpenAI API';
  return service.local ? 'Runs on your own PC or network' : undefined;
}

export function pickService(now: Service, onPick: (service: Service) => void): void {
  const items = GROUPS.flatMap(([group, section]) =>
    SERVICES.filter((service) => service.group === group).map((service) => ({
      section,
      title: service.name,
      sub: serviceSub(service),
      checked: service.id === now.id,
      onPick: () => onPick(service),
    })),
  );
  openPicker({ title: 'Provider', rowClass: 'preset-row', items });
}
