import type { WorldModel } from "../../files/models/worldModel";
import type { VillageHouse } from "../../records";
import { builtDoorM } from "../buildings/houseDoor";
import { houseModel } from "../placement/houseModel";
import type { HousePlot } from "../placement/housePlot";
import type { SectionPlacer } from "../placement/sectionPlacer";

/** Where one enters a house: metres from its middle along its front, and metres ahead of its middle. */
export interface FrontDoor {
  alongM: number;
  aheadM: number;
}

/** Doors and shutters are of the same wood, but only doors reach down to the floor. */
const doorWood = /^(laden|tuer)_holz$/;
const footM = 0.3;
/** Greatest width of a door. What is wider is a door with a barn's gate to its right. */
const widestM = 1.8;

const measured = new WeakMap<WorldModel, FrontDoor>();

export function frontDoor({ shelf, world: { theme } }: SectionPlacer, house: VillageHouse, plot: HousePlot): FrontDoor {
  const name = houseModel(shelf, theme, house);
  const model = name && shelf.model(name);
  if (!model) return { alongM: house.kind === "house" ? builtDoorM : 0, aheadM: plot.d / 2 };
  let door = measured.get(model);
  if (!door) measured.set(model, (door = measureDoor(model)));
  const scale = plot.w / model.size.x;
  return { alongM: door.alongM * scale, aheadM: door.aheadM * scale };
}

function measureDoor({ parts, size }: WorldModel): FrontDoor {
  let [lowest, left, right, front] = [Infinity, Infinity, -Infinity, 0];
  const wood = parts.filter(({ name }) => doorWood.test(name)).map(({ geometry }) => geometry.attributes.position);
  for (const spots of wood)
    for (let i = 0; i < spots.count; i++) if (spots.getZ(i) > 0) lowest = Math.min(lowest, spots.getY(i));
  for (const spots of wood) {
    for (let i = 0; i < spots.count; i++) {
      if (spots.getZ(i) <= 0 || spots.getY(i) > lowest + footM) continue;
      left = Math.min(left, spots.getX(i));
      right = Math.max(right, spots.getX(i));
      front = Math.max(front, spots.getZ(i));
    }
  }
  return lowest === Infinity
    ? { alongM: 0, aheadM: size.z / 2 }
    : { alongM: left + Math.min(right - left, widestM) / 2, aheadM: front };
}
