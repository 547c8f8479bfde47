import {
  BoxGeometry,
  type BufferGeometry,
  CatmullRomCurve3,
  CylinderGeometry,
  TorusGeometry,
  TubeGeometry,
  Vector3,
} from "three";
import { surfaceKinds } from "../../../files/models/surfaceKinds";
import type { EggContext, EggSpot } from "../egg";
import {
  addStill,
  ball,
  composeMatrix,
  inSection,
  localFrame,
  makeEggMesh,
  mixColour,
  paintGeometry,
  rodBetween,
  shaded,
} from "../eggShapes";
import { withSurface } from "./withSurface";

const darkBronze = 0x4a7364;
const bronze = shaded(0x5f8f7c, darkBronze);
const stone = 0x9b978d;
const hubX = 1;
const hubY = 3.95;
const wheelM = 2.6;
const spokes = 28;

/** A high-wheel bicycle as a monument, whose wheel turns all the same. */
export function buildBigBike({ x, z, yaw }: EggSpot, context: EggContext): void {
  const base = context.placer.lowGround(x, z, 4);
  const frame = localFrame(x, base, z, yaw);
  addStill(context, [...plinth(), ...bicycle()], frame);
  const wheel = makeEggMesh(context, wheelParts(), "egg-bigBike-wheel");
  if (!wheel) return;
  const [wheelX, wheelZ] = frame.world(hubX, 0);
  wheel.position.copy(inSection(context, wheelX, base + hubY, wheelZ));
  context.sink.group.add(wheel);
  context.sink.animators.push((timeS) => {
    wheel.rotation.set(0, yaw, -0.15 * timeS);
  });
}

function plinth(): BufferGeometry[] {
  return [
    withSurface(
      paintGeometry(new BoxGeometry(7.4, 0.5, 3), mixColour(stone, 0x7c786f, 0.4), composeMatrix(0, 0.15, 0)),
      surfaceKinds.stein,
    ),
    withSurface(paintGeometry(new BoxGeometry(6.6, 1, 2.4), stone, composeMatrix(0, 0.85, 0)), surfaceKinds.stein),
    paintGeometry(new BoxGeometry(1.6, 0.55, 0.06), 0x8a6a2e, composeMatrix(0, 0.85, 1.22)),
  ];
}

function bicycle(): BufferGeometry[] {
  const backbone = new CatmullRomCurve3([
    new Vector3(0.75, 6.7),
    new Vector3(-0.6, 6.2),
    new Vector3(-1.9, 2.8),
    new Vector3(-2.45, 2.1),
  ]);
  return [
    paintGeometry(new TubeGeometry(backbone, 24, 0.11, 8), bronze),
    paintGeometry(new TorusGeometry(0.55, 0.07, 6, 20), darkBronze, composeMatrix(-2.6, 1.9, 0)),
    rodBetween([-2.6, 1.9, 0], [-2.45, 2.1, 0], 0.06, bronze),
    rodBetween([0.75, 6.9, -0.9], [0.75, 6.9, 0.9], 0.06, darkBronze),
    ball(0x3a2a1c, [0.42, 0.1, 0.22], [0.15, 6.75, 0], [0, 0, 0.1]),
    ...[-1, 1].flatMap((side) => [
      rodBetween([hubX, hubY, 0.22 * side], [0.8, 6.75, 0.088 * side], 0.07, bronze),
      rodBetween([hubX, hubY, 0.28 * side], [hubX + 0.3 * side, hubY - 0.45 * side, 0.34 * side], 0.05, darkBronze),
    ]),
  ];
}

function wheelParts(): BufferGeometry[] {
  return [
    paintGeometry(new TorusGeometry(wheelM, 0.12, 8, 48), darkBronze),
    paintGeometry(new CylinderGeometry(0.22, 0.22, 0.5, 12), bronze, composeMatrix(0, 0, 0, Math.PI / 2)),
    ...Array.from({ length: spokes }, (_, i) => {
      const angle = (2 * Math.PI * i) / spokes;
      return rodBetween(
        [0, 0, i % 2 === 1 ? 0.2 : -0.2],
        [wheelM * Math.cos(angle), wheelM * Math.sin(angle), 0],
        0.025,
        bronze,
        4,
      );
    }),
  ];
}
