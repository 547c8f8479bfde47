import { Vector3 } from "three";
import { oncePer } from "../../../core/oncePer";
import type { PatchedShader } from "../../shaders/shaderPatch";
import type { PersonMesh } from "./bake/personMesh";
import { bodyLight, clothFolds } from "./clothFolds";
import { cuts, hatShape } from "./clothesCut";
import { wool } from "./memberLook";
import { tintSlots } from "./styles";

const { top, coat, bottom, skin, hair } = tintSlots;
const undyed = wool.undyed.join(", ");

/**
 * Cuts clothes in vertex shaders that have `aVid` and `aMean`. Numbers are metres past elbow, knee or the rim of a hat,
 * and below the shoulders.
 */
const vertexChunk = /* glsl */ `
uniform vec3 uOwn[ 6 ];
varying vec3 vUnder;
varying vec3 vAccent;
varying vec2 vCut;
vec3 onCloth( vec3 colour ) { return min( colour / max( aMean, vec3( 0.003 ) ), vec3( 20.0 ) ); }
float bareM = 0.0;
void cutClothes( int cut, vec3 tint, vec3 skin, vec3 coat ) {
  int slot = int( aVid.y ) % 8;
  float edge = 9.0;
  vec3 under = skin.r < 0.0 ? uOwn[ ${skin} ] : skin;
  if ( slot == ${top} && ( cut & ${cuts.shortSleeves} ) != 0 ) edge = -0.09;
  if ( slot == ${coat} && ( cut & ${cuts.vest} ) != 0 ) { edge = -0.19; under = uOwn[ ${top} ]; }
  if ( slot == ${bottom} && ( cut & ${cuts.shorts} ) != 0 ) {
    edge = -0.05;
    under *= vec3( 0.74, 0.82, 0.88 );
  }
  bool isHat = slot == ${hair} && ( cut & ${cuts.hat} ) != 0;
  if ( isHat ) {
    edge = 0.0;
    under = mix( max( coat, vec3( 0.0 ) ).gbr, vec3( ${undyed} ), ${wool.undyedShare} );
  }
  float light = bodyLight( position, normal );
  vColor.rgb *= light;
  vUnder = onCloth( under ) * light;
  vFold = vec4( position, slot == ${top} || slot == ${coat} || slot == ${bottom} ? 1.0 : 0.0 );
  vAccent = vec3( 0.0 );
  vCut = vec2( aVid.z - edge, 0.5 );
  // A woollen hat is thicker than the hair below it.
  if ( isHat && vCut.x > 0.0 ) bareM = -${hatShape.thickM};
  // Bare limbs are thinner than what is worn over them, most of all at the ankles of wide trousers.
  else if ( vCut.x > 0.0 ) bareM = ( cut & ${cuts.wideLegs} ) != 0 && slot == ${bottom} ? 0.009 + 0.027 * smoothstep( 0.05, 0.38, aVid.z ) : 0.005;
  if ( slot != ${top} && slot != ${coat} ) return;
  if ( ( cut & ${cuts.stripes} ) != 0 ) vCut.y = aVid.w / 0.07;
  else if ( ( cut & ${cuts.yoke} ) != 0 ) vCut.y = aVid.w + 1.13;
  vec3 own = tint.r < 0.0 ? uOwn[ slot ] : tint;
  vAccent = onCloth( dot( own, vec3( 0.21, 0.72, 0.07 ) ) > 0.45 ? 0.1 * own + vec3( 0.02, 0.03, 0.07 ) : mix( own, vec3( 0.66, 0.63, 0.57 ), 0.85 ) ) * light;
}`;

const fragmentChunk = /* glsl */ `
varying vec3 vUnder;
varying vec3 vAccent;
varying vec2 vCut;
vec3 worn( vec3 cloth ) {
  float soft = fwidth( vCut.y ) + 0.001;
  float band = smoothstep( 0.25 - soft, 0.25 + soft, abs( fract( vCut.y ) - 0.5 ) );
  float hem = fwidth( vCut.x ) + 0.0005;
  cloth = mix( cloth, vAccent, mix( band, 0.5, smoothstep( 0.3, 0.6, soft ) ) );
  return mix( folded( cloth ), vUnder, smoothstep( - hem, hem, vCut.x ) );
}`;

/** Gives clothes their cut and pattern. `cut`, `tint`, `skin` and `coat` are GLSL expressions. */
export function addCuts(
  { vertex, fragment, uniforms }: PatchedShader,
  own: readonly Vector3[],
  { cut, tint, skin: skinTint, coat: coatTint }: Record<"cut" | "tint" | "skin" | "coat", string>,
): void {
  uniforms.uOwn = { value: own };
  vertex.declare(bodyLight);
  vertex.declare(vertexChunk);
  vertex.after("#include <color_vertex>", `cutClothes( ${cut}, ${tint}, ${skinTint}, ${coatTint} );`);
  fragment.declare(clothFolds);
  fragment.declare(fragmentChunk);
  fragment.replace("#include <color_fragment>", "diffuseColor.rgb *= worn( vColor.rgb );");
}

/** Mean colours of a figure's parts, in linear light and by their tint slot. All who wear that figure share them. */
export const ownColours = oncePer(({ count, slots, colours, means }: PersonMesh): readonly Vector3[] => {
  const result = Object.values(tintSlots).map(() => new Vector3(0.5, 0.5, 0.5));
  const mean = new Vector3();
  for (let i = 0; i < count; i++) result[slots[i] % 8].fromArray(colours, 3 * i).multiply(mean.fromArray(means, 3 * i));
  return result;
});
