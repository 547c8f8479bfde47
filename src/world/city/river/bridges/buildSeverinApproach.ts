import type { SightData } from "../../../landscape/buildSite";
import { FacetMeshBuilder } from "../../mesh/facetMeshBuilder";
import { type FacetModel, FacetModelAssembler } from "../../mesh/facetModel";
import type { BridgeOptions } from "./bridgeOptions";
import { bridgePier } from "./bridgePier";
import type { DeckStation } from "./deckAxis";
import { addMergingDeck, girderFootM } from "./severinDeck";

/** Least height of a pier, in metres. Where there is less room below the deck, the ground itself carries it. */
const lowestM = 0.5;

export interface ApproachOptions extends BridgeOptions {
  /** Middle of the road, from the bridge on. */
  achse: readonly DeckStation[];
}

/** Builds the deck that leads from the bridge to the land, on piers of its own. */
export function buildSeverinApproach({ detail, mats, wasserY, bodenY, achse }: ApproachOptions): FacetModel {
  const isDetailed = detail === "high";
  const deck = new FacetMeshBuilder();
  const fine = isDetailed ? new FacetMeshBuilder() : deck;
  const widths = addMergingDeck(deck, fine, achse, isDetailed);
  for (const k of pierStations(achse)) {
    const {
      at: [x, y, z],
      right,
    } = achse[k];
    const ground = bodenY(x, z);
    if (ground > y + girderFootM - lowestM) continue;
    deck.rahmen(x, 0, z, Math.atan2(right[0], right[1]));
    const halfM = widths[k] - 5.5;
    bridgePier(deck, 0, 3.2, -halfM, halfM, ground - 1.5, y + girderFootM, wasserY, 0xa7a297, { cutwater: 3 });
  }
  const model = new FacetModelAssembler("severin-vorland");
  Object.assign(model.group.userData as SightData, { sight: null });
  model.netz("vorland-stahl", deck, mats.matt);
  if (isDetailed) model.netz("vorland-fein", fine, mats.stahl);
  return model.fertig();
}

/** Stations that stand on a pier: the first after 12 m, then one every 24 m, and one at the end. */
function pierStations(stations: readonly DeckStation[]): number[] {
  let sinceM = 12;
  return Array.from(stations.keys()).filter((k) => {
    if (k > 0)
      sinceM += Math.hypot(stations[k].at[0] - stations[k - 1].at[0], stations[k].at[2] - stations[k - 1].at[2]);
    if (sinceM < 24 && k < stations.length - 1) return false;
    sinceM = 0;
    return true;
  });
}
