import type { BridgeMaterials } from "../../materials/bridge/bridgeMaterials";
import type { DetailLevel } from "../../mesh/atlasMeshes";
import type { GroundBeside } from "./siteFrame";

/** Heights count from the bridge's own frame. */
export interface BridgeOptions {
  detail: DetailLevel;
  mats: BridgeMaterials;
  wasserY: number;
  bodenY: GroundBeside;
}
