import { BoxGeometry, type BufferGeometry, CylinderGeometry } from "three";
import { surfaceKinds } from "../../../files/models/surfaceKinds";
import type { EggContext, EggSpot } from "../egg";
import {
  addStill,
  ball,
  composeMatrix,
  inSection,
  localFrame,
  makeEggMesh,
  paintGeometry,
  rodBetween,
} from "../eggShapes";
import { buildGnomeFigure } from "../gnomeFigure";
import { drawSegmentText } from "./segmentDigits";
import { withSurface } from "./withSurface";

const scale = 0.22;
const stoneX = 0.75;
const flagWidthM = 0.95;
const flagHeightM = 0.62;

/** A tiny gnome beside a stone that says how many kilometres it is. He waves a flag that says so too. */
export function buildKmGnome({ x, z, yaw }: EggSpot, context: EggContext, text: string): void {
  const base = context.placer.lowGround(x, z, 0.8) - 0.05;
  const frame = localFrame(x, base, z, yaw);
  addStill(context, [...gnome(), ...kmStone(text)], frame);
  const flag = makeEggMesh(context, flagParts(text), "egg-kmGnome-flag");
  if (!flag) return;
  const [poleX, poleZ] = frame.world(-0.292, 0.165);
  flag.position.copy(inSection(context, poleX, base + 2.101, poleZ));
  context.sink.group.add(flag);
  context.sink.animators.push((timeS) => {
    flag.rotation.set(0, yaw + 0.25 + 0.25 * Math.sin(2.3 * timeS), 0.04 * Math.sin(3.1 * timeS));
  });
}

function gnome(): BufferGeometry[] {
  const parts: BufferGeometry[] = [];
  buildGnomeFigure(parts, 0x2f8a4c, 0xd23a2e);
  parts.push(rodBetween([1.4, 0.6, 0.75], [1.4, 9.6, 0.75], 0.07, 0x7a5233), ball(0xd9b13b, 0.16, [1.4, 9.6, 0.75]));
  const place = composeMatrix(-0.6, 0, 0, 0, 0, 0, scale);
  // Painted clay, not plastic.
  return parts.map((part) => withSurface(part.applyMatrix4(place), surfaceKinds.putz));
}

function kmStone(text: string): BufferGeometry[] {
  const top = new CylinderGeometry(0.21, 0.21, 0.22, 14, 1, false, -Math.PI / 2, Math.PI);
  const parts = [
    withSurface(
      paintGeometry(new BoxGeometry(0.42, 0.62, 0.22), 0xf2f2ee, composeMatrix(stoneX, 0.31, 0)),
      surfaceKinds.beton,
    ),
    paintGeometry(top, 0xc8282e, composeMatrix(stoneX, 0.62, 0, -Math.PI / 2)),
  ];
  const height = text.length > 2 ? 0.15 : 0.2;
  drawSegmentText(parts, text, 0.55 * height + 0.04, { x: stoneX, y: 0.12, z: 0.115, height, colour: 0x1d1e22 });
  return parts;
}

/** Makes the flag, with its upper left corner at the origin. It reads the right way round from both sides. */
function flagParts(text: string): BufferGeometry[] {
  const front: BufferGeometry[] = [];
  const back: BufferGeometry[] = [];
  for (const face of [front, back])
    drawSegmentText(face, text, 0.26142, { x: flagWidthM / 2, y: -0.52, z: 0.012, height: 0.3844, colour: 0x1d2b4a });
  const turned = composeMatrix(flagWidthM, 0, 0, 0, Math.PI);
  const cloth = new BoxGeometry(flagWidthM, flagHeightM, 0.015, 12);
  const parts = [
    paintGeometry(cloth, 0xffc83a, composeMatrix(flagWidthM / 2, -flagHeightM / 2, 0)),
    ...front,
    ...back.map((part) => part.applyMatrix4(turned)),
  ];
  for (const part of parts) ripple(part);
  return parts;
}

/** Cloth lies in soft waves, which grow away from the pole. */
function ripple(part: BufferGeometry): void {
  const { position } = part.attributes;
  for (let i = 0; i < position.count; i++) {
    const x = position.getX(i);
    position.setZ(i, position.getZ(i) + 0.05 * x * Math.sin(7 * x));
  }
  part.computeVertexNormals();
}
