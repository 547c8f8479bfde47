import { type IUniform, Vector4 } from "three";

const most = 6;
const nearM = 32;

/** Who rides near the camera: wet roads mirror them, and their wheels throw water. All worlds' materials read the same list. */
export const nearRiders = {
  /** Where their wheels stand; the last number is 1, and 0 behind the end of the list. */
  uRiderAt: { value: Array.from({ length: most }, () => new Vector4()) },
  /** Direction on the map and metres per second. */
  uRiderWay: { value: Array.from({ length: most }, () => new Vector4()) },
} satisfies Record<string, IUniform>;

let count = 0;

/** Before each frame's riders are told. */
export function forgetNearRiders(): void {
  count = 0;
  for (const at of nearRiders.uRiderAt.value) at.w = 0;
}

export function tellNearRider({ x, y, z, yaw, speedMs }: Readonly<Record<"x" | "y" | "z" | "yaw" | "speedMs", number>>, awayM: number): void {
  if (count === most || awayM > nearM) return;
  nearRiders.uRiderAt.value[count].set(x, y, z, 1);
  nearRiders.uRiderWay.value[count++].set(Math.sin(yaw), Math.cos(yaw), speedMs, 0);
}

export const nearRidersChunk = /* glsl */`
uniform vec4 uRiderAt[ ${most} ];`;

/**
 * `mirroredRiders( view )`: how much of the sky riders leave in a level mirror, 1 without any. Water on a road is rough, so that one sees no more of them than a
 * soft dark streak towards the eye. `view` leads to the eye.
 */
export const mirroredRidersChunk = /* glsl */`
${nearRidersChunk}
float mirroredRiders( vec3 view ) {
  vec3 place = - ( vec4( view, 0.0 ) * viewMatrix ).xyz;
  float away = max( length( place.xz ), 0.1 );
  vec2 ahead = place.xz / away;
  float rise = max( - place.y, 0.0 ) / away;
  float light = 1.0;
  for ( int i = 0; i < ${most}; i ++ ) {
    if ( uRiderAt[ i ].w < 0.5 ) break;
    vec3 way = uRiderAt[ i ].xyz - cameraPosition - place;
    float alongM = dot( way.xz, ahead );
    float besideM = abs( way.x * ahead.y - way.z * ahead.x );
    // Where the mirrored line of sight passes the rider: wheels below, the body above.
    float highM = alongM * rise - way.y;
    float wideM = mix( 0.05, 0.24, smoothstep( 0.35, 0.95, highM ) );
    float blurM = 0.07 + 0.025 * max( alongM, 0.0 );
    float hidden = ( 1.0 - smoothstep( wideM - 0.5 * blurM, wideM + blurM, besideM ) ) * ( 1.0 - smoothstep( 1.45, 1.95, highM ) );
    light *= 1.0 - 0.9 * hidden * smoothstep( - 0.2, 0.1, alongM );
  }
  return light;
}`;
