import { formatElapsed, formatNumber } from "../../../i18n/format";
import { translate, translateFormat } from "../../../i18n/translate";
import type { EventRideInfo } from "./eventRide";
import { RiderNames } from "./RiderNames";
import "./event.css";

export interface EventHud {
  /** Seconds until the start, null once the ride has begun. */
  waitS: number | null;
  /** Names of the others at the line. In a ride without the service, they are the computer riders. */
  riders: readonly string[];
  /** Names of the computer riders at the line. */
  companions: readonly string[];
  online: boolean;
}

/** Card over the world while everybody waits at the start line. */
export function EventWaitCard({
  event,
  hud: { waitS, riders, companions, online },
}: {
  event: EventRideInfo;
  hud: EventHud;
}) {
  const { wkg, together, title } = event;
  const pace = wkg
    ? translateFormat("Gruppe {a} bis {b} W/kg", { a: formatNumber(wkg[0], 1), b: formatNumber(wkg[1], 1) })
    : translate(together ? "Zusammen bleiben" : "Rennen");
  return (
    <section className="ev-wait night" aria-label={title}>
      <h1>{title}</h1>
      <p className="ev-pace">{pace}</p>
      <p className="ev-left" role="timer">
        {formatElapsed(Math.ceil(waitS ?? 0))}
      </p>
      <p>{translate("Alle starten gleichzeitig.")}</p>
      {online ? (
        <>
          <p role="status">
            {riders.length === 0
              ? translate("Noch niemand sonst da")
              : translateFormat("{n} weitere da", { n: riders.length })}
          </p>
          {riders.length > 0 && <RiderNames names={riders} />}
          {companions.length > 0 && (
            <p className="ev-companions">
              {translateFormat("Begleiter vom Computer: {names}", { names: companions.join(", ") })}
            </p>
          )}
        </>
      ) : (
        <p role="status">
          {translate(
            companions.length > 0
              ? "Ohne Verbindung: du fährst mit Begleitern."
              : "Ohne Verbindung fährst du wie gewohnt allein oder mit Begleitern.",
          )}
        </p>
      )}
    </section>
  );
}
