import { Group, type Material } from "three";
import type { WorldLayout } from "../records";
import { cellKey, tileM, toSquare } from "../space/cells";
import type { LandEnd } from "./tiles/landEnd";
import { chunkM, TerrainChunk } from "./tiles/terrainChunk";
import type { TerrainScene, TerrainTile } from "./tiles/terrainTile";
import type { TerrainLevel } from "./tiles/tileGeometry";

const reachM = 1010;
const extraReachM = 420;
const dropM = 1400;
const extraDropM = 720;
/** Whoever comes from further away finds all land there at once. */
const jumpM = 100;
/** A camera that moves less finds the ground as it was. */
const deadBandM = 3;

interface Point {
  x: number;
  z: number;
}

const noPoints: readonly Point[] = [];

/** A level of a tile that is wanted and missing, the lowest weight first. */
interface Request {
  tile: TerrainTile;
  level: TerrainLevel;
  weight: number;
  isHidden: boolean;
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
  readonly #tiles = new Map<number, TerrainTile>();
  readonly #chunks = new Map<number, TerrainChunk>();
  #lastX = 1e12;
  #lastZ = 1e12;
  #pending = true;
  /** Whether all was there once, and the camera only rides on. */
  #isRiding = false;

  constructor(world: WorldLayout, material: Material, private readonly end?: LandEnd) {
    this.group.name = "terrain";
    this.#scene = { world, group: this.group, material };
  }

  get tileCount(): number {
    return this.#tiles.size;
  }

  /** Makes the next `update` look again, as after a change of the levels' distances. */
  invalidate(): void {
    this.#pending = true;
  }

  /** Builds for about `budgetMs` around the camera and the extra points. True when nothing was missing. */
  update(x: number, z: number, budgetMs: number, extra: readonly Point[] = noPoints): boolean {
    this.end?.update(this.#chunks, x, z, this.#isRiding);
    const movedSq = (x - this.#lastX) ** 2 + (z - this.#lastZ) ** 2;
    if (!this.#pending && movedSq < deadBandM ** 2) return true;
    const endMs = performance.now() + budgetMs;
    this.#lastX = x;
    this.#lastZ = z;
    if (movedSq > jumpM ** 2) this.#isRiding = false;
    this.#addChunks(x, z, reachM);
    for (const point of extra) this.#addChunks(point.x, point.z, extraReachM);
    this.#dropChunks(x, z, extra);

    const requests: Request[] = [];
    for (const chunk of this.#chunks.values()) this.#choose(chunk, x, z, requests);
    requests.sort((a, b) => a.weight - b.weight);
    let built = 0;
    while (built < requests.length && requests[built].tile.build(requests[built].level, endMs)) {
      const { tile, level, isHidden } = requests[built++];
      if (!isHidden) tile.show(level);
    }
    this.missing = requests.length - built;
    let merged = false;
    for (const chunk of this.#chunks.values()) merged = chunk.merge() || merged;
    this.#isRiding ||= requests.length === 0;
    this.#pending = requests.length > 0 || merged;
    return requests.length === 0;
  }

  /** Of the ground as it is drawn, so that things stand on it. */
  heightAt(x: number, z: number): number {
    const tile = this.#tiles.get(cellKey(Math.floor(x / tileM), Math.floor(z / tileM)));
    return tile?.heightAt(x, z) ?? this.#scene.world.grid.heightAt(x, z);
  }

  dispose(): void {
    for (const chunk of this.#chunks.values()) chunk.dispose();
    this.#chunks.clear();
    this.#tiles.clear();
    this.group.clear();
  }

  #addChunks(x: number, z: number, radiusM: number): void {
    for (let cx = Math.floor((x - radiusM) / chunkM); cx <= Math.floor((x + radiusM) / chunkM); cx++) {
      for (let cz = Math.floor((z - radiusM) / chunkM); cz <= Math.floor((z + radiusM) / chunkM); cz++) {
        const key = cellKey(cx, cz);
        if (this.#chunks.has(key) || toSquare(cx * chunkM, cz * chunkM, chunkM, x, z) > radiusM) continue;
        const chunk = new TerrainChunk(this.#scene, cx, cz);
        chunk.isHidden = this.#isRiding && this.end !== undefined;
        this.#chunks.set(key, chunk);
        for (const tile of chunk.tiles) this.#tiles.set(tile.key, tile);
      }
    }
  }

  #dropChunks(x: number, z: number, extra: readonly Point[]): void {
    for (const [key, chunk] of this.#chunks) {
      const { x0, z0 } = chunk;
      if (toSquare(x0, z0, chunkM, x, z) < dropM || extra.some((point) => toSquare(x0, z0, chunkM, point.x, point.z) < extraDropM)) continue;
      for (const tile of chunk.tiles) this.#tiles.delete(tile.key);
      chunk.dispose();
      this.#chunks.delete(key);
    }
  }

  /** Shows the best that there is of a chunk, and asks for what is missing. */
  #choose(chunk: TerrainChunk, x: number, z: number, requests: Request[]): void {
    const isFar = toSquare(chunk.x0, chunk.z0, chunkM, x, z) > this.near1;
    if (!isFar) chunk.isHidden = false;
    else if (chunk.isMerged) chunk.isHidden = false;
    const { isHidden } = chunk;
    const isMerged = !isHidden && chunk.isMerged && (isFar || chunk.tiles.every((tile) => this.#wantedLevel(tile, x, z) === 2));
    for (const tile of chunk.tiles) {
      const wanted = isFar ? 2 : this.#wantedLevel(tile, x, z);
      const dx = tile.x0 + tileM / 2 - x;
      const dz = tile.z0 + tileM / 2 - z;
      const toCentre = Math.sqrt(dx * dx + dz * dz);
      if (tile.has(wanted)) {
        if (!isMerged && !isHidden) tile.show(wanted);
      } else {
        const coarser = wanted < 1 && tile.has(1) ? 1 : wanted < 2 && tile.has(2) ? 2 : undefined;
        if (coarser && !isMerged && !isHidden) tile.show(coarser);
        if (!coarser && wanted < 2) requests.push({ tile, level: 2, weight: toCentre / 4, isHidden });
        requests.push({ tile, level: wanted, weight: wanted === 2 ? toCentre / 4 : toCentre, isHidden });
      }
      if (toCentre <= this.near1 + 300) continue;
      if (wanted > 0) tile.drop(0);
      if (wanted > 1) tile.drop(1);
    }
    chunk.showMerged(isMerged);
  }

  #wantedLevel({ x0, z0 }: TerrainTile, x: number, z: number): TerrainLevel {
    const distanceM = toSquare(x0, z0, tileM, x, z);
    return Math.max(distanceM < this.near0 ? 0 : distanceM < this.near1 ? 1 : 2, this.minLod) as TerrainLevel;
  }
}
