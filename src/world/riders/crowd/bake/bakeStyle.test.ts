import { DataUtils, type Object3D, type SkinnedMesh } from "three";
import { expect, it } from "vitest";
import { readPerson } from "../../../../../tests/tools/people";
import type { ClipName } from "../records";
import { pedestrianStyles, tintSlots } from "../styles";
import { type BakedStyle, bakeStyle } from "./bakeStyle";
import type { BakeLevel } from "./personMesh";

const woman = pedestrianStyles.find(({ id }) => id === "woman_casual")!;

function baked(
  level: BakeLevel,
  { scene, animations }: Awaited<ReturnType<typeof readPerson>>,
): BakedStyle | undefined {
  const steps = bakeStyle(woman, level, scene, animations);
  for (;;) {
    const step = steps.next();
    if (step.done) return step.value;
  }
}

/** Reads a texel's first three numbers as shaders do. */
function texel({ vat }: BakedStyle, at: number): number[] {
  return Array.from((vat.image.data as Uint16Array).subarray(4 * at, 4 * at + 3), (half) =>
    DataUtils.fromHalfFloat(half),
  );
}

const placeIn = (style: BakedStyle, clip: ClipName, frame: number, vertex: number) =>
  texel(style, (style.clips[clip]!.start + frame) * style.verts + vertex);

it("keeps all frames of both forms of a figure", async () => {
  const model = await readPerson(woman.file);
  let verts = 0;
  model.scene.traverse((part) => {
    verts += (part as SkinnedMesh).isSkinnedMesh ? (part as SkinnedMesh).geometry.attributes.position.count : 0;
  });
  const both = baked("both", model)!;
  expect(both).toMatchObject({ lod: true, verts, texW: 1024, nativeWave: true });
  expect(both.vat.image).toMatchObject({ width: 1024, height: Math.ceil((108 * verts) / 1024) });
  expect(both.clips).toMatchObject({
    Walk: { start: 0, frames: 24 },
    Run: { start: 24 },
    Idle: { start: 40 },
    Clap: { start: 60 },
    Wave: { start: 76 },
    Sit: { start: 92, frames: 16 },
  });
  // She takes real steps, and stands on the ground at her full height.
  expect(both.cycleWalkM).toBeCloseTo(1.35, 1);
  expect(both.cycleRunM).toBeCloseTo(2.5, 0);
  const heights = Array.from({ length: both.verts }, (_, vertex) => placeIn(both, "Idle", 0, vertex)[1]);
  expect(Math.min(...heights)).toBeCloseTo(0, 1);
  expect(Math.max(...heights)).toBeCloseTo(1.72, 2);
  // Soles look down: -1 along the second of the packed normal's two parts.
  const lowest = both.clips.Idle!.start * both.verts + heights.indexOf(Math.min(...heights));
  expect((both.vat.image.data as Uint16Array)[4 * lowest + 3] >> 8).toBeLessThan(40);

  // Sleeves end at the wrists and trousers at the ankles, far below elbows and knees; the chest belongs to no limb.
  const { aVid } = both.geometry.attributes;
  const farthest = (slot: number) =>
    Math.max(...Array.from({ length: aVid.count }, (_, i) => (aVid.getY(i) % 8 === slot ? aVid.getZ(i) : -1)));
  expect(farthest(tintSlots.top)).toBeCloseTo(0.22, 1);
  expect(farthest(tintSlots.bottom)).toBeCloseTo(0.46, 1);
  const chest = Array.from({ length: aVid.count }, (_, i) => i).filter(
    (i) => aVid.getY(i) % 8 === tintSlots.top && Math.abs(both.geometry.attributes.position.getX(i)) < 0.08,
  );
  expect(Math.max(...chest.map((i) => aVid.getZ(i)))).toBe(-1);

  const low = baked("low", await readPerson(woman.file))!;
  expect(low.lod).toBe(false);
  expect(low.verts).toBeLessThan(900);
});

it("raises an arm for a model that can't wave", async () => {
  const model = await readPerson(woman.file);
  model.animations = model.animations.filter(({ name }) => name !== "Wave" && name !== "Sit");
  for (const [ours, theirs] of [
    ["upperarm_r", "UpperArmR"],
    ["lowerarm_r", "LowerArmR"],
  ])
    renameBone(model, ours, theirs);
  const made = baked("low", model)!;
  expect(made).toMatchObject({ nativeWave: false, clips: { Wave: { durS: 1.25 } } });
  expect(made.clips.Sit).toBeUndefined();
  const topOf = (clip: ClipName, frame: number) => {
    const places = Array.from({ length: made.verts }, (_, vertex) => placeIn(made, clip, frame, vertex));
    return places.filter(([x]) => x < -0.2).reduce((top, place) => (place[1] > top[1] ? place : top), [0, 0, 0]);
  };
  expect(topOf("Idle", 0)[1]).toBeLessThan(1.5);
  expect(topOf("Wave", 0)[1]).toBeGreaterThan(1.6);
  // The hand waves twice in 16 frames: in frame 8 it is back where it began, in frames 2 and 6 it is on opposite sides.
  expect(topOf("Wave", 8)[0]).toBeCloseTo(topOf("Wave", 0)[0], 1);
  expect(Math.abs(topOf("Wave", 2)[0] - topOf("Wave", 6)[0])).toBeGreaterThan(0.06);
});

it("bakes nobody from a model without a body", async () => {
  const { scene, animations, ...rest } = await readPerson("bush_a");
  expect(baked("both", { ...rest, scene, animations })).toBeUndefined();
});

function renameBone(
  { scene, animations }: { scene: Object3D; animations: { tracks: { name: string }[] }[] },
  from: string,
  to: string,
): void {
  scene.getObjectByName(from)!.name = to;
  for (const track of animations.flatMap(({ tracks }) => tracks)) track.name = track.name.replace(`${from}.`, `${to}.`);
}
