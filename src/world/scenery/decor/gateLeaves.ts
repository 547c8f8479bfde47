import { BoxGeometry, BufferAttribute, type BufferGeometry, Matrix4 } from "three";
import type { Steps } from "../../../core/steps";
import { surfaceKinds } from "../../files/models/surfaceKinds";
import { composeMatrix, paintGeometry } from "../eggs/eggShapes";
import { withSurface } from "../eggs/route/withSurface";
import { gateHalfM } from "../villages/streetYards";
import type { DecorKit } from "./decorKit";
import type { EggSink } from "./eggSink";
import { mergedPlaces } from "./mergedPlaces";

const leafM = gateHalfM - 0.06;
const highM = 1.05;
const slatM = 0.11;
/** Post that carries a leaf. It reaches into the ground, which may fall away there. */
const post = { wideM: 0.15, highM: 1.3, deepM: 0.5 };
const wood = 0x7a6a55;
/** Fences of these models are painted: no grain shows through. */
const whiteFence = /picket|brett/;
const white = 0xe6e2d8;

/**
 * Adds one mesh for all leaves of a village's gates, each with its post. `places` are in the world. It casts no shadow:
 * as with other rails, that would be a row of dashes.
 */
export function* addGateLeaves(
  { group, owned }: EggSink,
  kit: DecorKit,
  places: readonly Matrix4[],
  fence: string,
): Steps {
  if (places.length === 0) return;
  const parts = gateLeaf(whiteFence.test(fence) ? white : wood);
  const leaf = owned.own(yield* mergedPlaces(parts.map((geometry) => ({ geometry, place: new Matrix4() }))));
  for (const part of parts) part.dispose();
  const mesh = owned.own(kit.many(leaf, places.length));
  const { x, y, z } = group.position;
  const fromGroup = new Matrix4().makeTranslation(-x, -y, -z);
  places.forEach((place, i) => {
    mesh.setMatrixAt(i, place.premultiply(fromGroup));
  });
  mesh.computeBoundingSphere();
  group.add(Object.assign(mesh, { name: "gates", receiveShadow: true, matrixAutoUpdate: false }));
}

/** Makes a leaf that reaches from its hinge along z, with a brace that carries its far end. */
function gateLeaf(colour: number): BufferGeometry[] {
  const slats = [0.27, 0.56, 0.85].map((y) => plank(0.03, slatM, leafM, colour, y, leafM / 2));
  const ends = [0.12, leafM - 0.04].map((m) => plank(0.055, highM - 0.1, 0.08, colour, highM / 2 + 0.08, m));
  const [riseM, runM] = [0.58, leafM - 0.2];
  const brace = plank(0.045, 0.09, Math.hypot(riseM, runM), colour, 0.56, leafM / 2, -Math.atan2(riseM, runM));
  return [
    ...slats,
    ...ends,
    brace,
    plank(post.wideM, post.highM + post.deepM, post.wideM, colour, (post.highM - post.deepM) / 2, 0),
  ];
}

function plank(w: number, h: number, d: number, colour: number, y: number, z: number, tilted = 0): BufferGeometry {
  const box = new BoxGeometry(w, h, d);
  // Planks along the leaf end in others. Their ends are left out: these are the last two of six faces.
  if (d > h) box.setIndex(new BufferAttribute(box.index!.array.slice(0, 24), 1));
  return withSurface(
    paintGeometry(box, colour, composeMatrix(0, y, z, tilted)),
    colour === white ? surfaceKinds.none : surfaceKinds.holz,
  );
}
