// Any route, complete or bare, to move along:
// ?route=spiegelsee&at=2600&view=chase&graphics=high&time=noon&weather=sun&bare
// `hold=drops` (or `tuck`, `standing`) tells how the rider sits, `lane=1.7` how far right of the road's middle, `ring`
// shows one to ride through, `at` may name a kind of place, such as "bridge"; `frames` makes it a still picture.
// `turn`, `away`, `up`, `aside`, `tilt` and `fov` put the camera anywhere around the rider, and with `stands=2600` it
// waits there; `turn=24..30&over=6` moves it: see `freeLook.ts`.
// `with=0.5:-0.4,30:-2:towards` says who else is there (see `companions`; more than three only if the page opens with
// them), `glances` turns the rider's head to the left.
// `ridden=20` lets the rider come from so many seconds away: far mountains rise and sink as in a ride, and would
// otherwise do so in the picture.
// `flooded` makes one lake of all that the road runs around, as no route of ours has it.
import { clamp } from "../../../core/numbers";
import { worldTimes, worldWeathers } from "../../../core/settings";
import { archLook } from "../../effects/arches/archLook";
import { MarkArches } from "../../effects/arches/markArches";
import { fullWorld } from "../../fullWorld";
import { buildWorldLayout } from "../../landscape/worldLayout";
import { tiers } from "../../quality/tiers";
import type { CameraMode } from "../../records";
import { routeCatalog } from "../../routes/catalog";
import { detectCourseMarks } from "../../routes/courseMarks";
import { seededRandom } from "../../space/random";
import { cameraModes } from "../camera/cameraRig";
import { emptyWorld } from "../providers";
import { flooded } from "./flooded";
import { readLook } from "./freeLook";
import { placesOf } from "./places";
import { PlainWater } from "./plainWater";
import { companions, glanceRad, PreviewRide, usualCompany } from "./previewRide";
import { RouteMap } from "./routeMap";

const query = new URLSearchParams(location.search);
const text = (name: string, usual: string) => query.get(name) ?? usual;
const element = <E extends HTMLElement>(id: string) => document.getElementById(id) as E;
const isStill = query.has("frames") || query.has("wait");
document.body.classList.toggle("still", isStill);
Math.random = seededRandom(7);

// A layout takes seconds: the page itself comes first.
if (document.readyState !== "complete")
  await new Promise((done) => {
    addEventListener("load", done, { once: true });
  });
const entry =
  routeCatalog.find(({ id }) => id === query.get("route")) ?? routeCatalog.find(({ id }) => id === "spiegelsee")!;
const layout = buildWorldLayout(query.has("flooded") ? flooded(entry) : entry);
const { route } = layout;
const places = placesOf(layout);

/** Moves a ride to the place that `wish` names, with the view, posture and company that it asks for. */
function go(ride: PreviewRide, wish: URLSearchParams): void {
  const number = (name: string, usual: number) => Number(wish.get(name) ?? usual);
  const kind = places.find((place) => place.kind === wish.get("at"));
  ride.atM = kind ? kind.atM - number("before", 40) : number("at", 0) || 0;
  ride.speedMs = number("speed", isStill ? 8 : 0);
  ride.lateralM = number("lane", 1.2);
  ride.hold(wish.get("hold"));
  ride.company = companions(wish.get("with") ?? usualCompany);
  ride.headRad = wish.has("glances") ? glanceRad : 0;
  ride.eye = {
    mode: (wish.get("view") ?? "chase") as CameraMode,
    intro: number("intro", 1),
    orbit: wish.has("orbit"),
    free: null,
    ...readLook(wish),
  };
}

async function open(): Promise<PreviewRide> {
  const startMs = performance.now();
  const isBare = query.has("bare");
  const providers = isBare ? { ...emptyWorld, createWater: () => new PlainWater(layout) } : fullWorld;
  const ride = new PreviewRide(document.querySelector("main")!, layout, providers, {
    graphics: text("graphics", "high") as "high",
    worldTime: text("time", "auto") as "auto",
    worldWeather: text("weather", "auto") as "auto",
    devOverlay: !isStill,
  });
  ride.hasRing = query.has("ring");
  ride.company = companions(text("with", usualCompany));
  if (!isBare) {
    ride.arches = new MarkArches(route, detectCourseMarks(route), archLook);
    ride.view.scene.add(ride.arches.group);
  }
  await ride.open((share) => {
    document.title = element("state").textContent = `${Math.round(100 * share)} %`;
  });
  console.info(`built in ${Math.round(performance.now() - startMs)} ms`);
  return ride;
}

let ride = await open();
go(ride, query);

/** Rides on from a place until the camera has found its distance, and tells what a frame cost. */
async function show(place: string): Promise<string> {
  const wish = new URLSearchParams(place);
  go(ride, wish);
  const {
    eye: { glide },
    speedMs,
  } = ride;
  ride.eye.glide = undefined;
  const riddenS = Number(wish.get("ridden") ?? 0);
  ride.atM -= riddenS * speedMs;
  await ride.complete();
  if (riddenS > 0) {
    ride.rideOn(10 * riddenS, 0, 0.1);
    await ride.complete();
  }
  ride.eye.glide = glide;
  const frameMs = ride.rideOn(Number(wish.get("frames") ?? 40), 3);
  const { memory, programs } = ride.view.renderer.info;
  return JSON.stringify({ ...memory, programs: programs?.length, frameMs });
}
Object.assign(window, { show, view: ride.view, rideOn: (frames: number) => ride.rideOn(frames, 1) });
if (!isStill) moveAlong();
else if (!query.has("wait")) console.info(await show(location.search));
document.title = "ready";

/** Takes keys, mouse and map, and draws for as long as the page is open. */
function moveAlong(): void {
  let isOpening = false;
  const map = new RouteMap(document.querySelector("aside")!, layout, places, (distanceM) => {
    ride.atM = distanceM;
  });

  /** Builds the world anew with other choices, on the same layout and at the same place. */
  const choose = async (name: string, value: string | null) => {
    if (isOpening) return;
    if (value === null) query.delete(name);
    else query.set(name, value);
    query.set("at", ride.atM.toFixed(0));
    history.replaceState(null, "", `?${query}`);
    isOpening = true;
    document.body.dataset.state = "building";
    const last = ride;
    last.dispose();
    ride = await open();
    // Keeps the place, speed and view of the last ride, also where they were changed meanwhile.
    const { atM, speedMs, eye } = last;
    Object.assign(ride, { atM, speedMs, eye });
    Object.assign(window, { view: ride.view });
    isOpening = false;
  };
  const keys: Record<string, () => void> = {
    ArrowUp: () => {
      ride.speedMs = Math.min(ride.speedMs + 3, 60);
    },
    ArrowDown: () => {
      ride.speedMs = Math.max(ride.speedMs - 3, 0);
    },
    ArrowLeft: () => {
      ride.atM -= 100;
    },
    ArrowRight: () => {
      ride.atM += 100;
    },
    ...Object.fromEntries(tiers.map((tier, i) => [`${i + 1}`, () => void choose("graphics", tier)])),
  };
  addEventListener("keydown", (event) => {
    if (!(event.key in keys)) return;
    event.preventDefault();
    keys[event.key]();
  });

  const select = (name: string, values: readonly string[], chosen: string, change: (value: string) => void) => {
    const choice = element<HTMLSelectElement>(name);
    choice.append(...values.map((value) => new Option(value, value, value === chosen, value === chosen)));
    // Leaves the list, so that arrow keys move the rider again.
    choice.onchange = () => {
      choice.blur();
      change(choice.value);
    };
    return choice;
  };
  select(
    "route",
    routeCatalog.map(({ id }) => id),
    entry.id,
    (id) => {
      query.set("route", id);
      query.delete("at");
      location.search = query.toString();
    },
  );
  select("time", worldTimes, text("time", "auto"), (time) => void choose("time", time));
  select("weather", worldWeathers, text("weather", "auto"), (weather) => void choose("weather", weather));
  const eyes = select("view", [...cameraModes, "free"], ride.eye.free ? "free" : ride.eye.mode, (mode) => {
    ride.eye =
      mode === "free"
        ? { ...ride.eye, free: { turn: 0, awayM: 9 } }
        : { ...ride.eye, free: null, mode: mode as CameraMode };
  });
  const bare = element<HTMLInputElement>("bare");
  bare.checked = query.has("bare");
  bare.onchange = () => {
    bare.blur();
    void choose("bare", bare.checked ? "" : null);
  };

  const lookAround = (turn: number, away: number) => {
    const { turn: before, awayM } = ride.eye.free ?? { turn: 0, awayM: 9 };
    ride.eye.free = { turn: before + turn, awayM: clamp(awayM * away, 4, 400) };
    eyes.value = "free";
  };
  const main = document.querySelector("main")!;
  main.addEventListener("pointermove", ({ buttons, movementX }) => {
    if (buttons) lookAround(movementX / 4, 1);
  });
  main.addEventListener("wheel", ({ deltaY }) => lookAround(0, 1.1 ** Math.sign(deltaY)), { passive: true });

  let lastMs = performance.now();
  requestAnimationFrame(function frame(nowMs) {
    requestAnimationFrame(frame);
    const stepS = Math.min(nowMs - lastMs, 100) / 1000;
    lastMs = nowMs;
    if (isOpening) return;
    const movedM = ride.speedMs * stepS;
    ride.atM = route.wrap(ride.atM + movedM);
    // A rider who stands still waits until what is missing is built.
    if (ride.speedMs > 0 || ride.view.isComplete) ride.frame(stepS, movedM);
    else ride.frame(stepS, movedM, 200);
    map.showRider(route, ride.atM);
    const { alt, grade } = route.pointAt(ride.atM);
    element("state").textContent =
      `${text("graphics", "high")} · km ${(ride.atM / 1000).toFixed(2)} · ${alt.toFixed(0)} m · ${grade.toFixed(1)} % · ${(ride.speedMs * 3.6).toFixed(0)} km/h`;
    document.body.dataset.state = ride.view.isComplete ? "there" : "building";
  });
}
