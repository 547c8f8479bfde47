import {
  AdditiveBlending,
  DoubleSide,
  Group,
  type IUniform,
  Mesh,
  MeshBasicMaterial,
  MeshStandardMaterial,
} from "three";
import { clamp } from "../../../../core/numbers";
import { Disposer } from "../../../../core/disposer";
import type { Steps } from "../../../../core/steps";
import { clonePatched, materialPatch } from "../../../shaders/shaderPatch";
import { churchMaterials, stoneMaterial } from "../../stone/churchMaterials";
import { setNightLevel } from "../../stone/floodlight";
import { StoneMeshBuilder } from "../../stone/stoneMeshBuilder";
import { addAge } from "./agedStone";
import { addFallingWater } from "./fallingWater";
import { landmarkPalette, landmarkTiles } from "./landmarkPalette";
import { addSandstone } from "./sandstone";

export interface LandmarkMaterials {
  /** Stone in the shade of slopes and tunnels. */
  bright: MeshStandardMaterial;
  /** Lamps and lit windows. */
  glow: MeshBasicMaterial;
  /** The beam of a lighthouse. */
  beam: MeshBasicMaterial;
  /** A film of light over what lamps light up. */
  shine: MeshBasicMaterial;
  cloth: MeshStandardMaterial;
  foam: MeshStandardMaterial;
}

const lift: IUniform<number> = { value: 0 };
const paleness: IUniform<number> = { value: 0 };
/** Layers of light in a beam: it is six cones within each other, and one looks through both sides of each. */
const beamLayers = 12;

/** Lightens stone in the shade by day, when it takes light from the ground before it. */
const addLift = materialPatch("landmark lift", {
  key: "wahrzeichen-stein-hell-1",
  edit({ fragment, uniforms }) {
    uniforms.uLmLift = lift;
    fragment.declare("uniform float uLmLift;");
    fragment.after("#include <emissivemap_fragment>", "totalEmissiveRadiance += diffuseColor.rgb * uLmLift;");
  },
});

/** Makes panes pale by day, when they show the sky. Amber ones would look painted, as there is no light behind them. */
const addGlass = materialPatch("landmark glass", {
  key: "wahrzeichen-glas-1",
  edit({ fragment, uniforms }) {
    uniforms.uPaleness = paleness;
    fragment.declare("uniform float uPaleness;");
    fragment.after(
      "#include <color_fragment>",
      "diffuseColor.rgb = mix( diffuseColor.rgb, vec3( 1.5, 1.52, 1.5 ) * dot( diffuseColor.rgb, vec3( 0.3, 0.6, 0.1 ) ), uPaleness );",
    );
  },
  samples: (apply) => [apply(new MeshBasicMaterial({ vertexColors: true }))],
});

/**
 * Adapts added light to materials that do the tone mapping themselves, where it is added to a finished picture. There,
 * `layers` that lie over each other have to look like their sum, and where there is no light, nothing may show.
 */
const addLight = materialPatch<{ layers: number }>("landmark light", {
  key: "wahrzeichen-licht-1",
  edit({ fragment, uniforms }, { layers }) {
    uniforms.uLightLayers = { value: layers };
    fragment.declare("uniform float uLightLayers;");
    fragment.before(
      "#include <tonemapping_fragment>",
      /* glsl */ `
#ifdef TONE_MAPPING
gl_FragColor.rgb *= gl_FragColor.a * uLightLayers;
float lightSum = max( gl_FragColor.r, gl_FragColor.g );
gl_FragColor.a = lightSum / ( lightSum + 0.02 ) / uLightLayers;
#endif`,
    );
  },
  samples: (apply) => [apply(new MeshBasicMaterial(lightLook), { layers: 1 })],
});

/** Fades a beam that points towards the camera: otherwise, its light would stand over the lamp like smoke. */
const spareEye = materialPatch("beams spare the eye", {
  key: "-beam",
  edit({ vertex }) {
    vertex.after(
      "#include <color_vertex>",
      /* glsl */ `
vec2 along = normalize( modelMatrix[ 0 ].xz );
vColor.rgb *= 1.0 - smoothstep( 0.9, 0.985, dot( along, normalize( cameraPosition.xz - modelMatrix[ 3 ].xz ) ) );`,
    );
  },
  samples: (apply) => [apply(new MeshBasicMaterial(lightLook))],
});

/**
 * Look of all added light. It is drawn in one pass, as back and front add up to the same light in any order. Fog is
 * off: it would add its own colour up to a beam's end.
 */
const lightLook = {
  vertexColors: true,
  transparent: true,
  blending: AdditiveBlending,
  depthWrite: false,
  side: DoubleSide,
  forceSinglePass: true,
  fog: false,
  // Keeps a film of light in front of the wall that it lies close to.
  polygonOffset: true,
  polygonOffsetFactor: -1,
  polygonOffsetUnits: -4,
} as const;

let night = 0;
let made:
  | { materials: LandmarkMaterials; owned: Disposer; sandstone?: MeshStandardMaterial; aged?: MeshStandardMaterial }
  | undefined;

/** How dark it is, 0 to 1, for the lamps, windows and beams of all landmarks. */
export function setLandmarkNight(level: number): void {
  night = clamp(level, 0, 1);
  setNightLevel(night);
  lift.value = 0.38 * (1 - night);
  if (!made) return;
  const { glow, beam, shine } = made.materials;
  glow.color.setScalar(0.45 + 2.6 * night);
  paleness.value = 0.85 * (1 - night);
  for (const light of [beam, shine]) {
    light.opacity = 0.35 * night;
    light.visible = night > 0.03;
  }
}

/** Shared by all landmarks, and made when first asked for. */
export function landmarkMaterials(): LandmarkMaterials {
  if (made) return made.materials;
  const owned = new Disposer();
  const bright = addLift(
    owned.own(clonePatched(stoneMaterial({ floodlight: 0, relief: 1.35, lamps: 1, brightness: 1.3 }))),
  );
  bright.name = "wahrzeichen-stein-hell";
  bright.roughness = 0.94;
  const materials = {
    bright,
    glow: addGlass(owned.own(new MeshBasicMaterial({ name: "wahrzeichen-licht", vertexColors: true }))),
    beam: spareEye(
      addLight(owned.own(new MeshBasicMaterial({ ...lightLook, name: "wahrzeichen-lichtkegel", color: 0xfff1c4 })), {
        layers: beamLayers,
      }),
    ),
    shine: addLight(
      owned.own(new MeshBasicMaterial({ ...lightLook, name: "wahrzeichen-lampenschein", color: 0xfff1c4 })),
      { layers: 1 },
    ),
    cloth: owned.own(
      new MeshStandardMaterial({ name: "wahrzeichen-tuch", vertexColors: true, roughness: 0.92, side: DoubleSide }),
    ),
    foam: addFallingWater(
      owned.own(
        new MeshStandardMaterial({
          name: "wahrzeichen-gischt",
          vertexColors: true,
          color: 0xeef6f7,
          roughness: 0.35,
          transparent: true,
          opacity: 0.82,
          depthWrite: false,
        }),
      ),
    ),
  };
  made = { materials, owned };
  setLandmarkNight(night);
  return materials;
}

/** Material for rock that stands alone. It is made on demand: few worlds need its shader. */
export function sandstoneMaterial(): MeshStandardMaterial {
  landmarkMaterials();
  // Any darker, the rock can't be told from the cliffs behind it.
  return (made!.sandstone ??= addSandstone(
    made!.owned.own(clonePatched(stoneMaterial({ floodlight: 0, lamps: 1, brightness: 1.5 }))),
  ));
}

/** Material for old walls that are seen from afar, made on demand. The `look` of the first call holds for all. */
export function agedMaterial(look: Parameters<typeof stoneMaterial>[0]): MeshStandardMaterial {
  landmarkMaterials();
  return (made!.aged ??= addAge(made!.owned.own(clonePatched(stoneMaterial(look)))));
}

/**
 * Makes all other materials while a world loads. The returned group shows nothing, but has every shader linked before
 * the ride.
 */
export function* prepareLandmarkMaterials(): Steps<Group> {
  const { stone } = yield* churchMaterials();
  const builder = new StoneMeshBuilder(1);
  builder.box(0, 0, 0, 1, 1, 1, landmarkPalette.stone, landmarkTiles.plain);
  const geometry = builder.toGeometry();
  const samples = Object.assign(new Group(), { name: "wahrzeichen-muster", visible: false });
  for (const material of [stone, ...Object.values(landmarkMaterials())])
    samples.add(Object.assign(new Mesh(geometry, material), { receiveShadow: true }));
  return samples;
}

/** Frees all materials at the end of a world. */
export function disposeLandmarkMaterials(): void {
  made?.owned.dispose();
  made = undefined;
}
