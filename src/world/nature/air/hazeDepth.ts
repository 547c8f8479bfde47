import { Vector3 } from "three";
import { type LinearColour, linearColour, luminance, mixColours } from "../../../core/colour";
import type { ThemePreset } from "../../records";
import { vec3Text } from "./hazeTint";

/** Factors on the colour of haze, by what lies behind it: far land up to the horizon, clear sky from 8° above it. */
export interface HazeDepth { land: Readonly<LinearColour>; sky: Readonly<LinearColour> }

/**
 * What land looks like where the built world ends. With the horizon's own colour, a pale slab would close each valley.
 * Thicker air, a boost above 1, hides more of it.
 */
export function hazeOverLand({ ground }: Pick<ThemePreset, "ground">, boost: number): LinearColour {
  const land = linearColour(ground.snowLine < 0 ? ground.snow : ground.grass2);
  const light = luminance(land);
  return mixColours([1, 1, 1], mixColours(land, [0.84 * light, 0.97 * light, 1.3 * light], 0.45), 0.65 / boost);
}

/** Defines `hazeDepth(d)`: the factor in the world direction `d`. */
export const hazeDepthChunk = (depth?: HazeDepth): string => depth ? /* glsl */`
vec3 hazeDepth( vec3 d ) {
  return mix( ${vec3Text(new Vector3(...depth.land))}, ${vec3Text(new Vector3(...depth.sky))}, smoothstep( 0.0, 0.13, d.y ) );
}` : "vec3 hazeDepth( vec3 d ) { return vec3( 1.0 ); }";
