import type { BufferGeometry } from "three";
import type { LampData } from "../../../nature/lamps/lampSpots";
import { ColorMeshBuilder } from "../../mesh/colorMeshBuilder";

/** Places of the bulb and of the glass around it, in the models below. */
export const streetLampLight: LampData = {
  lampHead: [0, 5.68, -1.42],
  lampGlass: { at: [0, 5.7, -1.425], halfM: [0.18, 0.035, 0.285] },
};
export const oldLampLight: LampData = {
  lampHead: [0, 4.02, 0],
  lampGlass: { at: [0, 4.025, 0], halfM: [0.233, 0.275, 0.233] },
};

const metal = 0x3a3e42;
const iron = 0x2c3a33;

/** Builds a lamp whose arm reaches along -z. */
export function makeStreetLampGeometry(): BufferGeometry {
  const to = new ColorMeshBuilder();
  to.ring(0, 0, -0.2, 6, 0.09, 0.06, 6, metal);
  to.box(-0.05, 5.85, -1.4, 0.05, 5.97, 0, metal);
  to.box(-0.2, 5.72, -1.75, 0.2, 5.9, -1.1, metal);
  to.box(-0.17, 5.69, -1.7, 0.17, 5.72, -1.15, 0xfff4d8);
  return to.toGeometry(false);
}

export function makeOldLampGeometry(): BufferGeometry {
  const to = new ColorMeshBuilder();
  to.ring(0, 0, -0.2, 0.6, 0.16, 0.12, 8, iron);
  to.ring(0, 0, 0.6, 3.6, 0.07, 0.05, 8, iron);
  to.ring(0, 0, 3.6, 3.75, 0.06, 0.14, 6, iron, { keepDown: true });
  to.ring(0, 0, 3.75, 4.3, 0.15, 0.22, 6, 0xf4e8c4);
  to.ring(0, 0, 4.3, 4.6, 0.25, 0.04, 6, iron, { keepDown: true });
  return to.toGeometry(false);
}
