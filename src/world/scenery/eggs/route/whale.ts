import { type BufferGeometry, CatmullRomCurve3, CylinderGeometry, Group, TubeGeometry, Vector3 } from "three";
import type { Point } from "../../../mesh/polygons";
import type { EggContext, EggSpot } from "../egg";
import { ball, composeMatrix, type EggColour, inSection, makeEggMesh, mixColour, paintGeometry } from "../eggShapes";
import { loft, type LoftRing } from "./loft";
import { spoutHeight, spoutMesh } from "./spout";

const skin = 0x40566b;
const belly = 0xb7c3cc;
const dark = 0x1e2a36;
/** Darker towards its back, pale below. */
const body: EggColour = (_x, _y, _z, _nx, ny) => (ny < -0.35 ? belly : shades[Math.round(24 * Math.max(0, ny))]);
const shades = Array.from({ length: 25 }, (_, i) => mixColour(skin, dark, (0.45 * i) / 24));

const trunk: readonly LoftRing[] = [
  [8, 0, 0, 0],
  [7.75, 0.05, 0.75, 1],
  [7, 0.15, 1.4, 1.75],
  [5.6, 0.2, 1.95, 2.4],
  [3.6, 0.1, 2.25, 2.75],
  [1.2, 0, 2.3, 2.8],
  [-1.4, 0, 2, 2.4],
  [-4, -0.05, 1.45, 1.6],
  [-6.4, -0.1, 0.9, 0.9],
  [-7.4, -0.1, 0.6, 0.5],
];
/** Stem of the tail: from the joint, it bends up and out of the water. */
const stock: readonly LoftRing[] = [
  [0.6, 0, 0.75, 0.7],
  [-0.8, 0, 0.7, 0.6],
  [-2.1, 0.6, 0.5, 0.42],
  [-3.1, 1.6, 0.36, 0.34],
  [-3.7, 2.4, 0.2, 0.4],
  [-3.9, 2.7, 0, 0],
];
/** One side of the tail fin, from its root to its tip, swept back. */
const fluke: readonly LoftRing[] = [
  [0, 0, 0.16, 0.5],
  [-0.7, 0.05, 0.14, 0.75],
  [-1.5, 0.15, 0.1, 0.62],
  [-2.3, 0.3, 0.06, 0.34],
  [-2.9, 0.42, 0, 0],
];
const fin: readonly LoftRing[] = [
  [0, 0, 0.85, 0.17],
  [-0.7, -0.1, 0.55, 0.12],
  [-1.3, -0.3, 0.25, 0.07],
  [-1.6, -0.45, 0, 0],
];
/** A smile, as it runs over one side of the head. */
const mouth: readonly Point[] = [
  [7.7, 0.74, 0.45],
  [6.9, 0.85, 1.58],
  [6, 0.95, 2.06],
  [5.3, 1.25, 2.09],
];
const scale = 1.15;

/** A whale that swims in one place, and blows now and then. */
export function buildWhale({ x, z, yaw }: EggSpot, context: EggContext): void {
  const {
    sink,
    placer: {
      world: { field },
    },
  } = context;
  const level = field.waterAt(x, z);
  if (level === undefined) return;
  const front = makeEggMesh(context, trunkParts(), "egg-whale");
  const tail = makeEggMesh(context, tailParts(), "egg-whale-tail");
  const spout = spoutMesh(context);
  if (!front || !tail || !spout) return;
  spout.position.set(3.2, 2.3, 0);
  const whale = new Group().add(front, tail, spout);
  whale.scale.setScalar(scale);
  const { x: atX, y: surface, z: atZ } = inSection(context, x, level, z);
  sink.group.add(whale);
  sink.animators.push((timeS) => {
    whale.position.set(atX, surface - 0.7 + 0.25 * Math.sin(0.6 * timeS), atZ);
    whale.rotation.set(0, yaw + 0.6 * Math.sin(0.04 * timeS), 0.03 * Math.sin(0.5 * timeS));
    tail.position.set(-6.8, 0.2 * Math.sin(0.9 * timeS - 0.8), 0);
    tail.rotation.z = 0.3 * Math.sin(0.9 * timeS);
    const height = spoutHeight(timeS);
    spout.visible = height > 0.01;
    spout.scale.set(0.5 + 0.5 * height, Math.max(0.01, height), 0.5 + 0.5 * height);
  });
}

function trunkParts(): BufferGeometry[] {
  const parts = [
    paintGeometry(loft(trunk, 30, 24), body),
    // The fin on its back stands up and leans backwards.
    paintGeometry(loft(fin, 8, 10), skin, composeMatrix(-2.6, 1.6, 0, 0, 0, -1.3)),
    paintGeometry(new CylinderGeometry(0.22, 0.22, 0.1, 10), dark, composeMatrix(3.2, 2.35, 0)),
  ];
  for (const side of [-1, 1]) {
    const smile = new CatmullRomCurve3(mouth.map(([x, y, z]) => new Vector3(x, y, z * side)));
    parts.push(
      paintGeometry(new TubeGeometry(smile, 14, 0.06, 5), dark),
      ball(0xf4f4f4, 0.24, [4.6, 1.6, 1.85 * side]),
      ball(0x111418, 0.15, [4.68, 1.64, 1.97 * side]),
      ball(skin, [1.4, 0.2, 0.7], [1.8, -0.9, 2.7 * side], [0.5 * side, 0, -0.4]),
    );
  }
  return parts;
}

function tailParts(): BufferGeometry[] {
  const end = composeMatrix(-3.6, 2.3, 0, 0, 0, -0.93);
  const flukes = [-1, 1].map((side) =>
    paintGeometry(loft(fluke, 12, 12), body, end.clone().multiply(composeMatrix(0, 0, 0, 0, side * 1.15))),
  );
  return [paintGeometry(loft(stock, 16, 14), body), ...flukes];
}
