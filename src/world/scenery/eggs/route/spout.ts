import { BufferAttribute, type BufferGeometry, LatheGeometry, type Mesh, OctahedronGeometry, Vector2 } from "three";
import { seededRandom } from "../../../space/random";
import type { EggContext } from "../egg";
import { composeMatrix, makeEggMesh, paintGeometry } from "../eggShapes";

const blowEveryS = 8;
/** Shares of the time between two blows in which the spout rises, and in which it sinks. */
const rises = 0.08;
const sinks = 0.3;

const water = 0xe4eff4;
const jetM = 5.5;
const drops = 90;
/** Half its width at each height, and how much one sees of it: mist that opens and falls back. */
const plume: readonly (readonly [halfWidth: number, height: number, cover: number])[] = [
  [0.16, 0, 0.75],
  [0.24, 1.4, 0.65],
  [0.42, 2.9, 0.5],
  [0.75, 4.2, 0.4],
  [1.15, 5.1, 0.32],
  [1.5, jetM, 0.24],
  [1.8, 5.1, 0.14],
  [2, 4.2, 0],
];

/** Share of the spout's full height at a time. */
export function spoutHeight(timeS: number): number {
  const phase = (timeS % blowEveryS) / blowEveryS;
  return phase < rises ? phase / rises : Math.max(0, 1 - (phase - rises) / sinks);
}

/** Makes the spout with its foot at the origin, so that it rises out of the whale when it is stretched. */
export function spoutMesh(context: EggContext): Mesh | undefined {
  const random = seededRandom(5);
  const parts = [1, 0.5].map((share) =>
    covering(
      new LatheGeometry(
        plume.map(([halfWidth, height]) => new Vector2(halfWidth * share, height * (0.8 + 0.2 * share))),
        14,
      ),
      coverAt,
    ),
  );
  for (let i = 0; i < drops; i++) {
    const angle = random() * 2 * Math.PI;
    const fromAxis = 0.4 + 1.8 * random();
    const radius = 0.04 + 0.05 * random();
    const fallen = (0.4 + fromAxis) * random();
    const place = composeMatrix(fromAxis * Math.cos(angle), jetM - fallen, fromAxis * Math.sin(angle));
    parts.push(covering(new OctahedronGeometry(radius), () => 0.6, place));
  }
  // Decals have the one material whose colours say how much they cover.
  return makeEggMesh(context, parts, "egg-whale-spout", context.kit.decalMaterial, false);
}

function covering(
  shape: BufferGeometry,
  cover: (vertex: number) => number,
  place = composeMatrix(0, 0, 0),
): BufferGeometry {
  const { index } = shape;
  const covers = Array.from({ length: index?.count ?? shape.attributes.position.count }, (_, i) =>
    cover(index ? index.getX(i) : i),
  );
  const painted = paintGeometry(shape, water, place);
  const { color } = painted.attributes;
  return painted.setAttribute(
    "color",
    new BufferAttribute(
      Float32Array.from(covers.flatMap((share, i) => [color.getX(i), color.getY(i), color.getZ(i), share])),
      4,
    ),
  );
}

/** How much a vertex covers: a lathe's points follow each other from its foot, again for each side. */
const coverAt = (vertex: number): number => plume[vertex % plume.length][2];
