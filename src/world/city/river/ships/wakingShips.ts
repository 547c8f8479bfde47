import type { WorldLayout } from "../../../records";
import { cityEggSites, partyShipX, partyShipYaw, partyShipZ } from "../../sites/eggs";
import type { WakingShip } from "./shipWakes";
import { cruisingVoyages, lengthM, type ShipKind, type ShipVoyage } from "./shipVoyages";

/** Half the widths of ships, in metres. */
const beamM: Readonly<Record<ShipKind, number>> = { fracht: 5.8, ausflug: 5.2, motor: 1.4 };

/** All that sails on the river: these voyages, the ships at their sites and the party ship. */
export function wakingShips(world: WorldLayout, voyages: readonly ShipVoyage[]): WakingShip[] {
  const ships = [...voyages, ...cruisingVoyages(world)].map(({ art, v, at }): WakingShip => ({
    halfM: lengthM[art] / 2,
    beamM: beamM[art],
    v,
    at,
  }));
  const party = cityEggSites(world).find(({ kind }) => kind === "partyschiff");
  const river = party && world.field.riverAt(party.x, party.z);
  if (!river) return ships;
  const { alt } = river;
  const at: WakingShip["at"] = (timeS, out) => {
    out.x = partyShipX(party, timeS);
    out.z = partyShipZ(party, timeS);
    out.alt = alt;
    out.kurs = -partyShipYaw(timeS);
    return out;
  };
  return [...ships, { halfM: 19, beamM: 3.5, v: 2, at }];
}
