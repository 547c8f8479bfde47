import type { BufferGeometry, Vector3 } from "three";
import type { RiderFigure } from "../../../core/settings";
import type { KitColors } from "../kitColors";
import { buildGlasses } from "./buildGlasses";
import { buildHair, type HairPiece } from "./buildHair";
import { buildHelmet } from "./buildHelmet";
import { buildHelmetStraps } from "./helmetStraps";
import { fitToHead, type HeadFit } from "./headFits";
import { TriBuilder } from "./triBuilder";

export interface GearOptions {
  figure: RiderFigure;
  isHigh: boolean;
  anchors: { head: Vector3; headBack: ArrayLike<number> | undefined; helmetFit?: HeadFit; glassesFit?: HeadFit };
  /** Not for somebody whose helmet comes from a model. */
  headgear?: boolean;
  straps?: boolean;
  glasses?: boolean;
  hair?: string | undefined;
}

/** What a rider wears on the head. `head` and `lens` may be without triangles. */
export interface GearPieces { head: BufferGeometry; lens: BufferGeometry; hair: HairPiece | undefined }

export function buildGear(kit: KitColors, { figure, isHigh, anchors: { head, headBack, helmetFit, glassesFit }, headgear = true, straps = true, glasses = true, hair }: GearOptions): GearPieces {
  const worn = new TriBuilder();
  if (headgear) {
    buildHelmet(worn, kit, head, { isHigh, hasStraps: straps });
  } else if (isHigh && straps) {
    buildHelmetStraps(worn, head);
  }
  const all = new TriBuilder();
  all.addGeometry(fitToHead(worn.build(), head, headgear ? helmetFit : undefined));
  const seen = headgear && glasses ? buildGlasses(kit, head, isHigh, glassesFit) : undefined;
  if (seen) for (const part of [seen.frame, ...seen.temples]) all.addGeometry(part);
  return {
    // Straps alone are cloth.
    head: all.build(headgear ? 1 : 0),
    lens: seen?.lens ?? new TriBuilder().build(1),
    hair: buildHair(hair ?? (figure === "w" ? "bun" : "short"), head, { colour: kit.hair, tie: kit.accent, isHigh, back: headBack }),
  };
}
