import { IcosahedronGeometry } from "three";
import { type LinearColour, linearColour, mixColours } from "../../../../src/core/colour";
import { chance } from "../../kit/chance";
import { addVertex, emptyMesh, joined, type Mesh, meshOf, placed, tube } from "../../kit/mesh";
import { noise3 } from "../../kit/noise";
import { type Point, unit } from "../../kit/vectors";
import type { Paint } from "../draw/paint";
import type { Thing } from "../draw/plate";
import type { Land } from "./road";

export interface Plant {
  /** Parts of a plant that is one metre high and stands on y = 0. */
  parts: readonly { mesh: Mesh; paints: readonly Paint[] }[];
}

const bark: Paint = { colour: linearColour(0x5b4a42) };
const paintsOf = (...hex: number[]): Paint[] => hex.map((colour) => ({ colour: linearColour(colour) }));

/** A conifer: skirts of branches with ragged hems. */
export function conifer(seed: string, colours: readonly number[], { tiers = 6, widthM = 0.2 } = {}): Plant {
  const draw = chance(seed);
  const mesh = emptyMesh();
  for (let tier = 0; tier < tiers; tier++) {
    const share = tier / tiers;
    const [low, high] = [0.1 + 0.8 * share ** 0.92, Math.min(1, 0.1 + 0.8 * share + 0.34 - 0.1 * share)];
    const radius = widthM * (1 - share) ** 0.85 + 0.018;
    const points = 18;
    const lean = draw.between(0, 6);
    for (let i = 0; i < points; i++) {
      const corner = (step: number): Point => {
        const angle = ((i + step) / points) * 2 * Math.PI + lean;
        const isTip = (i + step) % 2 === 0;
        const reach = radius * (isTip ? 1.04 + 0.12 * Math.sin(7 * angle + lean) : 0.72);
        return [
          Math.cos(angle) * reach,
          low - (isTip ? 0.03 : 0) + 0.012 * Math.sin(5 * angle),
          Math.sin(angle) * reach,
        ];
      };
      const [a, b] = [corner(0), corner(1)];
      const first = mesh.shades.length;
      for (const point of [a, b]) addVertex(mesh, point, unit([point[0], radius * 0.45, point[2]]), 0);
      addVertex(mesh, [0, high, 0], unit([a[0] + b[0], radius * 0.9, a[2] + b[2]]), 1);
      mesh.indices.push(first, first + 1, first + 2);
    }
  }
  return {
    parts: [
      { mesh, paints: paintsOf(...colours) },
      {
        mesh: tube(
          [
            [0, 0, 0],
            [0, 0.2, 0],
          ],
          [0.018, 0.015],
        ),
        paints: [bark],
      },
    ],
  };
}

/**
 * A crown of leafy clumps on a trunk. `crown` is about half the crown's size along x, y and z, and `middle` the height
 * of its centre, in shares of the tree's height.
 */
export function broadleaf(
  seed: string,
  colours: readonly number[],
  { crown = [0.34, 0.36, 0.34] as Point, middle = 0.62, clumps = 15, detail = 4 } = {},
): Plant {
  const draw = chance(seed);
  const meshes = Array.from({ length: clumps }, (_, i) => {
    // Clumps lie evenly over the crown, on a spiral from top to bottom.
    const y = 1 - (2 * (i + 0.5)) / clumps;
    const angle = i * 2.4;
    const out = Math.sqrt(1 - y * y) * 0.66;
    const radius = draw.between(0.42, 0.58) * Math.min(...crown);
    return leafyBall(
      [Math.cos(angle) * out * crown[0], middle + y * 0.66 * crown[1], Math.sin(angle) * out * crown[2]],
      radius,
      draw.between(0, 99),
      detail,
    );
  });
  return {
    parts: [
      { mesh: joined(...meshes), paints: paintsOf(...colours) },
      {
        mesh: tube(
          [
            [0, -0.02, 0],
            [0.01, 0.2, 0],
            [0, 0.55, 0],
          ],
          [0.035, 0.024, 0.012],
          8,
        ),
        paints: [bark],
      },
    ],
  };
}

function leafyBall(at: Point, radius: number, seed: number, detail: number): Mesh {
  const ball = meshOf(new IcosahedronGeometry(1, detail));
  const positions = ball.positions.slice();
  for (let i = 0; i < positions.length; i += 3) {
    const [x, y, z] = [positions[i], positions[i + 1], positions[i + 2]];
    const reach =
      radius * (0.78 + 0.3 * noise3(x * 3.4 + seed, y * 3.4, z * 3.4) + 0.2 * noise3(x * 9, y * 9 + seed, z * 9));
    positions.splice(i, 3, at[0] + x * reach, at[1] + y * reach * 0.92, at[2] + z * reach);
  }
  return { ...ball, positions };
}

/** Blades of grass that grow out of the ground's own colour. */
export function tuft(seed: string, root: number, tips: readonly number[], blades = 12): Plant {
  const draw = chance(seed);
  const mesh = emptyMesh();
  for (let i = 0; i < blades; i++) {
    const angle = draw.between(0, 2 * Math.PI);
    const [dx, dz] = [Math.cos(angle), Math.sin(angle)];
    const [tall, bend, at] = [draw.between(0.5, 1), draw.between(0.1, 0.5), draw.between(0, 0.5)];
    const first = mesh.shades.length;
    // Blades are lit like the ground that they stand on: their normals point up.
    addVertex(mesh, [dx * at - dz * 0.04, -0.05, dz * at + dx * 0.04], [0, 1, 0], 0);
    addVertex(mesh, [dx * at + dz * 0.04, -0.05, dz * at - dx * 0.04], [0, 1, 0], 0);
    addVertex(mesh, [dx * (at + bend * 0.4), tall * 0.6, dz * (at + bend * 0.4)], [0, 1, 0], 0.6);
    addVertex(mesh, [dx * (at + bend), tall, dz * (at + bend)], [0, 1, 0], 1);
    mesh.indices.push(first, first + 1, first + 2, first, first + 2, first + 3, first + 1, first + 2, first + 3);
  }
  return { parts: [{ mesh, paints: tips.map((tip) => ({ colour: between(root, tip), isShadowless: true })) }] };
}

interface Planting {
  seed: string;
  plants: readonly Plant[];
  count: number;
  heightM: readonly [number, number];
  land: Land;
  /** Returns a place for a plant, or nothing where none may stand. */
  where: (draw: ReturnType<typeof chance>) => readonly [x: number, z: number] | undefined;
}

export function planted({ seed, plants, count, heightM, land, where }: Planting): Thing[] {
  const draw = chance(seed);
  return Array.from({ length: count }, () => {
    const at = where(draw);
    const [plant, scaled, turn, colour] = [draw.pick(plants), draw.between(...heightM), draw.between(0, 6.28), draw()];
    if (!at) return [];
    const place = placed({ at: [at[0], land(...at), at[1]], turned: [0, turn, 0], scaled });
    return plant.parts.map(({ mesh, paints }) => ({ mesh, paint: paints[Math.floor(colour * paints.length)], place }));
  }).flat();
}

/** A colour between two, by the mesh's own shade: dark roots, light tips. */
function between(from: number, to: number): (spot: { shade: number }) => LinearColour {
  const [a, b] = [linearColour(from), linearColour(to)];
  return ({ shade }) => mixColours(a, b, shade);
}
