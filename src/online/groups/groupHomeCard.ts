import type { Unsubscribe } from "../../core/emitter";
import { translate, translateFormat } from "../../i18n/translate";
import { groupServerNow } from "./client/groupCalls";
import { groupStore, onGroupStore } from "./client/groupStore";
import picture from "./groupRides.svg";
import { nextRide } from "./reminders";
import { rideTitle, startsSoonText, whenLabel } from "./rideTexts";

/** Card on the home screen that leads to the group rides and names the next one. */
export function groupHomeCard(nowMs = groupServerNow()) {
  return { id: "groups" as const, title: translate("Gruppenfahrten"), sub: nextText(nowMs), img: picture };
}

/** Calls `listener` whenever the card's text may have changed: every second, because it counts minutes. */
export function onGroupHomeCard(listener: () => void): Unsubscribe {
  const timer = setInterval(listener, 1000);
  const stop = onGroupStore(listener);
  return () => {
    clearInterval(timer);
    stop();
  };
}

function nextText(nowMs: number): string {
  const ride = nextRide(groupStore().rides, nowMs);
  if (!ride) return translate("Mit Freunden verabreden");
  return (
    startsSoonText(rideTitle(ride.title), ride.start, nowMs) ??
    translateFormat("Nächste: {when}", { when: whenLabel(ride.start, nowMs) })
  );
}
