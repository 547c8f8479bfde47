import { Color, type IUniform, MeshStandardMaterial, Vector2, Vector3 } from "three";
import { clamp } from "../../../core/numbers";
import { materialPatch, type PatchedShader } from "../../shaders/shaderPatch";
import { type AtmosphereSettings, currentAtmosphere } from "../air/atmosphere";
import { lowSunHaze } from "../air/fogChunks";
import { fadeColour, hazeDepthChunk } from "../air/hazeDepth";
import { hazeTintChunk } from "../air/hazeTint";
import { type MountainSnow, mountainRelief } from "./mountainRelief";

export interface MountainAir {
  /** Objects that the scene uses too: the mountains follow their changes. */
  haze: Color;
  sunDir: Vector3;
  sea: Vector3;
  /** Altitude to which the mountains sink towards the sea. */
  sinkY: number;
  /** Altitude up to which air is thickest, and metres over which it thins out above. */
  lowAir: Vector2;
  glow: number;
  steepness: number;
  /** Whether there is time for small ribs, gullies and layers of rock. */
  isDetailed: boolean;
  /** Whether trees make the mountains' outline, and haze lies so low that it leaves them in view. */
  isLowland: boolean;
  snow?: MountainSnow;
}

interface Baked extends MountainAir {
  warmth: number;
  aerial: number;
  boost: number;
  curtainM?: number;
  shadowTint?: AtmosphereSettings["shadowTint"];
  depth?: AtmosphereSettings["depth"];
}

const white = [1, 1, 1];
/** Metres of falling rain or snow that the mountains' haze is worked out for. They stand further away. */
const nearestM = 1500;
/** Distance at which the built land ends. */
const builtM = 910;
/**
 * Before low hills, haze reaches up to this share of its usual height, and hides this share of them: all of it would be
 * a band as blue as water.
 */
const lowHaze = { height: 0.3, share: 0.6 };

/** Colour factor of the last light, which turns peaks pink while valleys lie in the shade. */
const alpenglow = "vec3( 1.45, 0.98, 0.92 )";

const patchMountains = materialPatch<Baked>("backdrop", {
  key: ({ glow, warmth, aerial, boost, curtainM = 0, steepness, shadowTint, depth, isDetailed, isLowland, snow }) =>
    `-backdrop-${isDetailed ? "detailed-" : ""}${isLowland ? "low-" : ""}${snow ? `${Object.values(snow).join("-")}-` : ""}${glow.toFixed(2)}-` +
    [
      warmth,
      aerial,
      boost,
      curtainM,
      steepness,
      ...(shadowTint ?? white),
      ...(depth?.land ?? white),
      ...(depth?.sky ?? white),
    ]
      .map((value) => value.toFixed(3))
      .join("-"),
  edit(
    shader,
    {
      haze,
      sunDir,
      sea,
      sinkY,
      lowAir,
      glow,
      steepness,
      warmth,
      aerial,
      boost,
      curtainM = Infinity,
      shadowTint,
      depth,
      isDetailed,
      isLowland,
      snow,
    },
  ) {
    const { vertex, fragment, uniforms } = shader;
    Object.assign(uniforms, {
      uHaze: { value: haze },
      uSun: { value: sunDir },
      uSea: { value: sea },
      uSinkY: { value: sinkY },
      uLowAir: { value: lowAir },
    } satisfies Record<string, IUniform>);
    vertex.declare(/* glsl */ `
uniform vec3 uSea;
uniform float uSinkY;
attribute float aHaze;
attribute float aFoot;
varying float vHaze;
varying float vFoot;`);
    vertex.after(
      "#include <begin_vertex>",
      /* glsl */ `
// Haze before mountains: more than built land has where it ends, or far mountains would seem to stand in front of near
// ones.
vHaze = 1.0 - ${(0.84 * Math.exp(-nearestM / curtainM)).toFixed(3)} * ${boost > 1.001 ? `pow( 1.0 - aHaze, ${boost.toFixed(3)} )` : "( 1.0 - aHaze )"};
vFoot = aFoot;
transformed.y = mix( transformed.y, uSinkY, uSea.z * smoothstep( 0.15, 0.6, dot( normalize( position.xz ), uSea.xy ) ) );`,
    );
    fragment.declare(/* glsl */ `
uniform vec3 uHaze;
uniform vec3 uSun;
uniform vec2 uLowAir;
varying float vHaze;
varying float vFoot;
${hazeTintChunk("uSun", Number(glow.toFixed(2)), warmth, shadowTint)}
${hazeDepthChunk(depth, curtainM)}`);
    mountainRelief(shader, steepness, isDetailed, snow);
    if (isLowland) addCrestTrees(shader);
    const hazeHigh = isLowland ? lowHaze.height : 1;
    fragment.before(
      "#include <tonemapping_fragment>",
      /* glsl */ `
{
  vec3 view = inverseTransformDirection( - vViewPosition, viewMatrix );
  float foot = max(
    1.0 - smoothstep( 0.0, ${(0.07 * steepness * hazeHigh).toFixed(4)}, view.y ),
    1.0 - smoothstep( ${hazeHigh.toFixed(2)} * vFoot, ${hazeHigh.toFixed(2)} * vFoot + ${(0.05 * Math.max(steepness, 0.5) * hazeHigh).toFixed(4)}, view.y ) );
  // How thin the air is. From a pass, one looks down through thin air: whole haze below the horizon would look like a
  // slab.
  float thin = 1.0 - exp( - max( cameraPosition.y + ${builtM.toFixed(1)} * view.y - uLowAir.x, 0.0 ) / uLowAir.y );
  // Breaks the haze into patches, or it would end in a ruled line. It stays whole below the horizon, where the built
  // land ends.
  float patches = 0.55 + 0.25 * sin( 21.0 * view.x + 2.0 ) * sin( 17.0 * view.z + 1.0 ) + 0.12 * sin( 53.0 * view.x - 41.0 * view.z );
  foot *= mix( 1.0, patches, max( smoothstep( 0.0, 0.012, view.y ), thin ) ) * ( 1.0 - 0.5 * thin );
  ${isLowland ? `foot *= ${lowHaze.share};` : ""}
  float veil = max( vHaze, foot );
  ${warmth > 0 ? `gl_FragColor.rgb *= mix( vec3( 1.0 ), ${alpenglow}, ${Math.min(1, 2.5 * warmth).toFixed(3)} * smoothstep( 0.04, 0.16, view.y ) );` : ""}
  vec3 haze = uHaze * hazeTint( view ) * hazeDepth( view );
  ${
    aerial > 0
      ? /* glsl */ `
  ${fadeColour(`min( 1.0, ${(1.3 * aerial).toFixed(3)} * vHaze )`)}
  vec3 cool = haze * vec3( ${(1 - 0.16 * aerial).toFixed(3)}, ${(1 - 0.09 * aerial).toFixed(3)}, 1.0 );
  haze = mix( cool, haze, foot / max( veil, 0.001 ) );`
      : ""
  }
  gl_FragColor.rgb = mix( gl_FragColor.rgb, haze, veil );
}`,
    );
  },
  samples: (apply) =>
    [0, 0.9].map((aerial) =>
      apply(plainRock(), {
        haze: new Color(),
        sunDir: new Vector3(0, 1, 0),
        sea: new Vector3(),
        sinkY: -900,
        lowAir: new Vector2(40, 260),
        glow: 1,
        steepness: 1,
        isDetailed: aerial > 0,
        isLowland: aerial === 0,
        snow: aerial > 0 ? { fromY: 500, colour: "vec3( 0.8 )", rock: "vec3( 0.2 )" } : undefined,
        warmth: 0.2,
        aerial,
        boost: 1 + aerial,
      }),
    ),
});

/** Cuts the crest along its treetops: crowns, clearings and the edges of woods. */
function addCrestTrees({ vertex, fragment }: PatchedShader): void {
  vertex.declare("attribute float aTrees;\nvarying float vTrees;");
  vertex.after("#include <begin_vertex>", "vTrees = aTrees;");
  fragment.declare("varying float vTrees;");
  fragment.before(
    "#include <tonemapping_fragment>",
    /* glsl */ `
{
  vec3 along = vec3( vRock.x, 0.0, vRock.z );
  float woods = 0.6 * rockNoise( along / 260.0 ).x + 0.4 * rockNoise( along / 80.0 ).x;
  float crowns = rockNoise( along / 21.0 ).x;
  if ( vTrees > 1.5 * woods - 0.35 + 0.25 * crowns ) discard;
}`,
  );
}

const plainRock = () => new MeshStandardMaterial({ vertexColors: true, roughness: 1, fog: false });

/** Makes the material of mountains, which fade into haze as the current atmosphere says. */
export function mountainMaterial(air: MountainAir): MeshStandardMaterial {
  const { rich, aerial, sunHaze, hazeBoost, curtainM, shadowTint, depth } = currentAtmosphere();
  return patchMountains(plainRock(), {
    ...air,
    warmth: lowSunHaze(sunHaze, air.sunDir.y),
    aerial: rich ? clamp(aerial, 0, 1) : 0,
    boost: Math.max(1, hazeBoost),
    curtainM,
    shadowTint,
    depth,
  });
}
