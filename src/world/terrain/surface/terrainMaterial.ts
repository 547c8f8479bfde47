import {
  Color,
  DataTexture,
  type IUniform,
  MeshStandardMaterial,
  SRGBColorSpace,
  type Texture,
  Vector2,
  Vector3,
  Vector4,
} from "three";
import { Disposer } from "../../../core/disposer";
import type { Circle, ThemePreset } from "../../records";
import { themePresets } from "../../routes/themes";
import { lightenShade } from "../../shaders/hiddenSky";
import { materialPatch } from "../../shaders/shaderPatch";
import { hasLawns, hasMeadows, hasPasture, sandPhotoWeight } from "../meadows";
import { addCoarserForm } from "../tiles/coarserForm";
import { addLandEnd, builtLand, LandEnd } from "../tiles/landEnd";
import { cropUniforms } from "./cropUniforms";
import { earthColour } from "./earthColour";
import { addFarRock, farRockColour, farRockNormal } from "./farRock";
import { fieldVertex, fieldVertexDeclarations } from "./fieldShader";
import { groundNormal, groundRoughness, groundShade, groundShine } from "./groundLight";
import { loadGroundPhoto } from "./groundPhotos";
import { groundColour, groundDeclarations, type GroundSwitch, groundVaryings } from "./groundShader";
import { declarePhotoReads } from "./photoShader";
import { ploughedColour, ploughedLight, snowDeclarations, snowNormal } from "./snowShader";
import { PhotoTexturePacks } from "./photoTexturePacks";
import { terraceColour, terraceDeclarations } from "./terraceShader";
import type { TexturePack } from "./texturePack";
import { texturePackFor } from "./texturePacks";
import type { WorldTextureSet } from "./worldTextures";

/** Metres in one repeat of the ground's own small bumps. */
const bumpsM = 6;

export interface TerrainMaterialInput {
  theme: ThemePreset;
  seed: number;
  /** Villages, where no fields lie. */
  villages?: readonly Circle[];
  textures: Pick<WorldTextureSet, "terrainDetail" | "terrainNormal">;
  /** The theme's photos, scales and tints; needed also where no photos are loaded. */
  set: TexturePack;
  photos?: PhotoTexturePacks;
}

interface GroundOptions {
  switches: readonly GroundSwitch[];
  uniforms: Record<string, IUniform>;
}

const paintGround = materialPatch<GroundOptions>("ground", {
  key: ({ switches }) => `quenmark-terrain-${switches.join("-")}`,
  edit(shader, { switches, uniforms }) {
    const { vertex, fragment } = shader;
    Object.assign(shader.uniforms, uniforms);
    declarePhotoReads(shader);
    vertex.declare(
      `attribute vec4 aMix;\nattribute float aTint;\nattribute float aWl;\nattribute float aRoad;\nattribute float aShade;\nattribute float aWood;\nuniform float uTime;\n${groundVaryings}`,
    );
    addCoarserForm(shader);
    // The normal map is laid by the place in the world as well, so that neighbouring meshes of any kind meet without a
    // seam.
    vertex.after(
      "#include <uv_vertex>",
      /* glsl */ `
vMix = landMix;
vTint = aTint;
vWl = aWl;
vRoad = aRoad;
vShade = aShade;
vWood = landWood;
vNormalMapUv = ( ( mat3( modelMatrix ) * position ).xz + mod( modelMatrix[ 3 ].xz, ${bumpsM.toFixed(1)} ) ) / ${bumpsM.toFixed(1)};`,
    );
    if (switches.includes("FIELDS")) {
      vertex.declare(fieldVertexDeclarations);
      vertex.after("#include <uv_vertex>", fieldVertex);
    }
    // Centroid sampling: at a crest, antialiased edges would otherwise take their normal from beyond the slope that
    // ends there, and sparkle.
    for (const text of [vertex, fragment]) text.replace("varying vec3 vNormal;", "centroid varying vec3 vNormal;");
    fragment.declare(groundDeclarations(switches));
    addFarRock(shader, switches.includes("SOIL_PHOTO"));
    const hasTerraces = switches.includes("TERRACES");
    if (hasTerraces) fragment.declare(terraceDeclarations);
    const hasSnow = switches.includes("SNOW_PHOTO");
    if (hasSnow) fragment.declare(snowDeclarations);
    addLandEnd(shader, "aRoad", "aWl");
    fragment.replace(
      "#include <map_fragment>",
      groundColour + (hasTerraces ? terraceColour : "") + farRockColour + (hasSnow ? ploughedColour : ""),
    );
    fragment.after("#include <roughnessmap_fragment>", groundRoughness);
    fragment.replace(
      "texture2D( normalMap, vNormalMapUv )",
      `( bumps > 0.0 ? textureGrad( normalMap, vNormalMapUv, photoDx.xz / ${bumpsM.toFixed(1)}, photoDy.xz / ${bumpsM.toFixed(1)} ) : vec4( 0.5, 0.5, 1.0, 1.0 ) )`,
    );
    fragment.after("#include <normal_fragment_maps>", groundNormal + (hasSnow ? snowNormal : "") + farRockNormal);
    fragment.after("#include <lights_physical_fragment>", groundShine);
    fragment.after("#include <aomap_fragment>", groundShade + (hasSnow ? ploughedLight : ""));
    lightenShade(shader);
  },
  samples() {
    const texture = new DataTexture(new Uint8Array(4));
    const textures = { terrainDetail: texture, terrainNormal: texture };
    return (
      [
        ["farmland", "ultra"],
        ["coast", "medium"],
        ["winter", "medium"],
        ["lake", "low"],
        ["canyon", "high"],
        ["vineyard", "high"],
      ] as const
    ).map(([id, tier]) => {
      const set = texturePackFor(id);
      const photos = new PhotoTexturePacks(tier, false, set, async () => undefined);
      return new TerrainMaterial({ theme: themePresets[id], seed: 1, textures, set, photos }).material;
    });
  },
});

/**
 * Paints the ground from what lies in its vertices: `aMix` (rock, shore, forest floor, snow), `aTint` (dry grass at 1),
 * `aWl` (metres above the water, 50 without any), `aRoad` (metres to the nearest road, which fields keep away from),
 * `aShade` (how much of the sky higher land hides) and `aWood` (how much light trees, bushes and rocks take). With
 * `aWl` at 50 and all others at 0, there is plain grass in full light. Needs no texture coordinates. Photos arrive by
 * and by.
 */
export class TerrainMaterial {
  readonly material: MeshStandardMaterial;
  readonly end: LandEnd;
  /** Seconds, for the lapping of the water. */
  readonly uTime: IUniform<number> = { value: 0 };
  readonly #own = new Disposer();
  readonly #uniforms: GroundPhotoUniforms;
  readonly #input: TerrainMaterialInput;

  constructor(input: TerrainMaterialInput) {
    this.#input = input;
    const white = this.#own.own(new DataTexture(new Uint8Array(4).fill(255)));
    white.colorSpace = SRGBColorSpace;
    white.needsUpdate = true;
    this.#uniforms = photoUniforms(white);
    const uniforms = { ...this.#uniforms, ...groundUniforms(input), uTime: this.uTime };
    const switches = groundSwitches(input);
    this.material = paintGround(
      this.#own.own(
        new MeshStandardMaterial({
          roughness: 0.92,
          normalMap: input.textures.terrainNormal,
          normalScale: new Vector2(0.55, 0.55),
        }),
      ),
      { switches, uniforms },
    );
    this.end = new LandEnd(builtLand, this.uTime);
  }

  /** Loads the photos of what lies right beside the road. What fails stays away. */
  async loadPhotos(load = loadGroundPhoto): Promise<void> {
    const {
      set,
      theme: { ground },
    } = this.#input;
    const show = async (file: string, texture: IUniform<Texture>, mean: IUniform<number>) => {
      const photo = await load(file);
      if (!photo) return;
      this.#own.own(photo.tex);
      texture.value = photo.tex;
      mean.value = photo.lum;
    };
    const { tSandPhoto, uSandLum, tSnowPhoto, uSnowLum, tGrassPhoto, uGrassLum } = this.#uniforms;
    await Promise.all([
      sandPhotoWeight(this.#input.theme) > 0 || ground.soilPhoto > 0 ? show(set.sand, tSandPhoto, uSandLum) : undefined,
      ground.snowPhoto > 0 ? show(set.snow, tSnowPhoto, uSnowLum) : undefined,
      ground.soilPhoto <= 0 ? show(set.grass, tGrassPhoto, uGrassLum) : undefined,
    ]);
  }

  dispose(): void {
    this.#own.dispose();
  }
}

function groundSwitches({ theme, photos }: TerrainMaterialInput): GroundSwitch[] {
  const { ground } = theme;
  const switches: Record<GroundSwitch, boolean> = {
    LOWLAND: theme.shape.ridgeAmp === 0,
    FIELDS: theme.fields !== undefined,
    TERRACES: theme.fields?.crops[0].kind === "vines" && photos?.on === true,
    MEADOWS: hasMeadows(theme),
    PASTURE: hasPasture(theme) && photos?.on === true,
    LAWNS: hasLawns(theme),
    SAND_PHOTO: sandPhotoWeight(theme) > 0,
    SNOW_PHOTO: ground.snowPhoto > 0,
    SOIL_PHOTO: ground.soilPhoto > 0,
    GRASS_PHOTO: ground.soilPhoto <= 0,
    WORLD_PHOTO: photos?.on === true,
    WORLD_PHOTO_NOR: photos?.on === true && photos.normals,
  };
  return (Object.keys(switches) as GroundSwitch[]).filter((name) => switches[name]);
}

type GroundPhotoUniforms = ReturnType<typeof photoUniforms>;

function photoUniforms(white: Texture) {
  const texture = (): IUniform<Texture> => ({ value: white });
  const mean = (): IUniform<number> => ({ value: 1 });
  return {
    tSandPhoto: texture(),
    uSandLum: mean(),
    tSnowPhoto: texture(),
    uSnowLum: mean(),
    tGrassPhoto: texture(),
    uGrassLum: mean(),
  };
}

function groundUniforms({
  theme,
  seed,
  villages = [],
  textures,
  set,
  photos,
}: TerrainMaterialInput): Record<string, IUniform> {
  const { ground, fields } = theme;
  const colour = (hex: number) => ({ value: new Color(hex) });
  const earth = (hex: number) => ({ value: earthColour(hex, ground) });
  const { rock, forest, field, stubble, grass, sand, snow } = set.scale;
  return {
    tDetail: { value: textures.terrainDetail },
    uGrassA: earth(ground.grass),
    uGrassB: earth(ground.meadow),
    uGrassC: earth(ground.grass2),
    uDry: earth(ground.dry),
    uForest: colour(set.forestTint ?? ground.forest),
    uRock: colour(ground.rock),
    uRock2: colour(ground.rock2),
    uSand: colour(ground.sand),
    uSnow: colour(ground.snow),
    uSandPhoto: { value: sandPhotoWeight(theme) },
    uSnowPhoto: { value: ground.snowPhoto },
    uSoilPhoto: { value: ground.soilPhoto },
    // Grit lies on verges only where they share the photo of the forest floor.
    uVergeGrit: { value: set.verge.map === set.terrain[1] ? 1 : 0 },
    uFoam: { value: theme.water.ice ? 0 : 1 },
    uPhS1: { value: new Vector4(rock, forest, field, stubble) },
    uPhS2: { value: new Vector3(grass, sand, snow) },
    uSnowMacro: { value: set.snowMacro ?? 0 },
    ...(fields && cropUniforms(fields, seed, villages)),
    // Shares the packs' own uniforms: photos that arrive later show without a new shader program.
    ...(photos?.on && {
      tPhT: photos.tTerrain,
      uPhT: photos.mTerrain,
      tPhM: photos.tMacro,
      uPhM: photos.mMacro,
      tPhN: photos.tTerrainNor,
      tPhF: photos.tFieldNor,
    }),
  };
}
