import type { Matrix4 } from "three";
import type { LampData } from "../../../nature/lamps/lampSpots";
import { FacetMeshBuilder } from "../../mesh/facetMeshBuilder";
import type { FacetModelAssembler } from "../../mesh/facetModel";
import type { BridgeOptions } from "./bridgeOptions";
import { bridgePalette } from "./bridgePalette";

const { darkSteel } = bridgePalette;
const glass = 0xf2ead0;
const mast = 0x5b6462;

/** Where the light of each lamp comes from. */
export const lampLights = {
  hohenzollern: { lampHead: [0, 4.35, -0.55], lampGlass: { at: [0, 4.435, -0.55], halfM: [0.233, -0.185, -0.233] } },
  deck: { lampHead: [0, 8.7, -1.6], lampGlass: { at: [0, 8.6, -1.6], halfM: [0.28, 0.04, 0.28] } },
} satisfies Record<string, LampData>;

/** An old lantern on an arm towards −z. */
export function hohenzollernLamp(): FacetMeshBuilder {
  const lamp = new FacetMeshBuilder();
  lamp.box(-0.06, 0, -0.06, 0.06, 4.7, 0.06, darkSteel, { ohneUnten: true });
  lamp.box(-0.04, 4.62, -0.55, 0.04, 4.72, 0, darkSteel);
  lamp.ring(0, -0.55, 4.25, 4.62, 0.22, 0.12, 6, glass);
  lamp.ring(0, -0.55, 4.62, 4.8, 0.26, 0.04, 6, darkSteel);
  return lamp;
}

/** A tall mast whose arm reaches towards −z over the road. */
export function bridgeLamp(): FacetMeshBuilder {
  const lamp = new FacetMeshBuilder();
  lamp.ring(0, 0, 0, 8.6, 0.12, 0.07, 6, mast, { ohneUnten: true });
  lamp.balken([0, 8.5, 0], [0, 8.9, -1.6], 0.09, 0.09, mast, { ohneEnden: true });
  lamp.box(-0.3, 8.6, -1.9, 0.3, 8.85, -1.3, 0xe9e6da, { top: mast });
  return lamp;
}

/** One mesh of all lamps. Both levels have them at the same places, so only the fine one lights the night. */
export function addLamps(
  model: FacetModelAssembler,
  name: string,
  lamp: FacetMeshBuilder,
  places: readonly Matrix4[],
  { detail, mats }: Pick<BridgeOptions, "detail" | "mats">,
  light: LampData,
): void {
  const mesh = model.instanzen(name, lamp, mats.stahl, places);
  if (mesh && detail === "high") Object.assign(mesh.userData, light);
}
