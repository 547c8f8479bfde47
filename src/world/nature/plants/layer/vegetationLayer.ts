import { type BufferGeometry, Color, Group, type InstancedMesh, type Material, Vector4 } from "three";
import { clamp } from "../../../../core/numbers";
import type { HeightAt, SightData } from "../../../landscape/buildSite";
import type { QualityPreset } from "../../../quality/preset";
import type { ScatterKind } from "../../../records";
import type { MirrorData } from "../../../shaders/mirrors";
import { tileM } from "../../../space/cells";
import { PlantMesh, type Variety } from "./plantMesh";
import { ShadowReach } from "./shadowReach";
import { stageFadeMaterial, type StageFade } from "./stageFade";
import { isThinnedOut } from "./thinning";
import { vineSlopes } from "./vineSlopes";

/** Metres that the camera may move before the next refresh. */
const marginM = 16;
const casterM = 70;
/** Metres behind the camera from where on no crown reaches into the picture. */
const crownM = 20;
/** Numbers for each plant: x, y, z, yaw, scale, pick. */
export const itemSize = 6;

export type VegetationProfile = QualityPreset["veg"];

export interface LayerOptions {
  near: BufferGeometry;
  /** Form for the distance. Without one, the near form shrinks away. */
  far?: BufferGeometry;
  material: Material;
  /** Material for shadow maps; by default three's own. */
  shadow?: Material;
  /** Tints, at least one. */
  palette: readonly Color[];
  nearR: number;
  farR: number;
  nearCapacity: number;
  farCapacity: number;
  /** Factor on the near radius that plants usually have. */
  nearF?: number;
  fromModel?: boolean;
  mid?: { geometry: BufferGeometry; endR: number; capacity: number };
  variety?: Variety;
}

/** Size of a tree at scale 1. `girth` is how far its leaves reach out for each metre of height. */
export interface Crown {
  heightM: number;
  girth: number;
}

interface Stage extends StageFade {
  geo: BufferGeometry;
  mesh: InstancedMesh;
}

/** Middle of a tile and what stands in it. */
interface Tile {
  key: number;
  x: number;
  z: number;
  items: Float32Array;
  slopes?: Float32Array;
}

const bandM = (boundM: number) => Math.max(4, 0.06 * boundM);

/**
 * All plants of one shape around the rider, in up to three levels of detail. Between two refreshes, only the shader
 * fades and shrinks them.
 */
export class VegetationLayer {
  readonly group = new Group();
  readonly stages: Stage[] = [];
  readonly palette: readonly Color[];
  nearR: number;
  midR: number;
  farR: number;
  readonly nearF: number;
  readonly fromModel: boolean;
  readonly hasMid: boolean;
  kind: ScatterKind = "broadleaf";
  /** Share of the plants that are drawn. */
  density = 1;
  heavy = false;
  /** How many times further than others the full form reaches. */
  bulk = 1;
  /** How far plants of the second stage cast shadows; 0 is never. */
  shadowFar = 0;
  /** Gives this layer radii of its own, in place of the usual ones. */
  radii: ((profile: VegetationProfile) => readonly [near: number, far: number]) | undefined;
  /** Share of the plants that is gone at the far end. */
  thin = 0.8;
  /** Radius of the ground that a plant of scale 1 stands on; 0 for what has no foot. */
  footM = 0;
  /** Only for trees that have a shadow also far away. */
  crown: Crown | undefined;
  /** Lays each plant on the slope of this ground. */
  ground: HeightAt | undefined;
  /** How much the last stage's tints are like the first of the palette, 0 to 1. */
  farCalm = 0;
  /** Sorted by their keys, which rise with x and then with z. */
  readonly #tiles: Tile[] = [];
  readonly #meshes: PlantMesh[] = [];
  readonly #bounds = [0, 0, 0, 0];
  /** Squares of the distances between which a stage takes a plant. */
  readonly #from = [0, 0, 0];
  readonly #to = [0, 0, 0];
  /**
   * Place and direction of the camera: x, z, dirX, dirZ. Passed on for each tile, these numbers would leave garbage.
   */
  readonly #view = new Float64Array(4);
  readonly #shadows: ShadowReach;

  constructor({
    near,
    far,
    material,
    shadow,
    palette,
    nearR,
    farR,
    nearCapacity,
    farCapacity,
    nearF = 1,
    fromModel = false,
    mid,
    variety,
  }: LayerOptions) {
    this.palette = palette;
    this.nearR = nearR;
    this.farR = farR;
    this.midR = mid?.endR ?? nearR;
    this.nearF = nearF;
    this.fromModel = fromModel;
    this.hasMid = mid !== undefined && far !== undefined;
    this.#shadows = new ShadowReach(near, marginM);
    const forms = [
      { geo: near, max: nearCapacity, first: 256 },
      ...(mid && far ? [{ geo: mid.geometry, max: mid.capacity, first: 1024 }] : []),
      ...(far ? [{ geo: far, max: farCapacity, first: 1024 }] : []),
    ];
    for (const [i, { geo, max, first }] of forms.entries()) {
      const stage = { fade: new Vector4(), mode: new Vector4() };
      // Simpler shape that replaces this one in mirrors, and where the camera looks for what hides the rider. The last
      // of several forms has none: it is too far away to hide anybody.
      const sight = forms.length === 1 ? undefined : (forms[i + 1]?.geo ?? null);
      this.stages.push({
        geo,
        ...stage,
        mesh: this.#addMesh(geo, stageFadeMaterial(material, stage), Math.min(first, max), max, i < 2, sight),
      });
      this.stages[i].mesh.customDepthMaterial = shadow;
      this.#meshes[i].variety = variety;
    }
    this.updateFade();
  }

  get near(): InstancedMesh {
    return this.stages[0].mesh;
  }
  get far(): InstancedMesh | undefined {
    return this.stages.length > 1 ? this.stages.at(-1)!.mesh : undefined;
  }
  get all(): InstancedMesh[] {
    return this.#meshes.map(({ mesh }) => mesh);
  }
  /** Number of triangles that are drawn now, without shadows. */
  get triangles(): number {
    return this.#meshes.reduce(
      (sum, { mesh: { count, geometry } }) =>
        sum + (count * (geometry.index ?? geometry.attributes.position).count) / 3,
      0,
    );
  }

  /** Where each stage ends and the next begins, in metres. Returns the same array each time. */
  bounds(): readonly number[] {
    const {
      nearR,
      midR,
      farR,
      stages: { length },
      hasMid,
    } = this;
    const bounds = this.#bounds;
    bounds[length] = farR;
    if (length > 1) bounds[1] = Math.min(nearR, farR);
    if (hasMid) bounds[2] = Math.min(farR, Math.max(bounds[1], midR));
    return bounds;
  }

  updateFade(): void {
    const { stages, farR, thin } = this;
    const bounds = this.bounds();
    const last = stages.length - 1;
    for (let i = 0; i <= last; i++) {
      const { fade, mode } = stages[i];
      const end = bounds[i + 1];
      fade.set(
        i === 0 ? -2 : bounds[i] - bandM(bounds[i]),
        i === 0 ? -1 : bounds[i],
        i < last ? end - bandM(end) : farR - Math.max(10, 0.18 * farR),
        end,
      );
      mode.set(i < last ? 1 : 0, bounds[last], Math.max(bounds[last] + 1, farR), i === last && last > 0 ? thin : 0);
    }
  }

  /**
   * Sets the plants of a tile; an empty list removes the tile. `slopes`: how much the ground under each plant rises
   * along the plant's own z and x axes.
   */
  setTile(key: number, items: Float32Array, slopes = this.ground && vineSlopes(items, this.ground)): void {
    this.removeTile(key);
    if (items.length === 0) return;
    const x = (Math.floor(key / 65536) - 32768 + 0.5) * tileM;
    const z = ((key % 65536) - 32768 + 0.5) * tileM;
    this.#tiles.splice(this.#placeOf(key), 0, { key, x, z, items, slopes });
  }

  removeTile(key: number): void {
    const at = this.#placeOf(key);
    if (this.#tiles[at]?.key === key) this.#tiles.splice(at, 1);
  }

  /** Writes anew which plants are drawn for a camera that looks along (dirX, dirZ). */
  refresh(camX: number, camZ: number, dirX: number, dirZ: number, allowGrow = true): void {
    this.updateFade();
    const {
      stages: { length },
      farR,
    } = this;
    const bounds = this.#bounds;
    for (let i = 0; i < length; i++) {
      this.#from[i] = i === 0 ? -1 : Math.max(0, bounds[i] - bandM(bounds[i]) - marginM) ** 2;
      // A stage that ends at 0 m is left out.
      this.#to[i] = bounds[i + 1] > 0 ? (bounds[i + 1] + marginM) ** 2 : -1;
      (this.stages[i].mesh.userData as MirrorData).withinM = bounds[i + 1] + 2 * marginM;
    }
    this.#shadows.ask();
    for (const plants of this.#meshes) plants.empty();
    const reachM = farR + marginM + tileM / 2;
    const view = this.#view;
    view[0] = camX;
    view[1] = camZ;
    view[2] = dirX;
    view[3] = dirZ;
    for (let i = 0; i < this.#tiles.length; i++) {
      const tile = this.#tiles[i];
      const dx = tile.x - camX;
      const dz = tile.z - camZ;
      if (Math.abs(dx) > reachM || Math.abs(dz) > reachM) continue;
      const away = Math.sqrt(dx * dx + dz * dz);
      if (away > 1.5 * tileM && (dx * dirX + dz * dirZ) / away < -0.45) continue;
      this.#writeTile(tile);
    }
    let hasGrown = false;
    for (const plants of this.#meshes) if (allowGrow && plants.growToFit()) hasGrown = true;
    if (hasGrown) this.refresh(camX, camZ, dirX, dirZ, false);
    else for (const plants of this.#meshes) plants.show();
  }

  grow(index: number, wanted: number): void {
    this.#meshes[index].grow(wanted);
  }

  dispose(): void {
    for (const geometry of new Set(this.stages.map(({ geo }) => geo))) geometry.dispose();
    for (const { mesh } of this.#meshes) {
      mesh.dispose();
      (mesh.material as Material).dispose();
    }
    this.#tiles.length = 0;
    this.group.clear();
  }

  #addMesh(
    geometry: BufferGeometry,
    material: Material,
    capacity: number,
    max: number,
    castShadow: boolean,
    sight: SightData["sight"],
  ): InstancedMesh {
    const plants = new PlantMesh(geometry, material, capacity, max);
    const { mesh } = plants;
    mesh.castShadow = castShadow;
    if (sight !== undefined) mesh.userData.sight = sight;
    Object.assign(mesh.userData, { withinM: Infinity, ...(sight && { mirrored: sight }) } satisfies MirrorData);
    this.group.add(mesh);
    this.#meshes.push(plants);
    if (castShadow) this.#shadows.bind(plants);
    return mesh;
  }

  #placeOf(key: number): number {
    let [low, high] = [0, this.#tiles.length];
    while (low < high) {
      const middle = (low + high) >> 1;
      if (this.#tiles[middle].key < key) low = middle + 1;
      else high = middle;
    }
    return low;
  }

  #writeTile({ items, slopes }: Tile): void {
    const view = this.#view;
    const camX = view[0];
    const camZ = view[1];
    const dirX = view[2];
    const dirZ = view[3];
    const {
      palette,
      density,
      farR,
      thin,
      shadowFar,
      nearR,
      stages: { length },
    } = this;
    const last = length - 1;
    const reachSq = (farR + marginM) ** 2;
    const thinFrom = this.#bounds[last];
    const thinM = Math.max(thinFrom + 1, farR) - thinFrom;
    const casterSq = Math.min(casterM, nearR) ** 2;
    for (let at = 0; at < items.length; at += itemSize) {
      const x = items[at];
      const z = items[at + 2];
      const dx = x - camX;
      const dz = z - camZ;
      const awaySq = dx * dx + dz * dz;
      if (awaySq > reachSq || (density < 1 && (items[at + 5] * 13.37) % 1 > density)) continue;
      let stagesHere = length;
      const away = Math.sqrt(awaySq);
      const isBehind = dx * dirX + dz * dirZ < -0.3 * away;
      if (last > 0 && awaySq > thinFrom * thinFrom) {
        if (isBehind || isThinnedOut(x, z, 1 - thin * clamp((away - marginM - thinFrom) / thinM, 0, 1)))
          stagesHere = last;
      }
      for (let i = 0; i < stagesHere; i++) {
        if (awaySq <= this.#from[i] || awaySq > this.#to[i]) continue;
        // Where two stages overlap, only one of them casts a tree's shadow.
        const isCasting = i === 0 ? awaySq < casterSq : i === 1 && awaySq >= casterSq && awaySq < shadowFar * shadowFar;
        // Behind the camera, only shadows are seen.
        if (isBehind && !isCasting && away > crownM) continue;
        this.#meshes[i].add(
          items,
          at,
          slopes,
          palette,
          last > 0 && i === last ? this.farCalm : 0,
          isCasting ? this.#shadows : undefined,
        );
      }
    }
  }
}
