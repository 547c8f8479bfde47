import { expect, it, test } from "vitest";
import { seededRandom } from "../../core/random";
import { ambienceBedKinds, ambienceBeds } from "./ambienceBeds";
import { ambienceShotRates, type CallKind } from "./ambienceCalls";
import type { AmbienceScene } from "./ambienceScene";
import { AmbientShotPlanner } from "./callPlanner";
import { ambiencePreloadSet } from "./preloadSet";

const dry = { sea: Infinity, lake: Infinity, stream: Infinity, river: Infinity };
const scene: AmbienceScene = {
  theme: "hills",
  city: false,
  time: "noon",
  weather: "sun",
  precip: "none",
  altM: 0,
  forest: 0.5,
  urban: 0,
  water: dry,
  speedMs: 8,
  tunnel: false,
  tram: 0,
  dom: 0,
};
const levels = (changed: Partial<AmbienceScene>) => ambienceBeds({ ...scene, ...changed });

test.each([
  ["hills at noon", levels({}), { forest: 0.275, meadow: 0.385, wind: 0.12, surf: 0, city: 0 }],
  ["a snowy night", levels({ time: "night", precip: "snow", weather: "snow" }), { night: 0, winter: 0.5, cicadas: 0 }],
  ["half-way to the sea", levels({ water: { ...dry, sea: 240 } }), { surf: 0.5 }],
  ["far from it", levels({ water: { ...dry, sea: 450 } }), { surf: 0 }],
  ["rain at speed", levels({ precip: "rain", weather: "rain", speedMs: 12 }), { rain: 1 }],
  ["in a tunnel", levels({ tunnel: true, precip: "rain" }), { rain: 0 }],
])("%s", (_, heard, expected) => {
  for (const [kind, level] of Object.entries(expected))
    expect(heard[kind as keyof typeof heard], kind).toBeCloseTo(level, 3);
});

it("never fills the land with more than people can take in", () => {
  const heard = levels({ theme: "canyon", forest: 0, water: { sea: 0, lake: 0, stream: 0, river: 0 } });
  expect(ambienceBedKinds.reduce((sum, kind) => sum + heard[kind], 0)).toBeCloseTo(1.6);
  expect(heard.desert / heard.cicadas).toBeCloseTo(0.525);
});

it("lets animals call where and when they would", () => {
  const kinds = (changed: Partial<AmbienceScene>) => ambienceShotRates({ ...scene, ...changed });
  expect(kinds({ tunnel: true }).size).toBe(0);
  const city = kinds({ city: true, tram: 1, dom: 1, time: "night" });
  expect(["cow", "sheep", "horse", "goat", "dog", "raptor"].some((kind) => city.has(kind as CallKind))).toBe(false);
  expect(city.get("tramBell")).toBeCloseTo(0.29);
  expect(kinds({ time: "night" }).has("owl")).toBe(true);
  expect(kinds({}).has("owl")).toBe(false);
  expect(kinds({ theme: "alpine", altM: 1400 }).has("cowbell")).toBe(false);
});

it("plans calls with gaps, takes turns, and calls on demand", () => {
  const planner = new AmbientShotPlanner(seededRandom(3));
  const rates = new Map<CallKind, number>([
    ["bird", 30],
    ["crow", 30],
  ]);
  const calls: { kind: CallKind; atS: number }[] = [];
  for (let i = 0; i < 3000; i++) {
    const shot = planner.step(0.1, () => rates);
    if (shot) calls.push({ kind: shot.kind, atS: planner.time });
  }
  expect(calls.length).toBeGreaterThan(20);
  expect(Math.min(...calls.slice(1).map(({ atS }, i) => atS - calls[i].atS))).toBeGreaterThanOrEqual(3.99);
  const crows = calls.filter(({ kind }) => kind === "crow").map(({ atS }) => atS);
  expect(Math.min(...crows.slice(1).map((atS, i) => atS - crows[i]))).toBeGreaterThanOrEqual(15);

  const { time } = planner;
  expect(planner.force("bell").kind).toBe("bell");
  let next = planner.step(0.1, () => rates);
  while (!next) next = planner.step(0.1, () => rates);
  expect(planner.time - time).toBeGreaterThanOrEqual(8);
});

it("loads what the whole way may need, and no more", () => {
  const { beds, shots } = ambiencePreloadSet(
    { ...scene, forest: 0 },
    { sea: false, lake: true, stream: false, river: false },
  );
  expect(beds).toEqual(["forest", "meadow", "lake", "wind"]);
  expect(shots).toContain("duck");
  expect(shots).not.toContain("gull");
});
