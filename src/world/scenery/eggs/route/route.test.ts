import { Group, type InstancedMesh, PerspectiveCamera, Vector3 } from "three";
import { expect, it } from "vitest";
import { boxModels, boxSite } from "../../../../../tests/tools/boxModels";
import { DecorKit } from "../../decor/decorKit";
import { eggSink } from "../../decor/eggSink";
import { SectionPlacer } from "../../placement/sectionPlacer";
import type { EggContext, RouteEgg } from "../egg";
import { eggSpotRules } from "../planRouteEggs";
import { spoutHeight } from "./spout";

const spot = { x: 1000, z: -500, yaw: 0.4 };

function build(kind: RouteEgg["kind"], { d = 4200, models = boxModels(), isWet = true } = {}) {
  const group = new Group();
  group.position.set(980, 310, -480);
  const sink = eggSink(group);
  const placer = Object.assign(Object.create(SectionPlacer.prototype) as SectionPlacer, {
    groundAt: (x: number) => 300 + 0.05 * (x - 1000),
    world: { field: { waterAt: () => (isWet ? 300 : undefined) } },
  });
  const context: EggContext = { placer, sink, kit: new DecorKit(boxSite(models)) };
  eggSpotRules[kind].build(spot, context, { kind, d, side: 1, x: spot.x, z: spot.z });
  return {
    ...sink,
    show: (timeS: number) => {
      for (const animate of sink.animators) animate(timeS);
    },
  };
}

const part = ({ group }: { group: Group }, name: string) => group.getObjectByName(name)!;

it("lets a whale blow every 8 s, in the water only", () => {
  expect([0, 0.32, 0.64, 1, 3.1, 8.32].map((timeS) => Number(spoutHeight(timeS).toFixed(2)))).toEqual([
    0, 0.5, 1, 0.85, 0, 0.5,
  ]);
  const whale = build("whale");
  whale.show(1);
  const spout = part(whale, "egg-whale-spout");
  expect([spout.visible, spout.scale.y]).toEqual([true, expect.closeTo(0.85)]);
  whale.show(5);
  expect(spout.visible).toBe(false);
  expect(build("whale", { isWet: false }).group.children).toEqual([]);
});

it("lets cows turn to who rides past, the middle one last, and back again", () => {
  const herd = build("cows");
  const cows = part(herd, "egg-cows") as InstancedMesh;
  const camera = new PerspectiveCamera();
  /** How far each looks past the camera. */
  const misses = () =>
    Array.from({ length: 7 }, (_, i) => {
      const at = 16 * i;
      const { array } = cows.instanceMatrix;
      const ahead = new Vector3(array[at + 8], 0, array[at + 10]);
      const place = new Vector3(array[at + 12], array[at + 13], array[at + 14]).add(herd.group.position);
      return ahead.angleTo(camera.position.clone().sub(place).setY(0));
    });
  const look = (fromS: number, forS: number) => {
    camera.updateMatrixWorld();
    for (let timeS = fromS; timeS < fromS + forS; timeS += 0.05) {
      herd.show(timeS);
      cows.onBeforeRender(undefined!, undefined!, camera, undefined!, undefined!, undefined!);
    }
  };
  herd.group.updateMatrixWorld(true);
  const resting = [...cows.instanceMatrix.array];
  camera.position.set(1010, 303, -470);
  look(0, 6);
  const after6S = misses();
  expect(Math.max(...after6S)).toBe(after6S[3]);
  expect(after6S[3]).toBeGreaterThan(0.05);
  look(6, 40);
  expect(Math.max(...misses())).toBeLessThan(0.01);
  camera.position.x += 400;
  look(46, 40);
  expect(Math.max(...resting.map((value, i) => Math.abs(value - cows.instanceMatrix.array[i])))).toBeLessThan(0.01);
  const without = build("cows", { models: new Map() });
  expect([without.group.children, without.still]).toEqual([[], []]);
});

it("leads the tandem around its circle, on the ground, the way it looks", () => {
  const bears = build("tandemBear");
  const tandem = part(bears, "egg-tandemBear");
  for (let timeS = 0; timeS < 17; timeS++) {
    bears.show(timeS);
    const before = tandem.position.clone().add(bears.group.position);
    expect(Math.hypot(before.x - spot.x, before.z - spot.z)).toBeCloseTo(7);
    expect(Math.abs(before.y - 300 - 0.05 * (before.x - 1000))).toBeLessThan(0.05);
    const ahead = new Vector3(1, 0, 0).applyQuaternion(tandem.quaternion);
    const inwards = new Vector3(0, 1, 0)
      .applyQuaternion(tandem.quaternion)
      .dot(new Vector3(spot.x - before.x, 0, spot.z - before.z));
    bears.show(timeS + 0.01);
    expect(tandem.position.clone().add(bears.group.position).sub(before).setY(0).angleTo(ahead.setY(0))).toBeLessThan(
      0.02,
    );
    expect(inwards).toBeGreaterThan(0);
  }
});

it("writes the kilometre on stone and flag", () => {
  const shapes = (d: number) => build("kmGnome", { d }).still.length;
  // 4.2 has a comma, and 42 has none.
  expect(shapes(4200) - shapes(41_998)).toBe(1);
});
