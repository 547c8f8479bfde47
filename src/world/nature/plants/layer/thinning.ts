const fract = (value: number) => value - Math.floor(value);

/** Share of all plants that are growing or shrinking at one distance. Also where the thinning begins, those that go first need many metres for it: they would shoot out of the ground. */
const growing = 0.1;

/** A place's own draw, 0 to 1. Plants are thinned out by it in the distance, here and in the shader alike. */
export function thinningHash(x: number, z: number): number {
  return fract((fract(0.1031 * x) + fract(0.1137 * z)) * 37.719 + fract(0.0173 * x) * 11.13);
}

/** Whether a tenth is left of the plant at a place, or less, where this share of all is kept: that isn't worth its triangles. */
export const isThinnedOut = (x: number, z: number, kept: number): boolean =>
  (1 - growing) * thinningHash(x, z) > kept - 0.2 * growing;

/** `thinnedSize` is what is left of it: 0 to 1. */
export const thinningChunk = /* glsl */ `
float thinningHash( vec2 p ) {
  return fract( ( fract( 0.1031 * p.x ) + fract( 0.1137 * p.y ) ) * 37.719 + fract( 0.0173 * p.x ) * 11.13 );
}
float thinnedSize( vec2 p, float kept ) {
  return 1.0 - smoothstep( kept - ${growing}, kept, ${1 - growing} * thinningHash( p ) );
}`;
