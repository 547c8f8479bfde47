import {
  type BufferGeometry,
  CatmullRomCurve3,
  ConeGeometry,
  Group,
  Matrix4,
  TorusGeometry,
  TubeGeometry,
  Vector3,
} from "three";
import type { EggContext, EggSpot } from "./egg";
import { ball, composeMatrix, findWaterSpot, inSection, makeEggMesh, paintGeometry, shaded } from "./eggShapes";

const green = 0x2f8a5b;
const skin = shaded(green, 0xc9d36a, -0.2);
const spike = 0xe0702a;
const humps = [
  { x: 0, scale: 1 },
  { x: -5.6, scale: 0.85 },
  { x: -10.6, scale: 0.68 },
] as const;

/** Head, three humps and a tail, with a wave running through them. */
export function buildSeaSerpent(spot: EggSpot, context: EggContext): void {
  const { sink, kit } = context;
  const water = findWaterSpot(context, spot, 8, 1);
  if (!water) return;
  const hump = makeEggMesh(context, humpParts(), "");
  const head = makeEggMesh(context, headParts(), "egg-seaSerpent-head");
  const tail = makeEggMesh(context, tailParts(), "egg-seaSerpent-tail");
  if (!hump || !head || !tail) return;
  const body = sink.owned.own(kit.many(hump.geometry, humps.length));
  body.name = "egg-seaSerpent";
  body.castShadow = body.receiveShadow = true;
  body.frustumCulled = false;
  head.position.x = 3.4;
  tail.position.x = -14.5;
  const root = new Group().add(body, head, tail);
  root.position.copy(inSection(context, water.x, water.level, water.z));
  sink.group.add(root);
  const place = new Matrix4();
  sink.animators.push((t) => {
    for (let k = 0; k < humps.length; k++) {
      const { x, scale } = humps[k];
      body.setMatrixAt(
        k,
        place.makeScale(scale, scale, scale).setPosition(x, -0.7 + 0.6 * Math.sin(1.2 * t - 1.1 * k), 0),
      );
    }
    body.instanceMatrix.needsUpdate = true;
    head.position.y = 0.35 * Math.sin(1.2 * t + 1.1) - 0.2;
    head.rotation.z = 0.07 * Math.sin(0.8 * t);
    tail.position.y = 0.4 * Math.sin(1.2 * t - 3.3) - 0.4;
    tail.rotation.z = 0.15 * Math.sin(1.5 * t);
    root.rotation.y = spot.yaw + 0.15 * Math.sin(0.05 * t);
  });
}

function humpParts(): BufferGeometry[] {
  return [
    paintGeometry(new TorusGeometry(2, 0.85, 10, 24, Math.PI), skin),
    ...[-0.45, 0, 0.45].map((turn) =>
      paintGeometry(
        new ConeGeometry(0.28, 0.7, 8),
        spike,
        composeMatrix(-2.95 * Math.sin(turn), 2.95 * Math.cos(turn), 0, 0, 0, turn),
      ),
    ),
  ];
}

function headParts(): BufferGeometry[] {
  const neck = new CatmullRomCurve3(
    [
      [0, -1.2],
      [0.9, 1.6],
      [1.5, 3.8],
      [2.5, 5.2],
    ].map(([x, y]) => new Vector3(x, y, 0)),
  );
  return [
    paintGeometry(new TubeGeometry(neck, 20, 0.8, 10), skin),
    ball(green, [1.6, 0.95, 1], [3.3, 5.5, 0], [0, 0, -0.15], [18, 12]),
    ball(0x3a9a66, [0.8, 0.5, 0.65], [4.6, 5.2, 0], [0, 0, -0.2]),
    ...[-1, 1].flatMap((side) => [
      ball(0xffffff, 0.3, [3.6, 6, 0.75 * side]),
      ball(0x111111, 0.17, [3.75, 6.05, 0.9 * side]),
      paintGeometry(new ConeGeometry(0.15, 0.7, 8), spike, composeMatrix(2.6, 6.4, 0.45 * side, 0.3 * side, 0, 0.5)),
    ]),
    ...[0.3, 0.47, 0.64, 0.81].map((share) => {
      const { x, y } = neck.getPointAt(share);
      return paintGeometry(new ConeGeometry(0.22, 0.55, 8), spike, composeMatrix(x - 0.7, y + 0.2, 0, 0, 0, 0.9));
    }),
  ];
}

function tailParts(): BufferGeometry[] {
  return [
    paintGeometry(new ConeGeometry(0.6, 3.2, 12), skin, composeMatrix(-0.6, 0.6, 0, 0, 0, 0.75)),
    paintGeometry(new ConeGeometry(0.9, 1, 3), spike, composeMatrix(-1.8, 1.9, 0, 0, 0, 0.75, 1, 1, 0.2)),
  ];
}
