/** `rockNoise(at)`: for shaders that move a mesh. */
export const rockNoiseChunk = /* glsl */`
float rockHash( vec3 corner ) {
  vec3 p = fract( corner * 0.1031 );
  p += dot( p, p.zyx + 31.32 );
  return fract( ( p.x + p.y ) * p.z );
}
// A smooth noise from 0 to 1, followed by how it rises along each axis.
vec4 rockNoise( vec3 at ) {
  vec3 corner = floor( at );
  vec3 f = fract( at );
  vec3 u = f * f * ( 3.0 - 2.0 * f );
  const vec2 e = vec2( 0.0, 1.0 );
  float a = rockHash( corner );
  float x = rockHash( corner + e.yxx ) - a;
  float y = rockHash( corner + e.xyx ) - a;
  float z = rockHash( corner + e.xxy ) - a;
  float xy = rockHash( corner + e.yyx ) - a - x - y;
  float yz = rockHash( corner + e.xyy ) - a - y - z;
  float zx = rockHash( corner + e.yxy ) - a - z - x;
  float xyz = rockHash( corner + e.yyy ) - a - x - y - z - xy - yz - zx;
  vec3 rise = vec3( x + xy * u.y + zx * u.z + xyz * u.y * u.z, y + yz * u.z + xy * u.x + xyz * u.z * u.x, z + zx * u.x + yz * u.y + xyz * u.x * u.y );
  return vec4( a + dot( vec3( x, y, z ), u ) + xy * u.x * u.y + yz * u.y * u.z + zx * u.z * u.x + xyz * u.x * u.y * u.z, 6.0 * f * ( 1.0 - f ) * rise );
}`;

/**
 * Rock forms that no mesh is fine enough for. `rockForms(at)` gives 0 in gullies to 1 on ribs, and how that rises along each axis;
 * `rockLayers(at, rib)` gives ledges as x and the shade below them as y. All of it runs on for ever and costs no texture.
 * With `PLAIN_ROCK` defined there are only two sizes of ribs, which take a quarter of the time.
 */
export const rockReliefChunk = /* glsl */`${rockNoiseChunk}
// Longer than wide, since water and ice run down. Crests are sharp at 1, gullies at -1.
vec4 rockRibs( vec3 place, float sizeM, float sharp ) {
  vec3 perM = vec3( 1.0, 0.36, 1.0 ) / sizeM;
  vec4 noise = rockNoise( place * perM );
  float side = 2.0 * noise.x - 1.0;
  // A little round, or the light would break off there as on panes of glass.
  float edge = sqrt( side * side + 0.025 );
  return vec4( 0.5 + sharp * ( 0.5 - edge ), - 2.0 * sharp * side / edge * noise.yzw * perM );
}
#ifdef PLAIN_ROCK
vec4 rockForms( vec3 at ) {
  return 0.55 * rockRibs( at, 210.0, 1.0 ) + 0.45 * rockRibs( at.zyx, 74.0, -1.0 ).xwzy;
}
vec2 rockLayers( vec3 at, float rib ) {
  return vec2( 0.0 );
}
#else
vec4 rockForms( vec3 at ) {
  vec3 bent = at + 60.0 * rockNoise( at / 260.0 ).yzw;
  return 0.42 * rockRibs( bent, 420.0, 1.0 ) + 0.27 * rockRibs( bent.zyx, 170.0, -1.0 ).xwzy
    + 0.18 * rockRibs( bent, 71.0, 1.0 ) + 0.13 * rockRibs( bent.zyx, 31.0, -1.0 ).xwzy;
}
// They lean a little, are of every thickness and break off along the ribs.
vec2 rockLayers( vec3 at, float rib ) {
  float level = ( at.y + 0.16 * at.x - 0.11 * at.z + 70.0 * rib ) / 46.0;
  level += 0.6 * sin( 0.7 * level ) + 0.3 * sin( 2.3 * level );
  float layer = fract( level );
  float seen = ( 1.0 - smoothstep( 0.15, 0.6, fwidth( level ) ) ) * smoothstep( 0.3, 0.6, rockNoise( at / vec3( 190.0, 90.0, 190.0 ) ).x );
  return seen * vec2( smoothstep( 0.62, 0.8, layer ) * ( 1.0 - smoothstep( 0.92, 1.0, layer ) ), 1.0 - smoothstep( 0.0, 0.22, layer ) );
}
#endif`;
