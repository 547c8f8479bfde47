import type { Steps } from "../../../../core/steps";
import { riverSinkM } from "../../../nature/water/surfaces/riverRibbon";
import type { Span } from "../../../records";
import { ColorMeshBuilder } from "../../mesh/colorMeshBuilder";
import { FacetMeshBuilder } from "../../mesh/facetMeshBuilder";
import { FacetModelAssembler } from "../../mesh/facetModel";
import type { CityExtrasContext } from "../../records";
import { addExcursionShip } from "../ships/buildExcursionShip";
import { floatShip } from "../ships/floatingShip";
import type { LanePlace } from "../ships/shipLane";
import { shipBuildersFor, type ShipMeshBuilders, shipModel } from "../ships/shipParts";
import { gangway, pontoon, promenadeBench, type PromenadeBuilders, ticketKiosk } from "./landingStageParts";
import type { LandingStage } from "./landingStages";
import { addSquare, groundOf, pavePiece, pavings } from "./paving";
import { addPeople, crowdDensity, thinOut } from "./people";
import { planFrankenwerft } from "./planFrankenwerft";

const pieceM = 4;
/**
 * Strips of slabs across the square, in metres from the road. Bands of small stones lie before them and between them.
 */
const strips: readonly Span[] = [
  [34, 42],
  [43.2, 50],
  [50, 58],
  [58, 64.5],
];
const bands: readonly Span[] = [
  [33.7, 34],
  [42, 43.2],
];

/** The square between old town and river, where ships wait for guests. */
export function* buildFrankenwerft(ctx: CityExtrasContext): Steps {
  const { w, sec, kit, group, disposables, late } = ctx;
  const heightAt = groundOf(w);
  const { tier } = kit.site.preset;
  const plan = planFrankenwerft(w, sec, heightAt, crowdDensity[tier]);
  if (!plan) return;
  const isLow = tier === "low";
  const ground = new ColorMeshBuilder();
  const [solid, glass] = [new FacetMeshBuilder(), new FacetMeshBuilder()];
  const builders: PromenadeBuilders = { solid, glass, fine: isLow ? solid : new FacetMeshBuilder() };

  for (let from = plan.from; from < plan.to - 0.01; from += pieceM) {
    const piece: Span = [from, Math.min(plan.to, from + pieceM)];
    const isEven = Math.floor(from / pieceM) % 2 === 0;
    strips.forEach((strip, i) =>
      pavePiece(ground, w, heightAt, piece, strip, isEven === (i !== 1) ? pavings.light : pavings.dark),
    );
    for (const band of bands) pavePiece(ground, w, heightAt, piece, band, pavings.band);
    if (late()) yield;
  }
  for (const bench of plan.benches) promenadeBench(solid, bench);
  for (const stage of plan.stages) {
    ticketKiosk(builders, stage.kiosk);
    pontoon(builders, stage);
    gangway(builders, stage);
    if (late()) yield;
  }
  if (isLow) for (const stage of plan.stages) addShip({ hull: solid, glass, rails: solid }, stage, false);
  else if (plan.stages.length > 0) yield* moorShips(ctx, plan.stages);

  addSquare(ctx, ground, "fw-boden");
  const model = new FacetModelAssembler("city-frankenwerft");
  model.netz("fw-bau", solid, kit.rhein.matt);
  if (!isLow) model.netz("fw-fein", builders.fine, kit.rhein.stahl, { schatten: false });
  model.netz("fw-glas", glass, kit.rhein.glas, { schatten: false });
  model.group.userData.sight = null;
  group.add(model.group);
  disposables.push(model.fertig());
  const most = isLow ? 10 : 30;
  addPeople(ctx, "person", thinOut(plan.standing, most), "fw-menschen");
  addPeople(ctx, "sitter", thinOut(plan.seated, most / 2), "fw-sitzend");
}

/** Moors all ships as one model: as they lie in one row, the same waves lift them all. */
function* moorShips(
  { kit, group, disposables, movers, late }: CityExtrasContext,
  stages: readonly LandingStage[],
): Steps {
  const [{ d, dx, dz, wasser, schiff }] = stages;
  const place: LanePlace = { ...schiff, alt: wasser, kurs: Math.atan2(dz, dx), steigung: 0 };
  const builders = shipBuildersFor("high");
  for (const stage of stages) {
    const [x, z] = [stage.schiff.x - schiff.x, stage.schiff.z - schiff.z];
    addShip(
      builders,
      { ...stage, wasser: riverSinkM, schiff: { x: x * dx + z * dz, z: z * dx - x * dz }, dx: 1, dz: 0 },
      true,
    );
    if (late()) yield;
  }
  const ships = shipModel("city-schiff", builders, kit.rhein);
  const update = (timeS: number) => floatShip(ships.group, place, timeS, 0.013 * d, true, true);
  update(0);
  group.add(ships.group);
  disposables.push(ships);
  movers.push({ update });
}

/** Adds a ship at its landing stage. Every second one has come from the other direction. */
function addShip(builders: ShipMeshBuilders, { d, dx, dz, wasser, schiff }: LandingStage, detailed: boolean): void {
  for (const builder of Object.values(builders) as FacetMeshBuilder[])
    builder.rahmen(schiff.x, wasser - riverSinkM, schiff.z, (d % 2 === 1 ? Math.PI : 0) - Math.atan2(dz, dx));
  addExcursionShip(builders, detailed);
}
