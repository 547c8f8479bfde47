import type { Matrix4, Object3D, Vector3 } from "three";
import { clamp } from "../../../../core/numbers";
import type { Steps } from "../../../../core/steps";
import { at, bikeGeometry, bottomBracket, frontAxle, rearAxle, rotorX, steerAxis, steerPivot } from "../bikeGeometry";
import { bikeMaterials } from "../bikeMaterials";
import { bikeNodes } from "../bikeNodes";
import { countTriangles, disposeBikeInstance } from "../bikeParts";
import type { BikeLook, BikeParts } from "../bikeRecords";
import { bikeColours, detailSpec } from "../detail";
import { PartBins } from "../partBins";
import { buildBottle } from "./buildBottle";
import { buildCaliper } from "./buildCaliper";
import { buildCockpit } from "./buildCockpit";
import { buildCrankset, buildPedal } from "./buildCrankset";
import { buildDrivetrain } from "./buildDrivetrain";
import { buildFrame } from "./buildFrame";
import { buildSaddle } from "./buildSaddle";
import { buildWheel } from "./buildWheel";

const {
  crankLength,
  pedalX,
  pedalTop,
  wheelRadius,
  headAngleDeg,
  saddleHeightDefault,
  saddleHeightMin,
  saddleHeightMax,
} = bikeGeometry;

/** A modern road bike. `detail` is "high", "medium" or "low". */
export function* buildProceduralBike(look: Omit<BikeLook, "type"> & { detail: string }): Steps<BikeParts> {
  const detail = detailSpec(look.detail);
  const colours = bikeColours(look);
  const newBins = () => new PartBins(!detail.hi);
  const hang = (bins: PartBins, parent: Object3D, matrix?: Matrix4) =>
    bins.into(parent, bikeMaterials, detail.hi, matrix);
  const { root, steerTilt, steer, wheelF, wheelR, crank, pedalL, pedalR } = bikeNodes({
    wheelF: frontAxle,
    wheelR: rearAxle,
    crank: bottomBracket,
    pedalL: at(pedalX, crankLength, 0),
    pedalR: at(-pedalX, -crankLength, 0),
    steer: { pivot: steerPivot, angle: (headAngleDeg * Math.PI) / 180 },
  });
  let isDone = false;
  try {
    const frame = newBins();
    yield* buildFrame(frame, colours, detail);
    yield;
    const saddle = buildSaddle(
      frame,
      colours,
      detail,
      clamp(look.saddleHeight || saddleHeightDefault, saddleHeightMin, saddleHeightMax),
    );
    yield;
    buildDrivetrain(frame, detail, root, bikeMaterials);
    yield;
    buildBottle(frame, colours, detail);
    buildCaliper(frame, detail, rearAxle, { z: 0.96, y: 0.28 }, rotorX.rear);
    yield* hang(frame, root);

    const fork = newBins();
    yield;
    const { hood, drop, top } = yield* buildCockpit(fork, colours, detail);
    buildCaliper(fork, detail, frontAxle, { z: -0.72, y: 0.69 }, rotorX.front);
    yield* hang(fork, steer, steerTilt.matrix.clone().invert());

    for (const [node, isRear] of [
      [wheelR, true],
      [wheelF, false],
    ] as const) {
      yield;
      const wheel = newBins();
      buildWheel(wheel, colours, detail, isRear);
      yield* hang(wheel, node);
    }
    yield;
    const crankset = newBins();
    buildCrankset(crankset, colours, detail);
    yield* hang(crankset, crank);
    for (const [node, side] of [
      [pedalL, 1],
      [pedalR, -1],
    ] as const) {
      const pedal = newBins();
      buildPedal(pedal, detail, side);
      yield* hang(pedal, node);
    }

    root.updateMatrixWorld(true);
    isDone = true;
    const both = ([l, r]: readonly [Vector3, Vector3]) => ({ l, r });
    return {
      root,
      wheelF,
      wheelR,
      crank,
      pedalL,
      pedalR,
      steer,
      anchors: {
        saddle,
        saddleSit: at(0, -0.002, -0.05).add(saddle),
        bar: both(hood),
        drops: both(drop),
        tops: both(top),
        pedalAxis: bottomBracket.clone(),
        crankLength,
        pedalX,
        pedalTop,
        frontAxle: frontAxle.clone(),
        rearAxle: rearAxle.clone(),
        wheelRadius,
        steerAxis: { origin: steerPivot.clone(), dir: steerAxis.clone() },
      },
      triangles: countTriangles(root),
    };
  } finally {
    if (!isDone) disposeBikeInstance({ root });
  }
}
