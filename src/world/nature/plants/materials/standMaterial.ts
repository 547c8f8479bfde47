import {
  BufferGeometry,
  Color,
  DataArrayTexture,
  DoubleSide,
  InstancedMesh,
  type IUniform,
  type MeshStandardMaterial,
  Vector2,
  Vector3,
  Vector4,
} from "three";
import { materialPatch } from "../../../shaders/shaderPatch";
import { standingCrops } from "../../../terrain/standingCrops";
import type { GrassField } from "./grassField";
import { cutSoftly, declareSoftCut, softenEdges } from "./softEdges";
import { longest, stalkTexture } from "./stalks";
import { lightAsField, type PlantUniforms, windSwayMaterial } from "./windSway";

interface Stand extends GrassField {
  tStalks: IUniform<DataArrayTexture>;
}

const crops = Object.values(standingCrops).toSorted((a, b) => a.picture - b.picture);
/** For each picture, the colour of its stalks and its height in metres. */
const uStands = {
  value: crops.map(({ stalks, tallM }) => {
    const { r, g, b } = new Color(stalks);
    return new Vector4(r, g, b, longest * tallM);
  }),
};

/**
 * Share of the height below which nothing is drawn within a field: one sees only ears there, as what stands before them
 * hides the rest.
 */
const fromHigh = 0.4;

/**
 * `instanceColor.x` is no tint, but the number of the picture that an instance shows, and a half more within a field.
 */
const vertexStep = /* glsl */ `
{
  vec4 stand = uStands[ int( instanceColor.x ) ];
  float high = max( position.y, ${fromHigh} * step( 0.25, fract( instanceColor.x ) ) );
  float left = 1.0 - smoothstep( 0.55 * uGrass.x, uGrass.x, distance( instanceMatrix[ 3 ].xz, uMiddle ) );
  // Random shift, so that no piece shows the same stalks as its neighbours. It stays below 1: far from the map's
  // origin, a large number would leave too few digits for the place of a stalk.
  float shift = fract( dot( instanceMatrix[ 3 ].xz, vec2( 0.7548777, 0.5698403 ) ) );
  // 1 for pieces along a field's edge. They vary more in height, and some lean out, or the edge would look like a wall.
  float atEdge = step( fract( instanceColor.x ), 0.25 );
  // Height and lean of a piece. They change in long waves over the field, or one would see single pieces.
  vec3 own = 0.5 + 0.5 * sin( instanceMatrix[ 3 ].xxx * vec3( 0.83, 1.21, 0.57 ) + instanceMatrix[ 3 ].zzz * vec3( 0.61, - 0.47, 1.13 ) );
  transformed.y = stand.a * high * mix( 0.88 + 0.18 * own.x, 0.7 + 0.32 * own.x, atEdge );
  transformed.xz += 0.4 * atEdge * high * ( own.yz - 0.5 );
  vStalk = vec4( uv.x + shift, high, floor( instanceColor.x ), left );
  vStalks = stand.rgb;
  // Wind runs over a field in waves.
  float breeze = sin( 0.21 * instanceMatrix[ 3 ].x + 0.13 * instanceMatrix[ 3 ].z - 1.1 * uTime );
  vColor.rgb = aFoot.rgb * aFoot.rgb * ( 1.0 + 0.07 * breeze );
  vOpenSky = aFoot.a * aFoot.a;
}`;

const fragmentStep = /* glsl */ `
{
  vec4 stalk = texture( tStalks, vec3( vStalk.xy, floor( vStalk.z + 0.5 ) ), - 0.6 );
  // Hides a picture that is seen from its edge, which would be a streak.
  vec3 face = normalize( cross( dFdx( vViewPosition ), dFdy( vViewPosition ) ) );
  float there = stalk.a * vStalk.w * smoothstep( 0.06, 0.25, abs( dot( face, normalize( vViewPosition ) ) ) );
  ${cutSoftly("there - 0.42", "0.6")}
  // Little light gets down between stalks.
  diffuseColor.rgb = mix( vStalks, diffuseColor.rgb, stalk.g ) * ( 0.3 + 1.5 * stalk.r ) * mix( vec3( 0.38, 0.41, 0.5 ), vec3( 1.05 ), smoothstep( 0.0, 0.85, vStalk.y ) );
}`;

const addStand = materialPatch<Stand>("standing crops", {
  key: "-stand",
  edit(shader, { tStalks, uGrass, uMiddle }) {
    const { vertex, fragment, uniforms } = shader;
    Object.assign(uniforms, { tStalks, uGrass, uMiddle, uStands });
    vertex.declare(
      `attribute vec4 aFoot;\nuniform vec4 uGrass;\nuniform vec2 uMiddle;\nuniform vec4 uStands[ ${crops.length} ];\nvarying vec4 vStalk;\nvarying vec3 vStalks;\nvarying float vOpenSky;`,
    );
    vertex.before("#include <project_vertex>", vertexStep);
    fragment.declare(
      "uniform sampler2DArray tStalks;\nvarying vec4 vStalk;\nvarying vec3 vStalks;\nvarying float vOpenSky;",
    );
    declareSoftCut(shader);
    fragment.after("#include <color_fragment>", fragmentStep);
    lightAsField(shader);
    fragment.after(
      "#include <aomap_fragment>",
      "reflectedLight.indirectDiffuse *= vOpenSky;\nreflectedLight.indirectSpecular *= vOpenSky;",
    );
  },
  samples() {
    const field = {
      uGrass: { value: new Vector4() },
      uMiddle: { value: new Vector2() },
      uSoil: { value: new Vector3() },
    };
    const stand = new InstancedMesh(
      new BufferGeometry(),
      standMaterial({ uTime: { value: 0 } }, field, new DataArrayTexture()),
      1,
    );
    stand.setColorAt(0, new Color());
    return [stand];
  },
});

/** Makes the material of crops that stand in the fields around the rider. They end in the distance as grass does. */
export function standMaterial(
  uniforms: PlantUniforms,
  field: GrassField,
  stalks = stalkTexture(),
): MeshStandardMaterial {
  const material = windSwayMaterial(uniforms, 0.07, 1.6, { roughness: 0.9, side: DoubleSide });
  material.defines = { ...material.defines, GRASS_FIELD: "" };
  softenEdges(material);
  material.addEventListener("dispose", () => {
    stalks.dispose();
  });
  return addStand(material, { ...field, tStalks: { value: stalks } });
}
