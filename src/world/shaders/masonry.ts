/**
 * Straight joints part every picture of masonry into `across` × `up` pieces, which fit together in any order. The first
 * starts at `inset` of a piece from the picture's corner, and the last ones run on across its edges: no joint lies
 * there.
 */
export const masonryPieces = { across: 2, up: 4, inset: 0.1 } as const;

const { across, up, inset } = masonryPieces;

/**
 * `laidUv(uv)` says where to read a picture of masonry that is laid piece by piece in random order, each row from a
 * start of its own: long walls don't repeat. Read there with the gradients of `uv`. `weathering(uv)` is how bright the
 * wall is there: it has stains that are a metre or a few wide.
 */
export const masonryChunk = /* glsl */ `
float masonryChance( vec2 at ) {
  vec3 p = fract( vec3( at.xyx ) * 0.1031 );
  p += dot( p, p.yzx + 33.33 );
  return fract( ( p.x + p.y ) * p.z );
}
vec2 laidUv( vec2 uv ) {
  vec2 at = uv * vec2( ${across}.0, ${up}.0 );
  float row = floor( at.y );
  at.x += ${across}.0 * masonryChance( vec2( row, 7.0 ) );
  float pick = floor( ${across * up}.0 * masonryChance( vec2( floor( at.x ), row ) ) );
  return ( fract( at ) + ${inset} + vec2( mod( pick, ${across}.0 ), floor( pick / ${across}.0 ) ) ) / vec2( ${across}.0, ${up}.0 );
}
float masonryStain( vec2 at ) {
  vec2 cell = floor( at );
  vec2 share = smoothstep( 0.0, 1.0, at - cell );
  return mix(
    mix( masonryChance( cell ), masonryChance( cell + vec2( 1.0, 0.0 ) ), share.x ),
    mix( masonryChance( cell + vec2( 0.0, 1.0 ) ), masonryChance( cell + 1.0 ), share.x ), share.y );
}
float weathering( vec2 uv ) {
  return 0.82 + 0.2 * masonryStain( uv * vec2( 0.37, 0.9 ) + 40.0 ) + 0.16 * masonryStain( uv * vec2( 1.3, 1.9 ) );
}`;
