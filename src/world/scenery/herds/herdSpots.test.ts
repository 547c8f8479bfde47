import {
  AnimationClip,
  Bone,
  BoxGeometry,
  BufferAttribute,
  Group,
  InstancedMesh,
  Matrix4,
  Mesh,
  MeshStandardMaterial,
  type Object3D,
  Quaternion,
  QuaternionKeyframeTrack,
  Skeleton,
  SkinnedMesh,
  Vector3,
} from "three";
import { expect, it, vi } from "vitest";
import { bytesPerCall } from "../../../../tests/tools/bytesPerCall";
import { modelGeometry } from "../../files/models/modelGeometry";
import { eggSink } from "../decor/eggSink";
import { type AnimatedActor, makeAnimatedActor } from "./animatedActor";
import type { HerdKit } from "./herdKit";
import { HerdSpots } from "./herdSpots";
import { modelTemplate } from "./modelTemplate";
import { posedGeometry } from "./posedGeometry";

const turn = (angle: number) => new Quaternion().setFromAxisAngle(new Vector3(1, 0, 0), angle).toArray();

/**
 * A cow's file: a box with a neck that it can lower, and a horn that hangs on the neck. It doesn't stand in the middle,
 * and is scaled to twice its size.
 */
function cowFile(): { scene: Group; animations: AnimationClip[] } {
  const body = Object.assign(new Bone(), { name: "body" });
  const neck = Object.assign(new Bone(), { name: "neck" });
  body.position.set(0.5, 1, 0);
  neck.position.set(0, 0.4, 0.6);
  const shape = new BoxGeometry(0.8, 1.5, 2.5, 1, 1, 4).translate(0.5, 0.75, 0);
  const { position } = shape.attributes;
  const joints = Uint8Array.from({ length: 4 * position.count }, (_, i) =>
    Number(i % 4 === 0 && position.getZ(i >> 2) > 0.3),
  );
  shape.setAttribute("skinIndex", new BufferAttribute(joints, 4));
  shape.setAttribute(
    "skinWeight",
    new BufferAttribute(
      Float32Array.from(joints, (_, i) => Number(i % 4 === 0)),
      4,
    ),
  );
  const skin = new SkinnedMesh(shape, new MeshStandardMaterial({ name: "fell" }));
  const horn = new Mesh(new BoxGeometry(0.1, 0.3, 0.1), new MeshStandardMaterial({ name: "horn" }));
  horn.position.set(0, 0.3, 0.5);
  neck.add(horn);
  body.add(neck);
  const scene = new Group().add(skin, body);
  scene.scale.setScalar(2);
  scene.updateMatrixWorld(true);
  skin.bind(new Skeleton([body, neck]), skin.matrixWorld);
  const clip = (name: string, angle: number) =>
    new AnimationClip(name, 2, [
      new QuaternionKeyframeTrack("neck.quaternion", [0, 1, 2], [turn(angle), turn(angle / 2), turn(angle)].flat()),
    ]);
  return { scene, animations: [clip("Idle", 0.1), clip("Eat", 1.2)] };
}

const template = modelTemplate("an_cow", cowFile())!;
const material = new MeshStandardMaterial();
const still = modelGeometry(
  { name: "an_cow", size: template.size, parts: [{ geometry: template.geometry, color: material.color, name: "" }] },
  { height: 1.5 },
);
const eating = template.rig.motions.find(({ name }) => name === "Eat")!;

/** Works out where a vertex is, as the graphics card does. */
function placeOf(
  {
    geometry: {
      attributes: { position, skinIndex, skinWeight },
    },
    skeleton: { boneMatrices },
    matrix,
  }: SkinnedMesh,
  i: number,
): number[] {
  const place = new Vector3();
  for (let k = 0; k < 4; k++) {
    const joint = new Matrix4().fromArray([...boneMatrices!], 16 * skinIndex.getComponent(i, k));
    place.addScaledVector(
      new Vector3().fromBufferAttribute(position, i).applyMatrix4(joint),
      skinWeight.getComponent(i, k),
    );
  }
  return place.applyMatrix4(matrix).toArray();
}

function corners(actor: AnimatedActor): number[] {
  const mesh = actor.object.children[0] as SkinnedMesh;
  return Array.from({ length: mesh.geometry.attributes.position.count }, (_, i) => placeOf(mesh, i)).flat();
}

it("stands exactly like the still form that it takes over from, and moves from there", () => {
  const scale = 1.5 / template.size.y;
  for (const [pose, shape] of [
    [undefined, still],
    [eating.name, posedGeometry(template, eating.poses).scale(scale, scale, scale)],
  ] as const) {
    const actor = makeAnimatedActor(template, material, 1.5, 0);
    actor.stand(pose, 0);
    actor.update(0);
    const wanted = [...shape.attributes.position.array];
    const found = corners(actor);
    expect(Math.max(...found.map((value, i) => Math.abs(value - wanted[i])))).toBeLessThan(1e-5);
    actor.play(pose ? "Idle" : "Eat", 1);
    actor.update(0.05);
    const moved = Math.max(...corners(actor).map((value, i) => Math.abs(value - wanted[i])));
    expect([moved > 0, moved < 0.2]).toEqual([true, true]);
    expect(actor.play("Fly")).toBe(false);
    actor.dispose();
  }
});

it("holds a clip that is a single pose", () => {
  const pose = new AnimationClip("Idle", 0, [new QuaternionKeyframeTrack("neck.quaternion", [0], turn(0.5))]);
  const actor = makeAnimatedActor(modelTemplate("an_cow", { ...cowFile(), animations: [pose] })!, material, 1.5, 0.5);
  actor.play("Idle", 0);
  actor.update(0.1);
  expect(corners(actor).every(Number.isFinite)).toBe(true);
});

const animal = (name: string, x: number) => ({
  name,
  x,
  y: 0,
  z: 0,
  yaw: 1,
  scale: 1,
  heightM: 1.5,
  swims: name === "an_duck",
});

/** A herd in a row, 4 m apart, from 20 m on. */
async function herd(names: readonly string[], more: Partial<HerdKit> = {}, eye: Vector3 | undefined = new Vector3()) {
  const sink = eggSink(new Group());
  const load = vi.fn(async () => template);
  const spots = new HerdSpots(
    {
      many: (geometry, count) => new InstancedMesh(geometry, material, count),
      actorMaterial: material,
      stillForm: () => ({ geometry: still }),
      template: load,
      ...more,
    },
    sink,
    eye,
  );
  for (const _ of spots.build(names.map((name, i) => animal(name, 20 + 4 * i)))) {
    /* to its end */
  }
  const {
    group,
    group: { children },
    animators,
  } = sink;
  const actors = () => children.filter(({ name }) => name.startsWith("animal-"));
  let timeS = 0;
  const live = async (seconds: number) => {
    for (const endS = timeS + seconds; timeS < endS; timeS += 0.05) {
      animators.forEach((animate) => {
        animate(timeS);
      });
      await Promise.resolve();
      await Promise.resolve();
      await Promise.resolve();
      for (const actor of actors())
        actor.traverse((object: Object3D) => {
          (object.onAfterRender as () => void)();
        });
    }
  };
  const hidden = () => {
    const {
      instanceMatrix: { array },
      count,
    } = children.find((child) => "isInstancedMesh" in child) as InstancedMesh;
    return Array.from({ length: count }, (_, i) => array[16 * i]).filter((scale) => scale === 0).length;
  };
  return { sink, group, eye, actors, live, hidden, load };
}

it("wakes the ten nearest that can move, and lets them stand still again behind the rider", async () => {
  const { sink, eye, actors, live, hidden } = await herd(["an_goat", ...Array.from({ length: 12 }, () => "an_cow")]);
  await live(2);
  expect([actors().length, hidden()]).toEqual([8, 8]);
  eye!.x = 30;
  await live(4);
  expect([actors().length, hidden()]).toEqual([10, 10]);
  expect(Math.max(...actors().map(({ position }) => position.x))).toBeLessThan(64);
  eye!.x = 400;
  await live(1);
  expect(actors().length).toBe(10);
  await live(1.5);
  expect([actors().length, hidden()]).toEqual([0, 0]);
  eye!.x = 30;
  await live(1);
  sink.owned.dispose();
  expect(actors().length).toBe(0);
});

it("wakes nobody whose file comes when the rider is 64 m away, after the section has gone, or at all without an eye", async () => {
  const arrivals: (() => void)[] = [];
  const late = () =>
    new Promise<typeof template>((resolve) => {
      arrivals.push(() => {
        resolve(template);
      });
    });
  for (const leave of [
    ({ eye }: Awaited<ReturnType<typeof herd>>) => {
      eye!.x = -44;
    },
    ({ sink }: Awaited<ReturnType<typeof herd>>) => {
      sink.owned.dispose();
    },
  ]) {
    const waiting = await herd(["an_cow"], { template: late });
    await waiting.live(0.2);
    leave(waiting);
    arrivals.pop()!();
    await waiting.live(0.2);
    expect(waiting.actors()).toEqual([]);
  }
  const { sink, load } = await herd(["an_cow"], {}, undefined);
  expect([sink.animators.length, load.mock.calls.length]).toEqual([1, 0]);
});

it("leaves next to no garbage", async () => {
  const { sink, live } = await herd(Array.from({ length: 12 }, () => "an_cow"));
  await live(2);
  let timeS = 2;
  expect(
    bytesPerCall(() => {
      sink.animators[0]((timeS += 1 / 60));
    }),
  ).toBeLessThan(300);
});

it("lets birds swim on ahead, together, whether they are awake or not", async () => {
  const { sink, live, group, actors } = await herd(["an_duck", "an_duck"], {}, new Vector3(-33, 0, 0));
  await live(1);
  expect(actors()).toHaveLength(1);
  const places = () => {
    const still = group.children.find((child): child is InstancedMesh => "isInstancedMesh" in child)!;
    return [actors()[0].position.x, still.instanceMatrix.array[16 + 12]];
  };
  const before = places();
  let timeS = 1;
  const [awake, asleep] = (
    sink.animators.forEach((animate) => {
      animate((timeS += 1));
    }),
    places()
  );
  expect(awake).not.toBeCloseTo(before[0]);
  expect(awake - before[0]).toBeCloseTo(asleep - before[1]);
});
