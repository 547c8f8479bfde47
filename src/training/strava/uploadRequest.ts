import type { HttpRequest } from "../../core/http";
import { describeRide, exportFileName, exportTitle } from "../analysis/exportTexts";
import { hrSettings } from "../analysis/hrSettings";
import { analyzeRide } from "../analysis/rideAnalysis";
import { fitMimeType, writeFitActivity } from "../export/fitActivity";
import { ridePositions } from "../export/ridePositions";
import type { RideRecord } from "../records";

/** The ride's file with title and description, without the token. `ftpW` stands in where the ride doesn't know its own. */
export function buildUploadRequest(ride: RideRecord, api: string, ftpW: number): HttpRequest {
  const usedFtpW = ride.ftpW > 0 ? ride.ftpW : ftpW;
  return {
    url: `${api}/uploads`,
    method: "POST",
    timeoutMs: 60_000,
    multipart: {
      fields: {
        name: exportTitle(ride),
        description: describeRide(analyzeRide(ride, usedFtpW, hrSettings().maxHr), []),
        // Strava shows a ride with places on its map, and one on a trainer without.
        ...(ridePositions(ride) === null && { trainer: "1" }),
        data_type: "fit",
        external_id: `${ride.id}.fit`,
      },
      file: {
        key: "file",
        name: `${exportFileName(ride.startedAt)}.fit`,
        mime: fitMimeType,
        bytes: writeFitActivity(ride, { ftpW: usedFtpW }),
      },
    },
  };
}
