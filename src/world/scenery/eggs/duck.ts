import type { BufferGeometry } from "three";
import type { EggContext, EggSpot } from "./egg";
import { ball, findWaterSpot, inSection, makeEggMesh } from "./eggShapes";

const yellow = 0xffd21f;

/** A rubber duck as big as a house. */
export function buildDuck(spot: EggSpot, context: EggContext): void {
  const water = findWaterSpot(context, spot, 7, 1);
  const duck = water && makeEggMesh(context, duckParts(), "egg-duck");
  if (!duck) return;
  duck.scale.setScalar(1.3);
  duck.position.copy(inSection(context, water.x, water.level, water.z));
  duck.rotation.order = "YXZ";
  context.sink.group.add(duck);
  const { position, rotation } = duck;
  const { y } = position;
  context.sink.animators.push((t) => {
    position.y = y - 0.1 + 0.18 * Math.sin(0.8 * t);
    rotation.set(0.04 * Math.sin(0.9 * t), spot.yaw + 0.35 * Math.sin(0.07 * t), 0.05 * Math.sin(0.7 * t + 1));
  });
}

function duckParts(): BufferGeometry[] {
  return [
    ball(yellow, [4.4, 2.3, 3.3], [0, 0.9, 0], undefined, [28, 18]),
    ball(yellow, [1.9, 1, 1.6], [-3.9, 2, 0], [0, 0, 0.7], [16, 12]),
    ball(yellow, 2.05, [2.7, 4.3, 0], undefined, [24, 18]),
    ball(0xff7f1e, [1.35, 0.42, 1], [4.6, 3.95, 0], [0, 0, -0.12], [16, 10]),
    ...[-1, 1].flatMap((side) => [
      ball(0xf2b90c, [2.3, 1, 0.55], [-0.6, 1.9, 2.75 * side], [0, 0, -0.25], [16, 12]),
      ball(0xffffff, 0.42, [3.55, 4.95, 1.55 * side]),
      ball(0x1b1b1f, 0.26, [3.75, 5, 1.75 * side]),
    ]),
  ];
}
