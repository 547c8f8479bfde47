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

/** Further away, a shadow is finer than a pixel. */
const reachM = 480;
const aboveM = 0.05;
/** How wide crowns are for their height, from cypresses to oaks. */
const girths = [0.07, 0.1, 0.14, 0.2, 0.28, 0.38, 0.5];
/** How much of a shadow is drawn: it ends where the ground is no longer even. */
const shares = [0.25, 0.5, 0.75, 1];
/** The land under a shadow is asked at so many places where it is level, but at least each share of the tree's height. */
const [levelSteps, heightShare] = [6, 0.6];
/** Of its length, a tree is at least so high: no shadow is longer. */
const flattest = 0.16;
/** A shadow may lie so high above a hollow, and so deep in a hump: from a road, nobody sees that. Deeper, it would be seen apart from its tree. */
const [hollowM, humpM] = [0.6, 1.5];
/** On cliffs, no sheet would lie well. */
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
  // Tints of plants vary a little, but not in this.
  float share = instanceColor.g / instanceColor.r;
  vShade.y *= share;
  // Who casts into maps is only asked anew after some metres.
  vShade.w = smoothstep( uReach.x - 16.0, uReach.x - 8.0, away ) * step( thinningHash( foot ), keep );
  vec3 rays = normalize( vec3( directionalShadowMatrix[ 0 ][ 0 ].z, directionalShadowMatrix[ 0 ][ 1 ].z, directionalShadowMatrix[ 0 ][ 2 ].z ) );
  vec2 rise = vec2( instanceMatrix[ 0 ].y, instanceMatrix[ 2 ].y ) / instanceMatrix[ 1 ].y;
  vec2 along = rays.xz / max( dot( rise, rays.xz ) - rays.y, ${flattest} );
  vec2 across = vShade.z * vec2( rays.z, -rays.x ) / max( length( rays.xz ), 0.001 );
  transformed.xz = ( transformed.x * across + vShade.y * along ) * step( 0.001, vShade.w );
  // What ends early runs out softly.
  if ( share < 0.99 ) vShade.w *= 3.0 - 3.0 * position.z;
}
#else
transformed = vec3( 0.0 );
#endif`;

/** Shows ground that only the sky lights. Where shadows meet, or already lie, it changes nothing: a layer of black would be seen twice. */
const shadeStep = (isSnow: boolean) => /* glsl */ `
{
  const vec3 bright = vec3( 0.2126, 0.7152, 0.0722 );
  float sun = dot( reflectedLight.directDiffuse, bright );
  float sky = dot( reflectedLight.indirectDiffuse, bright );
  // Broad trees stand on a trunk, slim ones such as firs on their leaves, and are widest there.
  float broad = smoothstep( 0.31, 0.34, vShade.z );
  float crownFrom = 0.16 * broad;
  float up = clamp( ( vShade.y - crownFrom ) / ( 1.0 - crownFrom ), 0.0, 1.0 );
  float wide = max( mix( 1.0 - up * up, 2.0 * sqrt( up * ( 1.0 - up ) ), broad ), 0.01 );
  // Finer than a pixel, it would be a row of dashes.
  float pixel = fwidth( vShade.x );
  float edge = max( 0.7 * wide, 0.5 * pixel );
  float crown = ( 1.0 - smoothstep( edge - 0.3 * wide, edge + 0.3 * wide, abs( vShade.x ) ) ) * smoothstep( 0.5, 0.9, 1.4 * wide / max( pixel, 0.001 ) );
  float trunk = ( 1.0 - smoothstep( 0.03, 0.06, abs( vShade.x ) * vShade.z ) ) * step( vShade.y, crownFrom + 0.1 );
  float dark = max( crown, trunk ) * min( vShade.w, 1.0 ) * min( 2.0 * sun / max( sun + sky, 0.0001 ), 1.0 );
  #if defined( USE_SHADOWMAP ) && NUM_DIR_LIGHT_SHADOWS > 0
    dark *= directionalLightShadows[ 0 ].shadowIntensity;
  #endif
  // Bright snow around it lights the shade, too.
  vec3 shaded = ${isSnow ? "0.8" : `( 1.0 - ${groundHidden} )`} * reflectedLight.indirectDiffuse;
  ${isSnow ? "shaded += 3.0 * ( 1.0 - dark ) * ( reflectedLight.directDiffuse + reflectedLight.indirectDiffuse );" : "diffuseColor.a = 0.85 * dark;"}
  reflectedLight = ReflectedLight( vec3( 0.0 ), vec3( 0.0 ), shaded, vec3( 0.0 ) );
}`;

interface FarShades {
  /** Metres: where trees no longer cast shadows into maps, and from where to where they get fewer. */
  reach: Vector3;
  isSnow: boolean;
}

const layShades = materialPatch<FarShades>("shadows of far trees", {
  key: ({ isSnow }) => `-far-shades-${isSnow}`,
  edit({ vertex, fragment, uniforms }, { reach, isSnow }) {
    uniforms.uReach = { value: reach };
    vertex.declare("uniform vec3 uReach;\nvarying vec4 vShade;");
    vertex.after("#include <begin_vertex>", layStep);
    // Far ground is coarser than the land's own heights: a little nearer to the eye, at the same place of the picture, no hump hides the shadow.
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

/** Beyond the sun's shadow maps, a mark on the ground is the shadow of each tree that stands by itself. `color` is the ground's. */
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
  // What is darker than snow in the shade stays as it is: on roads, the shadow would be a bright blue patch.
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
  // Each stage has a copy.
  material.dispose();
  const { near } = layer;
  near.castShadow = near.receiveShadow = false;
  near.layers.set(unmirroredLayer);
  (near.userData as SightData).sight = null;
  layer.radii = (profile) => {
    // Without far shadow maps, only full models cast any.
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

/** `heightAt` is the land alone: along roads it is lower than `groundAt`, but quickly asked. */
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
    // Where the crown's shadow lies.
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

/** How much a shadow rises on each metre, and the share of it up to where it would leave the ground. */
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
