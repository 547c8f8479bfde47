import { onChangeElsewhere, scopedKey } from "../../../core/accountStorage";
import type { Unsubscribe } from "../../../core/emitter";
import { parseJsonObject } from "../../../core/json";
import { storageGet, storageSet } from "../../../core/storage";
import { randomHex } from "../client/groupStore";
import { parseEventId, testRidesEnabled } from "../protocol/events";

const storageKey = "tarnwell.events.reg.v1";
const keptMs = 4 * 3_600_000;
const isToken = (value: unknown): value is string => typeof value === "string" && /^[a-z0-9]{8,24}$/.test(value);

export const newRegistrationToken = (): string => randomHex(8);

/** Loads the events that the rider has registered for, each with the token that proves it. */
export function loadEventRegistrations(nowMs: number, testRides = testRidesEnabled): Map<string, string> {
  const stored = Object.entries(parseJsonObject(storageGet(scopedKey(storageKey))) ?? {});
  return new Map(
    stored.filter((entry): entry is [string, string] => {
      const event = parseEventId(entry[0], testRides);
      return event !== undefined && isToken(entry[1]) && nowMs <= event.startAt + keptMs;
    }),
  );
}

/**
 * Tells when another tab has changed the registrations. Otherwise the next press here would write this tab's old list
 * over them.
 */
export const onRegisteredElsewhere = (listener: () => void): Unsubscribe => onChangeElsewhere(storageKey, listener);

export const saveEventRegistrations = (registrations: ReadonlyMap<string, string>): void =>
  storageSet(scopedKey(storageKey), JSON.stringify(Object.fromEntries(registrations)));
