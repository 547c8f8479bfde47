import { optional, type Steps } from "../../../../core/steps";
import { sectionIndexAt } from "../../../landscape/worldSections";
import type { CityExtrasContext } from "../../records";
import { isCologne } from "../../sites/cologne";
import { hohenzollernSite } from "../../sites/railway";
import { buildRailwayApproach } from "../railway/buildRailwayApproach";
import { Trains } from "../railway/trains";
import { buildFrankenwerft } from "./buildFrankenwerft";
import { buildRheinboulevard } from "./buildRheinboulevard";

/**
 * What a section has by the river besides bridges and banks: the railway with its trains, landing stages, and steps to
 * sit on.
 */
export function* buildRiverside(ctx: CityExtrasContext): Steps {
  const builders = isCologne(ctx.w) ? [buildRailway, buildFrankenwerft, buildRheinboulevard] : [buildRailway];
  for (const build of builders) {
    yield* optional(`Section ${ctx.sec.i} does without ${build.name}`, () => build(ctx));
    yield;
  }
}

function* buildRailway({ w, sec, kit, group, disposables, movers, late }: CityExtrasContext): Steps {
  const bridge = hohenzollernSite(w);
  if (!bridge || sectionIndexAt(w, bridge.at) !== sec.i) return;
  const approach = yield* buildRailwayApproach(bridge, kit.rhein, (x, z) => w.grid.heightAt(x, z), late);
  group.add(approach.group);
  disposables.push(approach);
  yield;
  const trains = new Trains(bridge);
  disposables.push(trains);
  yield* trains.build(w.def.seed, kit.zug, !kit.isPlain);
  group.add(trains.group);
  movers.push(trains);
}
