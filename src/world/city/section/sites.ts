import type { Object3D } from "three";
import { optional, type Steps } from "../../../core/steps";
import { sectionIndexAt } from "../../landscape/worldSections";
import { disposeGeometries } from "../../mesh/disposeGeometries";
import type { CitySite } from "../../records";
import { churchMaterials } from "../../scenery/stone/churchMaterials";
import { buildCathedral } from "../churches/cathedral/buildCathedral";
import { buildGrossStMartin } from "../churches/romanesque/buildChurch";
import { cableCar } from "../landmarks/cableCar";
import { chocolateMuseum } from "../landmarks/chocolateMuseum";
import { coloniusTower } from "../landmarks/coloniusTower";
import { craneHouse } from "../landmarks/craneHouse";
import { fairTower } from "../landmarks/fairTower";
import { mainStationHall } from "../landmarks/mainStationHall";
import { musicalDome } from "../landmarks/musicalDome";
import { triangleTower } from "../landmarks/triangleTower";
import type { CityExtrasContext } from "../records";
import { buildRiverBridge } from "../river/bridges/buildRiverBridge";
import { addCruisingShip } from "../river/ships/addCruisingShip";
import { cableM, cablePylonM } from "../sites/cableLine";
import { triangleSite } from "../sites/fairTower";
import { plazaLevel } from "../sites/plaza";
import { mainStationSite } from "../sites/stationSquare";

export const stationOptions = { laenge: 150, platzTiefe: 14 };
export const domeOptions = { skala: 0.85 };

/** Where a model stands. `sinkM` lowers it a little, so that no gap shows on uneven ground. */
interface Placing {
  x: number;
  z: number;
  yaw: number;
  sinkM: number;
  y?: number;
}

export function place(
  { group, disposables, heightAt }: Pick<CityExtrasContext, "group" | "disposables" | "heightAt">,
  object: Object3D,
  { x, z, yaw, sinkM, y = heightAt(x, z) }: Placing,
): void {
  object.position.set(x, y - sinkM, z);
  object.rotation.y = yaw;
  group.add(object);
  disposables.push({ dispose: () => disposeGeometries(object) });
}

/** Builds the sights that stand in a section, and two large buildings on open ground beside them. */
export function* buildSites(context: CityExtrasContext): Steps {
  const { w, sec, late } = context;
  const sites = w.scenery.citySites();
  let ships = 0;
  for (const site of sites) {
    if (site.kind === "ship") ships++;
    if (sectionIndexAt(w, site.at) !== sec.i) continue;
    const ship = ships;
    yield* optional(`Section ${sec.i} does without ${site.kind}`, () => buildSite(context, site, ship));
    yield;
  }
  const square = mainStationSite(w, sec.i);
  if (square) {
    yield* optional(`Section ${sec.i} does without its musical dome`, function* () {
      place(context, yield* musicalDome(domeOptions), { x: square.x, z: square.z, yaw: -square.angle, sinkM: 0.2 });
    });
    yield;
  }
  const fair = triangleSite(w);
  if (fair && sectionIndexAt(w, fair.at) === sec.i) {
    yield* optional(`Section ${sec.i} does without its fair tower`, function* () {
      place(context, yield* fairTower(), { x: fair.x, z: fair.z, yaw: fair.rotY, sinkM: 0.2 });
    });
    if (late()) yield;
  }
}

function* buildSite(context: CityExtrasContext, site: CitySite, ship: number): Steps {
  const { w, kit, group, disposables, heightAt, roaming } = context;
  const { x, z, angle, kind } = site;
  const at = { x, z, yaw: -angle };
  switch (kind) {
    case "dom":
      return place(context, yield* buildCathedral(), { ...at, y: plazaLevel(w), sinkM: 0.02 });
    case "hbf":
      return place(context, yield* mainStationHall(stationOptions), { ...at, sinkM: 0.1 });
    case "grossStMartin":
      yield* churchMaterials();
      return place(context, buildGrossStMartin("high"), { ...at, sinkM: 0.3 });
    case "kranhaus": {
      const houses = w.scenery
        .citySites()
        .filter((other) => other.kind === kind)
        .toSorted((p, q) => p.at - q.at);
      return place(context, yield* craneHouse(houses.indexOf(site) % 3, 170), {
        ...at,
        yaw: -(angle + Math.PI / 2),
        sinkM: 0.3,
      });
    }
    case "schoko":
      return place(context, yield* chocolateMuseum({ altbau: false }), { ...at, sinkM: 0.1 });
    case "colonius":
      return place(context, yield* coloniusTower(), { ...at, sinkM: 0.2 });
    case "triangle":
      return place(context, yield* triangleTower({ sockel: false }), { ...at, sinkM: 0.2 });
    case "seilbahn":
      return placeCableCar(context, site);
    case "ship": {
      const mover = addCruisingShip(kit, w, site, ship, roaming.group, disposables);
      roaming.movers.add(mover);
      disposables.push({
        dispose: () => {
          roaming.movers.delete(mover);
        },
      });
      return;
    }
    case "hohenzollern":
    case "severin":
    case "deutzerBruecke":
      return yield* buildRiverBridge(site, {
        world: w,
        heightAt,
        mats: kit.rhein,
        paving: kit.ground,
        group,
        disposables,
      });
    default:
      kind satisfies never;
  }
}

/** Places the cable car with its east station at the site. */
function placeCableCar(context: CityExtrasContext, { x, z, angle }: CitySite): void {
  const { heightAt, movers } = context;
  const back = (metres: number) => ({ x: x - Math.cos(angle) * metres, z: z - Math.sin(angle) * metres });
  const ground = heightAt(x, z);
  const west = back(cableM);
  const line = cableCar("high", {
    laenge: cableM,
    gondeln: 10,
    pylonAbstand: cablePylonM,
    westY: heightAt(west.x, west.z) - ground,
  });
  line.name = "city-seilbahn";
  place(context, line, { ...back(cableM / 2), yaw: -angle, y: ground, sinkM: 0.2 });
  movers.push(line);
}
