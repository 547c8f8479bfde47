import type { HttpRequest } from "../../core/http";
import { describeRide, exportFileName, exportTitle } from "../analysis/exportTexts";
import { hrSettings } from "../analysis/hrSettings";
import { analyzeRide } from "../analysis/rideAnalysis";
import { fitMimeType, writeFitActivity } from "../export/fitActivity";
import { ridePositions } from "../export/ridePositions";
import type { RideRecord } from "../records";

/**
 * Builds the request that uploads a ride's file with title and description. The token is still missing. `ftpW` is used
 * for rides that have none stored.
 */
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
        // Strava shows a ride with positions on its map. One without is marked as ridden on a trainer.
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
