import type { Group } from "three";
import { whole } from "../../../../core/steps";
import { churchGroup } from "../../../scenery/stone/churchGroup";
import { StoneMeshBuilder } from "../../../scenery/stone/stoneMeshBuilder";
import type { DetailLevel } from "../../mesh/atlasMeshes";
import type { ChurchContext } from "./churchContext";
import { grossStMartinBody, stApostelnBody, stKunibertBody } from "./layouts";

/** Builds a whole church in one go. Run the steps of `churchMaterials` before, or this takes a while. */
export function buildChurch(
  name: string,
  layout: (context: ChurchContext) => void,
  level: DetailLevel,
  wall: number,
  trim: number,
  seed: number,
): Group {
  const b = new StoneMeshBuilder(seed);
  b.sootH = 6;
  layout({ b, hi: level === "high", wall, trim });
  return whole(churchGroup(name, b));
}

export type ChurchBuild = (level?: DetailLevel) => Group;

export const buildGrossStMartin: ChurchBuild = (level = "high") =>
  buildChurch("gross-st-martin", grossStMartinBody, level, 0xcdbf9f, 0xe4dccb, 311);
export const buildStAposteln: ChurchBuild = (level = "high") =>
  buildChurch("st-aposteln", stApostelnBody, level, 0xd5c59c, 0xe9e0c8, 312);
export const buildStKunibert: ChurchBuild = (level = "high") =>
  buildChurch("st-kunibert", stKunibertBody, level, 0xc2b8a3, 0xdcd5c6, 313);
