import { translate, translateFormat } from "../../../i18n/translate";
import { routeEntryById } from "../../../world/routes/catalog";
import { rideJoinable, type GroupPace, type GroupRide } from "../protocol/rides";
import { dayLabel, rideTitle, timeLabel } from "../rideTexts";
import { countdownUnit, paceLabel, rideStatusText } from "./groupTexts";

export const routeName = (id: string): string => routeEntryById(id)?.name() ?? translate("Unbekannte Strecke");
export const organiserText = ({ mine, org }: GroupRide): string =>
  mine ? translate("von dir") : translateFormat("von {name}", { name: org });

export const PacePill = ({ pace }: { pace: GroupPace }) => (
  <span className={`pill${pace.m === "t" ? " ok" : ""}`}>{paceLabel(pace)}</span>
);
export const JoinedPill = () => (
  <span className="pill ok">
    <span className="dot" />
    {translate("Dabei")}
  </span>
);

export function RideCard({ ride, nowMs, onOpen }: { ride: GroupRide; nowMs: number; onOpen: () => void }) {
  const isLive = rideJoinable(ride.start, nowMs);
  const facts = [
    routeName(ride.route),
    ride.laps > 1 && translateFormat("{n} Runden", { n: ride.laps }),
    translateFormat("{n} dabei", { n: ride.riders.length }),
    organiserText(ride),
  ].filter(Boolean);
  return (
    <button type="button" className={`card gr-ride${isLive ? " gr-live" : ""}`} onClick={onOpen}>
      <span className="gr-when">
        <span>{dayLabel(ride.start, nowMs)}</span>
        <strong>{timeLabel(ride.start)}</strong>
      </span>
      <span className="gr-what">
        <span className="gr-title">
          {rideTitle(ride.title)} <PacePill pace={ride.pace} />
        </span>
        <span className="gr-facts">
          {facts.map((fact) => (
            <span key={String(fact)}>{fact}</span>
          ))}
        </span>
        <span className={`gr-status${isLive ? " gr-hot" : ""}`}>
          {rideStatusText(ride.start, nowMs)} {countdownUnit(ride.start, nowMs)} {ride.joined && <JoinedPill />}
        </span>
      </span>
    </button>
  );
}
