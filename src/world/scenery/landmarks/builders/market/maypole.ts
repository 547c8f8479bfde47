import type { Point } from "../../../../mesh/polygons";
import type { LandmarkBuilderSet } from "../../kit/assembleLandmark";
import { landmarkFlag } from "../../kit/details";
import { landmarkPalette, landmarkTiles } from "../../kit/landmarkPalette";
import { aroundAxis } from "../../kit/rings";
import { pavingM } from "./marketPaving";

const { white, woodDark } = landmarkPalette;
const { plain } = landmarkTiles;
const place = { x: 9, z: 18 } as const;
const topM = 24;
const blue = 0x2f5d9a;
const green = 0x3f6a32;
const sides = 8;

const poleRadius = (y: number): number => 0.22 - (0.1 * y) / topM;

/**
 * A white pole with a blue ribbon wound around it, a wreath and a flag. `far` is the side of the square that riders
 * reach last, as the sign of x.
 */
export function buildMaypole({ stone: b, cloth }: LandmarkBuilderSet, far: number, isHigh: boolean): void {
  const [x, z] = [far * place.x, place.z];
  b.prism(x, z, pavingM, topM, poleRadius(0), poleRadius(topM), isHigh ? sides : 5, 0xd8cdb5, plain, { round: true });
  for (const builder of [b, cloth]) builder.frame(x, 0, z);
  if (isHigh) ribbon(cloth);
  const pieces = isHigh ? 16 : 8;
  const wreath = (k: number): Point => aroundAxis(1.1, 18.45, (2 * Math.PI * k) / pieces);
  for (let k = 0; k < pieces; k++) b.beam(wreath(k), wreath(k + 1), 0.34, 0.42, green, plain);
  for (let k = 0; k < 4; k++)
    b.beam([0, 15, 0], aroundAxis(1.05, 18.4, (k * Math.PI) / 2), 0.05, 0.05, woodDark, plain);
  for (let k = 0; k < 8 && isHigh; k++) {
    const [from, to] = [(k * Math.PI) / 4, (k * Math.PI) / 4 + 0.14];
    const points = [
      aroundAxis(1.12, 18.3, from),
      aroundAxis(1.12, 18.3, to),
      aroundAxis(1.3, 16.7, to),
      aroundAxis(1.3, 16.7, from),
    ];
    cloth.poly(points, k % 2 ? white : blue, plain, { inside: [0, 17, 0], vary: 0 });
  }
  for (const builder of [b, cloth]) builder.frame();
  landmarkFlag(cloth, b, x, 21.8, z, 2.2, 1.4, [white, blue], 0.4, isHigh ? 6 : 2);
}

/** A ribbon that winds around the pole once in two metres. */
function ribbon(cloth: LandmarkBuilderSet["cloth"]): void {
  for (let k = 0; k < 10 * sides; k++) {
    const [low, next] = [k, k + 1].map((corner) => ({
      y: 3 + (2 * corner) / sides,
      rad: (2 * Math.PI * corner) / sides,
    }));
    const radius = poleRadius(low.y) + 0.025;
    const at = ({ y, rad }: typeof low, up: number) => aroundAxis(radius, y + up, rad);
    cloth.poly([at(low, 0), at(next, 0), at(next, 0.8), at(low, 0.8)], blue, plain, { inside: [0, low.y, 0], vary: 0 });
  }
}
