import type { Place } from "../../records";
import { tileM } from "../../space/cells";
import { type TerrainScene, TerrainTile } from "./terrainTile";

const tilesPerSide = 4;
export const tilesPerChunk = tilesPerSide ** 2;
export const chunkM = tileM * tilesPerSide;

/** Sixteen tiles of ground, and one mesh that stands for all of them far away. */
export class TerrainChunk {
  readonly whole: TerrainTile;
  readonly tiles: readonly TerrainTile[];
  /** Share of its height that the chunk has, 0 to 1. It sinks where the built land ends. */
  risen = 0;
  /** Whether any tile may have been built. */
  hasTiles = false;

  constructor(scene: TerrainScene, cx: number, cz: number) {
    const origin: Place = [cx * chunkM, cz * chunkM];
    this.whole = new TerrainTile(scene, cx, cz, origin, chunkM);
    this.tiles = Array.from(
      { length: tilesPerChunk },
      (_, k) =>
        new TerrainTile(
          scene,
          cx * tilesPerSide + (k % tilesPerSide),
          cz * tilesPerSide + Math.floor(k / tilesPerSide),
          origin,
          tileM,
          this.whole,
        ),
    );
  }

  /** Height on the triangles of the finest level that is built; undefined without any. */
  heightAt(x: number, z: number): number | undefined {
    const tile =
      this.tiles[Math.floor((z - this.whole.z0) / tileM) * tilesPerSide + Math.floor((x - this.whole.x0) / tileM)];
    return tile.heightAt(x, z) ?? this.whole.heightAt(x, z);
  }

  dispose(): void {
    this.whole.dispose();
    for (const tile of this.tiles) tile.dispose();
  }
}
