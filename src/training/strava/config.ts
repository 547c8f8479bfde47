import { accountPlatform } from "../../account/session/programClient";
import { groupServiceOrigin } from "../../core/groupService";
import { stravaAddress } from "../../core/stravaAddress";

export interface StravaConfig {
  /** The program's client id at Strava; empty without one. */
  clientId: string;
  /** Address of Strava, without a slash at the end. */
  address: string;
  /** Address of the service that trades codes for tokens; empty without one. */
  serviceOrigin: string;
  /** Android app (a), desktop program (d) or browser (w): tells the service where to send the rider back to. */
  platform: "a" | "d" | "w";
}

const letters = { android: "a", windows: "d", web: "w" } as const;

export function programStravaConfig(): StravaConfig {
  const id: string | undefined = import.meta.env.TARNWELL_STRAVA_ID;
  const address: string | undefined = import.meta.env.TARNWELL_STRAVA_URL;
  return {
    clientId: /^\d{1,12}$/.exec(id?.trim() ?? "")?.[0] ?? "",
    address: address?.trim().replace(/\/+$/, "") || stravaAddress,
    serviceOrigin: groupServiceOrigin(),
    platform: letters[accountPlatform()],
  };
}
