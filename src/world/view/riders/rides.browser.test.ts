import { afterEach, beforeAll, expect, it, vi } from "vitest";
import { held, replaceGraphics } from "../../../../tests/tools/countingRenderer";
import { watchLeftovers } from "../../../../tests/tools/leftovers";
import { defaultSettings } from "../../../core/settings";
import { sleep } from "../../../core/sleep";
import { buildWorldLayout } from "../../landscape/worldLayout";
import { RenderScaler } from "../../quality/renderScaler";
import type { MotionState, RiderSnapshot, WorldFrameState } from "../../records";
import { loadRiderModels } from "../../riders/body/loadRiderModels";
import { loadSkinTexture, skinPx } from "../../riders/body/skinTextures";
import { type Figures, loadFigures } from "../../riders/figure/figures";
import { companionLook, defaultLook } from "../../riders/looks";
import { routeCatalog } from "../../routes/catalog";
import { PhotoTexturePacks } from "../../terrain/surface/photoTexturePacks";
import { Terrain } from "../../terrain/terrain";
import { emptyWorld } from "../providers";
import { ScenePicture } from "../scenePicture";
import { WorldView } from "../worldView";

beforeAll(replaceGraphics);
afterEach(() => {
  vi.restoreAllMocks();
  document.body.replaceChildren();
});

const motion = { speedMs: 10, crankRad: 0, wheelRad: 0, standing: false, drops: 0, tuck: 0 } as MotionState;
/** Loads the skins of all riders beforehand: what a skin replaces in the middle of a ride would be counted, too. */
async function loadSkins(): Promise<void> {
  const bodies = (await loadRiderModels())!;
  for (const { face, material } of [bodies, bodies.female!]) {
    for (const { file } of face!.skins.values()) if (file) await loadSkinTexture(file, material.map!, skinPx(false));
  }
}

const names = ["Lena", "Jonas", "Mara", "Tarek"];

it("holds the same on the graphics card at the end of each of five rides, though the tier changes and others join midway, and links nothing in a frame", async () => {
  const layout = buildWorldLayout(routeCatalog[0]);
  const host = document.createElement("main");
  host.style.cssText = "width:320px;height:180px";
  document.body.append(host);
  await loadSkins();
  const photos = vi.spyOn(PhotoTexturePacks.prototype, "want");
  // All ground comes at once: while it comes bit by bit, coarser pieces stand in for others, and how many depends on
  // the machine.
  const update = Reflect.get(Terrain.prototype, "update") as Terrain["update"];
  vi.spyOn(Terrain.prototype, "update").mockImplementation(function (this: Terrain, x, z, _, extra) {
    return update.call(this, x, z, Infinity, extra);
  });
  const ends: unknown[] = [];
  for (let ride = 0; ride < 5; ride++) {
    const leftovers = watchLeftovers();
    const scaler = new RenderScaler({ warmupS: Infinity });
    let figures: Figures | undefined;
    const view = new WorldView(host, layout, {
      level: 2,
      isAuto: true,
      settings: { ...defaultSettings, graphics: "high", worldTime: "noon", worldWeather: "sun" },
      scaler,
      providers: { ...emptyWorld, loadFigures: async () => (figures = await loadFigures()) },
    });
    await view.build(() => {});
    await (photos.mock.contexts.at(-1) as PhotoTexturePacks).ready();
    const riders = new Map<string, RiderSnapshot>();
    const join = (
      id: string,
      kind: "self" | "ghost" | "bot",
      i: number,
      ...more: [label?: string, bikeType?: "gravel" | "stadtrad"]
    ) => {
      const [label, bikeType] = more;
      view.addRider(id, kind, kind === "bot" ? companionLook(i) : defaultLook, label, undefined, bikeType);
      riders.set(id, {
        distM: 100 + 2 * i,
        lateralM: (i % 3) - 1,
        speedMs: 10,
        cadenceRpm: 90,
        powerW: 200,
        finished: false,
        visible: true,
      });
    };
    join("self", "self", 0);
    join("ghost", "ghost", 1);
    for (const [i, name] of names.entries()) join(name, "bot", i + 2, name);
    await view.warmUp();
    await view.startWarmer();

    const { info } = view.renderer;
    let linked = 0;
    let time = 0;
    const frames = async () => {
      // Builds all bikes first. Otherwise, those that are ready sooner would be drawn finely, and which these are
      // differs on a busy machine.
      while (figures!.bikeStats!.queued > 0) figures!.update!(0);
      for (let i = 0; i < 30; i++) {
        const before = new Set(info.programs);
        view.frame({
          time: (time += 0.05),
          dt: 0.05,
          selfId: "self",
          riders,
          pickups: [],
          pickupCursor: 0,
          boostActive: false,
          ringsM: 100,
          mode: "chase",
          intro: 1,
          orbit: false,
          headingRad: 0,
          motion,
          calm: true,
          names: "off",
        } satisfies WorldFrameState);
        linked += info.programs!.filter((program) => !before.has(program)).length;
        await sleep(2);
      }
    };
    // The first frames link the shaders of the effects. In a ride, they come before the start signal.
    await frames();
    linked = 0;
    join("Nina", "bot", 7, "Nina", "stadtrad");
    join("Felix", "bot", 8, "Felix", "gravel");
    await frames();
    expect(linked).toBe(0);
    // What the plainer picture needs is prepared beside the ride, from the frame on in which the scaler asks for it.
    const change = vi.spyOn(ScenePicture.prototype, "changeQuality");
    vi.spyOn(scaler, "push").mockReturnValueOnce({ kind: "tier", step: -1 });
    await frames();
    expect(view.profile.tier).toBe("medium");
    expect(await change.mock.results.at(-1)!.value).toBe(true);
    linked = 0;
    await frames();
    ends.push({ ...held(view.renderer), linked });
    view.dispose();
    expect(held(view.renderer)).toEqual({ geometries: 0, textures: 0, programs: 0 });
    await expect.poll(() => leftovers.count()).toBe(0);
    leftovers.dispose();
  }
  expect(ends[0]).toMatchObject({ linked: 0 });
  expect(ends).toEqual(ends.map(() => ends[0]));
});
