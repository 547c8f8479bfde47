import { hash3 } from "../../space/random";
import { grandstand } from "../catalog/grandstand";
import { pickSeeded } from "../placement/draws";
import { placeBeside } from "../placement/housePlot";
import type { Placed, PlacedPerson } from "../placement/placed";
import type { SectionPlacer } from "../placement/sectionPlacer";
import { seatedModels } from "./eventPeople";
import { roleModelNames } from "./personRoles";

/** Share of the seats that are taken beside the aisle, and how much smaller it is at the ends. */
const filled = { usual: [0.68, 0.6], low: [0.17, 0.15] } as const;
const friends = 3;
/** Metres from a row's edge to where people stand, and to the middle of those who sit. */
const [standM, sitM] = [0.14, 0.33];

/**
 * Fills a grandstand with people who watch a race, more of them beside the aisle than at the ends. The higher the row,
 * the more people stand, mostly in groups of friends.
 */
export function fillGrandstand(placer: SectionPlacer, stand: Placed, seed: number): void {
  const {
    world: { theme },
    shelf,
    isLow,
  } = placer;
  const { rows, seats, rowM, edgeM, floorOf, seatAt } = grandstand;
  const standing = roleModelNames("spectator", theme.id);
  const seated = seatedModels
    .filter(({ name, lowName }) => shelf.has(lowName) || shelf.has(name))
    .map(({ name }) => name);
  const frontM = shelf.size(stand.name)!.z / 2 - edgeM;
  const [inMiddle, less] = filled[isLow ? "low" : "usual"];
  for (let row = 0; row < rows; row++) {
    for (let seat = 0; seat < seats; seat++) {
      const key = seed * 131 + 100 + row * seats + seat;
      if (hash3(key, 5, 43) > inMiddle - less * Math.abs(seatAt(seat) / seatAt(0))) continue;
      const sits = seated.length > 0 && hash3(key - (seat % friends), 8, 47) > 0.05 * (row + 1);
      const [x, z] = placeBeside(stand, seatAt(seat), frontM - rowM * row - (sits ? sitM : standM));
      const person: Omit<PlacedPerson, "y"> = {
        name: pickSeeded(sits ? seated : standing, key, 6, 44)!,
        x,
        z,
        yaw: stand.yaw + (sits ? 0.3 : 1) * (hash3(key, 7, 45) - 0.5),
        scale: 0.94 + 0.12 * hash3(key, 8, 46),
        key,
        isBehind: true,
        ...(sits && { hasSeat: true }),
      };
      placer.person(person, stand.y + floorOf(row));
    }
  }
}
