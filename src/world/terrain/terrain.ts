import { Group, type Material } from "three";
import type { WorldLayout } from "../records";
import { cellKey, tileM, toSquare } from "../space/cells";
import { finerLand } from "./tiles/coarserForm";
import type { LandEnd } from "./tiles/landEnd";
import { chunkM, TerrainChunk, tilesPerChunk } from "./tiles/terrainChunk";
import type { TerrainScene, TerrainTile } from "./tiles/terrainTile";
import { type TerrainLevel, terrainLevels } from "./tiles/tileLevel";

/** How far away land is added, begins to rise, has come down to the horizon, and is dropped. */
const plains = { reachM: 1010, riseM: Infinity, endM: 1150, dropM: 1400 };
/**
 * Distances for land higher than `lowM`. It stands out of the haze, where riders would see it shoot out of the ground:
 * it comes up over a long way.
 */
const mountains: typeof plains = { reachM: 2250, riseM: 2100, endM: 2390, dropM: 2640 };
const lowM = 100;
/** Distance up to which things are placed on the ground as it is drawn. */
const placedM = 1010;
/** Metres beyond its own distance for which finer ground is kept, since the road may turn back. */
const keptM = 300;
const extraReachM = 420;
const extraDropM = 720;
/**
 * A camera that moves further than this between two updates has jumped: land around its new place stands at once
 * instead of rising.
 */
const jumpM = 100;
/** The ground is only looked at again once the camera has moved this far. */
const deadBandM = 3;

interface Point {
  x: number;
  z: number;
}

const noPoints: readonly Point[] = [];

/** A level of a tile that is wanted and missing. Requests with the lowest weight are built first. */
interface Request {
  tile: TerrainTile;
  level: TerrainLevel;
  weight: number;
}

/** The ground around the rider, built a little in each frame: fine near by, one mesh for 512 m far away. */
export class Terrain {
  readonly group = new Group();
  /** No piece is drawn finer than at this level. */
  minLod = 0;
  /** Within these distances the finest and the middle level are wanted. */
  near0 = 200;
  near1 = 560;
  /** How many pieces the last `update` left for later. */
  missing = 0;
  readonly #scene: TerrainScene;
  readonly #chunks = new Map<number, TerrainChunk>();
  readonly #land: typeof plains;
  #lastX = 1e12;
  #lastZ = 1e12;
  #pending = true;
  /**
   * Whether all land around was built once, and the camera has not jumped since. Only then does new land rise slowly.
   */
  #isRiding = false;

  constructor(
    world: WorldLayout,
    material: Material,
    private readonly end?: LandEnd,
  ) {
    this.group.name = "terrain";
    this.#scene = { world, group: this.group, material };
    const { noiseAmp, riseCap, ridgeAmp } = world.theme.shape;
    this.#land = noiseAmp + riseCap + ridgeAmp > lowM ? mountains : plains;
  }

  get tileCount(): number {
    return this.#chunks.size * tilesPerChunk;
  }

  /** Makes the next `update` look again, as after a change of the levels' distances. */
  invalidate(): void {
    this.#pending = true;
  }

  /** Builds for about `budgetMs` around the camera and the extra points. True when nothing was missing. */
  update(x: number, z: number, budgetMs: number, extra: readonly Point[] = noPoints): boolean {
    this.end?.update(this.#chunks, x, z, this.#land, this.#isRiding);
    const movedSq = (x - this.#lastX) ** 2 + (z - this.#lastZ) ** 2;
    if (!this.#pending && movedSq < deadBandM ** 2) return true;
    const endMs = performance.now() + budgetMs;
    this.#lastX = x;
    this.#lastZ = z;
    finerLand.uFinerM.value = this.near1;
    if (movedSq > jumpM ** 2) this.#isRiding = false;
    this.#addChunks(x, z, this.#land.reachM);
    for (const point of extra) this.#addChunks(point.x, point.z, extraReachM);
    this.#dropChunks(x, z, extra);

    const requests: Request[] = [];
    for (const chunk of this.#chunks.values()) this.#choose(chunk, x, z, requests);
    requests.sort((a, b) => a.weight - b.weight);
    let built = 0;
    while (built < requests.length && requests[built].tile.build(requests[built].level, endMs)) built++;
    this.missing = requests.length - built;
    this.#isRiding ||= requests.length === 0;
    this.#pending = requests.length > 0;
    return requests.length === 0;
  }

  /**
   * Height of the ground as it is drawn, so that things stand on it. Far ahead it is the land's own height: what is
   * placed there stays, and has to fit the ground once riders are near.
   */
  heightAt(x: number, z: number): number {
    return this.drawnHeightAt(x, z) ?? this.#scene.world.grid.heightAt(x, z);
  }

  /** Height of the ground as it is drawn; undefined far ahead and where none is built. */
  drawnHeightAt(x: number, z: number): number | undefined {
    const isFar = (x - this.#lastX) ** 2 + (z - this.#lastZ) ** 2 > placedM ** 2;
    return isFar
      ? undefined
      : this.#chunks.get(cellKey(Math.floor(x / chunkM), Math.floor(z / chunkM)))?.heightAt(x, z);
  }

  dispose(): void {
    for (const chunk of this.#chunks.values()) chunk.dispose();
    this.#chunks.clear();
    this.group.clear();
  }

  #addChunks(x: number, z: number, radiusM: number): void {
    for (let cx = Math.floor((x - radiusM) / chunkM); cx <= Math.floor((x + radiusM) / chunkM); cx++) {
      for (let cz = Math.floor((z - radiusM) / chunkM); cz <= Math.floor((z + radiusM) / chunkM); cz++) {
        const key = cellKey(cx, cz);
        if (this.#chunks.has(key) || toSquare(cx * chunkM, cz * chunkM, chunkM, x, z) > radiusM) continue;
        this.#chunks.set(key, new TerrainChunk(this.#scene, cx, cz));
      }
    }
  }

  #dropChunks(x: number, z: number, extra: readonly Point[]): void {
    for (const chunk of this.#chunks.values()) {
      const { x0, z0 } = chunk.whole;
      if (
        toSquare(x0, z0, chunkM, x, z) < this.#land.dropM ||
        extra.some((point) => toSquare(x0, z0, chunkM, point.x, point.z) < extraDropM)
      )
        continue;
      chunk.dispose();
      this.#chunks.delete(cellKey(x0 / chunkM, z0 / chunkM));
    }
  }

  /** Shows the best that there is of a chunk, and asks for what is missing. */
  #choose(chunk: TerrainChunk, x: number, z: number, requests: Request[]): void {
    const { whole, tiles } = chunk;
    const awayM = toSquare(whole.x0, whole.z0, chunkM, x, z);
    const isFar = awayM > this.near1 || this.minLod === 2;
    const isWhole = isFar || !tiles.every((tile) => tile.isBuilt);
    if (!whole.isBuilt) requests.push({ tile: whole, level: 2, weight: awayM / 4 });
    if (isWhole) whole.show(2);
    else whole.hide();
    chunk.hasTiles ||= !isFar;
    // Most chunks are far away and have no tiles to look after.
    if (!chunk.hasTiles) return;
    for (const tile of tiles) {
      const dx = tile.x0 + tileM / 2 - x;
      const dz = tile.z0 + tileM / 2 - z;
      const toCentre = Math.sqrt(dx * dx + dz * dz);
      const wanted = isFar ? 2 : this.#wantedLevel(tile, x, z);
      if (isWhole) tile.hide();
      else tile.show(wanted);
      if (!isFar && !tile.has(wanted))
        requests.push({ tile, level: wanted, weight: wanted === 2 ? toCentre / 4 : toCentre });
      if (toCentre <= this.near1 + keptM) continue;
      for (const level of terrainLevels) if (isFar || level < wanted) tile.drop(level);
    }
    if (awayM > this.near1 + keptM) chunk.hasTiles = false;
  }

  #wantedLevel({ x0, z0 }: TerrainTile, x: number, z: number): TerrainLevel {
    const distanceM = toSquare(x0, z0, tileM, x, z);
    return Math.max(distanceM < this.near0 ? 0 : distanceM < this.near1 ? 1 : 2, this.minLod) as TerrainLevel;
  }
}
