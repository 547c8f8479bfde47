import type { Group } from "three";
import type { CitySite } from "../../../records";
import type { FacetModel } from "../../mesh/facetModel";
import { siteMatrix } from "./siteFrame";

/** Puts a bridge that was built in its site's frame into a section. */
export function placeBridge(model: FacetModel, site: Pick<CitySite, "x" | "z" | "angle">, height: number, group: Group, disposables: { dispose: () => void }[]): void {
  model.group.applyMatrix4(siteMatrix(site, height));
  group.add(model.group);
  disposables.push(model);
}
