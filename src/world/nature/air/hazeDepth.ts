import { Vector3 } from "three";
import { type LinearColour, linearColour, luminance, mixColours, scaleColour } from "../../../core/colour";
import type { ThemePreset } from "../../records";
import { vec3Text } from "./hazeTint";

/** Factors on the colour of haze, by what lies behind it: far land up to the horizon, clear sky from 8° above it. */
export interface HazeDepth {
  land: Readonly<LinearColour>;
  sky: Readonly<LinearColour>;
}

/** Colour that far things turn to, as a factor on their light. With less red, green land would turn teal. */
const distantTint: Readonly<LinearColour> = [0.92, 0.97, 1.2];

/** Shader line that takes this share of their own colour from far things. */
export const fadeColour = (share: string): string => /* glsl */ `
gl_FragColor.rgb = mix( gl_FragColor.rgb, dot( gl_FragColor.rgb, vec3( 0.2126, 0.7152, 0.0722 ) ) * ${vec3Text(new Vector3(...distantTint))}, ${share} );`;

/**
 * Colour factor for the haze where the built world ends: what the land beyond looks like. With the horizon's own
 * colour, a pale slab would close each valley. Thicker air, a boost above 1, hides more of the land.
 */
export function hazeOverLand({ ground }: Pick<ThemePreset, "ground">, boost: number): LinearColour {
  const land = linearColour(ground.snowLine < 0 ? ground.snow : ground.grass2);
  const light = luminance(land);
  return mixColours([1, 1, 1], mixColours(land, scaleColour(distantTint, light), 0.75), 0.65 / boost);
}

/**
 * How much clear skies darken from 6° to 20° above the horizon, red first. Haze before high peaks does as well, or they
 * would stand there in white.
 */
const higherSky = vec3Text(new Vector3(0.5, 0.68, 0.86));

/**
 * Defines `hazeDepth(d)`: the factor in the world direction `d`. Where rain or snow falls, which hides land after
 * `curtainM`, the sky isn't clear either: blue haze would make cliffs stand out of grey air.
 */
export const hazeDepthChunk = (depth?: HazeDepth, curtainM = Infinity): string =>
  depth
    ? /* glsl */ `
vec3 hazeDepth( vec3 d ) {
  return mix( ${vec3Text(new Vector3(...depth.land))}, ${vec3Text(new Vector3(...depth.sky))}, smoothstep( 0.0, 0.13, d.y ) )${Math.min(...depth.sky) < 1 && curtainM === Infinity ? ` * mix( vec3( 1.0 ), ${higherSky}, smoothstep( 0.1, 0.35, d.y ) )` : ""};
}`
    : "vec3 hazeDepth( vec3 d ) { return vec3( 1.0 ); }";
