import {
  BoxGeometry,
  BufferAttribute,
  DoubleSide,
  Group,
  InstancedMesh,
  Matrix4,
  Mesh,
  MeshStandardMaterial,
  type Texture,
  Vector3,
} from "three";
import { Disposer } from "../../../core/disposer";
import type { BuildSite, WorldModels } from "../../landscape/buildSite";
import { preferLowModels } from "../decor/decorModelNames";
import type { HouseDress } from "./houseDress";
import { addHouseSurfaces, fitHouseTexture } from "./houseSurfaces";
import { paneGlow, paneLight } from "./litPanes";
import { mirrorStreet } from "./paneMirror";
import { boatShape, hubM, rotorShape, towerShape } from "./propShapes";
import { splitTurbineModel, type TurbineParts } from "./splitTurbine";

/** Machines that show detailed models at least up to this distance have detailed windows, too. */
const nearM = 150;
const turbineModel = "fa_wind_turbine";
/** Height of the turbine's model, with the hub where that of a turbine built by the program is. */
const turbineM = hubM.y / 0.647;

/** What all houses, turbines and boats that the program builds itself have in common. */
export class BuildingKit {
  readonly #owned = new Disposer();
  readonly walls: MeshStandardMaterial;
  readonly roofs: MeshStandardMaterial;
  readonly trim: MeshStandardMaterial;
  readonly panes = this.#pane();
  readonly litPanes = this.#pane();
  /** Material of turbines and boats, which need no texture. Sails are seen from both sides. */
  readonly plain = this.#owned.own(
    new MeshStandardMaterial({ vertexColors: true, roughness: 0.5, metalness: 0.05, side: DoubleSide }),
  );
  readonly boat = this.#owned.own(boatShape());
  readonly #models: WorldModels;
  /** Whether houses have fewer boards and plain textures, for slow machines. */
  readonly isPlain: boolean;
  /** Whether the frames around windows are flat, for slow machines. */
  readonly hasFlatFrames: boolean;
  readonly #lampGlow = { value: 0 };
  #turbine: TurbineParts | undefined;

  /** `dress`: how houses look in this region. */
  constructor(
    {
      textures: { plaster, roof, terrainDetail: grain },
      models,
      preset,
    }: Pick<BuildSite, "textures" | "models" | "preset">,
    readonly dress?: HouseDress,
  ) {
    this.#models = models;
    this.isPlain = preferLowModels(preset);
    this.hasFlatFrames = preset.veg.modelNear < nearM;
    const own = (material: MeshStandardMaterial) => this.#owned.own(material);
    const surface = (map: Texture, roughness: number) =>
      this.isPlain
        ? fitHouseTexture(own(new MeshStandardMaterial({ map, vertexColors: true, roughness })))
        : addHouseSurfaces(own(new MeshStandardMaterial({ vertexColors: true, roughness })), { grain });
    this.walls = surface(plaster, 0.92);
    this.roofs = surface(roof, 0.75);
    this.trim = own(new MeshStandardMaterial({ vertexColors: true, roughness: 0.7 }));
    this.litPanes.emissive = paneLight;
    if (!this.isPlain)
      for (const panes of [this.panes, this.litPanes]) mirrorStreet(panes, { lampGlow: this.#lampGlow });
    this.setGlow(0);
  }

  /** All turbines of a world look alike, also when their model arrives after the first of them. */
  turbine(): TurbineParts {
    if (this.#turbine) return this.#turbine;
    const model = this.#models.get(turbineModel);
    const parts = (model && splitTurbineModel(model, turbineM)) ?? {
      rest: towerShape(),
      rotor: rotorShape(),
      hub: new Vector3(0, hubM.y, hubM.z),
    };
    this.#owned.own(parts.rest);
    this.#owned.own(parts.rotor);
    return (this.#turbine = parts);
  }

  /** Sets how much lit windows glow, 0 to 1, as street lamps do. */
  setGlow(glow: number): void {
    this.#lampGlow.value = glow;
    this.litPanes.emissiveIntensity = paneGlow(glow);
  }

  /**
   * Makes invisible meshes, so that their shaders are compiled with the world's, before the first village comes into
   * view.
   */
  samples(): Group {
    const group = new Group();
    group.name = "buildings-sample";
    group.visible = false;
    const box = this.#owned.own(new BoxGeometry());
    box.setAttribute("color", new BufferAttribute(new Float32Array(3 * box.attributes.position.count), 3));
    const many = this.#owned.own(new InstancedMesh(box, this.plain, 1));
    many.setMatrixAt(0, new Matrix4());
    group.add(Object.assign(many, { receiveShadow: true }));
    for (const material of [this.walls, this.roofs, this.trim, this.panes, this.litPanes])
      group.add(Object.assign(new Mesh(box, material), { receiveShadow: true }));
    return group;
  }

  dispose(): void {
    this.#owned.dispose();
  }

  /**
   * Makes the material of panes. What they mirror is painted on them: a real mirror would flash in a low sun, and show
   * the dim sky that only lights the land.
   */
  #pane(): MeshStandardMaterial {
    return this.#owned.own(new MeshStandardMaterial({ vertexColors: true, roughness: 0.9 }));
  }
}
