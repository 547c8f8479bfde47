import { Vector3 } from "three";
import { type LinearColour, linearColour, luminance, mixColours, scaleColour } from "../../../core/colour";
import type { ThemePreset } from "../../records";
import { vec3Text } from "./hazeTint";

/** Factors on the colour of haze, by what lies behind it: far land up to the horizon, clear sky from 8° above it. */
export interface HazeDepth {
  land: Readonly<LinearColour>;
  sky: Readonly<LinearColour>;
}

/** Of what is far away, as a factor on its light. With less red, green land would turn teal. */
const distantTint: Readonly<LinearColour> = [0.92, 0.97, 1.2];

/** Takes this share of its own colour from what is far away. */
export const fadeColour = (share: string): string => /* glsl */ `
gl_FragColor.rgb = mix( gl_FragColor.rgb, dot( gl_FragColor.rgb, vec3( 0.2126, 0.7152, 0.0722 ) ) * ${vec3Text(new Vector3(...distantTint))}, ${share} );`;

/**
 * What land looks like where the built world ends. With the horizon's own colour, a pale slab would close each valley.
 * Thicker air, a boost above 1, hides more of it.
 */
export function hazeOverLand({ ground }: Pick<ThemePreset, "ground">, boost: number): LinearColour {
  const land = linearColour(ground.snowLine < 0 ? ground.snow : ground.grass2);
  const light = luminance(land);
  return mixColours([1, 1, 1], mixColours(land, scaleColour(distantTint, light), 0.75), 0.65 / boost);
}

/** From 6° to 20° above the horizon, clear skies darken so much, red first. Haze before high peaks does as well, or they would stand there in white. */
const higherSky = vec3Text(new Vector3(0.5, 0.68, 0.86));

/** Defines `hazeDepth(d)`: the factor in the world direction `d`. Where rain or snow falls, which hides land after `curtainM`, no sky is clear: in blue haze, cliffs stood out of grey air. */
export const hazeDepthChunk = (depth?: HazeDepth, curtainM = Infinity): string =>
  depth
    ? /* glsl */ `
vec3 hazeDepth( vec3 d ) {
  return mix( ${vec3Text(new Vector3(...depth.land))}, ${vec3Text(new Vector3(...depth.sky))}, smoothstep( 0.0, 0.13, d.y ) )${Math.min(...depth.sky) < 1 && curtainM === Infinity ? ` * mix( vec3( 1.0 ), ${higherSky}, smoothstep( 0.1, 0.35, d.y ) )` : ""};
}`
    : "vec3 hazeDepth( vec3 d ) { return vec3( 1.0 ); }";
