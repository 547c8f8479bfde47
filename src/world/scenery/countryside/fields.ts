import type { Crop } from "../../records";
import { cropPlotAt } from "../../terrain/cropLattice";
import type { SectionPlacer } from "../placement/sectionPlacer";

interface FieldPlot {
  kind: Crop["kind"];
  /** Metres to its nearest edge. */
  edge: number;
  /** The yaw of what looks along its rows. */
  yaw: number;
}

/** Finds the field at a place. Undefined in a country without fields. */
export function plotAt(
  {
    world: {
      theme: { fields },
      def,
    },
  }: SectionPlacer,
  x: number,
  z: number,
): FieldPlot | undefined {
  if (!fields) return undefined;
  const { crop, edge, alongV } = cropPlotAt(fields, def.seed, x, z);
  return { kind: fields.crops[crop].kind, edge, yaw: (alongV ? 0 : Math.PI / 2) - (fields.angle * Math.PI) / 180 };
}

/** Angle of a country's fields in radians: they lie along (cos, sin) in x and z, and across. Undefined without any. */
export function fieldAngle({
  world: {
    theme: { fields },
  },
}: SectionPlacer): number | undefined {
  return fields && (fields.angle * Math.PI) / 180;
}
