import {
  BackSide,
  Color,
  DataTexture,
  DoubleSide,
  InstancedMesh,
  type IUniform,
  type Material,
  MeshDepthMaterial,
  MeshStandardMaterial,
  PlaneGeometry,
  RGBAIntegerFormat,
  SRGBColorSpace,
  type Texture,
  UnsignedShortType,
  Vector3,
} from "three";
import { materialPatch, type PatchedShader } from "../../shaders/shaderPatch";
import { shadowSwellM } from "../../shaders/thinThings";
import type { BakedStyle } from "./bake/bakeStyle";
import { unpackNormal } from "./bake/packedNormal";
import { addCuts, ownColours } from "./cutShader";
import { peopleOnCard } from "./onCard";
import { peopleBudget } from "./peopleBudget";
import type { Person } from "./person";
import { tintSlots } from "./styles";

/** What shaders read of a baked figure's frames. */
export type BakedFrames = Pick<BakedStyle, "vat" | "texW" | "verts">;

const everywhereM = 1e9;

const placeChunk = "attribute vec4 aVid;";
const frameChunk = /* glsl */ `
attribute vec3 aAnim;
uniform highp usampler2D uVat;
uniform ivec2 uVatSize;
uniform vec3 uEye;
uniform float uSimpleM;
struct Frames { uvec4 a; uvec4 b; float share; };
uvec4 bakedAt( int frame ) {
  int at = ( int( aAnim.x ) + frame ) * uVatSize.x + int( aVid.x );
  return texelFetch( uVat, ivec2( at % uVatSize.y, at / uVatSize.y ), 0 );
}
vec3 placeOf( uvec4 texel ) {
  return vec3( unpackHalf2x16( texel.x | texel.y << 16 ), unpackHalf2x16( texel.z ).x );
}
Frames bakedFrames() {
  float at = fract( aAnim.z ) * aAnim.y;
  int first = int( at );
  return Frames( bakedAt( first ), bakedAt( ( first + 1 ) % int( aAnim.y ) ), at - float( first ) );
}
vec3 bakedPlace() {
  Frames frames = bakedFrames();
  // A mesh may hold a person twice, in full and in simple form. The form that isn't wanted at this distance shrinks to
  // a point.
  vec3 foot = ( modelMatrix * instanceMatrix[ 3 ] ).xyz;
  return aVid.y > 7.5 == distance( foot, uEye ) > uSimpleM ? mix( placeOf( frames.a ), placeOf( frames.b ), frames.share ) : vec3( 0.0 );
}`;

function addFrames({ vertex, uniforms }: PatchedShader, { frames: { vat, texW, verts }, simpleM }: Baked): void {
  Object.assign(uniforms, {
    uVat: { value: vat },
    uVatSize: { value: [verts, texW] },
    uSimpleM: { value: simpleM },
    uEye: peopleBudget.eye,
  } satisfies Record<string, IUniform>);
  vertex.declare(placeChunk);
  vertex.declare(frameChunk);
  vertex.replace("#include <begin_vertex>", "vec3 transformed = bakedPlace();");
}

const normalChunk = /* glsl */ `${unpackNormal}
vec3 bakedNormal() {
  Frames frames = bakedFrames();
  return normalize( mix( unpackNormal( frames.a.w ), unpackNormal( frames.b.w ), frames.share ) );
}`;

const tintChunk = /* glsl */ `
attribute vec3 aMean;
vec3 tinted( vec3 own, vec3 tint ) {
  return tint.r < 0.0 ? own : min( tint / max( aMean, vec3( 0.003 ) ), vec3( 6.0 ) );
}`;

/**
 * Darkens the inside of clothes: sleeves and hems are open, and one looks into them. Plain machines leave it out and
 * see through. Decided in the shader, so that all share one program.
 */
const innerSide = /* glsl */ `
if ( ! gl_FrontFacing ) {
  if ( ! uTwoSided ) discard;
  diffuseColor.rgb *= 0.55;
}`;

interface Baked {
  frames: BakedFrames;
  own: readonly Vector3[];
  simpleM: number;
  isTwoSided: boolean;
}

const addBakedPerson = materialPatch<Baked>("people in a crowd", {
  key: "-vat",
  edit(shader, baked) {
    const { vertex } = shader;
    addFrames(shader, baked);
    vertex.declare(normalChunk);
    vertex.declare(tintChunk);
    vertex.declare(/* glsl */ `
attribute vec4 aTop;
attribute vec4 aCoat;
attribute vec4 aSkin;
attribute vec4 aHair;
vec3 instanceTint() {
  int slot = int( aVid.y ) % 8;
  if ( slot == ${tintSlots.top} ) return aTop.rgb;
  if ( slot == ${tintSlots.coat} ) return aCoat.rgb;
  if ( slot == ${tintSlots.bottom} ) return vec3( aTop.a, aCoat.a, aSkin.a );
  if ( slot == ${tintSlots.skin} ) return aSkin.rgb;
  return slot == ${tintSlots.hair} ? aHair.rgb : vec3( -1.0 );
}`);
    vertex.replace("#include <beginnormal_vertex>", "vec3 objectNormal = bakedNormal();");
    vertex.after("#include <color_vertex>", "vColor.rgb = tinted( vColor.rgb, instanceTint() );");
    addCuts(shader, baked.own, { cut: "int( aHair.w )", tint: "instanceTint()", skin: "aSkin.rgb", coat: "aCoat.rgb" });
    addInnerSide(shader, baked.isTwoSided);
    // The form that isn't wanted stays a point.
    vertex.after("#include <begin_vertex>", "if ( transformed != vec3( 0.0 ) ) transformed -= objectNormal * bareM;");
  },
  samples: (apply) => [instancesOf(apply(plainMaterial(undefined), nobody))],
});

const addBakedShadow = materialPatch<Baked>("shadows of a crowd", {
  key: "-vat",
  edit(shader, baked) {
    const { vertex } = shader;
    addFrames(shader, baked);
    vertex.declare(normalChunk);
    // Thickens people in the wide shadow map. Its blur is wider than their legs, and people further ahead would
    // otherwise throw only a faint spot, away from their feet. Near maps need no normals.
    vertex.after(
      "#include <begin_vertex>",
      `float swellM = ${shadowSwellM};\nif ( swellM > 0.0 && transformed != vec3( 0.0 ) ) transformed += swellM * bakedNormal();`,
    );
  },
  samples: (apply) => [instancesOf(apply(new MeshDepthMaterial(), nobody))],
});

const addNearPerson = materialPatch<{ own: readonly Vector3[]; tints: IUniform<Vector3[]>; cut: IUniform<number> }>(
  "a person near by",
  {
    key: "-person",
    edit(shader, { own, tints, cut }) {
      const { vertex, uniforms } = shader;
      Object.assign(uniforms, { uTints: tints, uCut: cut });
      vertex.declare(placeChunk);
      vertex.declare(tintChunk);
      vertex.declare("uniform vec3 uTints[ 6 ];\nuniform int uCut;");
      vertex.after("#include <color_vertex>", "vColor.rgb = tinted( vColor.rgb, uTints[ int( aVid.y ) % 8 ] );");
      addCuts(shader, own, {
        cut: "uCut",
        tint: "uTints[ int( aVid.y ) % 8 ]",
        skin: `uTints[ ${tintSlots.skin} ]`,
        coat: `uTints[ ${tintSlots.coat} ]`,
      });
      vertex.after("#include <begin_vertex>", "transformed -= normal * bareM;");
      addInnerSide(shader, true);
    },
    samples: (apply) => [
      apply(plainMaterial(undefined), { own: noTints(), tints: { value: noTints() }, cut: { value: 0 } }),
    ],
  },
);

function addInnerSide({ fragment, uniforms }: PatchedShader, isTwoSided: boolean): void {
  uniforms.uTwoSided = { value: isTwoSided };
  fragment.declare("uniform bool uTwoSided;");
  fragment.after("#include <color_fragment>", innerSide);
}

const noTints = () => Array.from({ length: 6 }, () => new Vector3(-1, -1, -1));
const nobody: Baked = {
  frames: { vat: new DataTexture(new Uint16Array(4), 1, 1, RGBAIntegerFormat, UnsignedShortType), texW: 1, verts: 1 },
  own: noTints(),
  simpleM: 25,
  isTwoSided: true,
};
const instancesOf = (material: Material) => new InstancedMesh(new PlaneGeometry(), material, 1);
let white: DataTexture | undefined;

function plainMaterial(map: Texture | undefined): MeshStandardMaterial {
  if (!map && !white) {
    white = peopleOnCard.keep(new DataTexture(new Uint8Array(4).fill(255), 1, 1));
    white.colorSpace = SRGBColorSpace;
    white.needsUpdate = true;
  }
  // A figure without a picture of its own takes a white one, so that all figures share one program.
  return new MeshStandardMaterial({
    vertexColors: true,
    roughness: 0.85,
    metalness: 0,
    map: map ?? white,
    side: DoubleSide,
    shadowSide: BackSide,
  });
}

export interface CrowdMaterials {
  material: MeshStandardMaterial;
  shadow: MeshDepthMaterial;
}

const made = new WeakMap<BakedStyle, Map<string, CrowdMaterials>>();

/**
 * Returns the materials of a figure, which all crowds share. With both forms in one bake, the simple one takes over
 * beyond `simpleM`.
 */
export function crowdMaterials(baked: BakedStyle, simpleM: number | undefined, isTwoSided: boolean): CrowdMaterials {
  const known = made.get(baked) ?? new Map<string, CrowdMaterials>();
  made.set(baked, known);
  const key = `${simpleM} ${isTwoSided}`;
  const materials =
    known.get(key) ?? newMaterials(baked, baked.lod && simpleM !== undefined ? simpleM : everywhereM, isTwoSided);
  known.set(key, materials);
  return materials;
}

function newMaterials(baked: BakedStyle, simpleM: number, isTwoSided: boolean): CrowdMaterials {
  const options: Baked = { frames: baked, own: ownColours(baked.mesh), simpleM, isTwoSided };
  const material = addBakedPerson(plainMaterial(baked.map), options);
  // The texture hangs on the material, since whoever prepares textures before they are seen looks for them there.
  Object.assign(material, { vat: baked.vat });
  // Shadows show the simple form. Their material has the map from the start: otherwise the renderer would add it in the
  // first frame, and then need another shader.
  const shadow = addBakedShadow(
    new MeshDepthMaterial({ side: BackSide, map: material.map }),
    baked.lod ? { ...options, simpleM: -1 } : options,
  );
  return { material: peopleOnCard.keep(material), shadow: peopleOnCard.keep(shadow) };
}

const colour = new Color();

/** Material for somebody near by, who has bones of their own. */
export class NearMaterial {
  readonly #tints: IUniform<Vector3[]> = { value: noTints() };
  readonly #cut: IUniform<number> = { value: 0 };
  readonly material: MeshStandardMaterial;

  constructor({ map, mesh }: BakedStyle) {
    this.material = addNearPerson(plainMaterial(map), { own: ownColours(mesh), tints: this.#tints, cut: this.#cut });
  }

  dress({ tints, cut }: Person): void {
    this.#cut.value = cut;
    for (const slot of Object.values(tintSlots)) {
      const hex = tints[slot];
      if (hex === undefined) this.#tints.value[slot].set(-1, -1, -1);
      else this.#tints.value[slot].setFromColor(colour.setHex(hex));
    }
  }

  dispose(): void {
    this.material.dispose();
  }
}
