import type { Landform } from "../records";

/** Height above the road's surroundings, `d` metres away from the road; exactly 0 within 14 m of it. */
export type Relief = Landform["relief"];
