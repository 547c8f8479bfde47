import { useEffect, useState } from "react";
import { formatElapsed } from "../../i18n/format";
import { translate, translateFormat } from "../../i18n/translate";
import type { EventRideInfo } from "../../online/groups/event/eventRide";
import { routeImageUrl } from "../../ui/illustrations";
import { Photo } from "../../ui/Photo";
import type { RouteEntry } from "../../world/records";
import { routeImagePosition } from "../../world/routes/routeList";
import { RouteProfile } from "./RouteProfile";

/**
 * Shows the route's picture, or its elevation profile if there is none, and the progress while the world is being
 * built.
 */
export function LoadingCard({ def, progress, event }: { def: RouteEntry; progress: number; event?: EventRideInfo }) {
  const picture = routeImageUrl(def.id);
  const percent = Math.round(progress * 100);
  return (
    <div className="w-overlay rx-loading night" role="status">
      {picture ? (
        <Photo src={picture} sizes="max(100vw, 229vh)" style={{ objectPosition: routeImagePosition(def.id) }} />
      ) : (
        <RouteProfile route={def} laps={1} width={400} height={80} />
      )}
      <div className="rx-loading-text">
        <h1>{def.name()}</h1>
        <p>{def.blurb()}</p>
        {event && <StartTime event={event} />}
        <div
          className="rx-progress"
          role="progressbar"
          aria-valuenow={percent}
          aria-label={translate("Welt wird aufgebaut ...")}
        >
          <i style={{ transform: `scaleX(${percent / 100})` }} />
        </div>
        <p className="rx-quiet">{translate("Welt wird aufgebaut ...")}</p>
      </div>
    </div>
  );
}

function StartTime({ event: { startAt, offsetMs = 0 } }: { event: EventRideInfo }) {
  const [nowMs, setNow] = useState(() => Date.now());
  useEffect(() => {
    const timer = setInterval(() => setNow(Date.now()), 250);
    return () => clearInterval(timer);
  }, []);
  const leftS = Math.ceil((startAt - offsetMs - nowMs) / 1000);
  return (
    <p className="rx-start">
      {leftS > 0 ? (
        <>
          {/* Or screen readers would read each second aloud, since the card around it is live. */}
          <strong role="timer" aria-live="off">
            {translateFormat("Start in {t}", { t: formatElapsed(leftS) })}
          </strong>
          <span>{translate("Alle starten gleichzeitig.")}</span>
        </>
      ) : (
        <strong>{translate("Die Fahrt läuft schon, du steigst gleich ein.")}</strong>
      )}
    </p>
  );
}
