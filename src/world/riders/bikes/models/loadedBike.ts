import { type Object3D, Vector3 } from "three";
import type { BikeModel } from "../../bikeCatalog";
import { at, bikeGeometry } from "../bikeGeometry";
import type { BikeAnchors } from "../bikeRecords";
import { type ModelPiece, modelPartMap } from "./modelPieces";

/** A bike as its model files describe it, with the saddle where they have it. */
export interface LoadedBike {
  levels: { full: readonly ModelPiece[]; lod1?: readonly ModelPiece[]; lod2?: readonly ModelPiece[] };
  /** Where the pedals are, counted from the bottom bracket. */
  pedalL: Vector3;
  pedalR: Vector3;
  anchors: BikeAnchors;
  /** Missing when the bar can't turn. */
  steer: { pivot: Vector3; angle: number } | undefined;
}

const defaultHeadAngleDeg = 73;

export const bikeRootOf = (scene: Object3D): Object3D => scene.getObjectByName("rad") ?? scene;

/** Reads a bike from its model; undefined when something is missing that nobody could ride without. */
export function analyseBikeModel(scene: Object3D, catalog: BikeModel): LoadedBike | undefined {
  const root = bikeRootOf(scene);
  root.updateWorldMatrix(true, true);
  const placeOf = (name: string) => {
    const node = root.getObjectByName(name);
    return node && root.worldToLocal(node.getWorldPosition(new Vector3()));
  };
  const frontAxle = placeOf("vorderrad");
  const rearAxle = placeOf("hinterrad");
  const [pedalL, pedalR] = [placeOf("pedal_l"), placeOf("pedal_r")];
  if (!frontAxle || !rearAxle || !pedalL || !pedalR) return undefined;
  const pedalAxis = placeOf("kurbel") ?? placeOf("anker_tretlager") ?? at(...catalog.bottomBracket);
  const saddle = placeOf("anker_sattel") ?? at(...catalog.saddle);
  const grip = placeOf("anker_griff_l") ?? at(...catalog.grip);
  const gripRight = placeOf("anker_griff_r") ?? mirrored(grip);
  const drop =
    placeOf("anker_unterlenker_l") ?? (catalog.drop ? at(...catalog.drop) : at(0.01, -0.13, -0.07).add(grip));
  const pivot = placeOf("lenkung");

  const { lenkwinkel, kurbelLaenge, pedalX, radDurchmesser } = root.userData as Record<string, unknown>;
  const angle = (numberOr(lenkwinkel, defaultHeadAngleDeg) * Math.PI) / 180;
  pedalL.sub(pedalAxis);
  pedalR.sub(pedalAxis);
  const top = catalog.top ? at(...catalog.top) : at(0.55 * grip.x, grip.y + 0.005, grip.z - 0.07);
  return {
    levels: { full: modelPartMap(root) },
    pedalL,
    pedalR,
    steer: pivot && { pivot, angle },
    anchors: {
      saddle,
      saddleSit: at(0, -0.002, -0.05).add(saddle),
      pedalAxis,
      frontAxle,
      rearAxle,
      bar: { l: grip, r: gripRight },
      drops: { l: drop, r: placeOf("anker_unterlenker_r") ?? mirrored(drop) },
      tops: { l: top, r: mirrored(top) },
      crankLength: numberOr(kurbelLaenge, Math.hypot(pedalL.y, pedalL.z)),
      pedalX: numberOr(pedalX, Math.abs(pedalL.x)),
      pedalTop: bikeGeometry.pedalTop,
      wheelRadius: numberOr(radDurchmesser, 2 * frontAxle.y) / 2,
      steerAxis: {
        origin: pivot?.clone() ?? at(0, grip.y - 0.05, grip.z - 0.12),
        dir: at(0, Math.sin(angle), -Math.cos(angle)),
      },
    },
  };
}

const mirrored = ({ x, y, z }: Vector3) => at(-x, y, z);

/** A file may hold anything, such as text. */
const numberOr = (value: unknown, otherwise: number) =>
  typeof value === "number" && Number.isFinite(value) ? value : otherwise;
