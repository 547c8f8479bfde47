import {
  BufferGeometry,
  Color,
  CustomBlending,
  Float32BufferAttribute,
  MeshStandardMaterial,
  MinEquation,
  Vector3,
  type Vector3Like,
  Vector4,
} from "three";
import type { HeightAt, SightData } from "../../../landscape/buildSite";
import { groundHidden } from "../../../shaders/hiddenSky";
import { unmirroredLayer } from "../../../shaders/mirrors";
import { materialPatch } from "../../../shaders/shaderPatch";
import { fullModelRadius, isLowVegetation, midStageRadius } from "../radii";
import { stageFadeMaterial } from "./stageFade";
import { type Crown, itemSize, VegetationLayer } from "./vegetationLayer";

/** Metres from the camera up to which shadows are drawn: further away, they are finer than a pixel. */
const reachM = 480;
const aboveM = 0.05;
/** Crown radii for each metre of a tree's height, from cypresses to oaks. A shadow takes the next wider one. */
const girths = [0.07, 0.1, 0.14, 0.2, 0.28, 0.38, 0.5];
/** How much of a shadow is drawn: it ends where the ground is no longer even. */
const shares = [0.25, 0.5, 0.75, 1];
/**
 * Number of places at which the land under a shadow is read, on level ground, and the longest step between them as a
 * share of the tree's height.
 */
const [levelSteps, heightShare] = [6, 0.6];
/** Least height of a tree as a share of its shadow's length: a low sun would make shadows endlessly long. */
const flattest = 0.16;
/**
 * Metres that a shadow may hang above a hollow, and lie below the top of a hump: from a road, nobody sees that. With
 * more, it would be seen apart from its tree.
 */
const [hollowM, humpM] = [0.6, 1.5];
/** Steepest slope that has shadows, in metres of rise per metre: on cliffs, no flat sheet fits the ground. */
const steepest = 1;

/** Lays the shadow from the tree's foot down the sun's rays, on the slope that it stands on. */
const layStep = /* glsl */ `
vShade = vec4( position.xz, 0.0, 0.0 );
#if defined( USE_INSTANCING_COLOR ) && defined( USE_SHADOWMAP ) && NUM_DIR_LIGHT_SHADOWS > 0
{
  vec2 foot = instanceMatrix[ 3 ].xz;
  float away = distance( foot, cameraPosition.xz );
  float keep = 1.0 - 0.8 * clamp( ( away - uReach.y ) / ( uReach.z - uReach.y ), 0.0, 1.0 );
  vShade.z = instanceColor.r;
  // Share of the shadow that is drawn. Instances vary in brightness, which cancels out here.
  float share = instanceColor.g / instanceColor.r;
  vShade.y *= share;
  // Fades in a little before shadow maps end: which trees cast shadows into them is only decided anew every few metres.
  vShade.w = smoothstep( uReach.x - 16.0, uReach.x - 8.0, away ) * step( thinningHash( foot ), keep );
  vec3 rays = normalize( vec3( directionalShadowMatrix[ 0 ][ 0 ].z, directionalShadowMatrix[ 0 ][ 1 ].z, directionalShadowMatrix[ 0 ][ 2 ].z ) );
  vec2 rise = vec2( instanceMatrix[ 0 ].y, instanceMatrix[ 2 ].y ) / instanceMatrix[ 1 ].y;
  vec2 along = rays.xz / max( dot( rise, rays.xz ) - rays.y, ${flattest} );
  vec2 across = vShade.z * vec2( rays.z, -rays.x ) / max( length( rays.xz ), 0.001 );
  transformed.xz = ( transformed.x * across + vShade.y * along ) * step( 0.001, vShade.w );
  // A shadow that is cut short fades out towards its end.
  if ( share < 0.99 ) vShade.w *= 3.0 - 3.0 * position.z;
}
#else
transformed = vec3( 0.0 );
#endif`;

/**
 * Paints the shadow as ground that only the sky lights. Where shadows overlap, or the ground is in the shade already,
 * it gets no darker: with a layer of black, one would see each of them.
 */
const shadeStep = (isSnow: boolean) => /* glsl */ `
{
  const vec3 bright = vec3( 0.2126, 0.7152, 0.0722 );
  float sun = dot( reflectedLight.directDiffuse, bright );
  float sky = dot( reflectedLight.indirectDiffuse, bright );
  // Broad trees stand on a bare trunk. Slim ones, such as firs, have leaves down to the ground and are widest there.
  float broad = smoothstep( 0.31, 0.34, vShade.z );
  float crownFrom = 0.16 * broad;
  float up = clamp( ( vShade.y - crownFrom ) / ( 1.0 - crownFrom ), 0.0, 1.0 );
  float wide = max( mix( 1.0 - up * up, 2.0 * sqrt( up * ( 1.0 - up ) ), broad ), 0.01 );
  // Widens a shadow finer than a pixel, which would be a row of dashes.
  float pixel = fwidth( vShade.x );
  float edge = max( 0.7 * wide, 0.5 * pixel );
  float crown = ( 1.0 - smoothstep( edge - 0.3 * wide, edge + 0.3 * wide, abs( vShade.x ) ) ) * smoothstep( 0.5, 0.9, 1.4 * wide / max( pixel, 0.001 ) );
  float trunk = ( 1.0 - smoothstep( 0.03, 0.06, abs( vShade.x ) * vShade.z ) ) * step( vShade.y, crownFrom + 0.1 );
  float dark = max( crown, trunk ) * min( vShade.w, 1.0 ) * min( 2.0 * sun / max( sun + sky, 0.0001 ), 1.0 );
  #if defined( USE_SHADOWMAP ) && NUM_DIR_LIGHT_SHADOWS > 0
    dark *= directionalLightShadows[ 0 ].shadowIntensity;
  #endif
  // Bright snow around a shadow lights it, too.
  vec3 shaded = ${isSnow ? "0.8" : `( 1.0 - ${groundHidden} )`} * reflectedLight.indirectDiffuse;
  ${isSnow ? "shaded += 3.0 * ( 1.0 - dark ) * ( reflectedLight.directDiffuse + reflectedLight.indirectDiffuse );" : "diffuseColor.a = 0.85 * dark;"}
  reflectedLight = ReflectedLight( vec3( 0.0 ), vec3( 0.0 ), shaded, vec3( 0.0 ) );
}`;

interface FarShades {
  /**
   * `x`: metres from the camera at which trees stop casting shadows into maps. `y` and `z`: metres between which trees
   * get fewer.
   */
  reach: Vector3;
  isSnow: boolean;
}

const layShades = materialPatch<FarShades>("shadows of far trees", {
  key: ({ isSnow }) => `-far-shades-${isSnow}`,
  edit({ vertex, fragment, uniforms }, { reach, isSnow }) {
    uniforms.uReach = { value: reach };
    vertex.declare("uniform vec3 uReach;\nvarying vec4 vShade;");
    vertex.after("#include <begin_vertex>", layStep);
    // Moves the shadow a little nearer to the camera without changing its place in the picture: far ground is coarser
    // than the land's own heights, and its humps would otherwise hide the shadow.
    vertex.after("#include <project_vertex>", "mvPosition.xyz *= 0.985;\ngl_Position = projectionMatrix * mvPosition;");
    fragment.declare("varying vec4 vShade;");
    fragment.after("#include <color_fragment>", "diffuseColor = vec4( diffuse, 1.0 );");
    fragment.after("#include <aomap_fragment>", shadeStep(isSnow));
  },
  samples: (apply) =>
    [false, true].map((isSnow) =>
      stageFadeMaterial(apply(new MeshStandardMaterial(), { reach: new Vector3(), isSnow }), {
        fade: new Vector4(),
        mode: new Vector4(),
      }),
    ),
});

/**
 * Makes the shadows of trees that stand by themselves beyond the sun's shadow maps: a flat mark on the ground for each.
 * `color` is that of the ground.
 */
export function farShadesLayer(color: Color, isSnow: boolean): VegetationLayer {
  const sheet = new BufferGeometry()
    .setAttribute("position", new Float32BufferAttribute([-1, 0, 0, -1, 0, 1, 1, 0, 0, 1, 0, 1], 3))
    .setAttribute("normal", new Float32BufferAttribute([0, 1, 0, 0, 1, 0, 0, 1, 0, 0, 1, 0], 3));
  sheet.setIndex([0, 1, 2, 2, 1, 3]);
  const reach = new Vector3();
  const material = layShades(new MeshStandardMaterial({ color, roughness: 1, transparent: true, depthWrite: false }), {
    reach,
    isSnow,
  });
  // What is darker than snow in the shade keeps its colour: otherwise, shadows on roads would be bright blue patches.
  if (isSnow) Object.assign(material, { blending: CustomBlending, blendEquation: MinEquation });
  const palette = girths.flatMap((girth) => shares.map((share) => new Color(girth, girth * share, 0)));
  const layer = new VegetationLayer({
    near: sheet,
    material,
    palette,
    nearR: reachM,
    farR: reachM,
    nearCapacity: 4000,
    farCapacity: 0,
  });
  // The layer draws copies of this material, one for each stage.
  material.dispose();
  const { near } = layer;
  near.castShadow = near.receiveShadow = false;
  near.layers.set(unmirroredLayer);
  (near.userData as SightData).sight = null;
  layer.radii = (profile) => {
    // Without far shadow maps, only full models cast shadows.
    reach.set(profile.shadowR || fullModelRadius(profile), midStageRadius(profile, 1), profile.treeFar);
    return isLowVegetation(profile) ? [0, 0] : [reachM, reachM];
  };
  return layer;
}

/** Shadows of one tile's trees, and how much each rises along z and along x. */
export interface TileShades {
  items: number[];
  slopes: number[];
}

/** `heightAt` is the land alone: a little lower than `groundAt` along roads, but faster to read. */
export interface ShadeGround {
  groundAt: HeightAt;
  heightAt: HeightAt;
  isWood: (x: number, z: number) => boolean;
  sunDir: Vector3Like;
}

/** Appends the shadows of a tile's trees that don't stand in a wood. */
export function addFarShades(
  { items: shades, slopes }: TileShades,
  items: Float32Array,
  { heightM, girth }: Crown,
  { groundAt, heightAt, isWood, sunDir }: ShadeGround,
): void {
  const wider = girths.findIndex((one) => one >= girth);
  const firstPick = (wider < 0 ? girths.length - 1 : wider) * shares.length;
  const level = Math.max(0.01, Math.hypot(sunDir.x, sunDir.z));
  const [toX, toZ] = [-sunDir.x / level, -sunDir.z / level];
  for (let at = 0; at < items.length; at += itemSize) {
    const [x, z, tallM] = [items[at], items[at + 2], heightM * items[at + 4]];
    if (isWood(x, z)) continue;
    const footM = heightAt(x, z);
    const [along, reached] = riseAlong((m) => heightAt(x + m * toX, z + m * toZ) - footM, tallM, sunDir.y / level);
    const pick = shares.findLastIndex((share) => share <= reached);
    if (pick < 0) continue;
    // Middle of the crown's shadow.
    const [awayM, sideM] = [(0.6 * shares[pick] * tallM) / (sunDir.y / level + along), girth * tallM];
    const [midX, midZ] = [x + awayM * toX, z + awayM * toZ];
    const across =
      (heightAt(midX - sideM * toZ, midZ + sideM * toX) - heightAt(midX + sideM * toZ, midZ - sideM * toX)) /
      (2 * sideM);
    if (Math.abs(across) > steepest) continue;
    shades.push(x, groundAt(x, z) + aboveM, z, 0, tallM, (firstPick + pick + 0.5) / (girths.length * shares.length));
    slopes.push(along * toZ + across * toX, along * toX - across * toZ);
  }
}

/** Finds the slope of a shadow, in metres of rise per metre, and the share of it that lies on the ground. */
function riseAlong(riseAt: (awayM: number) => number, tallM: number, lightRise: number): [rise: number, share: number] {
  const stepM = tallM * Math.min(heightShare, 1 / lightRise / levelSteps);
  let [least, most, share] = [-Infinity, steepest, 0];
  for (let awayM = stepM; share < 1; awayM += stepM) {
    const riseM = riseAt(awayM);
    least = Math.max(least, (riseM - humpM) / awayM);
    const highest = Math.min(most, (riseM + hollowM) / awayM);
    if (highest < least || lightRise + highest <= 0) break;
    most = highest;
    share = (awayM * Math.max(flattest, lightRise + most)) / tallM;
  }
  return [most, share];
}
