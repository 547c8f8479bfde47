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
  /** Whether to build a helmet; false for somebody whose helmet comes from a model. */
  headgear?: boolean;
  straps?: boolean;
  glasses?: boolean;
  hair?: string | undefined;
}

/** What a rider wears on the head. `head` and `lens` may be without triangles. */
export interface GearPieces {
  head: BufferGeometry;
  lens: BufferGeometry;
  hair: HairPiece | undefined;
}

export function buildGear(
  kit: KitColors,
  {
    figure,
    isHigh,
    anchors: { head, headBack, helmetFit, glassesFit },
    headgear = true,
    straps = true,
    glasses = true,
    hair,
  }: GearOptions,
): GearPieces {
  const worn = new TriBuilder();
  if (headgear) {
    buildHelmet(worn, kit, head, { isHigh, hasStraps: straps });
  } else if (isHigh && straps) {
    buildHelmetStraps(worn, head);
  }
  // A helmet shines like lacquer (1), straps alone are cloth (0).
  const helmet = fitToHead(worn.build(headgear ? 1 : 0), head, headgear ? helmetFit : undefined);
  const seen = headgear && glasses ? buildGlasses(kit, head, isHigh, glassesFit) : undefined;
  return {
    head: seen ? joined([helmet, seen.frame, ...seen.temples]) : helmet,
    lens: seen?.lens ?? new TriBuilder().build(1),
    hair: buildHair(hair ?? (figure === "w" ? "bun" : "short"), head, {
      colour: kit.hair,
      tie: kit.accent,
      isHigh,
      back: headBack,
    }),
  };
}

function joined(parts: readonly BufferGeometry[]): BufferGeometry {
  const whole = new TriBuilder();
  for (const part of parts) whole.addGeometry(part);
  return whole.build(1);
}
