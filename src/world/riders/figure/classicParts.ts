import { BoxGeometry, BufferAttribute, type BufferGeometry, type Object3D, Vector3 } from "three";
import { type Steps, StepRunner } from "../../../core/steps";
import { bikeMaterials } from "../bikes/bikeMaterials";
import { bikeNodes } from "../bikes/bikeNodes";
import { disposeBikeInstance } from "../bikes/bikeParts";
import type { BikeAnchors, BikeParts } from "../bikes/bikeRecords";
import { type BikePiece, jointedBike } from "../bikes/jointedBike";
import { defaultLook, type RiderLook } from "../looks";
import { classicBike } from "./classicBike";
import type { Piece } from "./jointedShape";
import { paintsOf } from "./paints";

const {
  fit: { bb, crank, pedalX },
  wheelFront,
  wheelRear,
  wheelRadius,
  steer,
} = classicBike;
const at = (x: number, y: number, z: number) => new Vector3(x, y, z);
const both = (l: Vector3) => ({ l, r: l.clone().setX(-l.x) });
const saddle = at(0, 0.999, -0.21);

/** Where a rider meets the classic bike. */
const anchors: BikeAnchors = {
  saddle,
  saddleSit: at(0, -0.002, -0.05).add(saddle),
  bar: both(at(0.2, 0.94, 0.54)),
  drops: both(at(0.2, 0.8, 0.56)),
  tops: both(at(0.12, 0.91, 0.47)),
  pedalAxis: bb,
  crankLength: crank,
  pedalX,
  pedalTop: 0.009,
  frontAxle: wheelFront,
  rearAxle: wheelRear,
  wheelRadius,
  steerAxis: steer,
};

/** The classic bike for a rider with a real body: what is left when no other can be built. */
export class ClassicBike {
  readonly level = undefined;
  readonly active: BikeParts;

  constructor(look: RiderLook, saddleHeight: number, parent: Object3D) {
    this.active = buildClassicBike(look, saddleHeight);
    parent.add(this.active.root);
  }

  show(): undefined {
    return undefined;
  }

  dispose(): void {
    this.active.root.removeFromParent();
    disposeBikeInstance(this.active);
  }
}

export function buildClassicBike(look: RiderLook = defaultLook, saddleHeight = saddle.distanceTo(bb)): BikeParts {
  const runner = new StepRunner(steps(look, saddleHeight));
  runner.runUntil(Infinity);
  return runner.result!;
}

function* steps(look: RiderLook, saddleHeight: number): Steps<BikeParts> {
  const pedal = at(pedalX, crank, 0);
  const nodes = bikeNodes({
    wheelF: wheelFront,
    wheelR: wheelRear,
    crank: bb,
    pedalL: pedal,
    pedalR: pedal.clone().negate(),
    steer: { pivot: steer.origin, angle: Math.atan2(steer.dir.y, -steer.dir.z) },
  });
  const light = paintsOf(look, 0);
  const pieces: BikePiece[] = [];
  const hang = (joint: BikePiece["joint"], from: Vector3, hung: readonly Piece[]) => {
    for (const { geometry, paint } of hung) {
      const { count } = geometry.attributes.position;
      const colours = new Float32Array(3 * count);
      for (let vertex = 0; vertex < count; vertex++)
        colours.set(light(typeof paint === "function" ? paint(vertex) : paint), 3 * vertex);
      const plain: BufferGeometry = geometry
        .deleteAttribute("uv")
        .setAttribute("color", new BufferAttribute(colours, 3));
      pieces.push({ geometry: plain.translate(from.x, from.y, from.z), material: bikeMaterials.low, joint });
    }
  };
  const parts = classicBike.pieces();
  const raised = saddle.clone().sub(bb).setLength(saddleHeight).add(bb).sub(saddle);
  for (const { geometry } of parts.frame) raiseSaddle(geometry, raised);
  hang(nodes.root, at(0, 0, 0), parts.frame);
  hang(nodes.steer, steer.origin, parts.steer);
  hang(nodes.wheelR, wheelRear, parts.wheelRear);
  hang(nodes.wheelF, wheelFront, parts.wheelFront);
  hang(nodes.crank, bb, parts.crank);
  for (const [node, sign] of [
    [nodes.pedalL, 1],
    [nodes.pedalR, -1],
  ] as const) {
    hang(node, pedal.clone().multiplyScalar(sign).add(bb), [
      { geometry: new BoxGeometry(0.08, 0.018, 0.06), paint: 0x1b1b1b },
    ]);
  }
  const { steerTilt: _, ...joints } = nodes;
  const { saddleSit } = anchors;
  return yield* jointedBike(pieces, joints, {
    ...anchors,
    saddle: saddle.clone().add(raised),
    saddleSit: saddleSit.clone().add(raised),
  });
}

/** Moves the saddle, with the upper end of its post. */
function raiseSaddle({ attributes: { position } }: BufferGeometry, { y: upM, z: aheadM }: Vector3): void {
  for (let i = 0; i < position.count; i++) {
    const [y, z] = [position.getY(i), position.getZ(i)];
    if (y > 0.93 && z < -0.1) position.setY(i, y + upM).setZ(i, z + aheadM);
  }
}
