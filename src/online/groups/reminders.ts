import { readLastOnline } from "../../account/client/lastOnline";
import { currentAccountId } from "../../core/accountStorage";
import { isNative } from "../../core/platform";
import { pageStore } from "../../core/storage";
import { translate, translateFormat } from "../../i18n/translate";
import { fetchRide, groupServerNow, knowsServerTime, listRides } from "./client/groupCalls";
import { forgetRide, groupStore, mostReminded, updateGroupStore, type RememberedRide } from "./client/groupStore";
import { groupSchedule } from "./protocol/rides";
import { rideTitle } from "./rideTexts";

const minuteMs = 60_000;
const aheadMs = 10 * minuteMs;
const { lateMs } = groupSchedule;
const firstMs = 5000;
const everyMs = 30_000;
/** A ride that seems to be past by less than this may still be coming up: the device's clock may be ahead. */
const wrongClockMs = 7 * 24 * 60 * minuteMs;

export const notificationsSupported = (): boolean => "Notification" in globalThis && !isNative();

export async function requestNotifyPermission(): Promise<boolean> {
  if (!notificationsSupported() || Notification.permission === "denied") return false;
  if (Notification.permission === "granted") return true;
  return Notification.requestPermission().then(
    (answer) => answer === "granted",
    () => false,
  );
}

/** The key includes the start, because a ride moved to another time is worth another reminder. */
export const reminderKey = ({ code, start }: RememberedRide): string => `${code}@${start}`;

export const dueReminders = (
  rides: readonly RememberedRide[],
  nowMs: number,
  reminded: readonly string[],
  leadMs = aheadMs,
): RememberedRide[] =>
  rides.filter(
    (ride) => !reminded.includes(reminderKey(ride)) && nowMs >= ride.start - leadMs && nowMs < ride.start + lateMs,
  );

export const nextRide = (rides: readonly RememberedRide[], nowMs: number): RememberedRide | undefined =>
  rides
    .filter(({ start }) => start + lateMs >= nowMs)
    .reduce<RememberedRide | undefined>((next, ride) => (next && next.start <= ride.start ? next : ride), undefined);

/** Tells of rides that are about to start, each once. */
export async function checkRideReminders(): Promise<void> {
  // On the sign-in screen nobody is there to be reminded, though the account's data stay after a sign-out.
  if (currentAccountId() === null || !readLastOnline(pageStore)) return;
  const { key } = groupStore();
  // Any answer brings the service's time, by which rides start. Whoever has no ride ahead doesn't ask: it would count
  // as use of a profile that nobody uses any more.
  if (!knowsServerTime() && groupStore().rides.some(({ start }) => start > Date.now() - wrongClockMs))
    await listRides(key, []);
  const { rides, reminded } = groupStore();
  const due = dueReminders(rides, groupServerNow(), reminded);
  if (due.length === 0) return;
  updateGroupStore({ reminded: [...reminded, ...due.map(reminderKey)].slice(-mostReminded) });
  for (const ride of due) {
    const reply = await fetchRide(ride.code, key);
    if (!reply.ok && reply.error === "gone") {
      forgetRide(ride.code);
    } else if (groupStore().notify && notificationsSupported() && Notification.permission === "granted") {
      notify(ride);
    }
  }
}

function notify(ride: RememberedRide): void {
  const minutes = Math.max(0, Math.round((ride.start - groupServerNow()) / minuteMs));
  const body =
    minutes > 0
      ? translateFormat("Startet in {n} min. Tarnwell öffnen und losfahren.", { n: minutes })
      : translate("Startet jetzt. Tarnwell öffnen und losfahren.");
  try {
    new Notification(rideTitle(ride.title), { body, tag: reminderKey(ride) });
  } catch {
    // Some systems have the `Notification` class and refuse its use.
  }
}

let isStarted = false;

/** Checks for due reminders as long as the page is open, also while riding. */
export function startRideReminders(): void {
  if (isStarted || typeof window === "undefined") return;
  isStarted = true;
  const check = () => void checkRideReminders();
  setTimeout(check, firstMs);
  setInterval(check, everyMs);
}
