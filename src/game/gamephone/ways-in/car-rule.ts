import { isRecord } from '../../../core/basics/text';
import { bgCall, toast } from '../../../core/command';
import { log } from '../../../core/log';
import { session } from '../../../core/session';
import { view } from '../../../core/view';
import { unlessFailed } from '../answers';
import { car } from '../barred';
import { CAR_TOAST_S, closePanel } from '../view/panel';

const IN_CAR =
  /EnterVehicle|WithVehicle|WithSpawnedVehicle|DriveManually|Vehicle_(Driver|Passenger)|RideVehicle/i;
/** What a Zoi does around a car without riding in it. */
const NOT_CAR = /ExitVehicle|SpawnVehicle|ReturnToParking|CleanVehicle|RentVehicle|StealVehicle/i;

interface Verdict {
  inside: boolean;
  /** How it was told, for the log. */
  how: string;
}

let checking = false;

async function byReflection(zoi: string): Promise<Verdict | null> {
  const entity = await bgCall('entity.reflect', {
    entity_id: Number(zoi),
  });
  const field = unlessFailed(entity)?.vehicleContext?.ridingVehicleEntityId;
  const vehicle = isRecord(field) ? field.value : field;
  return typeof vehicle === 'number' ? { inside: vehicle > 0, how: `riding ${vehicle}` } : null;
}

async function byInteraction(): Promise<Verdict | null> {
  const current = unlessFailed(await bgCall('interaction.get_current'));
  const bag = String(current?.interaction_bag_id ?? '');
  return current && { inside: IN_CAR.test(bag) && !NOT_CAR.test(bag), how: `bag ${bag}` };
}

function take({ inside, how }: Verdict): void {
  car.inside = inside;
  const line = inside
    ? 'the Zoi is in a car: Nimbla closes and stays closed'
    : 'the Zoi is out of the car: Nimbla may open again';
  log.info('phone', line, { how });
  if (!inside || !view.panelOpen) return;
  closePanel();
  toast("Nimbla doesn't allow texting and driving ;)", CAR_TOAST_S);
}

/** Shuts the app while the played Zoi is in a vehicle. A text already on its way is still sent. */
export async function carCheck(): Promise<void> {
  const zoi = session.ownerId;
  if (checking || !zoi) return;
  if (zoi !== car.zoi) Object.assign(car, { zoi, inside: false });
  checking = true;
  const verdict = (await byReflection(zoi)) ?? (await byInteraction());
  checking = false;
  // A driver's late answer must not close the next Zoi's app.
  if (verdict && zoi === session.ownerId && verdict.inside !== car.inside) take(verdict);
}
