import { Color, type IUniform, Vector4 } from "three";

const most = 6;
const nearM = 32;

/**
 * Who rides near the camera: wet roads mirror them, and wheels throw water. All worlds' materials read the same list.
 */
export const nearRiders = {
  /** Where their wheels stand; the last number is 1, and 0 behind the end of the list. */
  uRiderAt: { value: Array.from({ length: most }, () => new Vector4()) },
  /** Direction on the map, metres per second, and 1 for those whose wheels throw water. */
  uRiderWay: { value: Array.from({ length: most }, () => new Vector4()) },
  /** Colours of their jerseys. */
  uRiderColour: { value: Array.from({ length: most }, () => new Color()) },
} satisfies Record<string, IUniform>;

let count = 0;

/** Empties the list, before each frame's riders are told. */
export function forgetNearRiders(): void {
  count = 0;
  for (const at of nearRiders.uRiderAt.value) at.w = 0;
}

/**
 * Adds a rider to the list if they are near enough and it isn't full. `isSelf`: one's own wheels throw their water with
 * the ride's other particles.
 */
export function tellNearRider(
  { x, y, z, yaw, speedMs }: Readonly<Record<"x" | "y" | "z" | "yaw" | "speedMs", number>>,
  awayM: number,
  jersey: Color,
  isSelf: boolean,
): void {
  if (count === most || awayM > nearM) return;
  nearRiders.uRiderAt.value[count].set(x, y, z, 1);
  nearRiders.uRiderColour.value[count].copy(jersey);
  nearRiders.uRiderWay.value[count++].set(Math.sin(yaw), Math.cos(yaw), speedMs, isSelf ? 0 : 1);
}

export const nearRidersChunk = /* glsl */ `
uniform vec4 uRiderAt[ ${most} ];`;

/**
 * `mirrorRiders( radiance, view, ripples )`: the light that a level mirror shows, with the riders in it. Water on a
 * road is rough: what it shows begins at the tyres, is torn by the ripples, a vector of about ±1, and fades upwards.
 * `view` leads to the eye.
 */
export const mirroredRidersChunk = /* glsl */ `
${nearRidersChunk}
uniform vec3 uRiderColour[ ${most} ];
vec3 mirrorRiders( vec3 radiance, vec3 view, vec2 ripples ) {
  vec3 place = - ( vec4( view, 0.0 ) * viewMatrix ).xyz;
  float away = max( length( place.xz ), 0.1 );
  vec2 ahead = place.xz / away;
  float rise = max( - place.y, 0.0 ) / away;
  float sky = dot( radiance, vec3( 0.2126, 0.7152, 0.0722 ) );
  for ( int i = 0; i < ${most}; i ++ ) {
    if ( uRiderAt[ i ].w < 0.5 ) break;
    vec3 way = uRiderAt[ i ].xyz - cameraPosition - place;
    float alongM = dot( way.xz, ahead );
    // Height at which the mirrored line of sight passes the rider, and how far beside: wheels are low and narrow, the
    // body above is wide.
    float highM = alongM * rise - way.y + 0.12 * ripples.y;
    float besideM = abs( way.x * ahead.y - way.z * ahead.x + 0.1 * ripples.x * smoothstep( 0.0, 0.6, highM ) );
    float wideM = mix( 0.02, 0.17, smoothstep( 0.45, 1.05, highM ) );
    float blurM = 0.05 + 0.02 * max( alongM, 0.0 );
    float seen = ( 1.0 - smoothstep( wideM - 0.5 * blurM, wideM + blurM, besideM ) ) * ( 1.0 - smoothstep( 0.9, 1.6, highM ) ) * smoothstep( - 0.2, 0.1, alongM );
    // Riders further ahead fade: beside the nearest one, they would only be smears.
    seen *= 0.62 * exp( - 0.09 * max( length( way.xz + place.xz ) - 5.0, 0.0 ) );
    vec3 own = mix( vec3( 0.06 ), uRiderColour[ i ], smoothstep( 0.7, 0.95, highM ) ) * sky;
    radiance = mix( radiance, own, seen );
  }
  return radiance;
}`;
