import type { PatchedShader } from "../../shaders/shaderPatch";

const declarations = /* glsl */`
varying vec3 vRock;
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
}
// Longer than wide, since water and ice run down.
vec4 rockRibs( vec3 place, float sizeM ) {
  vec3 perM = vec3( 1.0, 0.45, 1.0 ) / sizeM;
  vec4 noise = rockNoise( place * perM );
  float side = 2.0 * noise.x - 1.0;
  return vec4( 1.0 - abs( side ), - 2.0 * sign( side ) * noise.yzw * perM );
}`;

/** Ribs and gullies that the mesh is too coarse for: they catch the light, and the rock between them is darker. Steep mountains have deep ones. */
export function mountainRelief({ vertex, fragment }: PatchedShader, steepness: number): void {
  vertex.declare("varying vec3 vRock;");
  vertex.after("#include <begin_vertex>", "vRock = position;");
  fragment.declare(declarations);
  fragment.after("#include <color_fragment>", /* glsl */`
vec3 bent = vRock + 45.0 * rockNoise( vRock / 230.0 ).yzw;
vec4 relief = 0.48 * rockRibs( bent, 330.0 ) + 0.27 * rockRibs( bent.zyx, 150.0 ).xwzy + 0.17 * rockRibs( bent, 63.0 ) + 0.08 * rockRibs( bent.zyx, 29.0 ).xwzy;
diffuseColor.rgb *= 1.0 + ${(0.8 * steepness).toFixed(3)} * ( relief.x - 0.6 );`);
  fragment.after("#include <normal_fragment_maps>", /* glsl */`
{
  vec3 rise = ( viewMatrix * vec4( relief.yzw, 0.0 ) ).xyz * ${(90 * steepness ** 2).toFixed(2)};
  normal = normalize( normal - rise + normal * dot( rise, normal ) );
}`);
}
