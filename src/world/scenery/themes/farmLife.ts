import type { Steps } from "../../../core/steps";
import type { Place } from "../../records";
import { propModels } from "../catalog/propModels";
import { placeBeside } from "../placement/housePlot";
import { layFlat } from "../placement/layFlat";
import type { FarmSpot } from "../placement/sectionPlacer";
import type { ThemeSite } from "./themeSite";

type Furnish = (site: ThemeSite, farm: FarmSpot) => void;

const besideM = 0.9;
const yardM = 40;

/** Poultry around its coop. */
const poultry: Furnish = (site, farm) => {
  const { placer, draw } = site;
  const [bird] = site.usable("nb_hofgefluegel");
  if (!bird || draw() >= (placer.isLow ? 0.4 : 0.75)) return;
  const middle: Place = [4 + 6 * draw(), 13];
  const heading = 2 * Math.PI * draw();
  const birds = Array.from({ length: 3 + Math.floor(5 * draw()) }, () =>
    placeBeside(farm, middle[0] + 6 * (draw() - 0.5), middle[1] + 6 * (draw() - 0.5)),
  );
  const free = birds.filter(
    (place, k) =>
      placer.ground.isFree(...place, 0.4, 12) &&
      birds.slice(0, k).every((other) => Math.hypot(place[0] - other[0], place[1] - other[1]) > besideM),
  );
  const coop = placeBeside(farm, 9, 9);
  // Most farms have a coop already.
  const [house] = placer.placed.some(
    ({ name, x, z }) => name === propModels.coop.name && Math.hypot(x - farm.x, z - farm.z) < yardM,
  )
    ? []
    : site.usable("nb_huehnerstall");
  if (house && placer.ground.isFree(...coop, 1.6, 10)) placer.put(house, ...coop, farm.yaw, 1, -0.05);
  for (const place of free)
    if (Math.hypot(place[0] - coop[0], place[1] - coop[1]) > 1.8)
      placer.animal(bird, ...place, heading + 1.6 * (draw() - 0.5), 0.85 + 0.3 * draw());
};

/** One thing with a place of its own in the yard, on some farms. */
const thing =
  (
    name: string,
    chance: number,
    [right, ahead]: Place,
    roomM: number,
    roadM: number,
    turn: (draw: () => number) => number = () => 0,
  ): Furnish =>
  (site, farm) => {
    const { placer, draw } = site;
    if (site.usable(name).length === 0 || draw() >= chance) return;
    const place = placeBeside(farm, right, ahead);
    if (placer.ground.isFree(...place, roomM, roadM)) layFlat(placer, name, ...place, farm.yaw + turn(draw), 1, -0.05);
  };

const waterTower: Furnish = (site, farm) => {
  const { placer, draw } = site;
  const [name] = site.usable("nb_wasserturm");
  if (!name || draw() >= 0.2) return;
  const [x, z] = placeBeside(farm, 16, -4);
  if (placer.ground.isFree(x, z, 2.5, 14)) placer.put(name, x, z, farm.yaw, 0.8, -0.1, placer.lowGround(x, z, 2));
};

/** Pumpkins for sale at the roadside. They leave the drive free. */
const pumpkins: Furnish = (site, farm) => {
  const {
    placer,
    draw,
    placer: { isLow },
  } = site;
  const names = site.usable("nb_kuerbis");
  if (names.length === 0 || draw() >= 0.35) return;
  const ahead = [22, 26, 30].find((m) => placer.ground.isFree(...placeBeside(farm, besideDriveM, m), 2.5, 7.7));
  if (ahead === undefined) return;
  const crates = site.usable("nb_kiste", "nb_kiste_gross", "nb_fass");
  const crate = placeBeside(farm, besideDriveM + 2.6, ahead);
  const hasRoom = crates.length > 0 && placer.ground.isFree(...crate, 0.6, 7.2);
  site.cluster(placeBeside(farm, besideDriveM, ahead), {
    names,
    count: isLow ? 3 : 6,
    radiusM: 1.6,
    roadM: 7.2,
    aboveM: -0.08,
  });
  if (hasRoom) layFlat(placer, site.pick(crates), ...crate, farm.yaw, 1, -0.03);
};
const besideDriveM = 4;

const furnishings: readonly Furnish[] = [
  poultry,
  thing("nb_schubkarre", 0.5, [7, 7], 0.8, 10, (draw) => 1.2 + draw()),
  thing("nb_holzstoss", 0.45, [-9, 1], 1.2, 10, () => Math.PI / 2),
  waterTower,
  thing("nb_ziehbrunnen", 0.3, [-6, 15], 1.5, 12),
  pumpkins,
];

/** Signs of those who live on a farm. */
export function* placeFarmLife(site: ThemeSite): Steps {
  for (const farm of site.placer.farms) {
    for (const furnish of furnishings) furnish(site, farm);
    yield;
  }
}
