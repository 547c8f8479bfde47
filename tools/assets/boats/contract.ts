import { modelSpec } from "../../../src/world/scenery/catalog/modelSpec";
import { boatWaterline, waterlineOf } from "../../../src/world/scenery/catalog/waterlines";
import { decorContract } from "../check/decor";
import type { ModelFacts } from "../check/model";
import { vertices } from "../check/vertices";
import { names } from "./recipes";

export const contract = decorContract(names, {
  triangles: (name) => [
    /pier|jetty|buoy|badeinsel|rettungsring|anker|tau|eimer|schirm|liege|sandburg/.test(name) ? 500 : 1500,
    250,
  ],
  more: lakeFaults,
  cheapest: "pr_rowboat",
});

/** Checks that a boat's floor lies above the water: the lake's surface is drawn inside boats, too. */
function lakeFaults(name: string, { document, lowestM }: ModelFacts): string[] {
  // The raft is left out: its ladder leads down into the water.
  if (!Object.hasOwn(boatWaterline, name) || name === "na_badeinsel") return [];
  const floorM = Math.min(...vertices(document, undefined, 0.8).map(({ y }) => y - lowestM));
  const lineM = waterlineOf(name) * modelSpec(name)!.h!;
  return floorM < lineM ? [`its floor lies ${(lineM - floorM).toFixed(2)} m below the water`] : [];
}
