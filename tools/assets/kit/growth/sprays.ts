import { clamp } from "../../../../src/core/numbers";
import type { Chance } from "../chance";
import { addVertex, emptyMesh, type Mesh, pointOf, triangleCount } from "../mesh";
import { noise3 } from "../noise";
import { cross, length, minus, onSphere, plus, type Point, times, unit } from "../vectors";
import { type Clump, inside, lightAt, type Outline } from "./leaves";

export interface SprayLook {
  count: number;
  widthM: number;
  /** Where twigs point: 1 if they hang, -1 if they stand up. */
  hang?: number;
  /** How broad sprays are for their length; 1 is usual. On narrow ones, leaves are needles. */
  breadth?: number;
  /**
   * Whether the crown is lit as one mass: in the distance sprays are large, and each of them would look like a light or
   * a dark tile.
   */
  isSoft?: boolean;
}

/** How far the normals at the corners of a spray lean apart. */
const bend = 0.9;

/**
 * Scatters loose triangles around each clump, on which the program draws a twig with leaves. Nothing stands between the
 * clumps.
 */
export function leafSprays(
  draw: Chance,
  clumps: readonly Clump[],
  outline: Outline,
  { count, widthM, hang = 0, breadth = 1, isSoft = false }: SprayLook,
): Mesh {
  const mesh = emptyMesh();
  const areaOf = ({ radius: [x, y] }: Clump) => x * (x + y);
  const area = clumps.reduce((sum, clump) => sum + areaOf(clump), 0);
  let [own, passed] = [0, 0];
  for (let i = 0; i < count; i++) {
    const place = ((i + 0.5) / count) * area;
    while (own < clumps.length - 1 && passed + areaOf(clumps[own]) < place) passed += areaOf(clumps[own++]);
    addSpray(mesh, draw, clumps, own, outline, { widthM: widthM * draw.between(0.85, 1.15), hang, breadth, isSoft });
  }
  return mesh;
}

/**
 * Moves stray sprays towards their two nearest neighbours until they seem to hang on a twig: otherwise one would see
 * the sky between them and the crown. How near that is depends on `widthM`.
 */
export function gathered(mesh: Mesh, widthM: number): Mesh {
  const middles = Array.from({ length: triangleCount(mesh) }, (_, i): Point => {
    const corners = [0, 1, 2].map((corner) => pointOf(mesh.positions, mesh.indices[3 * i + corner]));
    return times(corners.reduce(plus), 1 / 3);
  });
  const positions = [...mesh.positions];
  const nearM = 0.58 * widthM;
  middles.forEach((middle, i) => {
    const awayM = (other: Point) => length(minus(other, middle));
    // The spray itself is one of those that are near. Most sprays have two more, and stay where they are.
    if (middles.filter((other) => awayM(other) <= nearM).length > 2) return;
    const [, next, second] = [...middles].sort((a, b) => awayM(a) - awayM(b));
    const move = times(unit(minus(times(plus(next, second), 0.5), middle)), awayM(second) - nearM);
    for (const vertex of mesh.indices.slice(3 * i, 3 * i + 3))
      for (let axis = 0; axis < 3; axis++) positions[3 * vertex + axis] += move[axis];
  });
  return { ...mesh, positions };
}

function addSpray(
  mesh: Mesh,
  draw: Chance,
  clumps: readonly Clump[],
  own: number,
  outline: Outline,
  { widthM, hang, breadth, isSoft }: Required<Omit<SprayLook, "count">>,
): void {
  const { at, radius } = clumps[own];
  let [out, foot, depth]: [Point, Point, number] = [[0, 1, 0], at, 0];
  // Looks for a place that isn't deep inside another clump, where nobody would see the spray.
  for (let tries = 0; tries < 4; tries++) {
    out = onSphere(draw() * 2 * Math.PI, draw.between(-0.85, 1));
    // Some sprays reach beyond the clump, which isn't a plain ball.
    const share = draw.between(0.5, 0.95) + (tries === 0 ? 0.35 * draw() ** 3 : 0);
    foot = plus(at, [out[0] * radius[0] * share, out[1] * radius[1] * share, out[2] * radius[2] * share]);
    depth = clumps.reduce((most, clump, i) => (i === own ? most : Math.max(most, 1 - inside(foot, clump))), 0);
    if (depth < 0.3) break;
  }
  const loose = () => draw.between(-0.7, 0.7);
  // Few sprays lie level: seen from the ground, those would be streaks.
  const facing = unit([out[0] + loose(), 0.45 * out[1] + 0.1 + loose(), out[2] + loose()]);
  const across = unit(cross(facing, [out[0] + loose(), 0.1 - hang + loose(), out[2] + loose()]));
  const along = cross(across, facing);
  const middle = minus(foot, outline.middle);
  const [ownShare, crownShare] = isSoft ? [0.45, 0.85] : [0.75, 0.6];
  const normal = unit(
    [0, 1, 2].map(
      (axis) => ownShare * out[axis] + (crownShare * middle[axis]) / outline.reach[axis] + (axis === 1 ? 0.15 : 0),
    ) as unknown as Point,
  );
  const jitter = draw.between(-0.03, 0.03);
  // Large sprays stand further in: they reach further by themselves, and would close the gaps between clumps.
  const from = isSoft ? plus(at, times(minus(foot, at), 0.84)) : foot;
  const corner = (aside: number, up: number, lighter: number) => {
    const away = plus(times(across, aside * breadth * widthM), times(along, up * widthM));
    const place = plus(from, away);
    // Light, shade and each bough's own green change gradually from spray to spray: with one colour each, sprays would
    // look like flakes of paper.
    const bough = 0.2 * (noise3(place[0] * 1.3, place[1] * 1.3, place[2] * 1.3, 11) - 0.5);
    const alone = clamp(
      0.25 + bough + 0.62 * lightAt(place, out, outline) + 0.27 * out[1] - 0.3 * depth + jitter,
      0,
      1,
    );
    const shade = isSoft ? 0.1 + 0.7 * alone + (0.1 * middle[1]) / outline.reach[1] : alone;
    // The normals at the corners lean apart, as if the spray were bent, so that its leaves face different ways.
    return addVertex(mesh, place, unit(plus(normal, times(away, bend / widthM))), clamp(shade + lighter, 0, 1));
  };
  mesh.indices.push(corner(0, 0.62, 0.08), corner(-0.48, -0.3, -0.04), corner(0.48, -0.3, -0.04));
}
