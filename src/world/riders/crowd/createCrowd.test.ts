import {
  DataUtils,
  Group,
  type InstancedMesh,
  PerspectiveCamera,
  Scene,
  type SkinnedMesh,
  Vector3,
  type WebGLRenderer,
} from "three";
import { afterEach, expect, it } from "vitest";
import { countingRenderer, held } from "../../../../tests/tools/countingRenderer";
import { people } from "../../../../tests/tools/people";
import { lerp } from "../../../core/easing";
import { currentQuality, qualityPreset, setCurrentQuality } from "../../quality/preset";
import type { Tier } from "../../quality/tiers";
import type { TrafficSlot } from "../../records";
import { roadProfileHeight } from "../../routes/roadProfile";
import { RoutePath } from "../../routes/routePath";
import { BakedStyles } from "./bake/bakedStyles";
import { createCrowd } from "./createCrowd";
import { JoggerCrowd } from "./joggerCrowd";
import { peopleBudget } from "./peopleBudget";
import { Person } from "./person";
import type { CrowdMember } from "./records";
import { pedestrianStyles } from "./styles";

const usual = currentQuality();
afterEach(() => setCurrentQuality(usual));
const onTier = (tier: Tier) => setCurrentQuality(qualityPreset(tier, false));

const standing = (count: number, more: Partial<CrowdMember> = {}) =>
  Array.from({ length: count }, (_, i): CrowdMember => ({
    x: i,
    z: -6,
    dirRad: 0,
    speed: 0,
    phase: 0.1 * i,
    style: i % 2 ? "woman_casual" : "man_suit",
    ...more,
  }));

function callsOf(renderer: WebGLRenderer, scene: Scene, camera = new PerspectiveCamera()): number {
  renderer.info.reset();
  renderer.render(scene, camera);
  return renderer.info.render.calls;
}

it("draws each figure once, shares one program, and leaves nothing behind", async () => {
  onTier("high");
  const renderer = countingRenderer();
  const scene = new Scene();
  const crowd = createCrowd(scene, standing(12), "medium", { styles: people });
  expect(crowd.object).toMatchObject({ name: "passanten", parent: scene });
  crowd.update(0.1);
  await crowd.ready;
  expect(crowd.object.children.map(({ name }) => name)).toEqual(["passanten-man_suit", "passanten-woman_casual"]);
  expect(callsOf(renderer, scene)).toBe(2);
  expect(held(renderer).programs).toBe(1);
  crowd.dispose();
  crowd.update(0.1);
  expect(scene.children).toEqual([]);
  expect(held(renderer)).toEqual({ geometries: 0, textures: 0, programs: 0 });
});

it("lets people walk as far as their steps carry them", async () => {
  const crowd = createCrowd(new Group(), standing(1, { speed: 1.4, style: "woman_casual" }), "medium", {
    styles: people,
  });
  await crowd.ready;
  const [mesh] = crowd.object.children as InstancedMesh[];
  const anim = () => Array.from(mesh.geometry.attributes.aAnim.array);
  const walkM = (await people.get(pedestrianStyles[1], "both"))!.cycleWalkM;
  crowd.update(0.5);
  expect(anim()).toEqual([0, 24, expect.closeTo(0.7 / walkM, 4)]);
  for (const stepS of [0, 0.5]) crowd.update(stepS, [{ x: 3, z: 4, dirRad: 0, speed: 3 }]);
  expect(anim().slice(0, 2)).toEqual([24, 16]);
  expect(mesh.matrix.elements.slice(12, 15)).toEqual([3, 0, 4]);
  crowd.dispose();
});

it.each([
  ["once", 1],
  ["before they are there", 0.2],
  ["just then", 0.39],
])("nobody jumps from pose to pose who changes their pace %s", async (_, everyS) => {
  const baked = (await people.get(pedestrianStyles[1], "both"))!;
  const texels = baked.vat.image.data as Uint16Array;
  const feet = Array.from({ length: baked.mesh.full.count }, (_, i) => i).filter(
    (i) => baked.mesh.positions[3 * i + 1] < 0.1,
  );
  // Reads how far ahead each vertex of the feet is, as shaders do.
  const ahead = ({ shown: [start, frames, phase] }: Person) => {
    const at = (phase % 1) * frames;
    const [a, b] = [Math.floor(at), (Math.floor(at) + 1) % frames].map(
      (frame) => 4 * (start + frame) * baked.verts + 2,
    );
    return feet.map((i) =>
      lerp(DataUtils.fromHalfFloat(texels[a + 4 * i]), DataUtils.fromHalfFloat(texels[b + 4 * i]), at % 1),
    );
  };
  const stepsM = standing(8).flatMap((member) => {
    const person = new Person(member, true);
    let last: number[] | undefined;
    return Array.from({ length: 240 }, (_, i) => {
      person.follow({ ...member, speed: [0, 1.3, 3, 1.3][Math.floor(i / 60 / everyS) % 4] });
      person.advance(Float64Array.of(1 / 60), baked.clips[person.clip]!, baked);
      const now = ahead(person);
      const most = last ? Math.max(...now.map((z, k) => Math.abs(z - last![k]))) : 0;
      last = now;
      return most;
    });
  });
  // A runner's foot moves by up to 9 cm in a frame.
  expect(Math.max(...stepsM)).toBeLessThan(0.09);
});

it("gives those nearest the camera bodies of their own, in the place of the others", async () => {
  onTier("ultra");
  const crowd = createCrowd(new Group(), standing(10, { style: "woman_casual" }), "high", { styles: people });
  await crowd.ready;
  const [mesh, ...figures] = crowd.object.children as [InstancedMesh, ...SkinnedMesh[]];
  const missing = () =>
    Array.from({ length: 10 }, (_, i) => i).filter((i) => mesh.instanceMatrix.array[16 * i + 5] === 0);
  expect([figures.length, missing()]).toEqual([6, []]);
  crowd.update(0, undefined, new Vector3(0, 0, -6));
  expect(missing()).toEqual([0, 1, 2, 3, 4, 5]);
  expect(figures.every(({ visible, castShadow }) => visible && castShadow)).toBe(true);
  // Only the graphics card poses them: 2,700 vertices would hold up the frame in which the first one comes near.
  let posed = 0;
  for (const figure of figures)
    Object.assign(figure, {
      applyBoneTransform: (_: number, at: Vector3) => {
        posed++;
        return at;
      },
    });
  expect([callsOf(countingRenderer(), new Scene().add(crowd.object) as Scene) > 5, posed]).toEqual([true, 0]);
  crowd.update(0, undefined, new Vector3(21, 0, -6));
  expect(missing()).toEqual([7, 8, 9]);
  expect(figures.filter(({ visible }) => visible)).toHaveLength(3);
  crowd.dispose();
});

it.each([
  ["low", 6, 1000],
  ["medium", 14, 4000],
] as const)(
  "shows %s machines %d people of all crowds that share a budget, each on a dark spot",
  async (tier, most, vertices) => {
    onTier(tier);
    const scene = new Scene();
    const crowds = [0, 1].map((i) =>
      createCrowd(scene, standing(20, { z: -6 - i }), "medium", { pool: true, styles: people }),
    );
    await Promise.all(crowds.map(({ ready }) => ready));
    peopleBudget.see(new PerspectiveCamera());
    for (const crowd of crowds) crowd.update(0.1);
    const meshes = crowds.flatMap(({ object }) => object.children as InstancedMesh[]);
    const isSpot = ({ name }: InstancedMesh) => name === "passanten-shades";
    expect(
      [true, false].map((spots) => meshes.reduce((sum, mesh) => sum + (isSpot(mesh) === spots ? mesh.count : 0), 0)),
    ).toEqual([most, most]);
    expect(meshes[0].geometry.attributes.position.count).toBeLessThan(vertices);
    for (const crowd of crowds) crowd.dispose();
  },
);

it.each([
  [5, 0, 3],
  [11.5, 3, 3],
  [30, 3, 0],
])("draws %d m away %d simple and %d full forms, and shadows of simple ones", async (awayM, simple, full) => {
  onTier("high");
  const scene = new Scene();
  const crowd = createCrowd(scene, standing(3, { x: 0, z: -awayM, style: "woman_casual" }), "medium", {
    pool: true,
    styles: people,
  });
  await crowd.ready;
  peopleBudget.see(new PerspectiveCamera());
  crowd.update(0.1);
  const [mesh] = crowd.object.children as InstancedMesh[];
  const [close] = mesh.children as InstancedMesh[];
  const pass = mesh as unknown as Record<"onBeforeRender" | "onAfterRender", () => void>;
  pass.onBeforeRender();
  expect([mesh.count, close.visible ? close.count : 0]).toEqual([simple, full]);
  pass.onAfterRender();
  expect(mesh.count).toBe(3);
  crowd.dispose();
});

it("goes on without people whose model is missing", async () => {
  const none = new BakedStyles(() => Promise.reject(new Error("404")));
  const crowd = createCrowd(new Group(), standing(3), "high", { styles: none });
  await crowd.ready;
  crowd.update(0.1, undefined, new Vector3());
  expect(crowd.object.children).toEqual([]);
  crowd.dispose();
});

it("has joggers run beside the road, where and how fast their slots say", async () => {
  onTier("high");
  const count = 200;
  const northwards = {
    id: "straight",
    loop: true,
    ds: 2,
    xs: new Float64Array(count).fill(40),
    zs: Float64Array.from({ length: count }, (_, i) => 2 * i),
    alts: new Float64Array(count).fill(12),
  };
  const route = new RoutePath(northwards);
  const scene = new Scene();
  const joggers = new JoggerCrowd(scene, route, 1, 3, { styles: people });
  await joggers.ready;
  const slot = (snap: Partial<TrafficSlot["snap"]>): TrafficSlot => ({
    id: "jogger0",
    look: 0,
    snap: { distM: 0, lateralM: 0, speedMs: 3, cadenceRpm: 0, powerW: 0, finished: false, visible: true, ...snap },
  });
  const slots = [
    slot({ distM: 30 + route.length, lateralM: 5 }),
    slot({ visible: false }),
    slot({ distM: 50, lateralM: -5, reverse: true }),
  ];
  peopleBudget.see(new PerspectiveCamera());
  joggers.update(0.1, slots, new Vector3());
  const [women, men] = scene.children[0].children as InstancedMesh[];
  expect([women.count, men.visible]).toEqual([2, false]);
  const { array } = women.instanceMatrix;
  const placeOf = (i: number) =>
    new Vector3()
      .fromArray(array, 16 * i + 12)
      .applyMatrix4(women.matrix)
      .toArray();
  // To the right of who rides towards +z lies -x.
  expect(placeOf(0)).toEqual([35, expect.closeTo(12 + roadProfileHeight(5), 5), 30]);
  expect(placeOf(1)).toEqual([45, expect.closeTo(12 + roadProfileHeight(5), 5), 50]);
  expect([array[10], array[16 + 10]]).toEqual([expect.closeTo(1), expect.closeTo(-1)]);
  joggers.dispose();
});
