// Moves along any route over its bare ground: /app/tools/ground/index.html?route=rotfels&tier=low&place=bridge
import { clamp } from "../../src/core/numbers";
import { type Tier, tiers } from "../../src/world/quality/tiers";
import { routeCatalog, routeEntryById } from "../../src/world/routes/catalog";
import { buildWorldLayout } from "../../src/world/landscape/worldLayout";
import { GroundView } from "./groundView";
import { placesOf } from "./places";
import { RouteMap } from "./routeMap";

const element = <E extends HTMLElement>(id: string) => document.getElementById(id) as E;
const wanted = new URLSearchParams(location.search);
const number = (name: string, usual: number) => Number(wanted.get(name) ?? usual);

// A layout takes seconds: the page itself comes first.
if (document.readyState !== "complete") await new Promise((done) => { addEventListener("load", done, { once: true }); });
const entry = routeEntryById(wanted.get("route") ?? "") ?? routeCatalog[0];
const world = buildWorldLayout(entry);
const places = placesOf(world);
const look = { turn: number("turn", 0), awayM: number("away", 9) };
let atM = number("at", places.find(({ kind }) => kind === wanted.get("place"))?.atM ?? 0) - number("before", 0);
let speedMs = 0;
const map = new RouteMap(element("map"), world, places, (distanceM) => { atM = distanceM; });

let tier: Tier = tiers.find((name) => name === wanted.get("tier")) ?? "high";
let view = showWorld();

/** Anew for each tier, on a canvas of its own: a canvas keeps the graphics context that it had first. */
function showWorld(): GroundView {
  const canvas = document.createElement("canvas");
  element("world").replaceChildren(canvas);
  return new GroundView(canvas, world, tier);
}

function setTier(next: Tier): void {
  view.dispose();
  tier = next;
  shown = "";
  view = showWorld();
}

const keys: Record<string, () => void> = {
  ArrowUp: () => { speedMs = Math.min(speedMs + 3, 60); },
  ArrowDown: () => { speedMs = Math.max(speedMs - 3, 0); },
  ArrowLeft: () => { atM -= 100; },
  ArrowRight: () => { atM += 100; },
  ...Object.fromEntries(tiers.map((name, i) => [`${i + 1}`, () => setTier(name)])),
};
addEventListener("keydown", (event) => {
  if (!(event.key in keys)) return;
  event.preventDefault();
  keys[event.key]();
});
element("world").addEventListener("pointermove", ({ buttons, movementX }) => { if (buttons) look.turn += movementX / 4; });
element("world").addEventListener("wheel", ({ deltaY }) => { look.awayM = clamp(look.awayM * 1.1 ** Math.sign(deltaY), 4, 400); });

const choice = element<HTMLSelectElement>("route");
choice.append(...routeCatalog.map(({ id }) => new Option(id, id, id === entry.id, id === entry.id)));
choice.onchange = () => location.assign(`?${new URLSearchParams({ route: choice.value, tier })}`);

let lastMs = performance.now();
let shown = "";
requestAnimationFrame(function frame(nowMs) {
  atM = world.route.wrap(atM + speedMs * Math.min(nowMs - lastMs, 100) / 1000);
  lastMs = nowMs;
  const { alt, grade } = world.route.pointAt(atM);
  element("state").textContent = `${tier} · km ${(atM / 1000).toFixed(2)} · ${alt.toFixed(0)} m · ${grade.toFixed(1)} % · ${(speedMs * 3.6).toFixed(0)} km/h`;
  map.showRider(world.route, atM);

  // Standing still, the picture waits until all is there, and then changes only with the look.
  const isThere = view.build(atM, look, speedMs > 0 ? 6 : 200);
  const picture = JSON.stringify([atM, look, innerWidth, innerHeight, isThere && tier]);
  if ((isThere || speedMs > 0) && picture !== shown) {
    view.draw();
    shown = picture;
  }
  document.body.dataset.state = isThere ? "there" : "building";
  requestAnimationFrame(frame);
});
