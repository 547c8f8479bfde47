// A whole ride in fast steps, with a log of what its rider sees, hears and feels:
// /app/src/ride/preview/lap/?route=domrunde&world&graphics=high&time=noon&weather=sun&view=chase&power=215&ghost=8.5
// `sharp` draws at full resolution, and `rate=30` steps 30 frames for each second. Without `world`, a painted landscape
// lies behind the display. With `friend`, a single computer rider stays at the rider's side and loses the sprint by a
// wheel, and the camera stays behind both. With `event`, others take part through the service:
// `&event={"id":...}&name=Ada`.
import { createRoot } from "react-dom/client";
import { FastRide } from "../../../../tests/tools/fastRide";
import { CueThrottle, cueForEvent } from "../../../audio/ride/cues/cueTable";
import { lerp, smoothStep } from "../../../core/easing";
import { groupServiceUrl } from "../../../core/groupService";
import { rideEvents } from "../../../core/rideEvents";
import { defaultSettings } from "../../../core/settings";
import { currentLanguage } from "../../../i18n/translate";
import type { EventRideInfo } from "../../../online/groups/event/eventRide";
import { GroupRideSocket } from "../../../online/groups/live/groupRideSocket";
import { pageLine } from "../../../online/groups/live/serviceLine";
import { ProgressToast } from "../../../training/progress/ProgressToast";
import { fullWorld } from "../../../world/fullWorld";
import { RenderScaler } from "../../../world/quality/renderScaler";
import type { Tier } from "../../../world/quality/tiers";
import type { CameraMode, FxFrameState, WorldFrameState } from "../../../world/records";
import { WorldView } from "../../../world/view/worldView";
import { silentBike } from "../../effects/bikeSound";
import { EffectsDirector } from "../../effects/effectsDirector";
import { RideSession } from "../../session/rideSession";
import { saveViewMode } from "../../session/viewMode";
import { RideView } from "../../view/RideView";
import { worldParts } from "../../view/worldParts";
import "../../../ui/styles/index.css";

/** `atS` counts from the countdown's beginning. */
export interface LapPlace {
  atS: number;
  rideS: number;
  distanceM: number;
  phase: FxFrameState["phase"];
}
export interface LapLine extends LapPlace {
  kind: "message" | "sound" | "vibration" | "event";
  text: string;
}

const query = new URLSearchParams(location.search);
const text = (name: string, usual: string) => query.get(name) ?? usual;
const ride = new FastRide({
  ghostMs: Number(text("ghost", "8.5")),
  powerW: Number(text("power", "215")),
  frameMs: 1000 / Number(text("rate", "20")),
});
const { hub, ports, page } = ride.parts;
const log: LapLine[] = [];
let place: LapPlace | undefined;
const note = (kind: LapLine["kind"], what: string) => {
  if (place) log.push({ ...place, kind, text: what });
};

hub.vibrateAll = async (ms) => note("vibration", `${ms} ms`);
const cues = new CueThrottle();
rideEvents.on((event) => {
  const cue = cueForEvent(event);
  note(
    "event",
    Object.values(event)
      .map((value) => (typeof value === "number" ? Math.round(100 * value) / 100 : value))
      .join(" "),
  );
  if (cue && cues.allow(cue.id, place?.atS ?? 0)) note("sound", cue.id);
});
/** Logs only the sounds that stand out from the noise of riding. */
const bike = { ...silentBike };
for (const name of ["beep", "chime", "whoosh", "bell", "cheer", "sparkle", "firework", "fanfare"] as const)
  bike[name] = () => note("sound", name);

ports.createSegments = worldParts.ports.createSegments;
ports.createEffects = (parts) => {
  const effects = new EffectsDirector({ ...parts, volume: 1 }, () => bike);
  const tell = effects.frame.bind(effects);
  effects.frame = (state) => {
    const distanceM = state.mainM ?? place?.distanceM ?? 0;
    place = { atS: state.time, rideS: state.rideT, distanceM, phase: state.phase };
    tell(state);
  };
  return effects;
};

const event = query.has("event") ? (JSON.parse(text("event", "")) as EventRideInfo) : undefined;
if (event) {
  hub.applySettings({ ...hub.settings, riderName: text("name", ""), online: true });
  // The usual connection, but with the clocks of this ride.
  ports.joinRoom = (room, name, handlers, bike) =>
    new GroupRideSocket(groupServiceUrl()!, room, name, handlers, bike, {
      ...pageLine,
      wallMs: page.wallMs,
      steadyMs: page.steadyMs,
    });
}

const friendBesideM = 1.1;
const sessions: RideSession[] = [];
const begin = Reflect.get(RideSession.prototype, "load") as RideSession["load"];
RideSession.prototype.load = function load(progress) {
  sessions.push(this);
  return begin.call(this, progress);
};

/** Share of the sprint's effort that is left: it is gone a second after the line. */
let effort = 1;
const { trainer } = ride;
const report = trainer.report.bind(trainer);
trainer.report = (sample) => {
  if (sessions[0]?.phase !== "finish") return report(sample);
  effort *= 0.4;
  const ease = (restingAt: number, pushing = restingAt) => Math.round(lerp(restingAt, pushing, effort));
  report({ ...sample, powerW: ease(90, sample.powerW), cadenceRpm: ease(55, sample.cadenceRpm) });
};

let view: WorldView | undefined;
let lastFrame: WorldFrameState | undefined;
let isSkipping = true;
if (query.has("world")) {
  ports.createView = (host, layout, level, isAuto) => {
    // Without a graphics card, a sharper picture takes a quarter of a minute.
    const scaler = Object.assign(new RenderScaler({ warmupS: Infinity }), !query.has("sharp") && { scale: 0 });
    const settings = {
      ...defaultSettings,
      graphics: text("graphics", "high") as Tier,
      worldTime: text("time", "noon") as "noon",
      worldWeather: text("weather", "sun") as "sun",
    };
    const world = (view = new WorldView(host, layout, { level, isAuto, settings, providers: fullWorld, scaler }));
    const draw = world.frame.bind(world);
    world.frame = (state) => {
      if (query.has("friend")) keepFriendBeside(state);
      lastFrame = query.has("friend") ? { ...state, orbit: false } : state;
      if (!isSkipping) draw(lastFrame);
    };
    return world;
  };
}

/** Keeps the friend beside the rider: half a wheel ahead until shortly before the line, then behind. */
function keepFriendBeside({ riders }: WorldFrameState): void {
  const [stage, self] = [sessions[0]?.stage, riders.get("self")];
  if (!stage || !self) return;
  const {
    field: {
      bots: [friend],
    },
    course: { totalM },
  } = stage;
  const { distM, lateralM, speedMs } = self;
  const isSprinting = distM > totalM - 250 && distM < totalM;
  Object.assign(friend.snapshot, {
    distM: distM - lerp(-0.4, 0.75, smoothStep(-45, 0, distM - totalM)),
    lateralM: lateralM + friendBesideM,
    speedMs,
    standing: isSprinting,
    drops: Number(isSprinting),
  });
  if (distM > totalM - 250) friend.shownW = 0.98 * hub.live.powerW;
}

/** Runs `work` with all that the world does for its frames, except for drawing them. */
function unseen(work: () => void): void {
  const { renderer } = view!;
  const draw = renderer.render.bind(renderer);
  renderer.render = () => {};
  isSkipping = false;
  work();
  renderer.render = draw;
}

const messages =
  ".moment-big, .moment-band, .moment-hint, .w-toast, .w-safe, .w-fork, .w-turn, .progress-toast, .w-overlay, .rx-line, .rx-feed li";
const known = new WeakSet<Element>();
function noteMessages(): void {
  for (const one of document.querySelectorAll<HTMLElement>(messages)) {
    const words = one.innerText.trim().replaceAll(/\s+/g, " ");
    if (!words || known.has(one)) continue;
    known.add(one);
    note("message", words);
  }
}

const lap = {
  log,
  place: () => place!,
  /** Rides on without showing the world anything of it. */
  skip(seconds: number): LapPlace {
    isSkipping = true;
    ride.pass(seconds);
    return place!;
  },
  /** Rides on with camera and world, but draws nothing. */
  follow(seconds: number): LapPlace {
    unseen(() => ride.pass(seconds));
    return place!;
  },
  /**
   * Rides on by a single frame. Friends are where the browser's clock has them, so a second frame would find them too
   * far ahead.
   */
  draw: (seconds: number) => ride.pass(seconds),
  noteMessages,
  /** Moves the rider to a distance without riding there. */
  rideFrom(distanceM: number): void {
    sessions[0].stage!.course.distM = distanceM;
  },
  /** Sets the mean power from now on. */
  pedal(watts: number): void {
    ride.powerW = watts;
  },
  /** People as this window shows them, with the rider first. */
  people: () =>
    [...lastFrame!.riders].flatMap(([id, { distM, lateralM, speedMs, visible }]) =>
      id === "self" || id.startsWith("net:") ? { id, distM, lateralM, speedMs, visible } : [],
    ),
  /** Builds what can be seen from here, and tells whether all of it stands. */
  buildOn(): boolean {
    unseen(() => view!.frame({ ...lastFrame!, dt: 0 }));
    return view!.isComplete;
  },
};
export type Lap = typeof lap;

let hasBegun = false;
const { requestFrame } = page;
page.requestFrame = (run) => {
  hasBegun = true;
  return requestFrame(run);
};

/** Only the last frames are drawn, but the camera needs them all. */
function rideOn(seconds: number): void {
  unseen(() => ride.pass(seconds - 0.1));
  ride.pass(0.1);
}
Object.assign(window, { lap, rideOn });

document.documentElement.lang = currentLanguage();
saveViewMode(text("view", "chase") as CameraMode);
const sel = {
  routeId: text("route", "domrunde"),
  laps: 1,
  bots: event ? 2 : query.has("friend") ? 1 : 8,
  ghost: !event,
  rings: false,
  quality: "auto",
} as const;
createRoot(document.getElementById("root")!).render(
  <>
    <RideView sel={sel} event={event} parts={ride.parts} onLeave={() => {}} onRestart={() => {}} />
    <ProgressToast />
  </>,
);
// The legs wait for the world too: otherwise each ride would differ by the time that its world took.
while (!hasBegun)
  await new Promise((next) => {
    setTimeout(next, 20);
  });
ride.pass(0.05);
document.title = "ready";
