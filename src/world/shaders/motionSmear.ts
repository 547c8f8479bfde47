import { type IUniform, Vector3 } from "three";
import type { PatchedShader } from "./shaderPatch";

/**
 * Seconds of movement over which the ground is blurred, as an eye takes it in: else its grain would flicker. Each
 * texture read covers a longer way, but there are no more of them. It doesn't depend on frames, or slow machines would
 * show the ground as one smear.
 */
const smearS = 1 / 120;
/**
 * Least anisotropy at which a texture is blurred along the way alone. With fewer samples it would blur in all
 * directions, so there is no blur then.
 */
const leastAnisotropy = 4;

/** Seconds of movement that surfaces are blurred by on a graphics card. */
export const smearTime = (anisotropy: number): number => (anisotropy >= leastAnisotropy ? smearS : 0);

/**
 * The way in metres that the camera makes in the time of the blur, evened out. Shared by every material that the camera
 * passes.
 */
export const cameraMoveUniform: IUniform<Vector3> = { value: new Vector3() };
const last = new Vector3(NaN);
const move = new Vector3();

/** Takes the camera's place once per frame. `share` of the way since the last one is what blurs. */
export function trackCameraMove(position: Vector3, share: number): void {
  move.subVectors(position, last);
  last.copy(position);
  // A jump is a cut, and nothing came before the first place.
  if (!(move.length() < 1)) move.set(0, 0, 0);
  cameraMoveUniform.value.lerp(move.multiplyScalar(share), 0.15);
}

export function bindCameraMove(uniforms: PatchedShader["uniforms"]): void {
  uniforms.uCamMove = cameraMoveUniform;
}

/** `smearTex2(texture, uv, s)` reads a texture blurred along `s`, `smearGrads` stretches the gradients for that. */
export const smearCoreChunk = /* glsl */ `
void smearGrads( vec2 s, inout vec2 gx, inout vec2 gy ) {
  float alongX = dot( gx, s );
  float alongY = dot( gy, s );
  if ( abs( alongX ) >= abs( alongY ) ) gx += alongX < 0.0 ? -s : s;
  else gy += alongY < 0.0 ? -s : s;
}
vec4 smearTex2( sampler2D tex, vec2 uv, vec2 s ) {
  vec2 gx = dFdx( uv );
  vec2 gy = dFdy( uv );
  smearGrads( s, gx, gy );
  return textureGrad( tex, uv, gx, gy );
}`;

/** `smearSurf(texture, uv)` blurs by the camera's movement, whichever way the surface lies. */
const surfaceSmearChunk = /* glsl */ `
vec2 smearUv( vec2 uvDx, vec2 uvDy ) {
  vec3 px = dFdx( -vViewPosition );
  vec3 py = dFdy( -vViewPosition );
  vec3 moved = ( viewMatrix * vec4( uCamMove, 0.0 ) ).xyz;
  float a11 = dot( px, px );
  float a12 = dot( px, py );
  float a22 = dot( py, py );
  float det = a11 * a22 - a12 * a12;
  if ( det <= 1e-14 ) return vec2( 0.0 );
  float bx = dot( px, moved );
  float by = dot( py, moved );
  return ( ( a22 * bx - a12 * by ) * uvDx + ( a11 * by - a12 * bx ) * uvDy ) / det;
}
vec4 smearSurf( sampler2D tex, vec2 uv ) {
  return smearTex2( tex, uv, smearUv( dFdx( uv ), dFdy( uv ) ) );
}`;

/** `smearTex(texture, uv, perM)` blurs along v, where `perM` is how much v grows in a metre of road. */
const roadSmearChunk = /* glsl */ `
uniform float uSmearM;
vec4 smearTex( sampler2D tex, vec2 uv, float perM ) {
  return smearTex2( tex, uv, vec2( 0.0, uSmearM * perM ) );
}`;

export function declareSurfaceSmear({ fragment, uniforms }: PatchedShader): void {
  bindCameraMove(uniforms);
  fragment.declare(smearCoreChunk);
  fragment.declare("uniform vec3 uCamMove;");
  fragment.declare(surfaceSmearChunk);
}

export function declareRoadSmear({ fragment, uniforms }: PatchedShader, smear: IUniform<number>): void {
  uniforms.uSmearM = smear;
  fragment.declare(smearCoreChunk);
  fragment.declare(roadSmearChunk);
}
