import { inSlices, pageTurn } from "../../core/inSlices";
import { sleep } from "../../core/sleep";
import { autoQualityTier } from "../../world/quality/detectQuality";
import { JunctionGuide } from "../../world/routes/junctionGuide";
import { landAhead } from "./landAhead";
import type { RideContext } from "./rideContext";
import { RideStage } from "./rideStage";

const warmerPatienceMs = 3000;
const joggersPatienceMs = 3000;

/** Builds the world and everybody in it. Returns nothing when the rider leaves meanwhile. */
export async function loadRide(
  session: RideContext,
  progress: (share: number) => void,
): Promise<RideStage | undefined> {
  const {
    host,
    opts: { def, laps, ghost, quality, event },
    parts: { ports, history },
  } = session;
  progress(0.02);
  // Lets the page draw the loading card first.
  await sleep(30);
  if (session.disposed) return undefined;
  const level = quality === "auto" ? autoQualityTier() : quality;
  const layout = await landAhead.take(def);
  if (session.disposed) return undefined;
  const view = session.own(ports.createView(host, layout, level, quality === "auto"));
  const [ghostRide, best] = await Promise.all([
    ghost ? history.loadGhostRide(def, laps) : null,
    history.bestRidesOfRoute(def, laps),
  ]);
  if (session.disposed) return undefined;
  await view.build((share) => progress(0.05 + 0.93 * share));
  if (session.disposed) return undefined;
  // Everybody rides an event on the same road, and sees no signs to others.
  if (event) view.hideSignposts();
  const guide = event ? null : new JunctionGuide(layout);
  const sound = session.own(await inSlices(ports.createSound(layout)));
  // Lets the page answer in between: creating the sound takes a while, and so does the stage.
  await pageTurn();
  if (session.disposed) return undefined;
  const stage = new RideStage(session, {
    layout,
    view,
    sound,
    guide,
    level,
    ghostRide,
    prevBestS: best[0]?.durationS ?? null,
  });
  await Promise.race([stage.traffic.ready, sleep(joggersPatienceMs)]);
  if (session.disposed) return undefined;
  await view.warmUp();
  if (session.disposed) return undefined;
  await Promise.race([view.startWarmer(), sleep(warmerPatienceMs)]);
  if (session.disposed) return undefined;
  progress(1);
  return stage;
}
