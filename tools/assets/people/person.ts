import { smoothStep } from "../../../src/core/easing";
import { clamp } from "../../../src/core/numbers";
import { type Box, joined, type Mesh, shaded } from "../kit/mesh";
import type { Model, Part } from "../kit/model";
import { noise3 } from "../kit/noise";
import { polygonised } from "../kit/polygonised";
import type { Ramp } from "../kit/ramp";
import { blended, common, type Shape } from "../kit/shapes";
import { type Point, times } from "../kit/vectors";
import { openEyes } from "../riders/body/eyes";
import { onFace } from "../riders/body/faceSheet";
import type { Form } from "../riders/body/form";
import { head, neck } from "../riders/body/head";
import { hands } from "../riders/body/limbs";
import { hangingWeights, personBones, personWeights } from "./bones";
import { personClips } from "./clips";
import { clothes } from "./clothes";
import { capShape, hairShape, hatShape } from "./hair";
import type { PersonLook } from "./looks";

const bodyM = 1.82;

/** A passer-by with a simple form for the distance; both move with one skeleton. */
export function person(name: string, look: PersonLook): Model {
  const [full, low] = [dressed(name, look, 1), dressed(`${name}_simple`, look, 0.22, personClips, true)];
  return { ...full, meshes: [...full.meshes, ...low.meshes.map((mesh) => ({ ...mesh, below: `${name}_low` }))] };
}

/** Somebody with the given share of a passer-by's triangles. With few, eyes are two dark spots, if any. */
export function dressed(name: string, look: PersonLook, share: number, clipsOf = personClips, hasSpots = false): Model {
  const form: Form = { isFemale: look.isFemale, girth: look.girth, age: look.age, armsDown: 1, sunkM: look.isFemale ? 0.028 : 0.02, legsApart: 0.015, closedHands: true };
  const narrower = narrowed(look.isFemale ? 0.034 : 0.018);
  const wide = personBones(form);
  const bones = wide.map((bone) => ({ ...bone, at: narrower(bone.at) }));
  const scale = look.heightM / bodyM;
  const parts = personParts(form, look, share, hasSpots).map((part) => ({
    ...part, skin: (hangs(part, look) ? hangingWeights : personWeights)(part.mesh.positions, wide),
    mesh: { ...part.mesh, positions: mapPoints(part.mesh.positions, (place) => times(narrower(place), scale)) },
  }));
  return {
    meshes: [{ name, parts }],
    skeleton: bones.map((bone) => ({ ...bone, at: [bone.at[0] * scale, bone.at[1] * scale, bone.at[2] * scale] })),
    clips: clipsOf(bones).map((clip) => ({
      ...clip, bones: Object.fromEntries(Object.entries(clip.bones).map(([bone, moves]) => [bone, { ...moves, translation: moves.translation?.map((value) => value * scale) }])),
    })),
  };
}

/** Shoulders so much further in, on each side, with the arms that hang from them: riders' are broad. */
function narrowed(byM: number): (place: Point) => Point {
  return ([x, y, z]) => [x - Math.sign(x) * byM * smoothStep(0.06, 0.19, Math.abs(x)) * smoothStep(0.6, 0.72, y), y, z];
}

const mapPoints = (numbers: readonly number[], map: (place: Point) => Point) =>
  Array.from({ length: numbers.length / 3 }, (_, i) => map([numbers[3 * i], numbers[3 * i + 1], numbers[3 * i + 2]])).flat();

const hangs = ({ material }: Part, { legs }: PersonLook) => material === "shirt" || material === "jacket" || (material === "trousers" && legs === "skirt");

function personParts(form: Form, look: PersonLook, share: number, hasSpots: boolean): Part[] {
  const isLow = share < 0.5;
  const surface = (shape: Shape, min: Box["min"], max: Box["max"], cell: number, triangles: number, hollowM = 0.05) =>
    polygonised(shape, { min, max }, { cell: isLow ? cell * 1.5 : cell, triangles: Math.round(triangles * share), hollowM });
  const cloth = (mesh: Mesh) => shaded(mesh, (_, [, up], vertex) => 0.1 + 0.62 * mesh.shades[vertex] + 0.14 * up);
  const { trousers, shirt, jacket, bareLegs, shoes } = clothes(form, look, isLow);

  const face = blended(0.02, head(form), neck(form));
  const skin = [
    surface(common(face, (_, y, z) => (z < -0.02 ? 1.515 : 1.46) - y), [-0.12, 1.45, -0.14], [0.12, 1.84, 0.14], 0.0072, 1400, 0.03),
    surface(common(hands(form), (_, y) => y - 1.09), [-0.64, 0.78, -0.1], [0.64, 1.13, 0.1], 0.0075, 440, 0.02),
    ...bareLegs ? [surface(bareLegs, [-0.24, 0.04, -0.14], [0.24, 0.66, 0.14], 0.018, 280)] : [],
  ].map((mesh) => shaded(mesh, (_, [, up], vertex) => clamp(0.42 + 0.2 * mesh.shades[vertex] + 0.05 * up, 0, 1)));
  const hair = surface(hairShape(look), [-0.13, 1.42, -0.19], [0.13, 1.86, 0.14], 0.0095, 440, 0.02);

  const part = (material: string, ramp: Ramp, ...all: Mesh[]): Part => ({ material, paint: { ramp }, mesh: joined(...all) });
  const shirtBox: Box = { min: [-0.62, 0.84, -0.24], max: [0.62, 1.58, 0.24] };
  const parts = [
    part("skin", look.skin, ...skin, ...isLow ? [] : [lips(face, look)]),
    part("hair", look.hairColours, shaded(hair, ([x, y, z], _, vertex) => 0.1 + 0.45 * hair.shades[vertex] + 0.35 * noise3(x * 70, y * 12, z * 70)), ...isLow ? [] : [brows(face)]),
    part("shirt", look.shirt, cloth(surface(shirt, shirtBox.min, shirtBox.max, 0.017, jacket ? 220 : 1300))),
    ...jacket ? [part("jacket", look.jacket!, cloth(surface(jacket, [-0.62, 0.8, -0.24], shirtBox.max, 0.017, 1300)))] : [],
    part("trousers", look.trousers, cloth(surface(trousers, [-0.28, 0.03, -0.26], [0.28, 1.06, 0.24], 0.018, 1000))),
    part("shoes", look.shoes, cloth(surface(shoes, [-0.18, -0.02, -0.12], [0.18, 0.13, 0.22], 0.011, 260, 0.03))),
    ...look.hair === "hat" ? [part("felt", [0x1e1c18, 0x46423a, 0x6e695e], cloth(surface(hatShape(), [-0.14, 1.73, -0.17], [0.14, 1.86, 0.17], 0.009, 260)))] : [],
    ...look.cap ? [part("cap", look.cap, cloth(surface(capShape(look.isFemale), [-0.13, 1.7, -0.15], [0.13, 1.86, 0.21], 0.009, 260, 0.02)))] : [],
  ];
  if (isLow && !hasSpots) return parts;
  return [...parts, part("eyes", [0x17110e, 0x35261c, 0xe9e4de], isLow ? shaded(openEyes(face, [2, 1], 0.006), () => 0.3) : eyes(face))];
}

/** Sheets stand off the skin a little further than on riders, whose faces are finer. */
const raisedM = 0.0016;

function eyes(face: Shape): Mesh {
  return shaded(openEyes(face, [10, 2], raisedM), ([x, y]) => Math.hypot(Math.abs(x) - 0.0318, (y - 1.697) * 0.6) < 0.005 ? 0.2 : 0.92);
}

function brows(face: Shape): Mesh {
  const edges = (across: number) => [0.0025 * (1 - (across - 0.2) ** 2) - 0.0018, 0.0025 * (1 - (across - 0.2) ** 2) + 0.0022 * (1 - 0.6 * across)] as const;
  return shaded(onFace(face, { x: 0.033, y: 1.7145, halfWidth: 0.0195, edges, raisedM }, [4, 1]), () => 0.15);
}

function lips(face: Shape, { isFemale }: PersonLook): Mesh {
  const edges = (across: number) => [-0.0085 * Math.max(0, 1 - ((across + 1) / 2) ** 2), 0.0062 * Math.max(0, 1 - ((across + 1) / 2) ** 2)] as const;
  return shaded(onFace(face, { x: 0.0115, y: 1.6365, halfWidth: 0.0115, edges, raisedM }, [4, 2]), ([, y]) => Math.abs(y - 1.6365) < 0.002 ? 0.03 : isFemale ? 0.13 : 0.25);
}
