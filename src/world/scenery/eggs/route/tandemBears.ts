import { type BufferGeometry, TorusGeometry } from "three";
import type { Point } from "../../../mesh/polygons";
import type { EggContext, EggSpot } from "../egg";
import { ball, composeMatrix, inSection, makeEggMesh, paintGeometry, rodBetween } from "../eggShapes";
import { buildBear } from "./bear";

const blue = 0x2d7fd0;
const tyre = 0x1b1c1f;
const spoke = 0xb9bec4;
const dark = 0x15171a;
const bars = 0x2a2c30;
const cap = 0xffc83a;

const hubs: readonly Point[] = [
  [-0.95, 0.36, 0],
  [0.95, 0.36, 0],
];
const [rearHub, frontHub] = hubs;
const rearBracket: Point = [-0.55, 0.3, 0];
const frontBracket: Point = [0.12, 0.3, 0];
const rearSaddle: Point = [-0.72, 0.98, 0];
const frontSaddle: Point = [-0.02, 0.98, 0];
const head: Point = [0.72, 1, 0];
const frame: readonly (readonly [Point, Point])[] = [
  [rearHub, rearBracket],
  [rearBracket, frontBracket],
  [frontBracket, head],
  [rearBracket, rearSaddle],
  [frontBracket, frontSaddle],
  [rearSaddle, frontSaddle],
  [frontSaddle, head],
  [rearHub, rearSaddle],
  [head, frontHub],
];
const spokes = 8;
const wheelM = 0.36;

const scale = 1.25;
const circleM = 7;
const speedMps = 2.6;
const lean = 0.12;
/**
 * Number of places along the circle for which the ground's height is kept: asking for it in each frame would cost more
 * than the bears.
 */
const groundSpots = 32;

/** Two bears on a tandem, who ride in a circle on a meadow. */
export function buildTandemBear({ x, z }: EggSpot, context: EggContext): void {
  const parts = tandem();
  buildBear(parts, {
    size: 1,
    seat: [frontSaddle[0], frontSaddle[1] + 0.02],
    hands: [0.68, 1.12],
    bracket: [frontBracket[0], frontBracket[1]],
    cap,
  });
  buildBear(parts, {
    size: 0.6,
    seat: [rearSaddle[0], rearSaddle[1] + 0.02],
    hands: [-0.12, 1.12],
    bracket: [rearBracket[0], rearBracket[1]],
  });
  const mesh = makeEggMesh(context, parts, "egg-tandemBear");
  if (!mesh) return;
  const { sink, placer } = context;
  const middle = inSection(context, x, 0, z);
  const heights = Array.from({ length: groundSpots }, (_, i) => {
    const angle = (2 * Math.PI * i) / groundSpots;
    return placer.groundAt(x + circleM * Math.cos(angle), z + circleM * Math.sin(angle)) + middle.y;
  });
  mesh.scale.setScalar(scale);
  mesh.rotation.order = "YXZ";
  sink.group.add(mesh);
  sink.animators.push((timeS) => {
    const angle = (speedMps * timeS) / circleM;
    const at = (angle / (2 * Math.PI)) * groundSpots;
    const i = Math.floor(at);
    const from = heights[i % groundSpots];
    const rise = heights[(i + 1) % groundSpots] - from;
    mesh.position.set(
      middle.x + circleM * Math.cos(angle),
      from + rise * (at - i) + 0.03 * Math.abs(Math.sin(5 * timeS)),
      middle.z + circleM * Math.sin(angle),
    );
    mesh.rotation.set(
      lean,
      Math.atan2(-Math.cos(angle), -Math.sin(angle)),
      Math.atan2(rise, (2 * Math.PI * circleM) / groundSpots),
    );
  });
}

function tandem(): BufferGeometry[] {
  const parts = frame.map(([a, b]) => rodBetween(a, b, 0.028, blue));
  for (const [x, y] of hubs) {
    parts.push(paintGeometry(new TorusGeometry(wheelM, 0.035, 6, 24), tyre, composeMatrix(x, y, 0)));
    for (let i = 0; i < spokes; i++) {
      const angle = (2 * Math.PI * i) / spokes;
      parts.push(
        rodBetween([x, y, 0], [x + wheelM * Math.cos(angle), y + wheelM * Math.sin(angle), 0], 0.008, spoke, 3),
      );
    }
  }
  for (const [x, y] of [rearSaddle, frontSaddle]) parts.push(ball(dark, [0.14, 0.04, 0.07], [x - 0.03, y + 0.06, 0]));
  parts.push(
    rodBetween(head, [0.68, 1.12, 0], 0.025, bars),
    rodBetween([0.68, 1.12, -0.25], [0.68, 1.12, 0.25], 0.025, bars),
  );
  parts.push(
    rodBetween(frontSaddle, [-0.12, 1.12, 0], 0.02, bars),
    rodBetween([-0.12, 1.12, -0.2], [-0.12, 1.12, 0.2], 0.02, bars),
  );
  return parts;
}
