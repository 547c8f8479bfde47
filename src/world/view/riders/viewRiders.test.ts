import { Group, PerspectiveCamera, Scene, Texture, Vector3 } from "three";
import { expect, it, vi } from "vitest";
import { hillyLoop } from "../../../../tests/tools/hillyWorld";
import { whole } from "../../../core/steps";
import type { AvatarPose, BikeLevel, MotionState, RiderFigure, RiderSnapshot } from "../../records";
import type { FigureOptions } from "../../riders/figure/figures";
import { defaultLook } from "../../riders/looks";
import { RouteIndex } from "../../routes/routeIndex";
import { RoutePath } from "../../routes/routePath";
import { emptyFigures } from "../providers";
import { placeBlobShadow } from "./blobShadow";
import { riderPose, ViewRiders } from "./viewRiders";

const road = hillyLoop();
const roadIndex = new RouteIndex(road);
const at = (distM: number, more: Partial<RiderSnapshot> = {}): RiderSnapshot => ({
  distM,
  lateralM: 0,
  speedMs: 8,
  cadenceRpm: 90,
  powerW: 200,
  finished: false,
  visible: true,
  ...more,
});
const pose = (snap: RiderSnapshot) =>
  riderPose(snap, road, { x: 0, y: 0, z: 0, yaw: 0, pitch: 0, lean: 0, cadenceRpm: 0, speedMs: 0 });

/**
 * Shows a rider `awayM` metres from the camera for eight frames. Returns whether they are seen, and the seconds that
 * each full pose made up for.
 */
function seen(awayM: number, id = "bot0"): { shown: boolean; steps: number[] } {
  const steps: number[] = [];
  const figure: RiderFigure = {
    root: new Group(),
    update: (_: AvatarPose, stepS) => steps.push(stepS),
    setBlobShadow() {},
    setBlobSun() {},
    dispose() {},
  };
  const riders = new ViewRiders(
    new Scene(),
    {
      *create() {
        yield;
        return figure;
      },
      dispose() {},
    },
    new Texture(),
    () => {},
    roadIndex,
  );
  const { root } = riders.add(id, "bot", defaultLook);
  const { x, y, z } = pose(at(100));
  const camera = new PerspectiveCamera();
  camera.position.set(x, y + 1 + awayM, z);
  for (let i = 0; i < 8; i++)
    riders.update(new Map([[id, at(100)]]), "self", road, {} as MotionState, camera, false, 1);
  return { shown: root.visible, steps };
}

it.each([
  { awayM: 3.1, shown: false, steps: [] },
  { awayM: 3.3, shown: true, steps: [1, 1, 1, 1, 1, 1, 1, 1] },
  { awayM: 100, shown: true, steps: [2, 2, 2, 2] },
  { awayM: 449, shown: true, steps: [4, 4] },
  { awayM: 451, shown: false, steps: [] },
])("poses a rider $awayM m away as often as one can see it", ({ awayM, shown, steps }) => {
  expect(seen(awayM)).toEqual({ shown, steps });
});

it("keeps somebody whom the orbiting camera came near out of the picture until it is back", () => {
  const riders = new ViewRiders(new Scene(), emptyFigures(), new Texture(), () => {}, roadIndex);
  const { root } = riders.add("bot0", "bot", defaultLook);
  const { x, y, z } = pose(at(100));
  const camera = new PerspectiveCamera();
  const isShown = (awayM: number, isOrbiting: boolean) => {
    camera.position.set(x, y + 1 + awayM, z);
    riders.update(new Map([["bot0", at(100)]]), "self", road, {} as MotionState, camera, false, 0.1, isOrbiting);
    return root.visible;
  };
  expect([isShown(4.9, false), isShown(5.1, true), isShown(4.9, true), isShown(8, true), isShown(8, false)]).toEqual([
    true,
    true,
    false,
    false,
    true,
  ]);
});

it.each([
  { fov: 60, level: "far", hasShadow: false },
  { fov: 20, level: "medium", hasShadow: true },
])("draws a bike 40 m away as near as it looks through a lens of $fov°", ({ fov, level, hasShadow }) => {
  const bike: { bikeLevel?: BikeLevel; hasShadow?: boolean } = { bikeLevel: "low" };
  const figure: RiderFigure = Object.assign(bike, whole(emptyFigures().create(defaultLook, {} as FigureOptions)), {
    bikeLevel: "low" as const,
    setBikeLevel(next: BikeLevel) {
      bike.bikeLevel = next;
      return true;
    },
    setBikeShadow(isCast: boolean) {
      bike.hasShadow = isCast;
    },
  });
  const riders = new ViewRiders(
    new Scene(),
    {
      *create() {
        yield;
        return figure;
      },
      dispose() {},
    },
    new Texture(),
    () => {},
    roadIndex,
  );
  riders.add("bot0", "bot", defaultLook);
  const { x, y, z } = pose(at(100));
  const camera = new PerspectiveCamera(fov);
  camera.position.set(x, y + 41, z);
  for (let i = 0; i < 3; i++) {
    riders.update(new Map([["bot0", at(100)]]), "self", road, {} as MotionState, camera, false, 1);
    riders.rankBikes(1, true);
  }
  expect(bike).toMatchObject({ bikeLevel: level, hasShadow });
});

it("never hides the own rider for their distance", () => {
  expect([seen(1, "self").shown, seen(900, "self").shown]).toEqual([true, true]);
});

it("turns those who come towards us round, and their slope with them", () => {
  const [our, their] = [pose(at(1000)), pose(at(1000, { reverse: true }))];
  expect(our.pitch).toBeGreaterThan(0.01);
  expect([their.yaw - our.yaw, their.pitch]).toEqual([expect.closeTo(Math.PI), -our.pitch]);
});

it.each([
  { where: "in the sun", sunShadow: 1, withMaps: [0.32, 0], without: [0.75, 1.5] },
  { where: "in rain", sunShadow: 0.3, withMaps: [0.586, 0], without: [0.715, 0] },
])("lays as much shadow below a rider $where as the sun leaves to do", ({ sunShadow, withMaps, without }) => {
  const seen = (hasShadowMaps: boolean) => {
    const figure = {
      ...whole(emptyFigures().create(defaultLook, {} as FigureOptions)),
      setBlobShadow: vi.fn(),
      setBlobSun: vi.fn(),
    };
    placeBlobShadow(figure, hasShadowMaps, sunShadow, new Vector3(0.6, 0.6, 0), 1);
    return [figure.setBlobShadow.mock.calls[0][0], figure.setBlobSun.mock.calls[0][2]] as number[];
  };
  for (const [hasMaps, expected] of [
    [true, withMaps],
    [false, without],
  ] as const) {
    expect(seen(hasMaps)).toEqual(expected.map((value) => expect.closeTo(value) as number));
  }
});

it("lays another shadow below whoever rides into a tunnel, and the old one outside again", () => {
  const placed = vi.fn();
  const figures = emptyFigures();
  const riders = new ViewRiders(new Scene(), figures, new Texture(), (_, isInTunnel) => placed(isInTunnel), roadIndex);
  riders.add("self", "self", defaultLook);
  const main = Object.assign(hillyLoop(), { tunnels: [[200, 300]] });
  for (const distM of [190, 210, 290, 310])
    riders.update(new Map([["self", at(distM)]]), "self", main, {} as MotionState, new PerspectiveCamera(), false, 0.1);
  expect(placed.mock.calls.flat()).toEqual([false, true, false]);
});

it("keeps whoever turns off on top of the main road, which covers the side road at first", () => {
  const below = (byM: number) => new RoutePath({ ...road, alts: road.alts.map((alt) => alt - byM) });
  const heights: number[] = [];
  const figure = {
    ...whole(emptyFigures().create(defaultLook, {} as FigureOptions)),
    update: ({ y }: AvatarPose) => {
      heights.push(y);
    },
  };
  const riders = new ViewRiders(
    new Scene(),
    {
      *create() {
        yield;
        return figure;
      },
      dispose() {},
    },
    new Texture(),
    () => {},
    roadIndex,
  );
  riders.add("self", "self", defaultLook);
  // The second side road lies 5 m lower, as under a bridge.
  for (const path of [below(0.12), below(5)])
    riders.update(
      new Map([["self", at(100, { path })]]),
      "self",
      road,
      {} as MotionState,
      new PerspectiveCamera(),
      false,
      0.1,
    );
  const { y } = pose(at(100));
  expect(heights).toEqual([expect.closeTo(y), expect.closeTo(y - 5)]);
});

it("goes on without those who can't be drawn", () => {
  const errors = vi.spyOn(console, "error").mockImplementation(() => {});
  const fail = () => {
    throw new Error("broken");
  };
  const { create, dispose } = emptyFigures();
  const update = vi.fn();
  const scene = new Scene();
  const riders = new ViewRiders(
    scene,
    {
      *create(look, options) {
        return options.key === "bot0"
          ? fail()
          : { ...(yield* create(look, options)), update: options.key === "bot1" ? fail : update };
      },
      update: fail,
      dispose,
    },
    new Texture(),
    () => {},
    roadIndex,
  );
  const ids = ["bot0", "bot1", "bot2"];
  for (const id of ids) riders.add(id, "bot", defaultLook, undefined, id);
  const camera = new PerspectiveCamera();
  camera.position.copy(pose(at(90)) as unknown as Vector3);
  for (let i = 0; i < 2; i++)
    riders.update(new Map(ids.map((id) => [id, at(100)])), "self", road, {} as MotionState, camera, false, 0.1);
  expect(update).toHaveBeenCalledTimes(2);
  expect(errors).toHaveBeenCalledTimes(3);
  riders.dispose();
  expect(scene.children).toEqual([]);
  errors.mockRestore();
});
