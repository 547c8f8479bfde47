import type { Steps } from "../../core/steps";
import type { Box, Crop, CropFields } from "../records";
import { hash3 } from "../space/random";
import { roadHalfWidthM } from "../routes/roadProfile";
import { cropPlotAt, vinesToM } from "../terrain/cropLattice";
import type { ScatterLand } from "./scatterLand";

/** Rows of a crop. In metres: from row to row, from plant to plant, and from the road to the first and last row. */
interface Rows {
  isVines: boolean;
  across: number;
  along: number;
  fromM: number;
  toM: number;
}

export function vineRows({ crops }: CropFields): Rows | undefined {
  const vines = crops.find(({ kind }) => kind === "vines");
  return (
    vines && {
      isVines: true,
      across: Math.max(1.5, vines.spacing),
      along: 3.6,
      fromM: roadHalfWidthM + 5.8,
      toM: vinesToM,
    }
  );
}

export function* plantCropRows(land: ScatterLand, fields: CropFields, box: Box): Steps {
  if (land.inp.grid.dRoadAt((box.minX + box.maxX) / 2, (box.minZ + box.maxZ) / 2) > 226) return;
  const vines = vineRows(fields);
  const plant = (rows: Rows) =>
    rowPlaces(fields, box, rows, land.seed, (place) => {
      plantOne(land, fields, rows, place);
    });
  if (vines) yield* plant(vines);
  if (fields.crops.some(isGrain))
    yield* plant({ isVines: false, across: 1.9, along: 1.9, fromM: roadHalfWidthM + 3.5, toM: 70 });
}

function isGrain({ kind }: Crop): boolean {
  return kind === "wheat" || kind === "corn";
}

/**
 * Visits all places where rows may have a plant. The rows of a plot run along either axis of the lattice: both are
 * tried everywhere, and each plot takes its own.
 */
export function* rowPlaces(
  fields: CropFields,
  box: Box,
  rows: Rows,
  seed: number,
  visit: (place: RowPlace) => void,
): Steps {
  const angle = (fields.angle * Math.PI) / 180;
  const ca = Math.cos(angle);
  const sa = Math.sin(angle);
  const corners = [box.minX, box.maxX].flatMap((x) =>
    [box.minZ, box.maxZ].map((z) => [x * ca + z * sa, -x * sa + z * ca]),
  );
  const [us, vs] = [0, 1].map((axis) => corners.map((corner) => corner[axis]));
  for (const alongV of [true, false]) {
    const [across, along] = alongV ? [us, vs] : [vs, us];
    const yaw = alongV ? -angle : Math.PI / 2 - angle;
    for (let q = Math.ceil(Math.min(...across) / rows.across); q * rows.across <= Math.max(...across); q++) {
      for (let p = Math.ceil(Math.min(...along) / rows.along); p * rows.along <= Math.max(...along); p++) {
        const jitter = rows.isVines ? 0 : 0.5 * (hash3(q, p, seed + 41) - 0.5);
        const u = alongV ? q * rows.across : p * rows.along + jitter;
        const v = alongV ? p * rows.along + jitter : q * rows.across;
        const x = u * ca - v * sa;
        const z = u * sa + v * ca;
        if (x < box.minX || x >= box.maxX || z < box.minZ || z >= box.maxZ) continue;
        visit({ x, z, q, p, alongV, yaw });
      }
      yield;
    }
  }
}

export interface RowPlace {
  x: number;
  z: number;
  /** Number of the row, and of the place in it. */
  q: number;
  p: number;
  alongV: boolean;
  yaw: number;
}

function plantOne(land: ScatterLand, fields: CropFields, rows: Rows, { x, z, q, p, alongV, yaw }: RowPlace): void {
  const { grid } = land.inp;
  const roadM = grid.dRoadAt(x, z);
  if (roadM > rows.toM || roadM < rows.fromM) return;
  const plot = cropPlotAt(fields, land.seed, x, z);
  const crop = fields.crops[plot.crop];
  if (plot.alongV !== alongV || plot.edge < fields.margin + 0.6) return;
  if (rows.isVines ? crop.kind !== "vines" : !isGrain(crop)) return;
  const y = grid.heightAt(x, z);
  if (land.isTaken(x, z) || grid.slopeAt(x, z) > 0.6 || land.isWet(x, y, z)) return;
  const rules = land.rulesAt(x, z, q, p);
  const draw = (n: number) => hash3(q, p, land.seed + n);
  if (rules.crops <= 0 || draw(43) > rules.crops || land.forestAt(rules, x, z) > 1 - rules.forestCover) return;

  if (rows.isVines) {
    land.put("vine", x, y - 0.05, z, yaw, 0.9 + 0.2 * draw(44), draw(45));
  } else {
    const pick = (crop.kind === "wheat" ? 0.2 : 0.7) + 0.3 * (draw(48) - 0.5);
    land.put("crop", x, y - 0.1, z, 6.28 * draw(46), 0.85 + 0.35 * draw(47), pick);
  }
}
