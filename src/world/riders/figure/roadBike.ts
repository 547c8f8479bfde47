import { type BufferGeometry, Matrix4, Mesh, type Object3D, type Vector3 } from "three";
import { hexColour } from "../../../core/colour";
import { StepRunner } from "../../../core/steps";
import {
  at,
  bikeGeometry,
  bottomBracket,
  frontAxle,
  rearAxle,
  seatAxis,
  moved,
  steerAxis,
  steerPivot,
  barCentre,
} from "../bikes/bikeGeometry";
import { buildProceduralBike } from "../bikes/road/buildProceduralBike";
import { defaultSaddleHeight } from "../bikeCatalog";
import { resetBikeFit } from "./bikeFit";
import { grips, wristAt } from "./grips";
import type { Piece } from "./jointedShape";
import type { Paint } from "./paints";
import type { SimpleBike } from "./simpleBike";

const handM = 0.1;
const saddleHeight = defaultSaddleHeight("road");
const { crankLength, pedalX, wheelRadius, hood } = bikeGeometry;

/** The bike is built once, in colours that nothing else on it has; each rider's own take their place. */
const markers = new Map<number, Paint>([
  [0x010203, "frame"],
  [0x030201, "accent"],
]);
const [frameMarker, accentMarker] = markers.keys();

export const roadBike: SimpleBike = {
  wheelRear: rearAxle,
  wheelFront: frontAxle,
  wheelRadius,
  steer: { origin: steerPivot, dir: steerAxis },
  fit: {
    ...resetBikeFit(),
    bb: bottomBracket,
    crank: crankLength,
    pedalX,
    sit: moved(bottomBracket, [saddleHeight, seatAxis]),
    hoods: wristAt(hood, grips.hoods, handM),
    drops: wristAt(at(0.214, -0.127, -0.012).add(barCentre), grips.drops, handM),
    tuck: wristAt(at(0.06, 0, 0).add(barCentre), grips.tuck, handM),
  },
  pieces() {
    const runner = new StepRunner(
      buildProceduralBike({ color: frameMarker, accent: accentMarker, saddleHeight, detail: "medium" }),
    );
    runner.runUntil(Infinity);
    const { root, steer, wheelR, wheelF, crank } = runner.result!;
    return {
      frame: piecesOf(root, at(0, 0, 0)),
      steer: piecesOf(steer, steerPivot),
      wheelRear: piecesOf(wheelR, rearAxle),
      wheelFront: piecesOf(wheelF, frontAxle),
      crank: piecesOf(crank, bottomBracket),
    };
  },
};

/** The meshes that hang on one node, as seen from its joint. */
function piecesOf(node: Object3D, joint: Vector3): Piece[] {
  const place = new Matrix4().makeTranslation(joint.clone().negate()).multiply(node.matrixWorld);
  return node.children
    .filter((part) => part instanceof Mesh)
    .map((mesh) => ({
      geometry: (mesh.geometry as BufferGeometry).applyMatrix4(place),
      paint: paintOf(mesh.geometry as BufferGeometry),
      isShiny: mesh.name !== "bike-rubber",
    }));
}

function paintOf({ attributes: { color } }: BufferGeometry): (vertex: number) => Paint {
  return (vertex) => {
    const colour = hexColour([color.getX(vertex), color.getY(vertex), color.getZ(vertex)]);
    return markers.get(colour) ?? colour;
  };
}
