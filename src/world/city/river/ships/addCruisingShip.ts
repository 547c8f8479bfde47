import type { Object3D } from "three";
import type { CitySite, WorldLayout } from "../../../records";
import { floatShip } from "./floatingShip";
import { emptyPlace } from "./shipLane";
import type { ShipMaterials } from "./shipParts";
import { shipBuilders } from "./shipTraffic";
import { cruisingShuttle } from "./shipVoyages";
import { shuttleAt } from "./shuttle";

/** A ship that goes up and down at its site. `ordinal` counts the sites from 1. */
export function addCruisingShip(
  { rhein }: { rhein: ShipMaterials },
  world: WorldLayout,
  site: CitySite,
  ordinal: number,
  parent: Object3D,
  disposables: { dispose: () => void }[],
): { update: (timeS: number) => void } {
  const shuttle = cruisingShuttle(world, site, ordinal);
  const model = shipBuilders[shuttle.art]({ detail: "high", mats: rhein, seed: world.def.seed + 31 * ordinal });
  model.group.name = "city-schiff";
  parent.add(model.group);
  disposables.push(model, { dispose: () => model.group.removeFromParent() });
  const place = emptyPlace();
  const update = (timeS: number) => floatShip(model.group, shuttleAt(shuttle, timeS, place), timeS, shuttle.phase);
  update(0);
  return { update };
}
