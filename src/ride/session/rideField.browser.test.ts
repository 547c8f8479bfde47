import { afterEach, beforeAll, expect, it } from "vitest";
import { held, replaceGraphics } from "../../../tests/tools/countingRenderer";
import { FastRide } from "../../../tests/tools/fastRide";
import { defaultSettings } from "../../core/settings";
import { sleep } from "../../core/sleep";
import { fullWorld } from "../../world/fullWorld";
import { RenderScaler } from "../../world/quality/renderScaler";
import type { Figures } from "../../world/riders/figure/figures";
import { botLooks, oncomingLooks } from "../../world/riders/looks";
import { routeEntryById } from "../../world/routes/catalog";
import type { WorldProviders } from "../../world/view/providers";
import { WorldView } from "../../world/view/worldView";
import { emptySnapshot } from "../riders/selfRider";
import type { FieldRider } from "./rideField";
import { RideSession } from "./rideSession";

beforeAll(replaceGraphics);
afterEach(() => {
  document.body.replaceChildren();
});

it("keeps nothing of fifty riders who joined in mid-ride and left again: no figure, no name, nothing on the graphics card", async () => {
  const names = new Set<string>();
  const createNameTags: WorldProviders["createNameTags"] = (...parts) => {
    const tags = fullWorld.createNameTags(...parts);
    return {
      ...tags,
      add: (id, ...rest) => {
        names.add(id);
        tags.add(id, ...rest);
      },
      remove: (id) => {
        names.delete(id);
        tags.remove(id);
      },
    };
  };
  let view: WorldView | undefined;
  let figures: Figures | undefined;
  const loadFigures = async () => (figures = await fullWorld.loadFigures());
  const fast = new FastRide({ ghostMs: 8 });
  const host = document.createElement("main");
  host.style.cssText = "width:320px;height:180px";
  document.body.append(host);
  const session = new RideSession(
    host,
    { def: routeEntryById("spiegelsee")!, laps: 1, bots: 2, ghost: true, collect: false, quality: 2 },
    {
      ...fast.parts,
      ports: {
        ...fast.parts.ports,
        createView: (own, layout) =>
          (view = new WorldView(own, layout, {
            level: 2,
            isAuto: false,
            settings: { ...defaultSettings, graphics: "high" },
            providers: { ...fullWorld, createNameTags, loadFigures },
            scaler: new RenderScaler({ warmupS: Infinity }),
          })),
      },
    },
  );
  await session.load(() => {});
  const { field, course, own, traffic } = session.stage!;
  const { scene, renderer } = view!;
  fast.pass(10);
  // Whoever else is on the road stays where they are.
  traffic.update = () => {};
  const { distM } = course;
  /** Rides on the spot, so that the world around stays the same. */
  const ride = (frames: number) => {
    for (let i = 0; i < frames; i++) {
      course.distM = distM;
      fast.pass(0.05);
    }
  };
  // What came into the world last shows after a moment.
  for (let i = 0; i < 100 || !view!.isComplete; i++) {
    ride(1);
    await sleep(5);
  }
  const guest = (id: string, kind: "remote" | "oncoming", i: number): FieldRider => ({
    rider: {
      id,
      kind,
      name: kind === "remote" ? id : "",
      snapshot: {
        ...emptySnapshot(),
        distM: own.snapshot.distM + 4 + (i % 5),
        speedMs: 8,
        reverse: kind === "oncoming",
      },
    },
    look: (kind === "remote" ? botLooks : oncomingLooks)[i % 4],
  });
  // Bikes are kept for the next who rides the same one, so each is built before anything is counted.
  for (let i = 0; i < 8; i++) {
    const { rider, look } = guest(i < 4 ? "net:ada" : "oncoming9", i < 4 ? "remote" : "oncoming", i);
    field.join({ rider, look });
    do {
      await sleep(5);
      ride(3);
    } while (figures!.bikeStats!.queued > 0);
    field.leave(rider.id);
  }
  const state = () => ({
    ...held(renderer),
    figures: scene.children.length,
    names: [...names],
    riders: field.riders.length,
  });
  const before = state();
  for (let i = 0; i < 50; i++) {
    // Whoever joins is prepared first: every other one leaves before they are seen.
    const isSeen = i % 2 === 0;
    field.join(guest("net:ada", "remote", i));
    field.join(guest("oncoming9", "oncoming", i));
    ride(2);
    expect(state()).toMatchObject({
      figures: before.figures + 2,
      names: [...before.names, "net:ada"],
      riders: before.riders + 2,
    });
    while (isSeen && held(renderer).textures < before.textures + 2) {
      await sleep(5);
      ride(1);
    }
    field.leave("net:ada");
    field.leave("oncoming9");
    ride(1);
    await sleep(i % 10);
  }
  await sleep(500);
  await expect
    .poll(() => {
      ride(1);
      return state();
    })
    .toEqual(before);
  session.dispose();
  expect(held(renderer)).toEqual({ geometries: 0, textures: 0, programs: 0 });
});
