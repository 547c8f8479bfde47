import { Vector3, type Vector3Like } from "three";

export const vec3Text = ({ x, y, z }: Vector3Like): string =>
  `vec3( ${x.toFixed(3)}, ${y.toFixed(3)}, ${z.toFixed(3)} )`;

/**
 * `levelCosine(a, b)`: 1 where both directions point to the same side of the horizon, −1 where they point to opposite
 * ones.
 */
export const levelCosineChunk = /* glsl */ `
float levelCosine( vec3 a, vec3 b ) {
  return dot( normalize( a.xz + 0.00001 ), normalize( b.xz + 0.00001 ) );
}`;

/**
 * Defines `hazeTint(d)`: the colour factor of haze seen in the world direction `d`, bluish away from the sun and warm
 * towards it. Sun and strength are GLSL; a higher boost widens and warms the glow around a low sun. `away` is a further
 * factor opposite the sun.
 */
export function hazeTintChunk(
  sun?: string,
  strength: number | string = 1,
  boost = 0,
  away?: readonly [red: number, green: number, blue: number],
): string {
  if (!sun || (typeof strength === "number" && strength <= 0)) return "vec3 hazeTint( vec3 d ) { return vec3( 1.0 ); }";
  const b = Math.max(0, boost);
  const share = typeof strength === "number" ? strength.toFixed(3) : strength;
  return /* glsl */ `${away ? levelCosineChunk : ""}
vec3 hazeTint( vec3 d ) {
  vec3 sun = ${sun};
  float towards = max( 0.0, dot( d, normalize( vec3( sun.x, max( sun.y, 0.05 ), sun.z ) ) ) );
  vec3 tint = vec3( 0.9, 0.95, 1.03 )
    + ${vec3Text({ x: 0.22 + 0.34 * b, y: 0.15 + 0.13 * b, z: 0.04 - 0.02 * b })} * pow( towards, ${(6 - 2.5 * b).toFixed(3)} )
    + ${vec3Text({ x: 0.06 + 0.05 * b, y: 0.04 + 0.02 * b, z: 0 })} * towards;
  tint = mix( vec3( 1.0 ), tint, ${share} );
  ${away ? `tint *= mix( ${vec3Text(new Vector3(...away))}, vec3( 1.0 ), smoothstep( -0.75, 0.15, levelCosine( d, sun ) ) );` : ""}
  return tint;
}`;
}
