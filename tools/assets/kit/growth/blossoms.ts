import { addVertex, emptyMesh, type Mesh } from "../mesh";
import type { Chance } from "../chance";
import type { Part } from "../model";
import type { Ramp } from "../ramp";
import { onSphere, plus, type Point, times } from "../vectors";
import type { Detail } from "./detail";
import { addCandle, onLeaves } from "./candles";
import { type Clump, inside } from "./leaves";

/** Fruit or candles of blossom on the outside of a crown. */
export interface Blossoms {
  material: string;
  colours: Ramp;
  /** Number in the full form. The other forms have fewer and larger ones, in some of the same places. */
  count: number;
  /** Half their width and height. */
  sizeM: readonly [across: number, up: number];
  /** Whether each is an upright candle of many small blossoms; else it is one closed body. */
  isCandle?: boolean;
}

/** Number of triangles in each candle. */
const faces = { full: 3, plain: 3, low: 2 };

export function blossoms(draw: Chance, clumps: readonly Clump[], form: Blossoms, detail: Detail): Part[] {
  const {
    material,
    colours,
    count,
    sizeM: [across, up],
    isCandle,
  } = form;
  const mesh = emptyMesh();
  const places = placesOn(draw, clumps, form);
  // Number of blossoms in this form, and a factor for their size: where there are fewer, they are larger.
  const [wanted, larger] = {
    full: [count, 1],
    plain: [Math.round(count / 4), 1.4],
    low: isCandle ? [Math.round(0.62 * count), 1.1] : [Math.round(count / 2), 1.4],
  }[detail];
  for (let i = 0; i < Math.min(wanted, places.length); i++) {
    const place = places[i];
    const size = larger * draw.between(0.8, 1.2);
    if (isCandle) {
      addCandle(mesh, draw, place, { lengthM: 2 * up * size, halfM: across * size, faces: faces[detail] });
      continue;
    }
    const shade = draw();
    const corner = (x: number, y: number, z: number) => {
      const tip = plus(place, [x * across * size, y * up * size, z * across * size]);
      return addVertex(mesh, tip, onSphere(Math.atan2(z, x), y * 0.8), shade);
    };
    const [top, foot] = [corner(0, 1, 0), corner(0, -1, 0)];
    const ring = [corner(1, 0, 0), corner(0, 0, 1), corner(-1, 0, 0), corner(0, 0, -1)];
    if (detail === "low") {
      mesh.indices.push(top, ring[0], ring[2], foot, ring[1], ring[3]);
      continue;
    }
    ring.forEach((here, side) => {
      const next = ring[(side + 1) % 4];
      mesh.indices.push(top, next, here, foot, here, next);
    });
  }
  return [{ material, mesh, paint: { ramp: colours } }];
}

/** Moves candles onto the leaves that this form of the tree has, or they would hang in the air beside them. */
export const onCrown = (flowers: readonly Part[], { isCandle }: Blossoms, leaves: Mesh, detail: Detail): Part[] =>
  flowers.map((part) => (isCandle ? { ...part, mesh: onLeaves(part.mesh, leaves, faces[detail]) } : part));

/** Returns places that are the same for all forms of a tree: what is red near by is red from afar. */
function placesOn(draw: Chance, clumps: readonly Clump[], { count, isCandle }: Blossoms): Point[] {
  const places: Point[] = [];
  for (let tries = 0; places.length < count && tries < 20 * count; tries++) {
    const own = tries % clumps.length;
    const { at, radius } = clumps[own];
    // Candles stand on the ends of twigs.
    const to = onSphere(draw() * 2 * Math.PI, draw.between(isCandle ? 0 : -0.4, 1));
    const place = plus(at, times([to[0] * radius[0], to[1] * radius[1], to[2] * radius[2]], isCandle ? 1.25 : 1.08));
    if (clumps.every((clump, i) => i === own || inside(place, clump) >= 0.95)) places.push(place);
  }
  return places;
}
