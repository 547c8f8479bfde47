import { oncePer } from "../../../core/oncePer";
import type { WorldLayout } from "../../records";
import { cityEggReserves } from "./eggs";
import { plazaKeepouts } from "./plaza";
import { railwayReserves } from "./railway";
import type { ReserveCircle } from "./reserveCircle";
import { arenaReserves } from "./skyline";

/** All ground that the ordinary city leaves free for something special. */
export const cityReserves = oncePer((world: WorldLayout): readonly ReserveCircle[] => [
  ...plazaKeepouts(world),
  ...arenaReserves(world),
  ...railwayReserves(world),
  ...cityEggReserves(world),
]);
