import type { GroupResultRow } from "../../core/groupResults";
import { eventResultLines } from "../../online/groups/event/eventResults";
import { ResultList } from "../../online/groups/event/ResultList";
import { RodeAlong } from "../../online/groups/event/RodeAlong";
import type { WorldAward } from "../../training/progress/segmentSession";
import type { RideSession } from "../session/rideSession";

interface Props {
  session: RideSession;
  results: readonly GroupResultRow[];
  award: WorldAward | null;
  isEvent: boolean;
}

/** Results and names of the others, for a ride that has no common finish: ridden freely, or ended early. */
export function OtherRiders({ session: { ownIds, fellows, botResults }, results, award, isEvent }: Props) {
  return (
    <>
      {results.length > 0 && (
        <ResultList lines={eventResultLines(results, ownIds, 10, botResults).lines} award={award} fellows={fellows} />
      )}
      <RodeAlong fellows={fellows} results={results} ownIds={ownIds} isEvent={isEvent} />
    </>
  );
}
