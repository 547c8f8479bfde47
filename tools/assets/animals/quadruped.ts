import { clamp } from "../../../src/core/numbers";
import type { AnimalClip } from "../../../src/world/scenery/catalog/animalTraits";
import { modelSpec } from "../../../src/world/scenery/catalog/modelSpec";
import { frozen } from "../kit/frozen";
import { boxOf, divided, joined, type Mesh, shaded, tube } from "../kit/mesh";
import type { Model, Part } from "../kit/model";
import { noise3 } from "../kit/noise";
import { polygonised } from "../kit/polygonised";
import type { Ramp } from "../kit/ramp";
import { plus, type Point } from "../kit/vectors";
import { bodyShape, headOf, udderShape } from "./body";
import { quadrupedBones, quadrupedWeights } from "./bones";
import { quadrupedClips } from "./clips";
import type { LegForm, QuadrupedForm } from "./form";

/** An animal on four legs, with the clips that the program asks for. The simple form stands still. */
export function quadruped(name: string, form: QuadrupedForm, clips: readonly AnimalClip[], isLow: boolean): Model {
  const parts = quadrupedParts(form, isLow);
  if (isLow || clips.length === 0) return { meshes: [{ name, parts }] };
  const skeleton = quadrupedBones(form);
  return {
    meshes: [{ name, parts: parts.map((part) => ({ ...part, skin: quadrupedWeights(part.mesh.positions, form) })) }],
    skeleton, clips: quadrupedClips(form, skeleton, clips),
  };
}

/** Stands with its muzzle in the grass, in the size in which the program places it. */
export function grazing(name: string, form: QuadrupedForm): Model {
  const { meshes: [{ parts }] } = frozen(quadruped(name, form, ["Eat"], false), "Eat", 0.3);
  const { min, max } = boxOf(parts.map(({ mesh }) => mesh));
  const scale = (modelSpec(name)?.h ?? max[1]) / (max[1] - min[1]);
  const positions = (mesh: Readonly<Mesh>) => mesh.positions.map((value, i) => (value - (i % 3 === 1 ? min[1] : 0)) * scale);
  return { meshes: [{ name, parts: parts.map((part) => ({ ...part, skin: undefined, mesh: { ...part.mesh, positions: positions(part.mesh) } })) }] };
}

function quadrupedParts(form: QuadrupedForm, isLow: boolean): Part[] {
  const { coat, trunk, head: { radii }, udder, horns } = form;
  const { at, nose } = headOf(form);
  const widest = Math.max(...trunk.map(([, , , half]) => half), 0.2) + form.ears.length;
  const highest = Math.max(...trunk.map(([, back]) => back), at(0)[1] + radii[0] + form.ears.length) + 0.1;
  const lengthM = nose[2] - trunk[0][0];
  // Thin legs would fall apart in so few triangles.
  const stout = (leg: LegForm): LegForm => ({ ...leg, radii: leg.radii.map((radius) => Math.max(radius, lengthM / 50)) as [number, number, number] });
  const shape = bodyShape(isLow ? { ...form, fore: stout(form.fore), hind: stout(form.hind) } : form);
  const skin = polygonised(shape, { min: [-widest, 0.045, trunk[0][0] - 0.3 * lengthM], max: [widest, highest, nose[2] + 2 * radii[1]] }, {
    cell: lengthM / (isLow ? 66 : 88), triangles: isLow ? 180 : 900, hollowM: 0.08 * lengthM,
  });
  // Light from above, dirt below, and a coat that isn't combed.
  const lit = shaded(skin, ([x, y, z], [, up], i) => clamp(0.14 + 0.38 * skin.shades[i] + 0.13 * up + 0.2 * noise3(x * 9, y * 9, z * 9) - 0.12 * Math.max(0, 1 - y / 0.35), 0, 1));
  const teats = udder && !isLow ? udderShape(form) : () => 1;
  const bareness = (place: Point) => Math.max(radii[1] * 1.25 - Math.hypot(place[0], place[1] - nose[1], place[2] - nose[2]), 0.012 - teats(...place));
  const [hairy, bare] = divided(lit, bareness);
  const [coated, patches] = coat.patches ? divided(hairy, coat.patches.at) : [hairy, undefined];

  const hooves = [form.fore, form.hind].flatMap(({ x, ankle: [, z] }) => [1, -1].map((way): Mesh =>
    tube([[way * x, 0, z + 0.055], [way * x, 0.075, z + 0.03]], [form.hoof, form.hoof * 0.78], isLow ? 4 : 6)));
  const horn = horns ? [1, -1].map((way) => {
    const points = horns.points.map(([x, y, z]) => plus([0, ...at(0).slice(1) as [number, number]], [way * x, y, z]));
    return tube(points, points.map((_, i) => horns.radius * (1 - 0.8 * i / (points.length - 1))), isLow ? 3 : 5);
  }) : [];
  const eyes = isLow ? [] : [1, -1].map((way) => tube([eyeAt(form, way, 0.7), eyeAt(form, way, 1.06), eyeAt(form, way, 1.1)], [radii[0] * 0.2, radii[0] * 0.17, 0.001], 5));

  const part = (material: string, ramp: Ramp, mesh: Mesh): Part => ({ material, paint: { ramp }, mesh });
  const parts = [
    part("fell", coat.main, coated), ...patches ? [part("fell_fleck", coat.patches!.ramp, patches)] : [], part("maul", coat.muzzle, bare),
    part("huf", coat.horn, joined(...hooves.map((mesh) => shaded(mesh, ([, y]) => 0.1 + 2 * y)))),
    ...horn.length > 0 ? [part("horn", coat.horn, joined(...horn.map((mesh) => shaded(mesh, ([, y]) => 0.6 + (y - at(0)[1])))))] : [],
    ...isLow ? [] : [part("auge", [0x0d0b0a, 0x2a2220], joined(...eyes))],
  ].filter(({ mesh }) => mesh.indices.length > 0);
  const lowest = boxOf(parts.map(({ mesh }) => mesh)).min[1];
  return parts.map((one) => ({ ...one, mesh: { ...one.mesh, positions: one.mesh.positions.map((value, i) => i % 3 === 1 ? value - lowest : value) } }));
}

function eyeAt(form: QuadrupedForm, way: number, out: number): Point {
  const { radii, deep } = form.head;
  const [, y, z] = headOf(form).at(0.36, radii[0] * 0.36);
  return [way * radii[0] / deep * out, y, z];
}
