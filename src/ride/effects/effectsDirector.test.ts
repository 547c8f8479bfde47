import { type Mesh, PerspectiveCamera, Scene } from "three";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { plainFxFrame } from "../../../tests/tools/fxFrame";
import { fxLevelStore, type FxLevel } from "../../core/feedback/fxLevel";
import { rideEvents } from "../../core/rideEvents";
import { buildWorldLayout } from "../../world/landscape/worldLayout";
import { routeEntryById } from "../../world/routes/catalog";
import { emptySnapshot } from "../riders/selfRider";
import { silentBike } from "./bikeSound";
import { EffectsDirector } from "./effectsDirector";
import { reactions } from "./reactions";
import { SceneFx } from "./sceneFx";

const layout = buildWorldLayout(routeEntryById("domrunde")!);
const self = { ...emptySnapshot(), speedMs: 10 };
const idle = plainFxFrame(new Map([["self", self]]));

let heard: string[];
let stop: () => void;
let director: EffectsDirector;

beforeEach(() => {
  heard = [];
  stop = rideEvents.on(({ kind }) => {
    heard.push(kind);
  });
  director = new EffectsDirector(
    {
      layout,
      scene: null,
      camera: null,
      quality: 2,
      volume: 1,
      movesLess: false,
      onMoment: ({ id, title, sub }) => {
        heard.push(`${id} ${title} ${sub}`);
      },
      onKick: (strength) => {
        heard.push(`kick ${strength}`);
      },
      vibrate: (ms) => {
        heard.push(`${ms} ms`);
      },
    },
    () => ({
      ...silentBike,
      beep() {
        throw new Error("no sound");
      },
      cheer: (strength) => {
        heard.push(`cheer ${strength}`);
      },
    }),
  );
});
afterEach(() => {
  stop();
  director.dispose();
  fxLevelStore.set("full");
});

const rideSprint = () => {
  const { startM, endM } = director.marks.find(({ kind }) => kind === "sprint")!;
  for (let m = startM - 1; m <= endM + 1; m++) director.frame({ ...idle, mainM: m, time: m / 10, rideT: m / 10 });
};

it.each<{ level: FxLevel; answers: string[] }>([
  { level: "full", answers: ["500 ms", "kick 1"] },
  { level: "calm", answers: ["250 ms"] },
  { level: "off", answers: [] },
])("answers a sprint at $level, also when its start couldn't be heard", ({ level, answers }) => {
  const error = vi.spyOn(console, "error").mockReturnValue();
  fxLevelStore.set(level);
  rideSprint();
  expect(heard).toEqual(["markStart", "markEnd", ...answers, "1 Sprintwertung 0:30", "cheer 0.7"]);
  expect(error).toHaveBeenCalledTimes(1);
  error.mockRestore();
});

it("tells of a group that is passed at once, of everybody passed soon after it, and leaves it to others where nothing is celebrated", () => {
  const frameAt = (time: number) => director.frame({ ...idle, time });
  const told = () => heard.filter((text) => text !== "overtake");
  frameAt(10);
  expect(["Lena", "Mara", "Lena"].map((name) => director.overtake(name))).toEqual([true, true, true]);
  frameAt(11);
  director.overtake("Ben");
  expect(told()).toEqual([]);
  frameAt(11.3);
  director.overtake("Tom");
  frameAt(15.2);
  director.overtake("Ida");
  expect(told()).toEqual(["1 Überholt! Lena, Mara +1"]);
  frameAt(15.4);
  expect(told().slice(1)).toEqual(["2 Überholt! Tom, Ida"]);
  fxLevelStore.set("off");
  expect(director.overtake("Ada")).toBe(false);
  expect(heard.filter((text) => text === "overtake").length).toBe(7);
});

it("takes everything out of a world in which it fails, and goes on timing", () => {
  const error = vi.spyOn(console, "error").mockReturnValue();
  const draw = vi.spyOn(SceneFx.prototype, "frame").mockImplementation(() => {
    throw new Error("no picture");
  });
  const scene = new Scene();
  director.dispose();
  director = new EffectsDirector({
    layout,
    scene,
    camera: new PerspectiveCamera(),
    quality: 2,
    volume: 0,
    movesLess: false,
    onMoment: ({ title }) => {
      heard.push(title);
    },
    onKick() {},
    vibrate() {},
  });
  expect(scene.children.length).toBeGreaterThan(0);
  rideSprint();
  expect([scene.children, heard]).toEqual([[], ["markStart", "markEnd", "Sprintwertung"]]);
  draw.mockRestore();
  error.mockRestore();
});

it("shakes hands for the first slipstream only, and explains it once", () => {
  for (let time = 0; time < 80; time += 0.1)
    director.frame({ ...idle, time, dt: 0.1, draft: time % 40 < 20 ? 0.5 : 0 });
  expect(heard).toEqual(["draftFound", "120 ms", "1 Im Windschatten Spart Kraft", "draftFound", "2 Im Windschatten "]);
});

it.each([
  { n: 1, of: 1, isSoonAfter: false, tier: undefined },
  { n: 4, of: 11, isSoonAfter: true, tier: 0 },
  { n: 11, of: 11, isSoonAfter: true, tier: 2 },
])("makes as much of surprise $n of $of as it deserves", ({ tier, ...found }) => {
  expect(reactions.egg.moment!({ type: "egg", egg: { x: 0, y: 0, z: 0, seenM: 0 }, ...found })?.tier).toBe(tier);
});

it("frees at the end of a ride all that it has drawn", () => {
  const scene = new Scene();
  director.dispose();
  director = new EffectsDirector({
    layout,
    scene,
    camera: new PerspectiveCamera(),
    quality: 2,
    volume: 0,
    movesLess: false,
    onMoment() {},
    onKick() {},
    vibrate() {},
  });
  const left = new Set<string>();
  scene.traverse((part) => {
    const { geometry, material } = part as Mesh;
    for (const thing of [geometry, material].flat().filter(Boolean)) {
      const name = `${part.name} ${thing.type} ${thing.id}`;
      left.add(name);
      thing.addEventListener("dispose", () => left.delete(name));
    }
  });
  expect(left.size).toBeGreaterThan(5);
  director.dispose();
  expect([...left]).toEqual([]);
});
