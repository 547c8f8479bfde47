import type { FacetMeshBuilder } from "../../mesh/facetMeshBuilder";

const skin = 0xc99a7c;
const hair = 0x4a3526;

/** Somebody on a seat at this height, as one sees them from the bank. */
export function passenger(builder: FacetMeshBuilder, x: number, seatY: number, z: number, clothes: number): void {
  builder.ring(x, z, seatY, seatY + 0.62, 0.17, 0.2, 6, clothes, { ohneUnten: true });
  builder.ring(x, z, seatY + 0.66, seatY + 0.92, 0.1, 0.09, 6, skin, { ohneUnten: true, top: hair });
}
