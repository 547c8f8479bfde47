import {
  type BufferGeometry,
  DirectionalLight,
  DoubleSide,
  type Group,
  type InstancedMesh,
  type IUniform,
  MeshBasicMaterial,
  MeshStandardMaterial,
  type Object3D,
  Vector3,
} from "three";
import { Disposer } from "../../core/disposer";
import { smoothUnit } from "../../core/easing";
import type { Steps } from "../../core/steps";
import type { BuildSite } from "../landscape/buildSite";
import { loadWorldModel } from "../files/models/worldModels";
import type { Point } from "../mesh/polygons";
import { leafPatterned, sprayShadowMaterial } from "../nature/plants/materials/leafPattern";
import { leafSprayTexture } from "../nature/plants/materials/leafSprays";
import { windSwayMaterial } from "../nature/plants/materials/windSway";
import { churchMaterials, churchMaterialSet } from "../scenery/stone/churchMaterials";
import { setNightLevel } from "../scenery/stone/floodlight";
import { applyPhotoTextures } from "../terrain/surface/photoSurface";
import { facadePictures } from "./atlas/facadeAtlas";
import { facadeAtlasTexture } from "./atlas/facadeAtlasTexture";
import { facadeDetailUniforms } from "./atlas/facadeDetail";
import { modernPictures } from "./atlas/modernAtlas";
import { type CityCrowd, stillCrowd } from "./crowd/records";
import { modelledFarTree, modelledTree } from "./farTree";
import { litByStreet } from "./glow/litByStreet";
import { StreetGlow } from "./glow/streetGlow";
import type { NearShapes } from "./crowd/nearShapes";
import { addWindSway } from "./materials/addWindSway";
import { BridgeMaterials } from "./materials/bridge/bridgeMaterials";
import { lockFence } from "./materials/bridge/lockFence";
import { cityTintMaterial } from "./materials/cityTintMaterial";
import { facadeMaterial } from "./materials/facadeMaterial";
import { disposeModernMaterials, modernMaterials, setMembraneGlow } from "./materials/modernMaterials";
import { ownGrowth } from "./materials/ownGrowth";
import { sampleMeshes } from "./materials/sampleMeshes";
import { trainMaterial } from "./river/railway/trainMaterial";
import { type InstancePlacement, placedInstances, treeTint } from "./placements";
import { type NearForm, NearForms } from "./street/nearForms";
import { makeFlagGeometry } from "./street/props/flag";
import { makeOldLampGeometry, makeStreetLampGeometry } from "./street/props/lamps";
import { makePersonGeometry, makeSitterGeometry } from "./street/props/people";
import { makeTramGeometry } from "./street/props/tram";
import { makeFarTreeGeometry, makeTreeGeometry } from "./street/props/trees";

/** Distances within which people and trees have their fine forms, and how many of each have them at most. */
const nearForms = {
  low: { peopleM: 25, people: 30, treesM: 0, trees: 0 },
  medium: { peopleM: 40, people: 80, treesM: 0, trees: 0 },
  high: { peopleM: 65, people: 160, treesM: 60, trees: 40 },
  ultra: { peopleM: 90, people: 260, treesM: 100, trees: 80 },
} as const;

/** Paints the textures that take long, with pauses: run this while a world loads, before the first kit is made. */
export function* prepareCityKit(): Steps {
  yield* facadePictures.steps();
  yield* modernPictures.steps();
  yield* lockFence.steps();
  yield* churchMaterials();
}

/**
 * What a city needs of its world. Without `lampGlow`, the height of the scene's sun says how brightly the city is lit.
 */
type KitSite = Pick<BuildSite, "preset"> & Partial<Pick<BuildSite, "lampGlow" | "photos">>;

/** What all sections of a city share: materials, the shapes of what stands there often, and the light of the night. */
export class CityKit {
  readonly #owned = new Disposer();
  /** The painted surfaces, and how bright windows are. */
  readonly shared = facadeAtlasTexture();
  readonly facade = this.#owned.own(
    facadeMaterial(this.shared, { name: "fassade", roughness: 0.86, metalness: 0, glassRough: 0.12, glassMetal: 0.35 }),
  );
  readonly glass = this.#owned.own(
    facadeMaterial(this.shared, {
      name: "glas",
      roughness: 0.3,
      metalness: 0.4,
      glassRough: 0.06,
      glassMetal: 0.7,
      envMapIntensity: 1.3,
    }),
  );
  readonly ground = this.#owned.own(
    facadeMaterial(this.shared, {
      name: "boden",
      roughness: 0.95,
      metalness: 0,
      glassRough: 0.95,
      glassMetal: 0,
      licht: false,
    }),
  );
  /** Material of lamps, trees, trams and other plain things. */
  readonly plain = this.#owned.own(new MeshStandardMaterial({ vertexColors: true, roughness: 0.8, metalness: 0 }));
  /** Material of people, each in clothes of their own. */
  readonly tint = this.#owned.own(cityTintMaterial());
  /** Time in seconds, by which leaves move. */
  readonly time: IUniform<number> = { value: 0 };
  readonly #sprays = this.#owned.own(leafSprayTexture());
  readonly leaves = this.#owned.own(
    ownGrowth(
      leafPatterned(windSwayMaterial({ uTime: this.time }, 0.012, 1.3, { roughness: 0.82, side: DoubleSide }), {
        edge: 0.8,
        sprays: this.#sprays,
      }),
    ),
  );
  readonly leafShadow = this.#owned.own(ownGrowth(sprayShadowMaterial(this.#sprays)));
  readonly tree = this.#owned.own(makeTreeGeometry());
  readonly treeFar = this.#owned.own(makeFarTreeGeometry());
  readonly lamp = this.#owned.own(makeStreetLampGeometry());
  readonly oldLamp = this.#owned.own(makeOldLampGeometry());
  readonly person = this.#owned.own(makePersonGeometry(false));
  readonly coat = this.#owned.own(makePersonGeometry(true));
  readonly sitter = this.#owned.own(makeSitterGeometry());
  readonly tram = this.#owned.own(makeTramGeometry());
  readonly flag = this.#owned.own(makeFlagGeometry());
  readonly flagMat = this.#owned.own(
    addWindSway(new MeshStandardMaterial({ vertexColors: true, roughness: 0.9, metalness: 0, side: DoubleSide })),
  );
  /** From 0 by day to 1 at night. */
  readonly night: IUniform<number> = { value: 0 };
  readonly streetGlow = this.#owned.own(new StreetGlow(this.night));
  readonly zug = this.#owned.own(trainMaterial(this.night));
  /** Position of the camera in the last frame; far below the city before the first. */
  readonly cam = new Vector3(0, -100_000, 0);
  readonly menge: CityCrowd;
  /** Fine forms of trees and standing people near the camera. */
  readonly near: NearForms<keyof NearShapes>;
  #rhein: BridgeMaterials | undefined;
  #modelTree: BufferGeometry | undefined;
  readonly #treeMeshes = new Set<InstancedMesh>();
  #isDisposed = false;
  #sunScene: Object3D | undefined;
  #sun: DirectionalLight | undefined;

  constructor(
    readonly site: KitSite,
    crowd = stillCrowd(),
    shapes: Partial<NearShapes> = {},
  ) {
    for (const material of [
      this.facade,
      this.glass,
      this.ground,
      this.plain,
      this.tint,
      this.leaves,
      modernMaterials().haut,
    ])
      litByStreet(material, this.streetGlow.uniforms);
    applyPhotoTextures(this.leaves, site.photos);
    const { peopleM, people, treesM, trees } = nearForms[site.preset.tier];
    const forms: Partial<Record<keyof NearShapes, NearForm>> = {};
    for (const name of Object.keys(shapes) as (keyof NearShapes)[]) {
      const geometry = this.#owned.own(shapes[name]!);
      forms[name] =
        name === "tree"
          ? { geometry, material: this.leaves, shadow: this.leafShadow, nearM: treesM, most: trees, castShadow: true }
          : { geometry, material: this.tint, nearM: peopleM, most: people, castShadow: site.preset.shadowFarSize > 0 };
    }
    this.near = this.#owned.own(new NearForms(forms));
    this.menge = this.#owned.own(crowd);
    this.#owned.own(this.shared.atlas);
    this.#owned.own(this.shared.mask);
    this.#owned.defer(disposeModernMaterials);
    // The photos stay for the next city, but not on the graphics card.
    this.#owned.defer(() => facadeDetailUniforms.tex.value.dispose());
    setMembraneGlow(this.shared.lit);
    void this.#loadTree();
  }

  /** Whether builders leave out what few riders would miss. */
  get isPlain(): boolean {
    return this.site.preset.tier === "low";
  }

  /** Shape of trees near the camera: the modelled tree as soon as it has loaded. */
  get nearTree(): BufferGeometry {
    return this.#modelTree ?? this.tree;
  }

  /** Makes one mesh of trees in the distance. */
  farTrees(trees: readonly InstancePlacement[], name: string, centre: Point): InstancedMesh {
    const mesh = placedInstances(this.treeFar, this.plain, trees, name, treeTint, centre);
    return Object.assign(mesh, { material: this.leaves, receiveShadow: true });
  }

  /** Gives a mesh of trees their leaves, and the modelled tree once that has loaded. */
  trackTree(mesh: InstancedMesh): void {
    mesh.material = this.leaves;
    mesh.customDepthMaterial = this.leafShadow;
    this.#treeMeshes.add(mesh);
  }
  untrackTree(mesh: InstancedMesh): void {
    this.#treeMeshes.delete(mesh);
  }

  /** Materials of bridges, ships and all else by the river. */
  get rhein(): BridgeMaterials {
    if (!this.#rhein) {
      this.#rhein = this.#owned.own(new BridgeMaterials(this.night));
      this.#rhein.usePhotos(this.site.photos);
    }
    return this.#rhein;
  }

  /** Lights windows, floodlights and all else that shines at night. */
  updateLight(scene: Object3D | null): void {
    const level = this.site.lampGlow?.value ?? this.sunGlow(scene);
    if (level === undefined) return;
    this.shared.lit.value = 1.45 * level;
    this.night.value = level;
    setNightLevel(level);
  }

  /** How much of the night has come, by the height of the scene's sun. Undefined without a sun. */
  sunGlow(scene: Object3D | null): number | undefined {
    if (!scene) return undefined;
    if (scene !== this.#sunScene) {
      this.#sunScene = scene;
      this.#sun = firstSun(scene);
    }
    if (!this.#sun) return undefined;
    const { position, target } = this.#sun;
    const awayM = position.distanceTo(target.position);
    const sine = awayM < 1e-6 ? 1 : (position.y - target.position.y) / awayM;
    return smoothUnit((0.32 - sine) / 0.26);
  }

  /**
   * Hidden meshes with all materials. They are put into the scene before a ride begins, so that no shader is compiled
   * during it.
   */
  samples(): Group {
    const { facade, glass, ground, plain, tint, flagMat, rhein } = this;
    const { matt, stein, stahl, glas, bogen, zaun, gleis } = rhein;
    const { haut, seil } = modernMaterials();
    const { stone, openwork } = churchMaterialSet();
    // Stands for the lamps of the scenes in `eggs/`: each has its own material, but they all share one shader.
    const lamps = this.#owned.own(new MeshBasicMaterial({ vertexColors: true }));
    return sampleMeshes(
      {
        single: [
          lamps,
          facade,
          glass,
          ground,
          plain,
          haut,
          seil,
          stone,
          openwork,
          matt,
          stein,
          stahl,
          rhein.seil,
          glas,
          bogen,
          zaun,
          gleis,
        ],
        many: [haut, stahl, this.zug],
        coloured: [plain, tint, flagMat, matt],
      },
      this.#owned,
    );
  }

  dispose(): void {
    this.#isDisposed = true;
    this.#treeMeshes.clear();
    this.#owned.dispose();
  }

  async #loadTree(): Promise<void> {
    const model = await loadWorldModel("tl_linde_low");
    if (!model || this.#isDisposed) return;
    const tree = (this.#modelTree = this.#owned.own(modelledTree(model, true)));
    // Frees the simple tree on the graphics card, and puts the modelled one into the same geometry, which all meshes
    // keep.
    this.treeFar.dispose();
    this.treeFar.copy(modelledFarTree(model, this.site.preset.shadowMapSize > 0));
    for (const mesh of this.#treeMeshes) {
      mesh.geometry = tree;
      mesh.computeBoundingSphere();
    }
  }
}

function firstSun(scene: Object3D): DirectionalLight | undefined {
  let sun: DirectionalLight | undefined;
  scene.traverse((part) => {
    if (part instanceof DirectionalLight) sun ??= part;
  });
  return sun;
}
