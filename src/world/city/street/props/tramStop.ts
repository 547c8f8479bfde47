import { FacadeCell } from "../../atlas/facadeCells";
import type { ColorMeshBuilder } from "../../mesh/colorMeshBuilder";

const metal = 0x3c4045;

/**
 * Adds a platform along x with its shelter. Trams pass on the side of -z. The platform's surface is `top` above the
 * builder's frame.
 */
export function addTramStop(to: ColorMeshBuilder, length: number, top: number): void {
  to.box(-length / 2, top - 0.6, -1.4, length / 2, top, 1.4, 0xb9b3a8, { roof: FacadeCell.SLABS, roofScale: 1.2 });
  to.box(-length / 2, top, -1.4, length / 2, top + 0.02, -1.25, 0xe8e4d8);
  for (const x of [-3, 3]) to.box(x - 0.05, top, 0.9, x + 0.05, top + 2.5, 1, metal);
  to.box(-3.3, top + 2.5, -0.2, 3.3, top + 2.62, 1.2, metal);
  // With this seed, no pane is the window of a lit room at night.
  to.box(-3, top + 0.15, 1, 3, top + 2.4, 1.04, 0x9fb4c0, {
    uv: { cell: FacadeCell.GLASS, su: 1.5, sv: 2.3, y0: to.groundY + top, seed: 1 },
  });
  to.box(-1.6, top + 0.42, 0.55, 1.6, top + 0.47, 0.95, 0x6f7275);
  to.box(3.6, top, 0.6, 3.75, top + 2.8, 0.75, metal);
  to.box(3.3, top + 2.2, 0.55, 4.05, top + 2.9, 0.8, 0x2a2e33);
}

const mastColor = 0x6a7074;

/** Adds a mast whose arm reaches over the tracks along -z. */
export function addCatenaryMast(to: ColorMeshBuilder, armM: number, wireM: number): void {
  to.ring(0, 0, -0.1, wireM + 0.9, 0.12, 0.09, 6, mastColor);
  to.beam([0, wireM + 0.7, 0], [0, wireM + 0.4, -armM], 0.07, 0.07, mastColor);
  to.beam([0, wireM - 0.2, 0], [0, wireM + 0.3, -0.6 * armM], 0.05, 0.05, mastColor);
}

/** Height of a mast's arm, `outM` away from the mast. */
export const catenaryArmY = (armM: number, wireM: number, outM: number): number => wireM + 0.7 - (0.3 * outM) / armM;

/** Adds the hanger that holds a wire below the arm. */
export function addWireHanger(to: ColorMeshBuilder, armM: number, wireM: number, outM: number): void {
  to.beam([0, catenaryArmY(armM, wireM, outM), -outM], [0, wireM - 0.1, -outM], 0.04, 0.04, mastColor);
}

/**
 * Adds the end of a track: a beam with two buffers, and the sign that stops trams. `end` is the track's end along x at
 * which it stands.
 */
export function addBufferStop(to: ColorMeshBuilder, end: -1 | 1): void {
  const [steel, red, white] = [0x4a4e52, 0xb3261e, 0xedeae2];
  // Adds a block between two places along x, the first one nearer to the tram.
  const block = (near: number, far: number, low: number, high: number, z: number, half: number, colour: number) => {
    to.box(
      Math.min(-end * near, -end * far),
      low,
      z - half,
      Math.max(-end * near, -end * far),
      high,
      z + half,
      colour,
      { skipDown: true },
    );
  };
  for (const z of [-0.72, 0.72]) {
    block(0.09, -0.09, 0, 1, z, 0.09, steel);
    to.beam([end * 0.75, 0.05, z], [0, 0.8, z], 0.1, 0.1, steel);
    block(0.42, 0.16, 0.7, 0.98, z, 0.17, 0x26282a);
  }
  block(0.16, 0, 0.66, 1.02, 0, 1, red);
  block(0.05, -0.03, 1.02, 1.5, 0, 0.04, steel);
  block(0.07, -0.05, 1.5, 2.1, 0, 0.42, white);
  block(0.09, -0.07, 1.6, 2, 0, 0.32, red);
}
