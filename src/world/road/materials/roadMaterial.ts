import { Color, DataTexture, type IUniform, MeshStandardMaterial, Texture, Vector2 } from "three";
import { declareRoadSmear } from "../../shaders/motionSmear";
import { mirroredRidersChunk, nearRiders } from "../../shaders/nearRiders";
import { materialPatch } from "../../shaders/shaderPatch";
import { mirrorSky } from "../../shaders/skyMirror";
import { applyTunnelLight } from "../../shaders/tunnelLight";
import { roadImageLengthM } from "../bakes/roadImage";
import type { RoadStyle } from "../roadStyles";
import { asphaltColour, asphaltRoughness } from "./asphaltShader";

/** The fine structure of asphalt: a photo or noise, with its mean brightness. */
export interface RoadDetail {
  map: Texture;
  normal: Texture;
  mean: number;
}

/** Shader inputs that all asphalt of a world shares. */
export interface RoadUniforms {
  /** Wheel tracks, patches, cracks and tar on 72 m of road, from `asphaltWear`. */
  tMacro: IUniform<Texture>;
  uTint: IUniform<Color>;
  uDust: IUniform<Color>;
  uDustAmt: IUniform<number>;
  uGrain: IUniform<number>;
  uWear: IUniform<number>;
  uWet: IUniform<number>;
  uPatch: IUniform<number>;
  uCrack: IUniform<number>;
  uDetailMean: IUniform<number>;
  uBesideM: IUniform<number>;
  /** How hard it rains, 0 to 1. */
  uRain: IUniform<number>;
  /** A different number for each route, so that no two have the same cracks. */
  uRoute: IUniform<number>;
}

export function roadUniforms(macro: Texture, detailMean: number): RoadUniforms {
  return {
    tMacro: { value: macro },
    uTint: { value: new Color(0x55575c) },
    uDust: { value: new Color(0x8a7f6a) },
    uDustAmt: { value: 0.25 },
    uGrain: { value: 0.85 },
    uWear: { value: 0.6 },
    uWet: { value: 0 },
    uPatch: { value: 0.6 },
    uCrack: { value: 0.6 },
    uDetailMean: { value: detailMean },
    uBesideM: { value: 7 },
    uRain: { value: 0 },
    uRoute: { value: 0 },
  };
}

export function applyRoadStyle(uniforms: RoadUniforms, style: RoadStyle): void {
  uniforms.uTint.value.set(style.tint);
  uniforms.uDust.value.set(style.dust);
  uniforms.uDustAmt.value = style.dustAmt;
  uniforms.uGrain.value = style.grain;
  uniforms.uWear.value = style.wear;
  uniforms.uWet.value = style.wet;
  uniforms.uPatch.value = style.patches;
  uniforms.uCrack.value = style.cracks;
  uniforms.uBesideM.value = style.besideM;
}

interface AsphaltOptions {
  uniforms: RoadUniforms;
  smear: IUniform<number>;
  /** Repeats of the detail's image in a metre of road, and those of its normal map. */
  mapPerM: number;
  normalPerM: number;
}

const addAsphalt = materialPatch<AsphaltOptions>("asphalt", {
  key: ({ mapPerM, normalPerM }) => `tw-asphalt-${mapPerM.toFixed(6)}-${normalPerM.toFixed(6)}`,
  edit(shader, { uniforms, smear, mapPerM, normalPerM }) {
    const { vertex, fragment } = shader;
    Object.assign(shader.uniforms, uniforms, { uRiderAt: nearRiders.uRiderAt, uRiderColour: nearRiders.uRiderColour });
    declareRoadSmear(shader, smear);
    vertex.declare("varying vec2 vRoadUv;");
    vertex.after("#include <uv_vertex>", "vRoadUv = uv;");
    fragment.declare(asphaltColour.declarations + mirroredRidersChunk);
    fragment.replace("#include <map_fragment>", asphaltColour.step(mapPerM.toFixed(6)));
    fragment.replace("#include <roughnessmap_fragment>", asphaltRoughness);
    fragment.replace(
      "texture2D( normalMap, vNormalMapUv )",
      `smearTex( normalMap, vNormalMapUv, ${normalPerM.toFixed(6)} )`,
    );
    fragment.after(
      "#include <lights_fragment_maps>",
      /* glsl */ `${mirrorSky("0.7 * roadRain")}
if ( roadRain > 0.0 ) {
  vec2 ripples = 4.0 * ( normal - nonPerturbedNormal ).xy;
  radiance = mix( radiance, mirrorRiders( mirrorLand( radiance, vViewPosition, nonPerturbedNormal, tbn[ 0 ], ripples ), vViewPosition, ripples ), roadRain );
}`,
    );
    // The stones of dry asphalt shade each other from a low sky and a low sun. Without that, the road would show no
    // shadows, and look like sand against the light.
    fragment.after(
      "#include <aomap_fragment>",
      /* glsl */ `float damp = max( roadRain, roadWet );
reflectedLight.indirectSpecular *= mix( 0.5, 1.0, damp );
reflectedLight.directSpecular *= mix( 0.4, 1.0, damp );`,
    );
    // Standing water is smooth, whatever lies below it, and rain fills the gaps between the stones.
    fragment.after(
      "#include <normal_fragment_maps>",
      "normal = normalize( mix( normal, nonPerturbedNormal, max( 0.9 * roadPuddle, roadRain * mix( 0.45, 0.85, roadFilm ) ) ) );",
    );
  },
  samples: () => {
    const texture = new DataTexture(new Uint8Array(4));
    return [roadMaterial({ map: texture, normal: texture, mean: 0.2 }, roadUniforms(texture, 0.2), -2, { value: 0 })];
  },
});

/**
 * Makes asphalt for strips whose u runs from the left edge to the right one, and whose v grows by 1 every 72 m.
 * `offset` is the polygon offset: the more negative, the surer the road covers what lies below it. `smear` is the blur
 * along the road, in metres.
 */
export function roadMaterial(
  { map, normal }: RoadDetail,
  uniforms: RoadUniforms,
  offset: number,
  smear: IUniform<number>,
): MeshStandardMaterial {
  const material = new MeshStandardMaterial({
    map,
    normalMap: normal,
    normalScale: new Vector2(0.9, 0.9),
    roughness: 0.9,
    polygonOffset: true,
    polygonOffsetFactor: offset,
    polygonOffsetUnits: offset,
  });
  addAsphalt(material, {
    uniforms,
    smear,
    mapPerM: map.repeat.y / roadImageLengthM,
    normalPerM: normal.repeat.y / roadImageLengthM,
  });
  return applyTunnelLight(material);
}
