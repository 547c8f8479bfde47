import {
  BoxGeometry,
  type FogExp2,
  Group,
  Light,
  Matrix4,
  Mesh,
  MeshBasicMaterial,
  PointLight,
  ShaderChunk,
} from "three";
import { afterEach, beforeAll, expect, it, vi } from "vitest";
import { type AppSettings, defaultSettings } from "../../core/settings";
import { type Steps, waiting } from "../../core/steps";
import { held, replaceGraphics } from "../../../tests/tools/countingRenderer";
import { fullWorld } from "../fullWorld";
import { RenderScaler } from "../quality/renderScaler";
import type { MotionState, RiderSnapshot, WorldFrameState, WorldLayout } from "../records";
import { defaultLook } from "../riders/looks";
import { routeCatalog, routeEntryById } from "../routes/catalog";
import type { SectionBuilder, SectionPiece } from "../landscape/buildSite";
import { buildWorldLayout } from "../landscape/worldLayout";
import { emptyWorld, type WorldProviders } from "./providers";
import { WorldLight } from "./light/worldLight";
import { ScenePicture } from "./scenePicture";
import { MountainBackdrop } from "./scenery/mountainBackdrop";
import { WorldView } from "./worldView";

let layout: WorldLayout;

beforeAll(replaceGraphics);
beforeAll(() => {
  layout = buildWorldLayout(routeCatalog[0]);
});
afterEach(() => {
  vi.restoreAllMocks();
  document.body.replaceChildren();
});

/** A view on a graphics card that draws nothing and counts everything. */
function newView(
  graphics: "low" | "medium" | "high" | "ultra",
  scaler = new RenderScaler({ warmupS: Infinity }),
  providers: Partial<WorldProviders> = {},
  world = layout,
  conditions: Partial<AppSettings> = {},
): WorldView {
  const settings = { ...defaultSettings, graphics, worldTime: "noon", worldWeather: "sun", ...conditions } as const;
  const host = document.createElement("main");
  host.style.cssText = "width:320px;height:180px";
  document.body.append(host);
  return new WorldView(host, world, {
    level: 2,
    isAuto: true,
    settings,
    providers: { ...fullWorld, ...providers },
    scaler,
  });
}

const rider = (distM: number): RiderSnapshot => ({
  distM,
  lateralM: 1,
  speedMs: 10,
  cadenceRpm: 90,
  powerW: 200,
  finished: false,
  visible: true,
});
const motion: MotionState = {
  speedMs: 10,
  crankRad: 0,
  wheelRad: 0,
  curvature: 0,
  leanRad: 0,
  cornerLimitMs: Infinity,
  cornerBrake: 0,
  standing: false,
  posture: "hoods",
  drops: 0,
  tuck: 0,
  accelMs2: 0,
};
const moment = (distM: number): WorldFrameState => ({
  time: distM / 10,
  dt: 0.1,
  selfId: "self",
  riders: new Map([
    ["self", rider(distM)],
    ["bot0", rider(distM + 8)],
    ["ghost", rider(distM + 20)],
  ]),
  pickups: [],
  pickupCursor: 0,
  boostActive: false,
  ringsM: distM,
  mode: "chase",
  intro: 1,
  orbit: false,
  headingRad: 0,
  motion,
  calm: true,
  names: "off",
});

/** Names of things that are drawn elsewhere than they stand: they have moved, but were taken for still. */
function misplaced({ scene }: WorldView): string[] {
  const names: string[] = [];
  const place = new Matrix4();
  scene.traverseVisible((thing) => {
    if (thing.parent && !place.multiplyMatrices(thing.parent.matrixWorld, thing.matrix).equals(thing.matrixWorld))
      names.push(`${thing.parent.name}/${thing.name || thing.type}`);
  });
  return names;
}

it("builds a world, rides through it without another shader, and leaves nothing behind", async () => {
  const chunks = { ...ShaderChunk };
  const view = newView("high");
  const shares: number[] = [];
  await view.build((share) => shares.push(share));
  expect(shares).toEqual([...new Set(shares)].sort((a, b) => a - b));
  expect(shares.at(-1)).toBe(1);
  view.addRider("self", "self", defaultLook);
  view.addRider("bot0", "bot", defaultLook, "Lena", "bot0");
  view.addRider("ghost", "ghost", defaultLook);
  await view.warmUp();
  await view.startWarmer();
  view.frame(moment(0));
  const programs = view.renderer.info.programs?.length;
  for (let distM = 5; distM < 2000; distM += 5) {
    view.frame(moment(distM));
    if (distM % 50 === 0) expect(misplaced(view)).toEqual([]);
  }
  expect(view.renderer.info.programs?.length).toBe(programs);
  const { renderer } = view;
  view.dispose();
  view.dispose();
  expect(held(renderer)).toEqual({ geometries: 0, textures: 0, programs: 0 });
  expect(document.querySelector("canvas")).toBeNull();
  expect({ ...ShaderChunk }).toEqual(chunks);
});

it("leaves nothing of a city in fog at night on the graphics card", async () => {
  const view = newView("high", undefined, {}, buildWorldLayout(routeEntryById("domrunde")!), {
    worldWeather: "fog",
    worldTime: "night",
  });
  await view.build(() => {});
  view.addRider("self", "self", defaultLook);
  await view.warmUp();
  for (let distM = 0; distM < 400; distM += 5) {
    view.frame(moment(distM));
    expect(misplaced(view)).toEqual([]);
  }
  const { renderer } = view;
  view.dispose();
  expect(held(renderer)).toEqual({ geometries: 0, textures: 0, programs: 0 });
});

it("shows a world in the same light, whichever others were ridden before", async () => {
  const chunks = { ...ShaderChunk };
  const ride = async (id: string, worldTime: AppSettings["worldTime"], worldWeather: AppSettings["worldWeather"]) => {
    const view = newView(
      "low",
      undefined,
      emptyWorld,
      buildWorldLayout(routeCatalog.find((route) => route.id === id)!),
      { worldTime, worldWeather },
    );
    await view.build(() => {});
    view.frame(moment(0));
    const { scene, renderer } = view;
    const fog = scene.fog as FogExp2;
    const lights: unknown[] = [];
    scene.traverse((light) => {
      if (light instanceof Light) lights.push([light.type, ...light.color, light.intensity, ...light.position]);
    });
    const light = {
      lights,
      environment: scene.environmentIntensity,
      fog: [...fog.color, fog.density],
      exposure: renderer.toneMappingExposure,
      texts: { ...ShaderChunk },
    };
    view.dispose();
    expect({ ...ShaderChunk }).toEqual(chunks);
    return light;
  };
  const first = await ride("spiegelsee", "auto", "auto");
  await ride("falkenjoch-runde", "night", "rain");
  await ride("rotfels", "evening", "sun");
  await ride("raureif", "morning", "fog");
  expect(await ride("spiegelsee", "auto", "auto")).toEqual(first);
});

/**
 * Areas that count each thing they make until it is freed, by its maker's name. `visit` is called in the middle of the
 * work.
 */
function countedAreas(visit: (name: string) => void = () => {}) {
  const alive = new Map<string, number>();
  const make = (name: string) => {
    alive.set(name, (alive.get(name) ?? 0) + 1);
    visit(name);
    const box = new Mesh(new BoxGeometry(), new MeshBasicMaterial());
    return {
      group: new Group().add(box),
      dispose: () => {
        alive.set(name, alive.get(name)! - 1);
        box.geometry.dispose();
        box.material.dispose();
      },
    };
  };
  function* built(name: string): Steps<SectionPiece> {
    let unfinished: SectionPiece | undefined = make(name);
    try {
      yield waiting;
      const piece = unfinished;
      unfinished = undefined;
      return piece;
    } finally {
      unfinished?.dispose();
    }
  }
  const builder = (name: string) =>
    function* (): Steps<SectionBuilder> {
      return { ...(yield* built(name)), section: () => built(`section of ${name}`) };
    };
  const providers = {
    createWater: (...site) => ({ ...emptyWorld.createWater(...site), ...make("createWater") }),
    *createVegetation(...site) {
      let left = 3;
      return {
        ...(yield* emptyWorld.createVegetation(...site)),
        ...make("createVegetation"),
        stream: () => --left < 0,
      };
    },
    createBuildings: builder("createBuildings"),
    createDecor: builder("createDecor"),
    createLamps: () => ({ ...make("createLamps"), ofGroup: () => built("section of createLamps"), setGlow() {} }),
    buildLandmarkGroup: () => built("buildLandmarkGroup"),
    buildSignposts: () => built("buildSignposts"),
    createNameTags: (...site) => ({ ...emptyWorld.createNameTags(...site), ...make("createNameTags") }),
    loadFigures: async () => ({ ...(await emptyWorld.loadFigures()), ...make("loadFigures") }),
  } satisfies Partial<WorldProviders>;
  return { alive, providers };
}

it("frees everything when the rider leaves while it loads, in every stage", async () => {
  const stages = [
    0.15,
    0.25,
    0.45,
    0.55,
    0.6,
    0.72,
    0.85,
    "buildLandmarkGroup",
    "buildSignposts",
    "createBuildings",
    "createDecor",
    "section of createDecor",
    "section of createLamps",
    "createVegetation",
  ];
  const left: unknown[] = [];
  for (const stage of stages) {
    let view: WorldView | undefined;
    const leave = () => view?.dispose();
    const { alive, providers } = countedAreas((name) => {
      if (name === stage) setTimeout(leave);
    });
    view = newView("low", undefined, providers);
    let last = 0;
    await view.build((share) => {
      last = share;
      if (typeof stage === "number" && share >= stage) leave();
    });
    left.push({
      stage,
      hasStopped: last < 1,
      things: [...alive.values()].reduce((sum, count) => sum + count),
      ...held(view.renderer),
    });
  }
  expect(left).toEqual(
    stages.map((stage) => ({ stage, hasStopped: true, things: 0, geometries: 0, textures: 0, programs: 0 })),
  );
});

it.each([0, 1])("misses only what fails, half of all areas (%i)", async (odd) => {
  const warnings = vi.spyOn(console, "warn").mockImplementation(() => {});
  // This route runs through the country.
  const names = Object.keys(emptyWorld).filter((name) => name !== "createCity");
  const broken = names.filter((_, i) => i % 2 === odd);
  const { alive, providers } = countedAreas();
  const fail = () => {
    throw new Error("broken");
  };
  const view = newView("low", undefined, { ...providers, ...Object.fromEntries(broken.map((name) => [name, fail])) });
  await view.build(() => {});
  view.addRider("self", "self", defaultLook);
  view.frame(moment(0));
  expect(warnings).toHaveBeenCalledTimes(broken.length);
  expect(Object.keys(providers).filter((name) => alive.has(name))).toEqual(
    Object.keys(providers).filter((name) => !broken.includes(name)),
  );
  view.dispose();
  expect(held(view.renderer)).toEqual({ geometries: 0, textures: 0, programs: 0 });
});

it("builds a street that takes a slow phone 15 s", async () => {
  const now = performance.now.bind(performance);
  let workedMs = 0;
  vi.spyOn(performance, "now").mockImplementation(() => now() + workedMs);
  const view = newView("low", undefined, {
    ...emptyWorld,
    *createDecor() {
      yield;
      return {
        group: new Group(),
        dispose() {},
        *section() {
          for (let house = 0; house < 5; house++, yield) workedMs += 3000;
          return { group: Object.assign(new Group(), { name: "street" }), dispose() {} };
        },
      };
    },
  });
  await view.build(() => {});
  expect(view.scene.getObjectByName("street")).toBeDefined();
  view.dispose();
});

it("draws on when something that stands there fails later", async () => {
  const errors = vi.spyOn(console, "error").mockImplementation(() => {});
  const fail = () => {
    throw new Error("broken");
  };
  const piece = { group: new Group(), update: fail, dispose() {} };
  const view = newView("low", undefined, {
    createWater: (...site) => ({ ...emptyWorld.createWater(...site), update: fail, setReflections: fail }),
    *createVegetation(...site) {
      return { ...(yield* emptyWorld.createVegetation(...site)), update: fail, refreshAll: fail, setQuality: fail };
    },
    *buildLandmarkGroup() {
      yield;
      return { ...piece };
    },
    *createDecor() {
      yield;
      return {
        *section() {
          yield;
          return { ...piece, group: new Group() };
        },
        update: fail,
        dispose() {},
      };
    },
  });
  await view.build(() => {});
  expect(errors).toHaveBeenCalledTimes(3);
  const { render } = view.renderer.info;
  view.frame(moment(0));
  const told = errors.mock.calls.length;
  view.frame(moment(1));
  expect([told > 6, errors.mock.calls.length === told, render.calls > 0]).toEqual([true, true, true]);
  view.dispose();
});

it("keeps the mountains to the main road, however long the way over a side road was", async () => {
  const update = vi.spyOn(MountainBackdrop.prototype, "update");
  const view = newView("low", undefined, emptyWorld);
  await view.build(() => {});
  for (const ringsM of [1500, null, 4000]) view.frame({ ...moment(2500), ringsM });
  expect(update.mock.calls.map(([lapM]) => lapM)).toEqual([1500, 1500, 4000]);
  view.dispose();
});

it("gives up shadows, rays, glow and the light of lamps in the middle of a ride, and takes the old picture along until the new one is ready", async () => {
  const scaler = new RenderScaler();
  const view = newView("high", scaler, {}, layout, { worldTime: "night" });
  const lampsThatLight = () => {
    let count = 0;
    view.scene.traverseVisible((light) => {
      if (light instanceof PointLight) count++;
    });
    return count;
  };
  await view.build(() => {});
  view.addRider("self", "self", defaultLook);
  const cube = Object.assign(new Mesh(new BoxGeometry(), new MeshBasicMaterial()), { frustumCulled: false });
  view.scene.add(cube);
  view.frame(moment(0));
  // A slow driver isn't done with the cube's new shader, while frames still draw it with the old one.
  const shader = () =>
    (view.renderer.properties.get(cube.material) as { currentProgram: { isReady: () => boolean } }).currentProgram;
  const old = shader();
  let asked = 0;
  let isLinked = false;
  const compile = view.renderer.compile.bind(view.renderer);
  vi.spyOn(view.renderer, "compile").mockImplementation((...scene) => {
    const materials = compile(...scene);
    if (shader() !== old) shader().isReady = () => ++asked > 0 && isLinked;
    return materials;
  });
  const step = vi
    .spyOn(scaler, "push")
    .mockReturnValueOnce({ kind: "tier", step: -1 })
    .mockReturnValueOnce({ kind: "tier", step: -1 })
    .mockReturnValue(undefined);
  view.frame(moment(1));
  await expect
    .poll(() => {
      view.frame(moment(2));
      return asked;
    })
    .toBeGreaterThan(5);
  expect(shader()).toBe(old);
  expect([view.profile.tier, view.renderer.shadowMap.enabled, lampsThatLight()]).toEqual(["medium", true, 4]);
  // The scaler isn't asked yet whether that has helped.
  expect(step).toHaveBeenCalledTimes(1);
  isLinked = true;
  await expect
    .poll(() => {
      view.frame(moment(2));
      return view.profile.tier;
    })
    .toBe("low");
  await expect.poll(() => [view.renderer.shadowMap.enabled, lampsThatLight()]).toEqual([false, 0]);
  const programs = view.renderer.info.programs?.length;
  view.frame(moment(3));
  expect(view.renderer.info.programs?.length).toBe(programs);
  expect(step).toHaveBeenCalledTimes(3);
  cube.geometry.dispose();
  cube.material.dispose();
  view.dispose();
  expect(held(view.renderer)).toEqual({ geometries: 0, textures: 0, programs: 0 });
});

it("goes on asking how fast it is after a change that failed", async () => {
  const scaler = new RenderScaler();
  const view = newView("medium", scaler, emptyWorld);
  await view.build(() => {});
  vi.spyOn(console, "warn").mockImplementation(() => {});
  vi.spyOn(WorldLight.prototype, "fit").mockImplementationOnce(() => {
    throw new Error("no memory left");
  });
  const step = vi.spyOn(scaler, "push").mockReturnValueOnce({ kind: "tier", step: -1 }).mockReturnValue(undefined);
  view.frame(moment(0));
  await expect
    .poll(() => {
      view.frame(moment(1));
      return step.mock.calls.length;
    })
    .toBeGreaterThan(1);
  view.dispose();
});

it("keeps its picture until the first plainer one is drawn", async () => {
  const scaler = new RenderScaler();
  const view = newView("medium", scaler, emptyWorld);
  await view.build(() => {});
  vi.spyOn(scaler, "push").mockReturnValueOnce({ kind: "tier", step: -1 });
  const change = vi.spyOn(ScenePicture.prototype, "changeQuality");
  view.frame(moment(0));
  const emptied = vi.spyOn(view.renderer, "setSize");
  expect([await change.mock.results[0].value, emptied.mock.calls.length]).toEqual([true, 0]);
  view.frame(moment(1));
  expect(emptied).toHaveBeenCalled();
  view.dispose();
});

it("draws after a change of size, which empties the canvas", async () => {
  const scaler = new RenderScaler();
  const view = newView("low", scaler, emptyWorld);
  await view.build(() => {});
  vi.spyOn(scaler, "push").mockReturnValue({ kind: "scale", scale: 1 });
  const [resized, drawn] = [vi.spyOn(view.renderer, "setSize"), vi.spyOn(view.renderer, "render")];
  view.frame(moment(0));
  expect(drawn.mock.invocationCallOrder.at(-1)).toBeGreaterThan(resized.mock.invocationCallOrder.at(-1)!);
  view.dispose();
});

it("keeps its picture in a window that changes, until the next one is drawn", async () => {
  const view = newView("low", undefined, emptyWorld);
  await view.build(() => {});
  view.frame(moment(0));
  const canvas = view.renderer.domElement;
  const widths = [canvas.width];
  canvas.parentElement!.style.width = "480px";
  await new Promise((next) => {
    requestAnimationFrame(() => requestAnimationFrame(next));
  });
  widths.push(canvas.width);
  view.frame(moment(1));
  widths.push(canvas.width);
  expect(widths.map((width) => width / widths[0])).toEqual([1, 1, 1.5]);
  view.dispose();
});
