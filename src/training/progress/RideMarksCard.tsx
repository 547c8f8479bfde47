import { translate } from "../../i18n/translate";
import { JerseyIcons } from "./JerseyIcon";
import { plusPoints } from "./pointsTexts";
import { SegmentRow } from "./SegmentRow";
import { useProgress } from "./useProgress";

/** What a stored ride was awarded. Renders nothing for a ride that wasn't, or not yet. */
export function RideMarksCard({ rideId }: { rideId: string }) {
  const entry = useProgress().ride(rideId);
  if (!entry) return null;
  const { pts, segs = [], jerseys = [] } = entry;
  return (
    <div className="card">
      <div className="row">
        <h3>{translate("Wertungen und Punkte")}</h3>
        <b className="points">{plusPoints(pts)}</b>
      </div>
      {segs.length > 0 ? (
        <ul className="segment-rows">
          {segs.map((result, i) => (
            <SegmentRow key={i} result={result} />
          ))}
        </ul>
      ) : (
        <p className="note">{translate("Keine Wertung in dieser Fahrt.")}</p>
      )}
      {jerseys.length > 0 && (
        <p className="finish-jerseys">
          <JerseyIcons kinds={jerseys} />
          {translate("Mit Trikot ins Ziel")}
        </p>
      )}
    </div>
  );
}
