// The ride's screens before a painted landscape, without an account:
// /app/src/ride/preview/?route=raureif&land=snow&seconds=400
import { StrictMode, useEffect } from "react";
import { createRoot } from "react-dom/client";
import { DrawnView, type drawnLands } from "../../../tests/tools/drawnView";
import { FakeController } from "../../../tests/tools/fakeDrivers";
import { FastRide } from "../../../tests/tools/fastRide";
import type { RideMoment } from "../../core/feedback/rideMoment";
import type { DeviceState } from "../../core/records";
import { loadSettings } from "../../core/settings";
import { trainerHub } from "../../core/trainerHub";
import { currentLanguage } from "../../i18n/translate";
import { ProgressToast } from "../../training/progress/ProgressToast";
import type { EventRideInfo } from "../../online/groups/event/eventRide";
import { ServerClock } from "../../online/groups/live/serverClock";
import type { GroupRow } from "../../online/groups/protocol/messages";
import { installNavigation } from "../../ui/navigation/navigation";
import { NavHintBar } from "../../ui/popups/NavHintBar";
import { WorldRideScreen } from "../screens/WorldRideScreen";
import { loadWorldSelection } from "../session/worldSelection";
import { RideView } from "../view/RideView";
import { worldParts } from "../view/worldParts";
import { sampleMoments } from "./sampleMoments";
import "../../ui/styles/index.css";

const wanted = new URLSearchParams(location.search);
const count = (name: string) => (wanted.has(name) ? Number(wanted.get(name)) : undefined);
const land = wanted.get("land") as keyof typeof drawnLands | null;
const ride = new FastRide({
  land: land ?? "summer",
  pulse: !wanted.has("calm"),
  ghostMs: count("ghost"),
  powerW: count("power"),
  stores: !wanted.has("full"),
});

if (wanted.has("loading")) {
  ride.parts.ports.createView = (host) =>
    Object.assign(new DrawnView(host), {
      build: (progress: (share: number) => void) =>
        new Promise<void>(() => {
          progress(0.4);
        }),
    });
}

/** The real world. It is drawn only once the ride has got where it should be. */
let isDrawn = false;
if (wanted.has("world")) {
  ride.parts.ports.createView = (...site) => {
    const view = Object.assign(worldParts.ports.createView(...site), { frames: 0 });
    const draw = view.frame.bind(view);
    view.frame = (state) => {
      view.frames++;
      if (isDrawn) draw(state);
    };
    return (ride.view = view as unknown as DrawnView);
  };
  ride.parts.ports.createEffects = worldParts.ports.createEffects;
}

if (wanted.has("awards")) ride.parts.ports.createSegments = worldParts.ports.createSegments;

if (wanted.has("pad")) {
  const controller = Object.assign(new FakeController(), { name: "Controller rechts" });
  trainerHub.addController(controller);
  controller.become(wanted.get("pad") as DeviceState);
}

/** A ride with others. It starts `event` seconds after this page was opened, by the ride's own clock. */
const event: EventRideInfo | undefined = wanted.has("event")
  ? {
      id: "gr-preview",
      title: "Feierabendrunde",
      kind: "group",
      startAt: ride.parts.page.wallMs() + 1000 * count("event")!,
      wkg: [1.8, 2.3],
      together: false,
      token: "preview",
    }
  : undefined;
/**
 * Metres that each friend is ahead of the rider. With `event`, friends without a number have joined, too, but don't
 * move.
 */
const friendsAheadM = wanted.get("friends")?.split(",").map(Number) ?? [];
if (event || friendsAheadM.length > 0) {
  const friends = ["Mira", "Jonas K.", "Ødegård", "Anna-Lena", "Tom"].slice(
    0,
    event ? undefined : friendsAheadM.length,
  );
  ride.parts.ports.joinRoom = (_, name, handlers) => {
    friends.forEach((friend, i) => handlers.onJoin?.(`f${i}`, friend, "road"));
    const send = (row: GroupRow) =>
      handlers.onRows?.(
        friendsAheadM.map((aheadM, i) => ({
          ...row,
          id: `f${i}`,
          d: Math.max(0, row.d + aheadM),
          l: row.l - 1,
          p: 190 + 20 * i,
        })),
        friendsAheadM.map(() => 0),
      );
    return {
      state: "online",
      social: true,
      ownIds: new Set(["own"]),
      clock: new ServerClock(ride.parts.page.wallMs),
      send,
      greet: () => true,
      say: () => true,
      close() {},
      finish: (timeS) =>
        handlers.onResults?.([
          ["f0", "Mira", timeS - 42.7, 0],
          ["own", name, timeS, 0],
          ["f2", "Ødegård", timeS + 3.4, 0],
          ["f4", "Tom", timeS - 300, 1],
        ]),
    };
  };
}

let lastMoment = 0;
let tell: (moment: RideMoment) => void = () => {};
const { createEffects } = ride.parts.ports;
ride.parts.ports.createEffects = (parts) => {
  tell = parts.onMoment;
  return createEffects(parts);
};
const celebrate = (...names: (keyof typeof sampleMoments)[]) => {
  for (const name of names) tell({ id: ++lastMoment, ...sampleMoments[name] });
};

// For a look at other moments, from the browser's console.
Object.assign(window, { ride, celebrate });
export interface Celebrating {
  celebrate: typeof celebrate;
}

/** Rides on until what is wanted can be seen, then stops the ride's time. */
async function rideOn(): Promise<void> {
  const until = wanted.get("until");
  let leftS = count("seconds") ?? 0;
  while (!ride.view?.frames || leftS > 0 || (until && !document.querySelector(until))) {
    const stepS = leftS > 0 ? Math.min(5, leftS) : 0.5;
    if (ride.view?.frames) leftS -= stepS;
    ride.pass(stepS);
    await new Promise((next) => {
      setTimeout(next, 10);
    });
  }
  if (wanted.has("trainer")) {
    ride.trainer.become(wanted.get("trainer") as DeviceState);
    ride.pass(4);
  }
  isDrawn = true;
  if (wanted.has("world")) ride.pass(0.5);
  document.body.dataset.ready = "";
}

function Preview() {
  useEffect(() => {
    trainerHub.applySettings(loadSettings());
    trainerHub.start();
    const stopNavigation = installNavigation();
    return () => {
      stopNavigation();
      trainerHub.stop();
    };
  }, []);
  if (wanted.has("select")) return <WorldRideScreen onExit={() => {}} />;
  const usual = loadWorldSelection();
  const sel = {
    ...usual,
    bots: count("bots") ?? usual.bots,
    routeId: wanted.get("route") ?? "spiegelsee",
    laps: count("laps") ?? 1,
    rings: wanted.has("rings"),
    ghost: wanted.has("ghost"),
  };
  return (
    <>
      <RideView sel={sel} event={event} parts={ride.parts} onLeave={() => {}} onRestart={() => {}} />
      <ProgressToast />
      <NavHintBar />
    </>
  );
}

if (!wanted.has("select") && !wanted.has("loading")) void rideOn();
document.documentElement.lang = currentLanguage();
document.documentElement.dataset.theme = wanted.get("theme") ?? "system";
createRoot(document.getElementById("root")!).render(
  <StrictMode>
    <Preview />
  </StrictMode>,
);
