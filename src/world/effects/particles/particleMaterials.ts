import {
  Color,
  CustomBlending,
  DoubleSide,
  FrontSide,
  type IUniform,
  type Material,
  MeshStandardMaterial,
  OneFactor,
  OneMinusDstColorFactor,
  OneMinusSrcAlphaFactor,
  ShaderMaterial,
  type Texture,
  Vector2,
  Vector3,
} from "three";
import { materialPatch } from "../../shaders/shaderPatch";
import { applyTunnelLight } from "../../shaders/tunnelLight";
import { glowFragmentShader, glowVertexShader, particleInputs } from "./particleShader";

interface Look {
  kind: "paper" | "veil" | "glow" | "pool";
  /** Width and height in shares of the layer's size. */
  shape?: readonly [wide: number, high: number];
  /** Seconds of its way that are seen at once, as a streak. */
  streakS?: number;
  /** How much it grows over its life, as a multiple of its first size. */
  growth?: number;
  /** Share of what is behind it that a glow hides. */
  cover?: number;
}

/** What particles can look like. Those that glow are lamps; all others take the light of the hour. */
const looks = {
  /** Tumbles through the air and lies flat on the road. */
  paper: { kind: "paper", shape: [0.34, 0.5] },
  spark: { kind: "glow", shape: [0.28, 0.28], streakS: 0.045, cover: 0.8 },
  firework: { kind: "glow", shape: [0.19, 0.19], streakS: 0.14, cover: 0.95 },
  /** Light that falls on the road. */
  pool: { kind: "pool" },
  /** A low veil above the road. */
  dust: { kind: "veil", shape: [1.5, 0.5], growth: 2.2 },
  drop: { kind: "veil", shape: [0.4, 0.4], streakS: 0.06 },
  flake: { kind: "veil" },
} as const satisfies Record<string, Look>;
export type ParticleLook = keyof typeof looks;

/**
 * Light of rockets on paper and dust that flies and lies around. It is no light of the scene, as another one would
 * change every shader.
 */
export const rocketLight = { uFlare: { value: new Color(0) } };

interface LitOptions {
  isPaper: boolean;
  inputs: Record<string, IUniform>;
}

/** Moves one plane to each particle, and turns its normal for the light of sun and sky. */
const placeParticles = materialPatch<LitOptions>("lit particles", {
  key: ({ isPaper }) => (isPaper ? "-paper" : "-veil"),
  edit({ vertex, fragment, uniforms }, { isPaper, inputs }) {
    Object.assign(uniforms, inputs, rocketLight);
    fragment.declare("uniform vec3 uFlare;");
    fragment.after("#include <emissivemap_fragment>", "totalEmissiveRadiance += diffuseColor.rgb * uFlare;");
    vertex.declare(particleInputs);
    vertex.replace("#include <beginnormal_vertex>", isPaper ? paperTurn : veilTurn);
    vertex.replace("#include <begin_vertex>", "vec3 transformed = aPlace + offset;");
    vertex.replace(
      "#include <project_vertex>",
      /* glsl */ `
vec4 mvPosition = vec4( mat3( viewMatrix ) * ( away + offset ), 1.0 );
gl_Position = projectionMatrix * mvPosition;
vColor.a *= clearOfLens( away + offset );`,
    );
    if (!isPaper) return;
    // Thin paper is never dark against the sky.
    fragment.after("#include <normal_fragment_begin>", "normal = normalize( normal + 1.3 * mat3( viewMatrix )[ 1 ] );");
    // A third of the particles are foil.
    vertex.declare("flat varying float vFoil;");
    vertex.after("#include <begin_vertex>", "vFoil = step( 0.66, fract( 0.618 * float( gl_InstanceID ) ) );");
    fragment.declare("flat varying float vFoil;");
    fragment.after(
      "#include <metalnessmap_fragment>",
      "metalnessFactor = 0.5 * vFoil;\nroughnessFactor = mix( 0.5, 0.28, vFoil );",
    );
  },
  samples: (apply) =>
    [true, false].map((isPaper) =>
      apply(new MeshStandardMaterial({ vertexColors: true }), { isPaper, inputs: inputsOf({ kind: "veil" }, 1) }),
    ),
});

const paperTurn = /* glsl */ `
vec3 away = fromEye();
// Each particle is a pinch of paper: several pieces, which drift apart in the air.
float own = fract( 0.618 * float( gl_InstanceID ) + 0.371 * position.z );
bool lies = dot( aSpeed, aSpeed ) == 0.0;
float turns = ( 1.0 - aForm.x ) * ( 24.0 + 26.0 * fract( 7.3 * own ) ) + 40.0 * own;
float heading = 40.0 * own + ( lies ? 0.0 : 0.25 * turns );
vec3 side = vec3( cos( heading ), lies ? 0.0 : 0.45 * sin( 0.6 * turns ), sin( heading ) );
side = normalize( side );
vec3 ahead = normalize( vec3( - side.z, 0.0, side.x ) );
vec3 objectNormal = cross( side, ahead );
if ( ! lies ) {
  vec3 level = ahead;
  ahead = cos( turns ) * level + sin( turns ) * objectNormal;
  objectNormal = cos( turns ) * objectNormal - sin( turns ) * level;
}
vec2 sizeM = uSize * aForm.y;
float apartM = position.z * 0.45 * ( 1.0 - exp( -14.0 * ( 1.0 - aForm.x ) ) );
vec2 aside = apartM * vec2( cos( 91.0 * own ), sin( 91.0 * own ) );
vec3 offset = position.x * sizeM.x * side + position.y * sizeM.y * ahead + vec3( aside.x, dot( aside, uRise ) + ( lies ? 0.0 : 0.12 * apartM ), aside.y );`;

const veilTurn = /* glsl */ `
vec3 away = fromEye();
vec2 sizeM = uSize * aForm.y * ( 1.0 + uGrowth * ( 1.0 - aForm.x ) );
vec3 offset = spriteOffset( position.xy, sizeM, away );
if ( uGrowth > 0.0 ) {
  // Each particle of dust is a cloud of several sprites. They are raised, or the road would cut through them.
  float own = 2.4 * float( gl_InstanceID ) + 2.1 * position.z;
  offset += sizeM.x * vec3( 0.3 * cos( own ), 0.0, 0.3 * sin( own ) );
  offset.y += 0.4 * sizeM.y * ( 1.0 + 0.5 * sin( 1.7 * own ) );
}
// Lit as if it faced the sky, since light falls through a veil from all sides.
vec3 objectNormal = vec3( 0.0, 1.0, 0.0 );`;

type Inputs = Record<"uSize" | "uRise", { value: Vector2 }> &
  Record<"uMove", { value: Vector3 }> &
  Record<"uStreakS" | "uCover" | "uGrowth" | "uExposure", { value: number }>;

function inputsOf({ shape = [1, 1], streakS = 0, cover = 0, growth = 0 }: Look, sizeM: number): Inputs {
  return {
    uSize: { value: new Vector2(...shape).multiplyScalar(sizeM) },
    uStreakS: { value: streakS },
    uCover: { value: cover },
    uGrowth: { value: growth },
    uExposure: { value: 1 },
    uRise: { value: new Vector2() },
    uMove: { value: new Vector3() },
  };
}

export interface ParticleMaterial {
  material: Material;
  /** Slope of the road, for what lies on it: metres of height for each metre in x and z. */
  rise: Vector2;
  /** Velocity of the eye: streaks show how particles move past it. */
  move: Vector3;
  /** Exposure of the picture, to be set before each drawing. */
  exposure: { value: number };
}

export function particleMaterial(look: ParticleLook, sizeM: number, dot: Texture): ParticleMaterial {
  const chosen: Look = looks[look];
  const inputs = inputsOf(chosen, sizeM);
  const { kind } = chosen;
  const isPaper = kind === "paper";
  const material =
    kind === "glow" || kind === "pool"
      ? new ShaderMaterial({
          vertexShader: glowVertexShader,
          fragmentShader: glowFragmentShader,
          uniforms: { ...inputs, uDot: { value: dot } },
          defines: kind === "pool" ? { FLAT: "" } : {},
          transparent: true,
          depthWrite: false,
          side: DoubleSide,
          blending: CustomBlending,
          // The brighter the road is, the less light on it shows. The offset keeps it from sinking into the asphalt,
          // which is higher in the middle.
          ...(kind === "pool"
            ? {
                blendSrc: OneMinusDstColorFactor,
                blendDst: OneFactor,
                polygonOffset: true,
                polygonOffsetFactor: -4,
                polygonOffsetUnits: -50,
              }
            : { blendSrc: OneFactor, blendDst: OneMinusSrcAlphaFactor }),
        })
      : placeParticles(
          applyTunnelLight(
            new MeshStandardMaterial({
              vertexColors: true,
              transparent: true,
              depthWrite: false,
              forceSinglePass: true,
              roughness: 1,
              side: isPaper ? DoubleSide : FrontSide,
              ...(!isPaper && { map: dot }),
            }),
          ),
          { isPaper, inputs },
        );
  return { material, rise: inputs.uRise.value, move: inputs.uMove.value, exposure: inputs.uExposure };
}
