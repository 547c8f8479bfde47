import { scopedKey } from "../../core/accountStorage";
import { parseJson } from "../../core/json";
import { pageStore } from "../../core/storage";
import type { RideMeta } from "../records";
import type { ProgressRecord } from "./progressRecord";

const storageKey = "tarnwell.rides.deleted.v1";

function deletedIds(): readonly unknown[] {
  const stored = parseJson(pageStore.get(scopedKey(storageKey)));
  return Array.isArray(stored) ? stored : [];
}

/** Its points stay, so that it would seem to lie on another device. */
export const rememberDeleted = (rideId: string): void => pageStore.set(scopedKey(storageKey), JSON.stringify([...deletedIds(), rideId]));

/** Points come along to each device, rides don't: how many there are that this one doesn't have. */
export function ridesElsewhere({ ledger }: Pick<ProgressRecord, "ledger">, here: readonly Pick<RideMeta, "id">[]): number {
  const known = new Set<unknown>([...here.map(({ id }) => id), ...deletedIds()]);
  return Object.keys(ledger).filter((id) => !known.has(id)).length;
}
