import type { DataTexture, IUniform, Vector3 } from "three";
import { Vector4 } from "three";
import { Disposer } from "../../../core/disposer";
import { Emitter, type Unsubscribe } from "../../../core/emitter";
import { type Tier, tierIndex } from "../../quality/tiers";
import {
  loadPhoto,
  packGreyLayers,
  packNormalPair,
  type PackLayer,
  type PhotoEntry,
  photoTexture,
  tintVector,
} from "./packPhotos";
import { type ReadPhoto, readPhotoBytes } from "./photoBytes";
import type { PhotoFiles, TexturePack } from "./texturePack";
import { baseTexturePack } from "./texturePacks";

type Group = "terrain" | "macro" | "build" | "nor" | "road";

/**
 * The photos of one world, finer on better tiers. They arrive one after another and take the place of neutral
 * stand-ins; a photo that fails leaves its stand-in. Uniforms ending in `Nor` hold normals, those beginning with `m`
 * the mean of each channel.
 */
export class PhotoTexturePacks {
  /**
   * Whether photos and normal maps are loaded. Decided at the start: a world that begins on the lowest tier never loads
   * photos, one on the next tier never normal maps.
   */
  readonly on: boolean;
  readonly normals: boolean;
  readonly #own = new Disposer();
  /** Photos of rock, forest floor, soil and stubble, one in each channel. */
  readonly tTerrain = this.#standIn(255);
  readonly mTerrain = means();
  /** Photos of the land taken from the air. */
  readonly tMacro = this.#standIn(255);
  readonly mMacro = means();
  /** Photos of surface kinds 1 to 4 in the first texture, of kinds 5 to 8 in the second. */
  readonly tBuild = this.#standIn(255);
  readonly mBuild = means();
  readonly tBuild2 = this.#standIn(255);
  readonly mBuild2 = means();
  /** Normal maps of rock in the first two channels, of forest floor in the others. */
  readonly tTerrainNor = this.#standIn(128);
  readonly tFieldNor = this.#standIn(128);
  /**
   * Photos of stone walls, pavements and cobbles. Their normals point up the picture and their rows run down: use a
   * negative `normalScale.y`.
   */
  readonly road: { stone?: PhotoEntry; walk?: PhotoEntry; cobble?: PhotoEntry } = {};
  /** Tints of surface kinds 7 and 8. */
  readonly tint7: IUniform<Vector3>;
  readonly tint8: IUniform<Vector3>;

  readonly #onLoad = new Emitter();
  readonly #sizes: Record<Group, number> = { terrain: 0, macro: 0, build: 0, nor: 0, road: 0 };
  #loading = Promise.resolve();
  #isDisposed = false;

  constructor(
    tier: Tier,
    readonly city: boolean,
    readonly set: TexturePack = baseTexturePack,
    readonly read: ReadPhoto = readPhotoBytes,
  ) {
    this.on = tier !== "low";
    this.normals = tierIndex(tier) >= tierIndex("high");
    this.tint7 = { value: tintVector(set.rockTint) };
    this.tint8 = { value: tintVector(set.wall.tint) };
    this.want(tier);
  }

  /** Loads what a better tier shows finer. Nothing gets coarser again. */
  want(tier: Tier): void {
    if (!this.on || tier === "low") return;
    const { set, read } = this;
    const size = tierIndex(tier) >= tierIndex("high") ? 1024 : 512;
    const groundSize = tier === "ultra" ? 2048 : size;
    if (this.#grows("terrain", groundSize)) {
      const rock = groundSize >= 2048 && set.rock2k !== null ? set.rock2k : set.terrain[0];
      this.#queueLayer(this.tTerrain, this.mTerrain, [rock, ...set.terrain.slice(1)], groundSize);
    }
    if (this.#grows("macro", size)) this.#queueLayer(this.tMacro, this.mMacro, set.macro, size);
    if (this.#grows("build", size)) {
      this.#queueLayer(this.tBuild, this.mBuild, set.build, size);
      this.#queueLayer(this.tBuild2, this.mBuild2, set.build2, size);
    }
    if (this.normals && this.#grows("nor", size)) {
      this.#queue(async () =>
        this.#install(this.tTerrainNor, await packNormalPair(read, set.terrainNor[0], set.terrainNor[1], size)),
      );
      const { fieldNor } = set;
      if (fieldNor !== undefined)
        this.#queue(async () => this.#install(this.tFieldNor, await packNormalPair(read, fieldNor, undefined, size)));
    }
    if (this.#grows("road", size)) {
      this.#queueRoad("stone", set.wall, size, set.wall.contrast);
      if (this.city) {
        // Slabs lie flat, with fine joints: at full contrast their lit edges stand up like loose plates.
        this.#queueRoad("walk", { map: set.walk }, size, 0.5);
        this.#queueRoad("cobble", set.cobble, size);
      }
    }
  }

  /** Calls the listener at once, and after each step of loading. */
  onLoad(listener: () => void): Unsubscribe {
    const stop = this.#onLoad.on(listener);
    listener();
    return stop;
  }

  /** Resolves once all that is wanted so far has arrived or failed. */
  ready(): Promise<void> {
    return this.#loading;
  }

  get gpuMB(): number {
    const { stone, walk, cobble } = this.road;
    const textures = new Set([
      ...[this.tTerrain, this.tMacro, this.tTerrainNor, this.tFieldNor, this.tBuild, this.tBuild2].map(
        ({ value }) => value,
      ),
      ...[stone?.map, stone?.normal, walk?.map, cobble?.map, cobble?.normal].filter((texture) => texture !== undefined),
    ]);
    // A third more for the mipmaps.
    return (
      Array.from(textures, ({ image }) => image.width * image.height * 4 * 1.333).reduce((sum, bytes) => sum + bytes) /
      2 ** 20
    );
  }

  dispose(): void {
    this.#isDisposed = true;
    this.#onLoad.clear();
    this.#own.dispose();
  }

  #standIn(byte: number): IUniform<DataTexture> {
    return { value: this.#own.own(photoTexture(new Uint8Array(4).fill(byte), 1)) };
  }

  #grows(group: Group, size: number): boolean {
    if (size <= this.#sizes[group]) return false;
    this.#sizes[group] = size;
    return true;
  }

  #queue(load: () => Promise<void>): void {
    this.#loading = this.#loading.then(async () => {
      if (this.#isDisposed) return;
      await load().catch(warn);
      // Nobody listens after `dispose`.
      try {
        this.#onLoad.emit();
      } catch (error) {
        warn(error);
      }
    });
  }

  #queueLayer(texture: IUniform<DataTexture>, mean: IUniform<Vector4>, files: readonly string[], size: number): void {
    this.#queue(async () => {
      const layer: PackLayer | undefined = await packGreyLayers(this.read, files, size);
      this.#install(texture, layer?.tex);
      if (layer) mean.value.copy(layer.mean);
    });
  }

  #queueRoad(
    kind: keyof PhotoTexturePacks["road"],
    { map, normal }: Partial<PhotoFiles> & Pick<PhotoFiles, "map">,
    size: number,
    contrast?: number,
  ): void {
    this.#queue(async () => {
      const [photo, normals] = await Promise.all([
        loadPhoto(this.read, map, size, true, contrast),
        this.normals && normal !== undefined ? loadPhoto(this.read, normal, size, false) : undefined,
      ]);
      for (const texture of [photo?.map, normals?.map]) if (texture) this.#own.own(texture);
      if (photo && !this.#isDisposed) this.road[kind] = { ...photo, normal: normals?.map };
    });
  }

  /**
   * Shows a texture that has arrived. The one it replaces stays until `dispose`, since copies of it may still be drawn.
   * A texture that arrives after `dispose` is freed at once.
   */
  #install(uniform: IUniform<DataTexture>, texture: DataTexture | undefined): void {
    if (!texture) return;
    this.#own.own(texture);
    if (!this.#isDisposed) uniform.value = texture;
  }
}

const means = (): IUniform<Vector4> => ({ value: new Vector4(1, 1, 1, 1) });

function warn(error: unknown): void {
  console.warn("Fototextur", error);
}
