import type { Steps } from "../../../../core/steps";
import type { Place } from "../../../records";
import { propModels } from "../../catalog/propModels";
import type { PropSpec } from "../../catalog/propSpec";
import { themeCatalogProps } from "../../catalog/themeCatalogProps";
import { themeDecorKits } from "../../catalog/themeDecorKits";
import { pickSeeded } from "../../placement/draws";
import { type HousePlot, placeBeside } from "../../placement/housePlot";
import type { SectionPlacer } from "../../placement/sectionPlacer";
import { hidesSight } from "../../placement/sight";
import type { EggSink } from "../eggSink";
import { lawn } from "../lawn";
import { standHouse } from "../standHouse";
import { troddenEarth } from "../troddenEarth";

/** Most tries to find a plot for a farm: between vines, only one place in twenty is free. */
const tries = 60;
const fromVillageM = 250;
/** Metres from its barn that a yard reaches along the road. It doesn't leave its section. */
const yardM = 24;
const barnRoadM = 24;
const roadM = 20;
const besideBarnM = 9;
const beforeBarnM = 6;
const pumpkins = 6;
const yardDeepM = 8;
const driveHalfM = 1.5;
const longestDriveM = 90;
/** Distance from a road's middle to where its own ground ends. */
const vergeM = 5.4;

/**
 * One farm outside of each village, where the theme has any: a barn with its yard, a silo and what else belongs to it.
 */
export function* placeFarms(placer: SectionPlacer, sink: Pick<EggSink, "still" | "decal" | "group">): Steps {
  const {
    world: { def, theme },
    section: { villages },
    shelf,
  } = placer;
  const { farm } = themeDecorKits[theme.id];
  if (!farm) return;
  const catalog = themeCatalogProps(theme.id);
  const barns = [farm.barn, ...catalog.barns, ...catalog.farmhouses].filter(({ name }) => shelf.has(name));
  for (const village of villages) {
    const barn = pickSeeded(barns, village, 11, def.seed)?.name;
    const plot = barn && findPlot(placer, village, barn);
    if (plot && standHouse(placer, sink, barn, plot.x, plot.z, plot.yaw)) {
      if (farm.silo) placeSilo(placer, plot, farm.silo);
      farm.extra.forEach((extra, k) => {
        placeExtra(placer, plot, extra, -(Math.max(besideBarnM, plot.w / 2 + 2) + 4 * k));
      });
      if (theme.fields) sink.decal.unshift(yield* lawn(placer, plot, sink.group.position));
      const yard = [
        placeBeside(plot, 0, plot.d / 2 - 1.2),
        placeBeside(plot, 0.5, plot.d / 2 + 4),
        placeBeside(plot, 0, plot.d / 2 + yardDeepM),
      ];
      sink.decal.push(troddenEarth(placer, yard, 0.4 * plot.w, sink.group.position));
      const drive = driveFrom(placer, plot);
      if (drive) sink.decal.push(troddenEarth(placer, drive, driveHalfM, sink.group.position));
      takeGround(placer, plot);
      placer.farms.push({ x: plot.x, z: plot.z, yaw: plot.yaw });
    }
    yield;
  }
}

function findPlot(placer: SectionPlacer, village: number, barn: string): HousePlot | undefined {
  const {
    world: { def, route },
    section: { a, b },
    streamA,
    shelf,
  } = placer;
  const { x: w, z: d } = shelf.size(barn)!;
  const centreM = def.villages[village].at * route.length;
  const [from, to] = [Math.max(a + yardM, centreM - fromVillageM), Math.min(b - yardM, centreM + fromVillageM)];
  for (let left = tries; left > 0; left--) {
    const atM = from + streamA() * (to - from);
    const side = streamA() < 0.5 ? -1 : 1;
    const [x, z] = placer.ground.side(atM, side * (34 + 30 * streamA()));
    if (placer.ground.isFree(x, z, Math.max(9, Math.hypot(w, d) / 2), barnRoadM) && !hidesSight(placer, x, z))
      return { x, z, yaw: placer.ground.roadYaw(atM) + (side * Math.PI) / 2, w, d };
  }
  return undefined;
}

function placeSilo(placer: SectionPlacer, barn: HousePlot, { name }: PropSpec): void {
  const size = placer.shelf.size(name);
  if (!size) return;
  const [x, z] = placeBeside(barn, Math.max(besideBarnM, (barn.w + size.x) / 2 + 1), 0);
  const yaw = 6 * placer.streamA();
  if (placer.ground.isFree(x, z, 2.5, roadM)) placer.put(name, x, z, yaw, 1, -0.2, placer.lowGround(x, z, size.x / 2));
}

function placeExtra(placer: SectionPlacer, barn: HousePlot, { name }: PropSpec, alongM: number): void {
  const [x, z] = placeBeside(barn, alongM, beforeBarnM);
  if (!placer.ground.isFree(x, z, 1.5, roadM)) return;
  if (name !== propModels.pumpkin.name) {
    placer.put(name, x, z, barn.yaw + Math.PI, 1, -0.1, placer.lowGround(x, z, 1.5));
    return;
  }
  const { streamB } = placer;
  const from = 2 * Math.PI * streamB();
  for (let k = 0; k < pumpkins; k++) {
    const angle = from + (2 * Math.PI * k) / pumpkins;
    const awayM = 0.9 + 1.1 * streamB();
    placer.put(
      name,
      x + Math.cos(angle) * awayM,
      z + Math.sin(angle) * awayM,
      2 * Math.PI * streamB(),
      0.8 + 0.5 * streamB(),
    );
  }
}

/** Finds a drive straight from the yard to the road. Undefined where something is in its way. */
function driveFrom(placer: SectionPlacer, barn: HousePlot): Place[] | undefined {
  const drive: Place[] = [];
  for (let aheadM = barn.d / 2 + yardDeepM - 2; aheadM < longestDriveM; aheadM += 2) {
    const place = placeBeside(barn, 0, aheadM);
    const awayM = placer.world.grid.dRoadAt(...place);
    if (awayM < vergeM) return drive;
    if (placer.ground.isTaken(...place, 1) || placer.ground.road.has(...place, 1, driveHalfM)) return undefined;
    drive.push(place);
  }
  return undefined;
}

/** Takes all ground below the barn, so that nothing else is put into it. */
function takeGround(placer: SectionPlacer, barn: HousePlot): void {
  const r = Math.min(barn.w, barn.d) / 2 - 1;
  const restM = Math.max(barn.w, barn.d) / 2 - 1 - r;
  for (const m of [-restM, 0, restM])
    placer.ground.mark(...(barn.d > barn.w ? placeBeside(barn, 0, m) : placeBeside(barn, m, 0)), r);
}
