import { BufferAttribute, BufferGeometry } from "three";
import { lerp } from "../../../core/easing";
import { clamp } from "../../../core/numbers";
import { oncePer } from "../../../core/oncePer";
import type { ModelPart, WorldModel } from "../../files/models/worldModel";
import { hatShape } from "../../riders/crowd/clothesCut";

/** Width of a grown-up's hair. */
const wideM = 0.18;
/** How much colours are evened out, 0 to 1: hair shines in strands, wool doesn't. */
const evenness = 0.7;
const sizes = { position: 3, normal: 3, color: 3 } as const;
type Corner = readonly number[];

/** The same person with a part named "wool" in place of the hair on top of their head. Who has a cap keeps it. */
export const withWoollyHat = oncePer((model: WorldModel): WorldModel => {
  const hair = model.parts.find(({ name }) => name === "hair");
  return !hair || model.parts.some(({ name }) => name === "hat")
    ? model
    : { ...model, parts: model.parts.flatMap((part) => (part === hair ? dividedAtRim(part) : [part])) };
});

function dividedAtRim(hair: ModelPart): ModelPart[] {
  hair.geometry.computeBoundingBox();
  const { min, max } = hair.geometry.boundingBox!;
  // Children have larger heads.
  const size = clamp((max.x - min.x) / wideM, 1, 1.5);
  const middle = [(min.x + max.x) / 2, max.y - hatShape.downM * size, (min.z + max.z) / 2];
  const aboveRim = ([, y, z]: Corner) => y - middle[1] - hatShape.tilt * (z - middle[2]);
  const [below, above]: Corner[][] = [[], []];
  const corners = cornersOf(hair.geometry);
  for (let i = 0; i < corners.length; i += 3) {
    const triangle = corners.slice(i, i + 3);
    below.push(...cut(triangle, (corner) => -aboveRim(corner)));
    above.push(...cut(triangle, aboveRim));
  }
  const { r, g, b } = hair.color;
  const wool = above.map((corner) => {
    const out = middle.map((value, axis) => corner[axis] - value);
    const by = 1 + (hatShape.thickM * size) / Math.max(0.01, Math.hypot(...out));
    return [
      ...middle.map((value, axis) => value + out[axis] * by),
      ...corner.slice(3, 6),
      ...[r, g, b].map((mean, i) => lerp(corner[6 + i], mean, evenness)),
    ];
  });
  return [
    { ...hair, geometry: geometryOf(below) },
    { ...hair, name: "wool", geometry: geometryOf(wool) },
  ].filter(({ geometry }) => geometry.attributes.position.count > 0);
}

/** Cuts off the part of a triangle where `side` is below 0. Returns the rest as triangles. */
function cut(triangle: readonly Corner[], side: (corner: Corner) => number): Corner[] {
  const left = triangle.flatMap((corner, i) => {
    const next = triangle[(i + 1) % 3];
    const [here, there] = [side(corner), side(next)];
    const border =
      here >= 0 === there >= 0 ? [] : [corner.map((value, k) => lerp(value, next[k], here / (here - there)))];
    return here >= 0 ? [corner, ...border] : border;
  });
  return left.slice(2).flatMap((corner, i) => [left[0], left[i + 1], corner]);
}

function cornersOf({ attributes }: BufferGeometry): Corner[] {
  return Array.from({ length: attributes.position.count }, (_, i) =>
    Object.entries(sizes).flatMap(([name, size]) =>
      Array.from({ length: size }, (__, k) => attributes[name].getComponent(i, k)),
    ),
  );
}

function geometryOf(corners: readonly Corner[]): BufferGeometry {
  const geometry = new BufferGeometry();
  let from = 0;
  for (const [name, size] of Object.entries(sizes)) {
    const first = from;
    geometry.setAttribute(
      name,
      new BufferAttribute(new Float32Array(corners.flatMap((corner) => corner.slice(first, first + size))), size),
    );
    from += size;
  }
  return geometry;
}
