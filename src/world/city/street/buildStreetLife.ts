import type { Steps } from "../../../core/steps";
import type { HeightAt } from "../../landscape/buildSite";
import { isClearOf } from "../../landscape/groundUse";
import { sectionIndexAt } from "../../landscape/worldSections";
import { windUniforms } from "../../nature/weather/windUniforms";
import { seededRandom } from "../../../core/random";
import type { CityBlock, Side, WorldLayout, WorldSection } from "../../records";
import { besideRoute } from "../../routes/besideRoute";
import { markPostFeet, markPostKeepouts } from "../../routes/markPosts";
import { villageCircles } from "../../routes/villageReach";
import { cityReserves } from "../sites/cityReserves";
import { cityRowAt } from "../sites/cityRowAt";
import { triangleSite } from "../sites/fairTower";
import { findCorners, gapsBetween, isNearBridge } from "../sites/houseGaps";
import { bridgeGuards } from "../sites/railway";
import { mainStationSite } from "../sites/stationSquare";
import { onTramLine, tramLinesNear, tramStretchOf } from "../sites/tramLines";
import { CityDetailChunks } from "./cityDetailChunks";
import { clearWalks } from "./clearWalks";
import { furnishCottages } from "./furnishCottages";
import { leaveTreePits } from "./leaveTreePits";
import { furnishParks } from "./park";
import { placeLamp, placeLampBeyond, type StreetLamp } from "./placeLamp";
import { furnishRiverside, isRiverside } from "./riverside";
import { buildFairTowerPark, paveFairTowerPark } from "./setPieces/fairTowerPark";
import { buildGapPlaza, gapGround, keepRoadwayFree, placeCrossingLight } from "./setPieces/gapPlaza";
import { buildStationForecourts, paveStation, placeSiteCrowds } from "./setPieces/siteCrowds";
import { buildTramTrack } from "./setPieces/tramTrack";
import { furnishSidewalk } from "./sidewalk";
import { shipSightWedges, siteSightWedges } from "./sightWedges";
import { sideFrame, type StreetLifeContext, type StreetLifeOut } from "./streetLifeContext";
import { TakenGround } from "./takenGround";

const pieceM = 14;
const sides = [1, -1] as const;
/** Circle beside the start through which the camera flies in before a ride. It must have no trees. */
const flyIn = { atM: 5, lateralM: 13, r: 10 };

/** Fills a section's streets with lamps, trees, furniture and people. `blocks` are the houses that stand there. */
export function* buildStreetLife(
  world: WorldLayout,
  section: WorldSection,
  heightAt: HeightAt,
  out: StreetLifeOut,
  blocks: readonly CityBlock[],
  late: () => boolean,
): Steps {
  const { def, route, scenery, bridges } = world;
  if (!def.city) return;
  const { i, a, b } = section;
  const wind = windUniforms.uWindDir.value;
  const taken = new TakenGround();
  // Arches and the towers of the railway bridge are there first: everything else makes room for them.
  for (const foot of markPostFeet(route)) taken.take(foot, 0, 2 * foot.r);
  for (const guard of bridgeGuards(world)) taken.take(guard, guard.angle, guard.sizeM);
  const ctx: StreetLifeContext = {
    w: world,
    sec: section,
    heightAt,
    out,
    blocks,
    late,
    rnd: seededRandom(def.seed + 7777 + 131 * i),
    keile: [...siteSightWedges(world), ...shipSightWedges(world)],
    sites: scenery.citySites().filter(({ r }) => r > 0),
    villages: villageCircles(world, 30),
    reserve: cityReserves(world),
    taken,
    roadways: new TakenGround(),
    leafless: [...markPostKeepouts(route)],
    dressed: [],
    trams: tramLinesNear(world, (a + b) / 2),
    paved: [],
    pits: [],
    flagYaw: Math.atan2(-wind.y, wind.x),
    busy: out.chunks.isPlain ? { ...out, chunks: new CityDetailChunks(world, section, true) } : out,
  };
  const spans = bridges.spansIn(a - 40, b + 40);
  const gaps = sides
    .flatMap((side) => gapsBetween(blocks, side))
    .flatMap((gap) => {
      const ground = isNearBridge(spans, (gap.from + gap.to) / 2, 10) ? undefined : gapGround(ctx, gap);
      return ground ? [{ ...gap, ...ground }] : [];
    });
  ctx.paved.push(...gaps);
  const tower = triangleSite(world);
  if (tower) paveFairTowerPark(ctx, tower);
  for (const site of ctx.sites) if (site.kind === "hbf" && sectionIndexAt(world, site.at) === i) paveStation(ctx, site);
  const corners = findCorners(world, a, b);
  for (const gap of gaps) keepRoadwayFree(ctx, gap, corners);
  yield;
  const line = tramStretchOf(world, i);
  if (line) {
    yield* buildTramTrack(ctx, line);
    yield;
  }
  const lamps: StreetLamp[] = [];
  for (let d = Math.ceil(a / pieceM) * pieceM; d < b; d += pieceM) {
    if (isNearBridge(spans, d, 25)) continue;
    for (const side of sides) furnishPiece(ctx, d, side, lamps);
    if (late()) yield;
  }
  yield;
  for (const gap of gaps) {
    if (gap.from < a || gap.from >= b) continue;
    buildGapPlaza(ctx, gap, corners);
    if (late()) yield;
  }
  yield;
  for (const corner of corners) {
    for (const d of [corner - 34, corner + 34]) {
      for (const side of sides) {
        const row = cityRowAt(def.city.rows, route.wrap(d) / route.length, side);
        if (row && !onTramLine(ctx.trams, d, side, 15)) placeCrossingLight(ctx, d, sideFrame(world, d, side), side);
      }
    }
  }
  yield;
  for (const site of ctx.sites) {
    if (sectionIndexAt(world, site.at) !== i) continue;
    placeSiteCrowds(ctx, site);
    if (late()) yield;
  }
  const square = mainStationSite(world, i);
  if (square) buildStationForecourts(ctx, square);
  if (tower && tower.a < b && tower.b > a) {
    yield;
    buildFairTowerPark(ctx, tower);
  }
  yield;
  yield* furnishCottages(ctx);
  yield* furnishParks(ctx);
  // Lamps that move to the kerb beyond a joining road come last, so that nothing else has to move for them.
  for (const lamp of lamps) placeLampBeyond(ctx, lamp);
  leaveTreePits(ctx);
  yield* clearWalks(ctx);
  const flownThrough = { ...besideRoute(route, flyIn.atM, flyIn.lateralM), r: flyIn.r };
  out.trees = out.trees.filter((tree) => isClearOf([flownThrough], tree, 0));
}

/**
 * Furnishes one side of a piece of street. All lamps that belong there go into `lamps`, whether they found room or not.
 */
function furnishPiece(ctx: StreetLifeContext, d: number, side: Side, lamps: StreetLamp[]): void {
  const { w, trams } = ctx;
  const k = Math.round(d / pieceM);
  const frame = sideFrame(w, d, side);
  const row = cityRowAt(w.def.city?.rows ?? [], d / w.route.length, side);
  const isBank = !row && isRiverside(ctx, frame);
  if (k % 2 === (side > 0 ? 0 : 1)) {
    const lamp: StreetLamp = {
      d,
      side,
      outM: onTramLine(trams, d, side, 10) ? 12.8 : 6.3,
      isOld: row ? row.style === "altstadt" : isBank,
    };
    placeLamp(ctx, lamp, row !== undefined);
    lamps.push(lamp);
  }
  if (row) furnishSidewalk(ctx, d, k, side, frame, row);
  else if (isBank) furnishRiverside(ctx, d, k, side, frame);
}
