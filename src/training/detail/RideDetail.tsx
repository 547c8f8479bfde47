import { useMemo, type ReactNode } from "react";
import { routeImageUrl } from "../../ui/illustrations";
import { ScreenHero } from "../../ui/ScreenHero";
import { routeImagePosition } from "../../world/routes/routeList";
import { hrSettings } from "../analysis/hrSettings";
import { newBests } from "../analysis/powerCurves";
import { analyzeRide } from "../analysis/rideAnalysis";
import { formatDateTime } from "../analysis/rideTexts";
import { routeOfRide } from "../progress/courseMarks";
import { RideMarksCard } from "../progress/RideMarksCard";
import type { RideRecord } from "../records";
import { StravaRideCard } from "../strava/StravaRideCard";
import { DeleteRide } from "./DeleteRide";
import { RideBests } from "./RideBests";
import { RideCourse } from "./RideCourse";
import { RideFigures } from "./RideFigures";
import { rideKindName } from "./rideKinds";
import { RideZones } from "./RideZones";
import { ShareCard } from "./ShareCard";
import { useOtherBests } from "./useOtherBests";
import "./detail.css";

interface Props {
  ride: RideRecord;
  /** FTP to use when none is stored with the ride. */
  ftpW: number;
  /** Whether the ride is stored: only then can it be uploaded to Strava. */
  isStored?: boolean;
  /** Content beside the ride's name, where there is room. */
  news?: ReactNode;
  /** Deletes the ride. Rejects when it is still there. */
  onDelete?: () => Promise<void>;
}

/** The evaluation of one ride. */
export function RideDetail({ ride, ftpW, isStored = true, news, onDelete }: Props) {
  const usedFtpW = ride.ftpW > 0 ? ride.ftpW : ftpW;
  const { maxHr } = hrSettings();
  const analysis = useMemo(() => analyzeRide(ride, usedFtpW, maxHr), [ride, usedFtpW, maxHr]);
  const others = useOtherBests(ride.id);
  const newDurations = useMemo(() => others && newBests(analysis.bests, others), [analysis, others]);
  const kind = rideKindName(ride.kind);
  const routeId = ride.kind === "world" ? ride.routeId && routeOfRide(ride.routeId) : undefined;
  return (
    <>
      <div className="ride-top">
        {news}
        <ScreenHero
          compact
          img={routeId && routeImageUrl(routeId)}
          position={routeId && routeImagePosition(routeId)}
          kicker={kind}
          title={ride.title || kind}
          sub={formatDateTime(ride.startedAt)}
        />
      </div>
      <RideFigures analysis={analysis} ftpW={usedFtpW} />
      <RideMarksCard rideId={ride.id} />
      <RideCourse ride={ride} />
      <RideBests bests={analysis.bests} others={others} newDurations={newDurations ?? []} />
      <RideZones analysis={analysis} maxHr={maxHr} />
      {isStored && <StravaRideCard rideId={ride.id} />}
      <ShareCard key={ride.id} ride={ride} analysis={analysis} ftpW={usedFtpW} newDurations={newDurations} />
      {onDelete && <DeleteRide startedAt={ride.startedAt} onDelete={onDelete} />}
    </>
  );
}
