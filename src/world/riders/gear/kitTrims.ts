import {
  BoxGeometry,
  type BufferAttribute,
  type BufferGeometry,
  Float32BufferAttribute,
  type InterleavedBufferAttribute,
  Uint16BufferAttribute,
  Vector3,
} from "three";
import { linearColour } from "../../../core/colour";
import { type KitCut, pocketM } from "../body/kitCut";
import type { KitColors } from "../kitColors";
import { sweepRect } from "./sweeps";
import { TriBuilder } from "./triBuilder";
import { TriRaycaster } from "./triRaycaster";

type Influences = BufferAttribute | InterleavedBufferAttribute;

/** A body at rest, in the measures of the fixed figure. */
export interface SkinnedBody {
  positions: ArrayLike<number>;
  index: ArrayLike<number> | undefined;
  skinIndex?: Influences | undefined;
  skinWeight?: Influences | undefined;
}

const [tape, puller] = [0x2a2d33, 0xc9ccd1].map(linearColour);
const pockets = [
  [-0.122, -0.051],
  [-0.045, 0.045],
  [0.051, 0.122],
] as const;

/**
 * Builds a zip down the front of the jersey and the edges of the pockets on its back, in the body's places. Undefined
 * for somebody nobody looks at closely.
 */
export function buildKitTrims(
  body: SkinnedBody,
  { accent }: KitColors,
  { hemFront, hemBack }: Pick<KitCut, "hemFront" | "hemBack">,
  isHigh: boolean,
): BufferGeometry | undefined {
  if (!isHigh) return undefined;
  const rays = new TriRaycaster(body.positions, body.index);
  /** Finds a place on the jersey, `offM` off the skin; empty where there is no body. */
  const probe = (x: number, y: number, side: 1 | -1, offM: number) => {
    const met = rays.hit(new Vector3(x, y, 0.4 * side), new Vector3(0, 0, -side));
    return met ? [{ point: met.point.addScaledVector(met.normal, offM), normal: met.normal }] : [];
  };
  const builder = new TriBuilder();
  const count = Math.floor((1.53 - hemFront - 0.012) / 0.022 + 1e-9) + 1;
  const zip = Array.from({ length: count }, (_, k) => probe(0, 1.53 - 0.022 * k, 1, 0.0022)).flat();
  if (zip.length > 1) {
    sweepRect(
      builder,
      zip.map(({ point }) => point),
      { up: zip.map(({ normal }) => normal), width: 0.0055, height: 0.0018, colour: tape },
    );
    const { x, y, z } = zip[0].point;
    builder.addGeometry(new BoxGeometry(0.009, 0.02, 0.003).translate(x, y - 0.012, z + 0.003), puller);
  }
  for (const [from, to] of pockets) {
    const edge = [0, 1, 2, 3, 4].flatMap((k) => probe(from + ((to - from) * k) / 4, hemBack + pocketM, -1, 0.0035));
    if (edge.length > 1)
      sweepRect(
        builder,
        edge.map(({ point }) => point),
        { up: new Vector3(0, 1, 0), width: 0.003, height: 0.006, colour: linearColour(accent) },
      );
  }
  if (builder.triangles === 0) return undefined;
  const geometry = builder.build();
  if (body.skinIndex && body.skinWeight) copySkinWeights(geometry, body.positions, body.skinIndex, body.skinWeight);
  return geometry;
}

/** Lets each vertex move like the nearest one of the body. */
export function copySkinWeights(
  geometry: BufferGeometry,
  body: ArrayLike<number>,
  skinIndex: Influences,
  skinWeight: Influences,
): void {
  const { position } = geometry.attributes;
  const bones = new Uint16BufferAttribute(new Uint16Array(4 * position.count), 4);
  const weights = new Float32BufferAttribute(new Float32Array(4 * position.count), 4);
  /** Nearest vertices by place: corners stand in several triangles, and the search takes long. */
  const known = new Map<string, number>();
  for (let i = 0; i < position.count; i++) {
    const [x, y, z] = [position.getX(i), position.getY(i), position.getZ(i)];
    const key = `${x} ${y} ${z}`;
    const nearest = known.get(key) ?? nearestTo(x, y, z, body);
    known.set(key, nearest);
    for (let k = 0; k < 4; k++) {
      bones.setComponent(i, k, skinIndex.getComponent(nearest, k));
      weights.setComponent(i, k, skinWeight.getComponent(nearest, k));
    }
  }
  geometry.setAttribute("skinIndex", bones).setAttribute("skinWeight", weights);
}

function nearestTo(x: number, y: number, z: number, places: ArrayLike<number>): number {
  let [nearest, least] = [0, Infinity];
  for (let i = 0; i < places.length; i += 3) {
    const distance = (places[i] - x) ** 2 + (places[i + 1] - y) ** 2 + (places[i + 2] - z) ** 2;
    if (distance >= least) continue;
    least = distance;
    nearest = i / 3;
  }
  return nearest;
}
