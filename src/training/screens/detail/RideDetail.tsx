import { useMemo } from "react";
import { routeImagePosition, routeImageUrl } from "../../../ui/illustrations";
import { ScreenHero } from "../../../ui/ScreenHero";
import { hrSettings } from "../../analysis/hrSettings";
import { analyzeRide } from "../../analysis/rideAnalysis";
import { formatDateTime } from "../../analysis/rideTexts";
import type { RideRecord } from "../../records";
import { RideCourse } from "./RideCourse";
import { RideFigures } from "./RideFigures";
import { rideKindName } from "./rideKinds";
import { RideZones } from "./RideZones";
import "./detail.css";

/** The evaluation of one ride. `ftpW` stands in where the ride doesn't know its own. */
export function RideDetail({ ride, ftpW }: { ride: RideRecord; ftpW: number }) {
  const usedFtpW = ride.ftpW > 0 ? ride.ftpW : ftpW;
  const { maxHr } = hrSettings();
  const analysis = useMemo(() => analyzeRide(ride, usedFtpW, maxHr), [ride, usedFtpW, maxHr]);
  const kind = rideKindName(ride.kind);
  const routeId = ride.kind === "world" ? ride.routeId : undefined;
  return (
    <>
      <ScreenHero
        compact img={routeId && routeImageUrl(routeId)} position={routeId && routeImagePosition(routeId)}
        kicker={kind} title={ride.title || kind} sub={formatDateTime(ride.startedAt)}
      />
      <RideFigures analysis={analysis} ftpW={usedFtpW} />
      <RideCourse ride={ride} />
      <RideZones analysis={analysis} maxHr={maxHr} />
    </>
  );
}
