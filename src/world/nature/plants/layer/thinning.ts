const fract = (value: number) => value - Math.floor(value);

/** A place's own draw, 0 to 1. Plants are thinned out by it in the distance, here and in the shader alike. */
export function thinningHash(x: number, z: number): number {
  return fract((fract(0.1031 * x) + fract(0.1137 * z)) * 37.719 + fract(0.0173 * x) * 11.13);
}

export const thinningChunk = /* glsl */`
float thinningHash( vec2 p ) {
  return fract( ( fract( 0.1031 * p.x ) + fract( 0.1137 * p.y ) ) * 37.719 + fract( 0.0173 * p.x ) * 11.13 );
}`;
