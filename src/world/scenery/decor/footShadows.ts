import { type BufferGeometry, Matrix4, Vector3 } from "three";
import type { Steps } from "../../../core/steps";
import { lerp } from "../../../core/easing";
import type { HeightAt } from "../../landscape/buildSite";
import type { ModelSize } from "../placement/modelShelf";
import { type Placed, placeMatrix } from "../placement/placed";
import type { SectionPlacer } from "../placement/sectionPlacer";
import { groundGrain, groundPatch, type GroundSpot } from "./groundPatch";

const dark = [0.012, 0.012, 0.01] as const;
const corners = 8;
/** So far the shadow reaches beyond the thing. */
const softM = 0.55;
/** What is flatter throws none, and what is larger covers its own. */
const leastHeightM = 0.3;
const mostWidthM = 8;
/** What hangs or stands on something else has no foot on the ground. */
const mostAboveM = 0.35;

const person: ModelSize = { x: 0.5, y: 1.7, z: 0.4 };

const still = new Matrix4();
const point = new Vector3();

/** Where the sun throws no shadows, things and standing people get a soft one around their foot, or they would float. They lie on the land, for the sink's decals. */
export function* footShadows({ placed, people, shelf, groundAt }: Pick<SectionPlacer, "placed" | "people" | "shelf" | "groundAt">, origin: Readonly<Vector3>): Steps<BufferGeometry[]> {
  const shadows: BufferGeometry[] = [];
  for (const thing of [...placed, ...people]) {
    const size = "isBehind" in thing ? person : shelf.size(thing.name);
    if (!size || size.y < leastHeightM || Math.max(size.x, size.z) > mostWidthM) continue;
    const middleY = groundAt(thing.x, thing.z);
    if (Math.abs(thing.y - middleY) > mostAboveM) continue;
    shadows.push(groundPatch(shadowRows(thing, size, middleY, groundAt), origin, groundGrain.earth));
    if (shadows.length % 8 === 0) yield;
  }
  return shadows;
}

/** Rings around the foot: as dark as far as the thing reaches, then fading. */
function shadowRows(thing: Placed, size: ModelSize, middleY: number, groundAt: HeightAt): GroundSpot[][] {
  placeMatrix(still, thing, { x: 0, y: 0, z: 0 });
  // A lamp or a sign is wider at its top than at its foot.
  const slim = Math.min(1, 2.5 * Math.max(size.x, size.z) / size.y);
  const rim = Array.from({ length: corners + 1 }, (_, k): GroundSpot => {
    const angle = 2 * Math.PI * k / corners;
    const [x, z] = [Math.cos(angle), Math.sin(angle)];
    point.set((0.5 * slim * size.x + softM) * x, 0, (0.5 * slim * size.z + softM) * z).applyMatrix4(still);
    return { x: point.x, y: groundAt(point.x, point.z), z: point.z, colour: dark, cover: 0 };
  });
  const ring = (share: number, cover: number) => rim.map(({ x, y, z }) =>
    ({ x: lerp(thing.x, x, share), y: lerp(middleY, y, share), z: lerp(thing.z, z, share), colour: dark, cover }));
  return [ring(0, 0.9), ring(0.5, 0.65), rim];
}
