import { translate, translateFormat } from "../../i18n/translate";
import { groupStore } from "./client/groupStore";
import picture from "./groupRides.svg";
import { nextRide } from "./reminders";
import { rideTitle, whenLabel } from "./rideTexts";

const soonMin = 15;

/** The home screen's way to the group rides, with what comes next there. */
export function groupHomeCard(nowMs = Date.now()) {
  return { id: "groups" as const, title: translate("Gruppenfahrten"), sub: nextText(nowMs), img: picture };
}

function nextText(nowMs: number): string {
  const ride = nextRide(groupStore().rides, nowMs);
  if (!ride) return translate("Mit Freunden verabreden");
  const title = rideTitle(ride.title);
  const minutes = Math.ceil((ride.start - nowMs) / 60_000);
  if (minutes <= 0) return translateFormat("{title} läuft, jetzt einsteigen", { title });
  if (minutes <= soonMin) return translateFormat("{title} startet in {n} min", { title, n: minutes });
  return translateFormat("Nächste: {when}", { when: whenLabel(ride.start, nowMs) });
}
