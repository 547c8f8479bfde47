import { Color, Group, type Material, type Vector3, type Vector3Like } from "three";
import type { Steps } from "../../../core/steps";
import type { HeightAt, WorldModels } from "../../landscape/buildSite";
import type { ScatterKind, WorldLayout } from "../../records";
import { setShortModelRange } from "../../scenery/catalog/shortModelRange";
import { cellKey, tileM } from "../../space/cells";
import { uVinesTo } from "../../terrain/surface/cropUniforms";
import { earthColour } from "../../terrain/surface/earthColour";
import type { PhotoTexturePacks } from "../../terrain/surface/photoTexturePacks";
import { nodeHeight } from "../../terrain/tiles/tileGeometry";
import { isTree, type PlantKind } from "../plantCatalog";
import { coverAheadM, GroundCover } from "./cover/groundCover";
import { cropFieldTile, type FieldTiles, makeFieldTiles } from "./fieldTiles";
import { addFarShades, farShadesLayer, type TileShades } from "./layer/farShades";
import { addFeet, plantFeetLayer } from "./layer/plantFeet";
import { VegetationLayer, type VegetationProfile } from "./layer/vegetationLayer";
import type { PlantUniforms } from "./materials/windSway";
import { lowModeDensity, type ModelLayer, modelLayers, modelShares } from "./modelLayers";
import { fitRocksToGround, type NodeAt } from "./placement/rocksOnGround";
import { type ModelShare, splitByModel } from "./placement/splitByModel";
import { TileGrowth } from "./placement/tileGrowth";
import { plantForms, type PlantMaterials, plantMaterials } from "./plantKinds";
import { capTreeFar, fullModelRadius, heavyModelRadius, isLowVegetation, midStageRadius, vineRadii } from "./radii";
import { vineRowGeometry } from "./shapes/vines";
import { themeClimate } from "./themeClimate";
import { TilesAround } from "./tilesAround";
import { modelCaps, topByWeight, vegetationModels } from "./vegetationModels";

const refreshStepM = 12;
const refreshTurn = 0.03;
/**
 * Metres of a ride in which all layers are refreshed once. Together with `refreshStepM`, that is no more than their
 * lists reach ahead.
 */
const roundM = 4;
/**
 * Turn of the camera between two refreshes that counts as a cut to another view: no road turns it so far. Turns are
 * measured as 1 − the cosine of their angle.
 */
const cutTurn = 0.5;
/** Radius of the grass in cities: further away, mown blades are smaller than a pixel. */
const lawnM = 33;
/** Radius of a rock without a model, at scale 1. */
const rockRadiusM = 1.3;
const unfit = 1e9;
/** Brightness of a meadow against its own colour: the gaps between its blades take the rest. */
const grassLight = 0.8;
const nothing = new Float32Array();

interface VegetationKind {
  kind: ScatterKind;
  layers: readonly VegetationLayer[];
  /** Shares a tile's plants out among the layers; without it there is only one. */
  split?: (items: Float32Array, isWood: (x: number, z: number) => boolean) => readonly Float32Array[];
}

/** All that grows and lies about around the rider, tile by tile. */
export class VegetationSystem {
  readonly group = new Group();
  readonly uniforms: PlantUniforms = { uTime: { value: 0 } };
  readonly kinds: VegetationKind[] = [];
  /** All layers, in the order in which they are refreshed. */
  readonly layers: VegetationLayer[] = [];
  grass!: GroundCover;
  readonly #materials: PlantMaterials;
  readonly #nodeAt: NodeAt;
  readonly #growth: TileGrowth;
  #feet!: VegetationLayer;
  #farShades!: VegetationLayer;
  #fieldTiles!: FieldTiles;
  readonly #tiles = new TilesAround();
  readonly #giveUp = (key: number) => {
    for (const layer of this.layers) layer.removeTile(key);
  };
  #profile: VegetationProfile;
  #turn = 0;
  #lastX = unfit;
  #lastZ = 0;
  /** Where the camera was in the frame before. */
  #atX = 0;
  #atZ = 0;
  #lastDirX = 1;
  #lastDirZ = 0;

  private constructor(
    private readonly world: WorldLayout,
    private readonly heightAt: HeightAt,
    profile: VegetationProfile,
    photos: PhotoTexturePacks | undefined,
    private readonly groundAt: HeightAt,
    private readonly sunDir: Vector3Like,
  ) {
    this.group.name = "vegetation";
    this.#profile = capTreeFar(profile);
    this.#nodeAt = (x, z, step) => nodeHeight(world, x, z, step);
    this.#growth = new TileGrowth(world, heightAt, this.#nodeAt, isLowVegetation(profile));
    setShortModelRange(isLowVegetation(profile));
    this.#materials = plantMaterials(this.uniforms, photos, world.route.minAlt + world.theme.ground.snowLine);
  }

  /** Makes the forms of all plants of a world, step by step. Nothing is planted yet. */
  static *steps(
    world: WorldLayout,
    heightAt: HeightAt,
    profile: VegetationProfile,
    models: WorldModels,
    photos?: PhotoTexturePacks,
    groundAt: HeightAt = heightAt,
    sunDir: Vector3Like = { x: 0, y: 1, z: 0 },
  ): Steps<VegetationSystem> {
    const plants = new VegetationSystem(world, heightAt, profile, photos, groundAt, sunDir);
    let isMade = false;
    try {
      yield* plants.#makeForms(models);
      isMade = true;
      return plants;
    } finally {
      if (!isMade) plants.dispose();
    }
  }

  *#makeForms(models: WorldModels): Steps {
    const {
      world,
      world: { theme },
      heightAt,
      groundAt,
    } = this;
    const materials = this.#materials;
    const isLow = isLowVegetation(this.#profile);
    const { treeNear, treeFar, modelNear } = this.#profile;
    const catalog = vegetationModels(theme.id);
    // Cities have fewer models: between houses one sees few trees, and the houses need the rest of a frame.
    const caps = modelCaps[isLow ? "low" : modelNear < 150 || world.def.city ? "mid" : "high"];
    for (const form of plantForms(theme, materials)) {
      const { kind, near, far, material, shadow, palette, nearF, farF, budget } = form;
      const all = (catalog.get(kind) ?? []).filter(({ name }) => models.has(name));
      const entries = topByWeight(all, caps[kind]);
      if (entries.length > 0) {
        this.#addModels(
          kind,
          yield* modelLayers({ form, entries, models, theme, profile: this.#profile, scaly: materials.needle }),
          modelShares(all, entries, models),
          isLow,
        );
        continue;
      }
      const nearR = treeNear * nearF;
      const layer = this.#add(
        kind,
        new VegetationLayer({
          near: near(),
          far: far?.(),
          material,
          shadow,
          palette,
          nearR,
          farR: Math.max(nearR, treeFar * farF),
          nearF,
          nearCapacity: Math.round(5000 * budget),
          farCapacity: Math.round(16_000 * budget),
        }),
      );
      this.kinds.push({ kind, layers: [layer] });
    }
    this.#addVines(materials);
    yield;
    this.#fieldTiles = makeFieldTiles(world, models, materials, this.#profile, heightAt);
    for (const layer of new Set([...this.#fieldTiles.values()].flat().map((tile) => tile.layer)))
      this.#add("crop", layer);
    this.#feet = this.#add("crop", plantFeetLayer(groundAt));
    const isSnowy = themeClimate(theme.id) === "frost";
    this.#farShades = this.#add(
      "crop",
      farShadesLayer(
        isSnowy
          ? new Color(theme.ground.snow)
          : earthColour(theme.ground.grass, theme.ground).multiplyScalar(grassLight),
        isSnowy,
      ),
    );
    for (const layer of [this.#feet, this.#farShades]) [layer.nearR, layer.farR] = layer.radii!(this.#profile);
    yield;
    this.grass = new GroundCover({
      world,
      uniforms: this.uniforms,
      heightAt,
      groundAt,
      radius: this.#grassM,
      models,
      low: isLow,
    });
    if (this.grass.meshes.length > 0) this.group.add(...this.grass.meshes);
  }

  get tileCount(): number {
    return this.#tiles.count;
  }
  get #loadM(): number {
    return this.#profile.treeFar + tileM;
  }
  get #grassM(): number {
    return this.world.def.city ? Math.min(lawnM, this.#profile.grass) : this.#profile.grass;
  }

  /**
   * Plants tiles for `budgetMs` milliseconds, the nearest first and at least one. Returns true when none is missing.
   */
  stream(x: number, z: number, budgetMs: number): boolean {
    this.#tiles.moveTo(x, z, this.#loadM, this.#giveUp);
    const startMs = performance.now();
    let hasLoaded = false;
    for (let tile = this.#tiles.next(); tile; tile = this.#tiles.next()) {
      this.loadTile(tile.ix, tile.iz);
      hasLoaded = true;
      if (performance.now() - startMs > budgetMs) break;
    }
    if (hasLoaded) this.#lastX = unfit;
    return this.#tiles.isComplete;
  }

  /**
   * Refreshes one layer per frame, once the camera has moved or turned, and more on a fast ride or a slow machine,
   * where plants would otherwise be gone before their next form is there. After a cut, all are refreshed at once: what
   * was behind the camera isn't there yet, and would come back kind by kind.
   */
  update(time: number, { x, z }: Vector3, dirX: number, dirZ: number): void {
    this.uniforms.uTime.value = time;
    if (this.grass.radius > 0) this.grass.refresh(x + coverAheadM * dirX, z + coverAheadM * dirZ);
    const {
      layers,
      layers: { length },
    } = this;
    const due = (length / roundM) * Math.sqrt((x - this.#atX) ** 2 + (z - this.#atZ) ** 2);
    this.#atX = x;
    this.#atZ = z;
    const turned = 1 - (dirX * this.#lastDirX + dirZ * this.#lastDirZ);
    // A round that has begun goes on when the camera turns back: otherwise its first layers would wait too long for
    // their next turn.
    if (this.#turn === 0 && (x - this.#lastX) ** 2 + (z - this.#lastZ) ** 2 < refreshStepM ** 2 && turned < refreshTurn)
      return;
    const isCut = turned > cutTurn || due > length;
    if (isCut) this.#turn = 0;
    const end = isCut ? length : Math.min(length, this.#turn + Math.max(1, due));
    while (this.#turn < end) layers[this.#turn++].refresh(x, z, dirX, dirZ);
    if (this.#turn === length) this.#keepView(x, z, dirX, dirZ);
  }

  refreshAll({ x, z }: Vector3, dirX: number, dirZ: number): void {
    for (const layer of this.layers) layer.refresh(x, z, dirX, dirZ);
    if (this.grass.radius > 0) this.grass.refresh(x + coverAheadM * dirX, z + coverAheadM * dirZ, true);
    this.#keepView(x, z, dirX, dirZ);
  }

  setQuality(wanted: VegetationProfile): void {
    const profile = (this.#profile = capTreeFar(wanted));
    const { treeNear, treeFar, modelNear, shadowR } = profile;
    const isLow = isLowVegetation(profile);
    setShortModelRange(isLow);
    uVinesTo.value = vineRadii(profile)[1];
    for (const layer of this.layers) {
      if (layer.radii) {
        [layer.nearR, layer.farR] = layer.radii(profile);
        continue;
      }
      const { nearF, fromModel, hasMid, heavy, bulk, far } = layer;
      layer.density = densityOf(layer, isLow);
      layer.nearR = (fromModel ? Math.min(treeNear, modelNear) : treeNear) * nearF;
      if (hasMid) {
        layer.midR = midStageRadius(profile, nearF);
        layer.nearR = fullModelRadius(profile) * nearF * bulk;
      }
      if (heavy) layer.nearR = Math.min(layer.nearR, heavyModelRadius(profile, nearF));
      layer.farR = far ? Math.max(layer.nearR, treeFar) : layer.nearR;
      layer.shadowFar = far ? shadowR : 0;
    }
    this.#tiles.listAnew();
    this.#lastX = unfit;
    this.grass.setLow(isLow);
    this.grass.setRadius(this.#grassM);
    for (const mesh of this.grass.meshes) mesh.visible = profile.grass > 0;
  }

  loadTile(ix: number, iz: number): void {
    const key = cellKey(ix, iz);
    const grown = this.#growth.tile(ix, iz);
    const feet: number[] = [];
    const shades: TileShades = { items: [], slopes: [] };
    const dRoadAt = (x: number, z: number) => this.world.grid.dRoadAt(x, z);
    const shadeGround = { groundAt: this.groundAt, heightAt: this.heightAt, isWood: grown.isWood, sunDir: this.sunDir };
    const plant = (layer: VegetationLayer, items: Float32Array) => {
      layer.setTile(key, items);
      addFeet(feet, items, layer.footM, this.groundAt, dRoadAt);
      if (layer.crown) addFarShades(shades, items, layer.crown, shadeGround);
    };
    for (const {
      kind,
      layers: [first, ...others],
      split,
    } of this.kinds) {
      const items = grown.of(kind);
      if (split) {
        const lists = items.length > 0 ? split(items, grown.isWood) : undefined;
        [first, ...others].forEach((layer, i) => plant(layer, lists?.[i] ?? nothing));
      } else {
        plant(first, kind === "rock" ? fitRocksToGround(items, rockRadiusM, this.heightAt, this.#nodeAt) : items);
      }
    }
    this.#feet.setTile(key, Float32Array.from(feet));
    this.#farShades.setTile(key, Float32Array.from(shades.items), Float32Array.from(shades.slopes));
    for (const [layer, items] of cropFieldTile(this.world, this.#fieldTiles, this.heightAt, ix, iz))
      layer.setTile(key, Float32Array.from(items));
    this.#tiles.add({ ix, iz });
  }

  dispose(): void {
    // Reset for the next world, which is furnished before it has plants.
    setShortModelRange(false);
    uVinesTo.value = 0;
    for (const layer of this.layers) layer.dispose();
    // There is no grass if the world was given up while its forms were made.
    (this.grass as GroundCover | undefined)?.dispose();
    for (const material of Object.values<Material>(this.#materials)) material.dispose();
    this.#tiles.clear();
    this.group.clear();
  }

  #add(kind: ScatterKind, layer: VegetationLayer): VegetationLayer {
    layer.kind = kind;
    this.layers.push(layer);
    this.group.add(layer.group);
    return layer;
  }

  #addModels(kind: PlantKind, made: readonly ModelLayer[], shares: readonly ModelShare[], isLow: boolean): void {
    const { grid, def } = this.world;
    for (const { layer } of made) {
      this.#add(kind, layer);
      layer.density = densityOf(layer, isLow);
    }
    const split: VegetationKind["split"] = (items, isWood) =>
      splitByModel(
        items,
        shares,
        def.seed + 13 * kind.length,
        (x, z) => grid.dRoadAt(x, z),
        isTree(kind) ? isWood : undefined,
      );
    this.kinds.push({
      kind,
      layers: made.map(({ layer }) => layer),
      split:
        kind === "rock"
          ? (items, isWood) =>
              split(items, isWood).map((list, i) =>
                fitRocksToGround(list, made[i].radiusM, this.heightAt, this.#nodeAt),
              )
          : split,
    });
  }

  #addVines({ vine: material, leafShadow: shadow }: PlantMaterials): void {
    const { scatter, fields } = this.world.theme;
    const vines = scatter.crops > 0 ? fields?.crops.find(({ kind }) => kind === "vines") : undefined;
    if (!vines) return;
    const [nearR, farR] = vineRadii(this.#profile);
    uVinesTo.value = farR;
    const layer = this.#add(
      "vine",
      new VegetationLayer({
        near: vineRowGeometry(true, 71),
        far: vineRowGeometry(false, 72),
        material,
        shadow,
        palette: vinePalette(vines.row),
        nearR,
        farR,
        nearCapacity: 1500,
        farCapacity: 16_000,
      }),
    );
    Object.assign(layer, { ground: this.heightAt, farCalm: 0.6, radii: vineRadii, thin: 0.3 });
    this.kinds.push({ kind: "vine", layers: [layer] });
  }

  #keepView(x: number, z: number, dirX: number, dirZ: number): void {
    this.#turn = 0;
    this.#lastX = x;
    this.#lastZ = z;
    this.#lastDirX = dirX;
    this.#lastDirZ = dirZ;
  }
}

const densityOf = ({ fromModel, kind }: VegetationLayer, isLow: boolean) =>
  fromModel && isLow ? (lowModeDensity[kind] ?? 1) : 1;

/** Six tints of the colour that a crop's rows have. */
function vinePalette(row: number): Color[] {
  const leaf = new Color(row).multiplyScalar(1.14);
  return [
    [1, 1, 1],
    [1.14, 1.14, 1.14],
    [0.84, 0.84, 0.84],
    [1.16, 1.08, 0.74],
    [0.9, 0.98, 1.12],
    [1.02, 1.16, 0.86],
  ].map(([r, g, b]) => new Color(leaf.r * r, leaf.g * g, leaf.b * b));
}
