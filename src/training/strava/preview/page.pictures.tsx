// The Strava cards in every state, without a service: /app/src/training/strava/preview/?theme=light
import { useState, type ReactNode } from "react";
import { createRoot } from "react-dom/client";
import { TextStore } from "../../../core/storage";
import { trainerHub } from "../../../core/trainerHub";
import { currentLanguage } from "../../../i18n/translate";
import type { StravaJob, StravaState } from "../records";
import { Strava } from "../strava";
import { StravaRideBadge } from "../StravaRideBadge";
import { StravaRideCard } from "../StravaRideCard";
import { StravaSettingsCard } from "../StravaSettingsCard";
import { StravaContext } from "../useStrava";
import "../../../ui/styles/index.css";

const never = () => new Promise<never>(() => {});
const offline = async () => ({ ok: false, status: 0, error: "offline", data: null }) as const;

function stravaIn(state: Partial<StravaState>, clientId = "1"): Strava {
  const strava = new Strava({
    config: { clientId, address: "https://strava.test", serviceOrigin: "https://service.test", platform: "w" },
    texts: new TextStore(() => undefined),
    client: { stravaStatus: offline, stravaLink: offline, stravaAccess: offline, stravaUnlink: offline },
    http: never,
    loadRide: async () => null,
    ftpW: () => 200,
    clock: { now: () => 0, wait: never, later: () => () => {} },
  });
  strava.store.change({ server: "ok", ...state });
  return strava;
}

function In({ state, clientId, children }: { state: Partial<StravaState>; clientId?: string; children: ReactNode }) {
  const [strava] = useState(() => stravaIn(state, clientId));
  return <StravaContext value={strava}>{children}</StravaContext>;
}

const ada = { athlete: "Ada Berg", auto: true, expired: false };
const job = (fields: Partial<StravaJob>): StravaJob => ({ state: "queued", tries: 0, at: 0, ...fields });
const jobs = (...list: Partial<StravaJob>[]) => new Map(list.map((fields, i) => [String(i + 1), job(fields)]));

const links: Partial<StravaState>[] = [
  { server: "checking" },
  {},
  { connecting: true },
  { authError: "denied" },
  { authError: "scope" },
  { authError: "state" },
  { account: ada, notice: "connected" },
  { account: { ...ada, athlete: "", auto: false }, jobs: jobs({}) },
  { account: { ...ada, expired: true }, jobs: jobs({}, {}) },
  { server: "off" },
];
const rides: (Partial<StravaJob> | null)[] = [
  null,
  {},
  { state: "processing", uploadId: "5" },
  { state: "done", activityId: "5" },
  { state: "error", error: "server" },
  { state: "error", error: "Bad Request: Upload data empty" },
];

const theme = new URLSearchParams(location.search).get("theme") === "dark" ? "dark" : "light";
trainerHub.applySettings({ ...trainerHub.settings, theme });
document.documentElement.lang = currentLanguage();
document.documentElement.dataset.theme = theme;
createRoot(document.getElementById("root")!).render(
  <div className="app" style={{ paddingTop: "2rem" }}>
    <div className="cards" style={{ ["--card-width" as string]: "28rem" }}>
      {links.map((state, i) => (
        <In key={i} state={state}>
          <StravaSettingsCard />
        </In>
      ))}
    </div>
    <div className="cards" style={{ ["--card-width" as string]: "28rem" }}>
      {rides.map((ride, i) => (
        <In key={i} state={{ account: ada, jobs: ride ? jobs(ride) : new Map() }}>
          <div>
            <StravaRideCard rideId="1" />
            <StravaRideBadge rideId="1" />
          </div>
        </In>
      ))}
    </div>
  </div>,
);
