import type { BufferGeometry, Vector3 } from "three";
import { linearColour } from "../../../../core/colour";
import { clamp } from "../../../../core/numbers";
import type { BikeType } from "../../../../core/settings";
import { type Steps, StepRunner } from "../../../../core/steps";
import { bikeGeometry } from "../bikeGeometry";
import { bikeMaterials } from "../bikeMaterials";
import { bikeNodes } from "../bikeNodes";
import { type BikeLook, type BikeParts, copyBikeAnchors } from "../bikeRecords";
import { type BikePiece, jointedBike, joinMeshes } from "../jointedBike";
import { buildProceduralBike } from "../road/buildProceduralBike";
import { bikeModelFiles } from "./bikeModelFiles";
import type { LoadedBike } from "./loadedBike";
import type { ModelPiece } from "./modelPieces";

/** `detail` is "high", "medium" or "low". */
export type DetailedLook = Omit<BikeLook, "type"> & { detail: string };

const { saddleHeightDefault, saddleHeightMin, saddleHeightMax } = bikeGeometry;

/** Builds any bike; one whose model isn't loaded is the road bike. */
export function* buildBikeSteps(
  type: BikeType | undefined,
  look: DetailedLook,
  models: Pick<typeof bikeModelFiles, "bike"> = bikeModelFiles,
): Steps<BikeParts> {
  const model = models.bike(type);
  return model ? yield* modelledBike(model, look) : yield* joinMeshes(yield* buildProceduralBike(look));
}

export function buildBikeNow(...[type, look, models]: Parameters<typeof buildBikeSteps>): BikeParts {
  const runner = new StepRunner(buildBikeSteps(type, look, models));
  runner.runUntil(Infinity);
  return runner.result!;
}

function* modelledBike(model: LoadedBike, { color, saddleHeight, detail }: DetailedLook): Steps<BikeParts> {
  const { pedalL, pedalR, steer } = model;
  const anchors = copyBikeAnchors(model.anchors);
  const { saddle, saddleSit, pedalAxis, frontAxle, rearAxle } = anchors;
  const up = saddle.clone().sub(pedalAxis);
  const raisedM = clamp(saddleHeight || saddleHeightDefault, saddleHeightMin, saddleHeightMax) - up.length();
  up.normalize();

  const { steerTilt: _, ...nodes } = bikeNodes({
    wheelF: frontAxle,
    wheelR: rearAxle,
    crank: pedalAxis,
    pedalL,
    pedalR,
    steer,
  });
  // Tells riders that the bar doesn't turn, so that their hands stay still as well.
  if (!steer) nodes.root.userData.fixedBar = true;
  const paint = linearColour(color);
  const pieces: BikePiece[] = [];
  for (const { geometry, part, bin, isFrame } of levelOf(model, detail)) {
    yield;
    const isRaised = part === "fixed" && Math.abs(raisedM) > 0.002;
    // The model's own geometry stays as it is, for the next bike.
    const own = isFrame || isRaised ? geometry.clone() : geometry;
    if (isFrame) multiplyColours(own, paint);
    if (isRaised) raiseSeatpost(own, saddle, up, raisedM);
    pieces.push({
      geometry: own,
      material: bikeMaterials[detail === "high" || detail === "medium" ? bin : "low"],
      joint: part === "fixed" ? nodes.root : nodes[part],
    });
  }
  for (const point of [saddle, saddleSit]) point.addScaledVector(up, raisedM);
  return yield* jointedBike(pieces, nodes, anchors);
}

function levelOf({ levels: { full, lod1 = full, lod2 = lod1 } }: LoadedBike, detail: string): readonly ModelPiece[] {
  return detail === "high" ? full : detail === "medium" ? lod1 : lod2;
}

function multiplyColours({ attributes: { color } }: BufferGeometry, [red, green, blue]: readonly number[]): void {
  for (let i = 0; i < color.count; i++)
    color.setXYZ(i, red * color.getX(i), green * color.getY(i), blue * color.getZ(i));
}

/** Moves the saddle and the post below it along the seat tube. */
function raiseSeatpost(
  { attributes: { position } }: BufferGeometry,
  saddle: Vector3,
  along: Vector3,
  byM: number,
): void {
  for (let i = 0; i < position.count; i++) {
    const [x, y, z] = [position.getX(i), position.getY(i) - saddle.y, position.getZ(i) - saddle.z];
    if (y < -0.13 || Math.abs(x) > 0.13 || Math.abs(z) > 0.24) continue;
    const fromLineM = Math.hypot(x - saddle.x, y * along.z - z * along.y);
    const isSaddle = y > -0.08 && Math.abs(z) < 0.17;
    if (isSaddle || fromLineM < 0.035)
      position.setXYZ(
        i,
        position.getX(i) + byM * along.x,
        position.getY(i) + byM * along.y,
        position.getZ(i) + byM * along.z,
      );
  }
}
