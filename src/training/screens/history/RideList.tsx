import { useState } from "react";
import { formatNumber } from "../../../i18n/format";
import { translate, translateFormat } from "../../../i18n/translate";
import { SegmentedControl } from "../../../ui/SegmentedControl";
import { formatKm } from "../../analysis/rideTexts";
import { RideKindIcon } from "../../detail/RideKindIcon";
import { rideKindName, rideKindOrder } from "../../detail/rideKinds";
import type { RideKind, RideMeta } from "../../records";
import { StravaRideBadge } from "../../strava/StravaRideBadge";
import { hoursText, monthYearText, rideCountText, rideWhenText } from "./historyTexts";
import { monthGroups } from "./monthGroups";

const listedAtFirst = 12;
const listedMore = 20;

interface Props {
  rides: readonly RideMeta[];
  isBusy: boolean;
  onOpen: (rideId: string) => void;
}

export function RideList({ rides, isBusy, onOpen }: Props) {
  const [chosen, setChosen] = useState<RideKind | "all">("all");
  const [listedCount, setListedCount] = useState(listedAtFirst);
  const kinds = rideKindOrder.filter((kind) => rides.some((ride) => ride.kind === kind));
  // Shows all kinds again when the last ride of the chosen kind has been deleted.
  const filter = chosen !== "all" && kinds.includes(chosen) ? chosen : "all";
  const filtered = filter === "all" ? rides : rides.filter(({ kind }) => kind === filter);
  return (
    <div className="card ride-list">
      <div className="row">
        <h3>{translateFormat("Fahrten ({n})", { n: rides.length })}</h3>
        {kinds.length > 1 && (
          <SegmentedControl
            label={translate("Art")}
            value={filter}
            options={[
              { value: "all", label: translate("Alle") },
              ...kinds.map((kind) => ({ value: kind, label: rideKindName(kind) })),
            ]}
            onChange={(next) => {
              setChosen(next);
              setListedCount(listedAtFirst);
            }}
          />
        )}
      </div>
      {monthGroups(filtered, listedCount).map(({ start, count, durationS, listed }) => (
        <section key={start}>
          <h4>
            {monthYearText(start)}
            <small>
              {rideCountText(count)} · {hoursText(durationS)}
            </small>
          </h4>
          <ul>
            {listed.map((ride) => (
              <li key={ride.id}>
                <RideRow ride={ride} isBusy={isBusy} onOpen={onOpen} />
              </li>
            ))}
          </ul>
        </section>
      ))}
      {filtered.length > listedCount && (
        <div className="more-rides">
          <button type="button" className="btn" onClick={() => setListedCount(listedCount + listedMore)}>
            {translate("Mehr zeigen")}
          </button>
          <span className="note">{translateFormat("{n} von {m}", { n: listedCount, m: filtered.length })}</span>
        </div>
      )}
    </div>
  );
}

function RideRow({
  ride: { id, kind, title, startedAt, durationS, distanceM, avgPowerW },
  isBusy,
  onOpen,
}: {
  ride: RideMeta;
  isBusy: boolean;
  onOpen: Props["onOpen"];
}) {
  const kindName = rideKindName(kind);
  return (
    <button type="button" className="ride-row" aria-disabled={isBusy} onClick={() => onOpen(id)}>
      <RideKindIcon kind={kind} />
      <span className="ride-name">
        <b>{title || kindName}</b>
        <small>
          {rideWhenText(startedAt)}
          {title && title !== kindName && ` · ${kindName}`}
        </small>
        <StravaRideBadge rideId={id} />
      </span>
      <span className="ride-number">
        <b>{hoursText(durationS)}</b>
        <small>{translate("Zeit")}</small>
      </span>
      <span className="ride-number">
        <b>{formatKm(distanceM)}</b>
        <small>km</small>
      </span>
      <span className="ride-number">
        <b>{formatNumber(avgPowerW)}</b>
        <small>{translate("Ø Watt")}</small>
      </span>
    </button>
  );
}
