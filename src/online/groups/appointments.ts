import { translate, translateFormat } from "../../i18n/translate";
import { groupServiceUsable, listRides } from "./client/groupCalls";
import { groupStore, type GroupStore } from "./client/groupStore";
import type { EventRideInfo } from "./event/eventRide";
import { loadEventRegistrations } from "./event/registrations";
import { parseEventId } from "./protocol/events";
import { groupRoomId, groupSchedule, type GroupRide } from "./protocol/rides";
import { rideTitle, startsSoonText, whenLabel } from "./rideTexts";
import { eventTitle } from "./eventTexts";

/** A ride with others that the rider may want to know of. */
export interface Appointment {
  startMs: number;
  title: string;
  /** Why it is theirs. */
  why: string;
  /** Of a planned ride; events have a screen of their own. */
  code?: string;
}

const aheadMs = 24 * 3_600_000;
const asksEveryMs = 60_000;

/** Rides that the rider has come back from. */
const ridden = new Set<string>();

/** Nobody is called to a ride again that they have just ended. Whoever leaves before the start still is. */
export function noteRidden({ id, startAt, offsetMs = 0 }: Pick<EventRideInfo, "id" | "startAt" | "offsetMs">, nowMs = Date.now()): void {
  if (nowMs + offsetMs >= startAt) ridden.add(id);
}

/** The next one within a day: joined, registered for, or planned by a friend. */
export function nextAppointment(nowMs: number, { rides }: Pick<GroupStore, "rides">, events: Iterable<string>, friendsRides: readonly GroupRide[]): Appointment | undefined {
  const known = new Set(rides.map(({ code }) => code));
  const all: Appointment[] = [
    ...rides.map(({ code, start, title }) => ({ startMs: start, title: rideTitle(title), why: translate("Dabei"), code })),
    ...[...events].flatMap((id) => ridden.has(id) ? [] : parseEventId(id) ?? []).map(({ startAt, tplId }) => ({ startMs: startAt, title: eventTitle(tplId), why: translate("Angemeldet") })),
    ...friendsRides.filter(({ code, joined }) => !joined && !known.has(code))
      .map(({ code, start, title, org }) => ({ startMs: start, title: rideTitle(title), why: translateFormat("von {name}", { name: org }), code })),
  ];
  return all.filter(({ startMs, code }) => startMs + groupSchedule.lateMs >= nowMs && startMs - nowMs <= aheadMs && (code === undefined || !ridden.has(groupRoomId(code)))).toSorted((a, b) => a.startMs - b.startMs)[0];
}

export const appointmentText = ({ title, startMs }: Appointment, nowMs: number): string => startsSoonText(title, startMs, nowMs) ?? `${title}: ${whenLabel(startMs, nowMs)}`;

let friendsRides: readonly GroupRide[] = [];
let askedMs = -Infinity;

/** What friends have planned, from the service. Without an answer, what is known stays. */
export async function askForFriendsRides(nowMs = Date.now()): Promise<void> {
  const { key, friends } = groupStore();
  if (friends.length === 0 || !groupServiceUsable() || Math.abs(nowMs - askedMs) < asksEveryMs) return;
  askedMs = nowMs;
  const list = await listRides(key, friends.map(({ code }) => code));
  if (list.ok) friendsRides = list.value;
}

export const appointmentNow = (nowMs = Date.now()): Appointment | undefined => nextAppointment(nowMs, groupStore(), loadEventRegistrations(nowMs).keys(), friendsRides);
