import { meadows, meadowSeed } from "../meadows";
import { cropShader } from "./cropShader";

const { width, length, angle } = meadows;
const radians = (angle * Math.PI) / 180;

export const meadowDeclarations = /* glsl */ `
const vec4 meadowField = vec4( ${[width, length, Math.cos(radians), Math.sin(radians)].map((value) => value.toFixed(6)).join(", ")} );
${cropShader}`;

/**
 * Colours meadows plot by plot: some are mown, some lie in hay, in others flowers stand, and between them grass grows
 * high. Changes `ground`, the colour of grass without its light. `GroundTone` does the same on the processor.
 */
export const meadowColour = /* glsl */ `
{
  Plot plot = plotAt( vPlace.xz, placeOrigin.xz, meadowField, ${meadowSeed.toFixed(1)} );
  vec2 toBorder = min( plot.at, meadowField.xy - plot.at );
  // 1 within a plot, 0 along its border. Further away, a pixel holds the border as well.
  float own = smoothstep( 1.5, 4.0 + 0.6 * groundTexel, min( toBorder.x, toBorder.y ) + 5.0 * ( d4.a - 0.5 ) ) * ( 1.0 - smoothstep( 45.0, 120.0, groundTexel ) );
  own *= 1.0 - smoothstep( 0.05, 0.3, vWood );
  // Far away, hedges and banks between some plots give hills their scale.
  if ( plot.pick > 0.45 && vRoad > 40.0 ) {
    float awayM = length( vViewPosition );
    float line = 1.0 - smoothstep( 2.0, 2.5 + 0.6 * groundTexel, min( toBorder.x, toBorder.y ) + 2.0 * ( d4.a - 0.5 ) );
    ground *= mix( vec3( 1.0 ), vec3( 0.4, 0.46, 0.4 ), line * min( 1.0, 5.0 / groundTexel ) * smoothstep( 150.0, 320.0, awayM ) );
  }
  // Along the road nobody mows.
  float cut = own * smoothstep( 20.0, 34.0, vRoad );
  if ( plot.pick < ${meadows.mown.toFixed(2)} ) {
    // Mown swaths lie one way and back.
    float swath = cos( 1.2 * ( plot.alongV ? plot.at.x : plot.at.y ) ) * ( 1.0 - smoothstep( 0.6, 2.2, groundTexel ) );
    ground = mix( ground, mix( uGrassB, uDry, 0.3 ) * ( 1.13 + 0.08 * swath ), 0.9 * cut );
  } else if ( plot.pick < ${meadows.hay.toFixed(2)} ) {
    float row = 0.5 + 0.5 * cos( 1.05 * ( plot.alongV ? plot.at.x : plot.at.y ) + 1.5 * d4.r );
    row = mix( smoothstep( 0.55, 0.85, row ), 0.3, smoothstep( 0.8, 2.5, groundTexel ) );
    ground = mix( ground, mix( mix( uGrassB, uDry, 0.5 ), 1.15 * uDry, row ), 0.9 * cut );
  } else {
    // High grass is darker, on whole plots and in patches elsewhere. Flowers stand in drifts.
    ground *= mix( vec3( 1.0 ), vec3( 0.7, 0.74, 0.62 ), smoothstep( 8.5, 14.0, vRoad ) * smoothstep( 0.45, 0.8, stretch( 0.5 * d2.a + 0.5 * d4.b, 3.0 ) ) );
    ground *= mix( vec3( 1.0 ), vec3( 0.64, 0.66, 0.56 ), own * smoothstep( 8.5, 12.0, vRoad ) * smoothstep( ${meadows.high.toFixed(2)}, ${(meadows.high + 0.02).toFixed(2)}, plot.pick ) );
    float drift = smoothstep( 0.4, 0.72, stretch( 0.5 * d2.b + 0.5 * d4.a, 2.6 ) ) * smoothstep( 7.5, 10.0, vRoad ) * ( 1.0 - smoothstep( 0.05, 0.3, vWood ) );
    float heads = mix( smoothstep( 0.5, 0.75, d1.r ), 0.5, coarse );
    vec3 petals = plot.pick < 0.6 ? vec3( 0.74, 0.55, 0.07 ) : plot.pick < 0.8 ? vec3( 0.72, 0.71, 0.62 ) : vec3( 0.5, 0.3, 0.42 );
    // Far away, flowers are only a breath of colour: on a slope, one looks down between them.
    ground = mix( ground, petals, mix( 0.8, 0.3, far ) * drift * heads );
  }
}`;

/** Colours grazed land, in the same way as `GroundTone`. */
export const pastureColour = /* glsl */ `
{
  float open = smoothstep( 7.0, 11.0, vRoad ) * ( 1.0 - smoothstep( 0.05, 0.3, vWood ) );
  float turf = smoothstep( 0.4, 0.75, stretch( 0.5 * d2.g + 0.5 * d4.a, 3.0 ) );
  // At a flat angle, patches of turf would be streaks, as those of all grass: in the distance, wider ones take over.
  float wide = open * ( 1.0 - smoothstep( 0.6, 1.0, fromAbove ) ) * smoothstep( 25.0, 80.0, length( vViewPosition ) );
  ground = mix( ground, mix( uDry, uGrassB, 0.25 ), 0.7 * wide * ( 1.0 - smoothstep( 0.3, 0.5, big ) ) );
  ground *= mix( vec3( 1.0 ), vec3( 0.66, 0.74, 0.56 ), wide * smoothstep( 0.5, 0.57, big ) );
  open *= fromAbove * fromAbove;
  ground = mix( ground, mix( uDry, uGrassB, 0.25 ), 0.75 * open * turf );
  ground *= mix( vec3( 1.0 ), vec3( 0.52, 0.6, 0.42 ), open * smoothstep( 0.45, 0.62, stretch( 0.5 * d2.a + 0.5 * d4.b, 3.0 ) ) );
}`;

/**
 * Parks are mown in stripes, but for islands in which flowers may seed: there, grass stands high and throws a shade on
 * the lawn.
 */
export const lawnColour = /* glsl */ `
{
  float island = stretch( 0.55 * d2.a + 0.45 * d4.b, 3.0 );
  float open = smoothstep( 8.0, 10.0, vRoad ) * ( 1.0 - smoothstep( 0.1, 0.4, vWood ) );
  float soft = 0.02 + 0.03 * min( groundTexel, 4.0 );
  float high = open * smoothstep( 0.56 - soft, 0.56 + soft, island );
  float stripe = clamp( 3.0 * cos( 1.9 * ( 0.87 * ( vPlace.x + placeOrigin.x ) + 0.5 * ( vPlace.z + placeOrigin.z ) ) ), -1.0, 1.0 );
  ground *= 1.0 + 0.08 * stripe * ( 1.0 - high ) * ( 1.0 - smoothstep( 0.6, 2.4, groundTexel ) );
  ground *= 1.0 - 0.45 * open * smoothstep( 0.46, 0.55, island ) * ( 1.0 - high );
  float heads = smoothstep( 0.5, 0.75, d1.r ) * smoothstep( 0.45, 0.65, d4.a ) * ( 1.0 - coarse );
  ground = mix( ground, mix( ground * vec3( 0.6, 0.7, 0.45 ), vec3( 0.72, 0.71, 0.62 ), 0.6 * heads ), high );
}`;
