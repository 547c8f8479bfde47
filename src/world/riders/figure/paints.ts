import { linearColour, mixColours, type LinearColour } from "../../../core/colour";
import { colourDistance, lightness } from "../kitColors";
import type { RiderLook } from "../looks";

/** A fixed colour, 0xRRGGBB, or one that differs from rider to rider. */
export type Paint = number | keyof RiderLook | "stripe" | "hair" | "lens0" | "lens1" | "lens2" | "lens3";

/** Returns a function that gives the colour of a paint on this rider, in linear light. */
export function paintsOf(look: RiderLook, hair: number): (paint: Paint) => LinearColour {
  const { accent, helmet } = look;
  const stripe = colourDistance(helmet, accent) > 0.45 ? accent : lightness(helmet) > 0.45 ? 0x24272c : 0xf2f2f2;
  const glass = mixColours(linearColour(0x14181f), linearColour(accent), 0.1);
  return (paint) => {
    if (typeof paint === "number") return linearColour(paint);
    if (paint === "stripe") return linearColour(stripe);
    if (paint === "hair") return linearColour(hair);
    // The glass darkens towards the brow.
    if (paint.startsWith("lens")) return mixColours(glass, linearColour(0x07080b), 0.3 * Number(paint[4]));
    return linearColour(look[paint as keyof RiderLook]);
  };
}
