import { hexColour, linearColour, scaleColour } from "../../../../core/colour";
import { outwardFace, type FacetMeshBuilder } from "../../mesh/facetMeshBuilder";

export const containerColours = [
  0xb8342b, 0x2d5a9e, 0x3d7a4a, 0x8c9196, 0xd9782a, 0xe8e6df, 0x7a4b32, 0x2f8a8a, 0xd8b340, 0x5b4a8c, 0x9b2f4a,
  0x4a5560,
] as const;

export interface Container {
  /** Ends of the container along the ship. */
  from: number;
  to: number;
  /** Number of its row, one of four across the ship, and of its place in a stack of up to three. */
  row: number;
  tier: number;
  colour: number;
}

const bays = 7;
const bayM = 87.4 / bays;
const firstBayX = -43.2;
const gapM = 0.05;
const rows = 4;
const holdY = 1.3;
const [widthM, heightM, tierM] = [2.4, 2.57, 2.59];
const ribEveryM = 2.4;

/** Decides by chance what a ship has loaded. */
export function drawCargo(random: () => number): Container[] {
  const cargo: Container[] = [];
  for (let bay = 0; bay < bays; bay++) {
    const from = firstBayX + bay * bayM;
    const usual = 1 + Math.floor(random() * 3.2);
    const isSplit = random() < 0.3;
    const slots = isSplit
      ? [
          [from, from + bayM / 2],
          [from + bayM / 2, from + bayM],
        ]
      : [[from, from + bayM]];
    for (let row = 0; row < rows; row++) {
      const stack = Math.max(1, Math.min(3, random() < 0.25 ? usual - 1 : usual));
      for (let tier = 0; tier < stack; tier++) {
        for (const [slotFrom, slotTo] of slots) {
          const paint = containerColours[Math.floor(random() * containerColours.length)];
          cargo.push({
            from: slotFrom + gapM,
            to: slotTo - gapM,
            row,
            tier,
            colour: dimmed(paint, 0.85 + random() * 0.25),
          });
        }
      }
    }
  }
  return cargo;
}

/** Builds the containers, with folded walls where `detailed`. */
export function stackCargo(builder: FacetMeshBuilder, cargo: readonly Container[], detailed: boolean): void {
  const taken = new Set(cargo.map(({ from, row, tier }) => `${from} ${row} ${tier}`));
  for (const { from, to, row, tier, colour } of cargo) {
    const z = -3.66 + 2.44 * row;
    const y = holdY + tierM * tier;
    builder.box(from, y, z - widthM / 2, to, y + heightM, z + widthM / 2, colour, {
      ohneUnten: true,
      top: dimmed(colour, 0.82),
    });
    if (!detailed) continue;
    for (const side of [-1, 1])
      if (!taken.has(`${from} ${row + side} ${tier}`)) folds(builder, from, to, y, z, side, dimmed(colour, 0.72));
  }
}

function folds(
  builder: FacetMeshBuilder,
  from: number,
  to: number,
  y: number,
  z: number,
  side: number,
  hex: number,
): void {
  const count = Math.max(2, Math.round((to - from) / ribEveryM));
  const outZ = z + side * (widthM / 2 + 0.025);
  for (let k = 1; k < count; k++) {
    const x = from + ((to - from) * k) / count;
    outwardFace(
      builder,
      [
        [x - 0.1, y + 0.1, outZ],
        [x + 0.1, y + 0.1, outZ],
        [x + 0.1, y + 2.47, outZ],
        [x - 0.1, y + 2.47, outZ],
      ],
      hex,
      [x, y, z],
    );
  }
}

function dimmed(hex: number, factor: number): number {
  return hexColour(scaleColour(linearColour(hex), factor));
}
