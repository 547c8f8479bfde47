import { optional, type Steps } from "../../../core/steps";
import { sectionIndexAt } from "../../landscape/worldSections";
import type { CityExtrasContext } from "../records";
import { type CityEggKind, cityEggSites } from "../sites/eggs";
import { buildAngler } from "./angler";
import { buildTuennes } from "./bronzePair";
import { buildKarneval } from "./carnival";
import { buildWeihnachtsmarkt } from "./christmasMarket";
import type { BuildCityEgg } from "./eggScene";
import { buildHeinzel } from "./gnomes";
import { buildSchloesser } from "./loveLocks";
import { buildMusik } from "./musicians";
import { buildPartyschiff } from "./partyShip";
import { buildTauben } from "./pigeons";
import { buildSanddom } from "./sandCathedral";
import { buildKoebes } from "./waiter";

export const cityEggBuilders: Readonly<Record<CityEggKind, BuildCityEgg>> = {
  karneval: buildKarneval,
  heinzel: buildHeinzel,
  weihnachtsmarkt: buildWeihnachtsmarkt,
  tuennes: buildTuennes,
  koebes: buildKoebes,
  musik: buildMusik,
  tauben: buildTauben,
  schloesser: buildSchloesser,
  partyschiff: buildPartyschiff,
  sanddom: buildSanddom,
  angler: buildAngler,
};

/** Builds the little hidden scenes of a section. */
export function* buildCityEggs(ctx: CityExtrasContext): Steps {
  for (const site of cityEggSites(ctx.w)) {
    if (sectionIndexAt(ctx.w, site.d) !== ctx.sec.i) continue;
    yield* optional(`Section ${ctx.sec.i} does without ${site.kind}`, () => cityEggBuilders[site.kind](site, ctx));
    yield;
  }
}
