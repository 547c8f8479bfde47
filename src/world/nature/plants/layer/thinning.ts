const fract = (value: number) => value - Math.floor(value);

/**
 * Share of all plants that are growing or shrinking at one distance. It gives each of them many metres for that, also
 * the first to go where the thinning begins: otherwise they would shoot out of the ground.
 */
const growing = 0.1;

/**
 * Random number of a place, 0 to 1, by which plants are thinned out in the distance. The shader has the same function.
 */
export function thinningHash(x: number, z: number): number {
  return fract((fract(0.1031 * x) + fract(0.1137 * z)) * 37.719 + fract(0.0173 * x) * 11.13);
}

/**
 * Whether the plant at a place has shrunk to a tenth of its size or less, which isn't worth its triangles. `kept` is
 * the share of all plants that is left there.
 */
export const isThinnedOut = (x: number, z: number, kept: number): boolean =>
  (1 - growing) * thinningHash(x, z) > kept - 0.2 * growing;

/** Shader functions for thinning. `thinnedSize` is the share of its size that a plant has left, 0 to 1. */
export const thinningChunk = /* glsl */ `
float thinningHash( vec2 p ) {
  return fract( ( fract( 0.1031 * p.x ) + fract( 0.1137 * p.y ) ) * 37.719 + fract( 0.0173 * p.x ) * 11.13 );
}
float thinnedSize( vec2 p, float kept ) {
  return 1.0 - smoothstep( kept - ${growing}, kept, ${1 - growing} * thinningHash( p ) );
}`;
