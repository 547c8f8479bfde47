import { type Group, LOD } from "three";
import type { CitySite } from "../../../records";
import type { DetailLevel } from "../../mesh/atlasMeshes";
import type { FacetModel } from "../../mesh/facetModel";
import { siteMatrix } from "./siteFrame";

/** Distance from the bridge's middle at which its plain model is shown. Its ends are up to 165 m nearer. */
const farM = 480;

/** Puts a bridge that was built in its site's frame into a section, plainer from afar. */
export function placeBridge(
  models: Readonly<Record<DetailLevel, FacetModel>>,
  site: Pick<CitySite, "x" | "z" | "angle">,
  height: number,
  group: Group,
  disposables: { dispose: () => void }[],
): void {
  const lod = Object.assign(new LOD(), { name: "city-bruecke" })
    .addLevel(models.high.group, 0)
    .addLevel(models.low.group, farM, 0.1);
  lod.applyMatrix4(siteMatrix(site, height));
  group.add(lod);
  disposables.push(models.high, models.low);
}
