import type { HeightAt } from "../../../landscape/buildSite";
import type { Point } from "../../../mesh/polygons";
import type { StoneMeshBuilder } from "../../stone/stoneMeshBuilder";
import { landmarkPalette, landmarkTiles } from "./landmarkPalette";

/** A point around the y axis. Angles begin at +x and turn towards +z. */
export const aroundAxis = (radius: number, y: number, rad: number): Point => [
  radius * Math.cos(rad),
  y,
  radius * Math.sin(rad),
];

/** Turns a builder so that its z leads away from the axis at that angle. */
export const faceOutward = (b: StoneMeshBuilder, rad: number): StoneMeshBuilder => b.frame(0, 0, 0, rad - Math.PI / 2);

/** A handrail around an axis, with a lower one and posts if any are asked for. */
export function roundRailing(
  b: StoneMeshBuilder,
  radius: number,
  y: number,
  height: number,
  segments: number,
  colour: number,
  thickM: number,
  posts: number,
): void {
  const { plain } = landmarkTiles;
  const corner = (k: number, up: number) => aroundAxis(radius, y + up, ((2 * k + 1) * Math.PI) / segments);
  for (let k = 0; k < segments; k++) {
    b.beam(corner(k, height), corner(k + 1, height), 1.4 * thickM, thickM, colour, plain);
    if (posts > 0)
      b.beam(corner(k, 0.5 * height), corner(k + 1, 0.5 * height), 0.6 * thickM, 0.6 * thickM, colour, plain);
  }
  for (let k = 0; k < posts; k++) {
    const [x, , z] = aroundAxis(radius, 0, ((2 * k + 1) * Math.PI) / posts);
    b.prism(x, z, y, y + height, 0.5 * thickM, 0.5 * thickM, 4, colour, plain, { vary: 0.02, top: null });
  }
}

/** Returns the height at which a foundation's foot is in the ground all around. */
export function footBelow(
  groundAt: HeightAt,
  x0: number,
  z0: number,
  x1: number,
  z1: number,
  atLeastM: number,
): number {
  let lowest = -atLeastM;
  for (let i = 0; i <= 4; i++) {
    for (let k = 0; k <= 4; k++)
      lowest = Math.min(lowest, groundAt(x0 + ((x1 - x0) * i) / 4, z0 + ((z1 - z0) * k) / 4) - 0.8);
  }
  return lowest;
}

/** Steps from a threshold down to the ground before it, towards the front. */
export function frontSteps(
  b: StoneMeshBuilder,
  groundAt: HeightAt,
  x: number,
  z: number,
  width: number,
  fromY: number,
): void {
  const { stoneLight } = landmarkPalette;
  const { fine } = landmarkTiles;
  const riseM = 0.18;
  const treadM = 0.34;
  for (let k = 1; k <= 14; k++) {
    const [top, near] = [fromY - k * riseM, z + (k - 1) * treadM];
    const ground = groundAt(x, near + treadM);
    if (top < ground - 0.02) return;
    b.box(x - width / 2, Math.min(top, ground) - 0.6, z - 0.3, x + width / 2, top, near + treadM, stoneLight, fine, {
      vary: 0.04,
      skip: ["-y", "-z"],
    });
  }
}
