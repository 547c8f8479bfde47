import { Color, type IUniform, Vector4 } from "three";
import { type LinearColour, linearColour } from "../../../core/colour";
import { clamp } from "../../../core/numbers";
import type { KitColors } from "../kitColors";
import { kitPatterns, type RiderLook } from "../looks";
import { kitCut } from "./kitCut";
import type { BodyFrame } from "./riderBodyModel";

/** Parts of a kit, in the order in which the shader counts their colours. */
export const kitParts = [
  "jersey",
  "second",
  "accent",
  "shorts",
  "shortsAccent",
  "gloves",
  "socks",
  "shoes",
] as const satisfies (keyof KitColors)[];

/** What differs from rider to rider, while the shader is the same. */
export interface KitUniforms extends Record<string, IUniform> {
  uKit: IUniform<Color[]>;
  uFit: IUniform<Vector4>;
  uFit2: IUniform<Vector4>;
  uSkin: IUniform<Vector4>;
  uHair: IUniform<Vector4>;
}

/**
 * Factor that turns a skin of one mean colour into another. Below 1, the exponent leaves some of the picture's own
 * colour.
 */
export function skinTint(colour: number, mean: Readonly<LinearColour>, exponent: number): Vector4 {
  const [r, g, b] = linearColour(colour).map((channel, i) =>
    clamp((Math.max(0.0001, channel) / Math.max(0.0001, mean[i])) ** exponent, 0.45, 2.2),
  );
  return new Vector4(r, g, b, 0);
}

/** `stubble` from 0 to 1; women have none. */
export function kitUniforms(
  { skin }: RiderLook,
  kit: KitColors,
  isFemale: boolean,
  { texSkin }: BodyFrame,
  stubble: number,
): KitUniforms {
  const { sleeveEnd, gloveEnd, shortsHem, sockTop, hemFront, hemBack } = kitCut[isFemale ? "w" : "m"];
  return {
    uKit: { value: kitParts.map((part) => new Color(kit[part])) },
    uFit: { value: new Vector4(sleeveEnd, gloveEnd, shortsHem, sockTop) },
    uFit2: { value: new Vector4(hemFront, hemBack, kitPatterns.indexOf(kit.pattern), 0) },
    uSkin: { value: skinTint(skin, texSkin, 1) },
    uHair: { value: new Vector4(...linearColour(kit.hair), isFemale ? 1 : 1 - stubble) },
  };
}
