import type { Mesh } from "three";
import { joinGeometries } from "../../mesh/joinGeometries";
import type { Place } from "../../records";
import { tileM } from "../../space/cells";
import { groundMesh, type TerrainScene, TerrainTile } from "./terrainTile";

const tilesPerSide = 4;
export const chunkM = tileM * tilesPerSide;

/** Sixteen tiles, which far away are drawn as one mesh. */
export class TerrainChunk {
  readonly x0: number;
  readonly z0: number;
  readonly tiles: readonly TerrainTile[];
  /** Nobody sees it before it is built and has arrived. */
  isHidden = false;
  /** The share of its height that it has at the end of the land, from 0 to 1. */
  risen = 0;
  readonly #scene: TerrainScene;
  #mesh: Mesh | undefined;

  constructor(scene: TerrainScene, cx: number, cz: number) {
    this.#scene = scene;
    this.x0 = cx * chunkM;
    this.z0 = cz * chunkM;
    const origin: Place = [this.x0, this.z0];
    this.tiles = Array.from({ length: tilesPerSide ** 2 }, (_, k) =>
      new TerrainTile(scene, cx * tilesPerSide + k % tilesPerSide, cz * tilesPerSide + Math.floor(k / tilesPerSide), origin));
  }

  get isMerged(): boolean {
    return this.#mesh !== undefined;
  }

  /** Once all tiles have their coarsest level. Gives true when it has made the mesh. */
  merge(): boolean {
    if (this.#mesh) return false;
    const parts = this.tiles.map((tile) => tile.geometryOf(2)).filter((part) => part !== undefined);
    if (parts.length < this.tiles.length) return false;
    const merged = joinGeometries(parts);
    if (!merged) return false;
    this.#mesh = groundMesh(merged, this.#scene.material, [this.x0, this.z0]);
    this.#scene.group.add(this.#mesh);
    return true;
  }

  /** Draws the one mesh in place of the tiles, or leaves the ground to them. */
  showMerged(isWanted: boolean): void {
    if (!this.#mesh) return;
    this.#mesh.visible = isWanted;
    if (isWanted) for (const tile of this.tiles) tile.hide();
  }

  dispose(): void {
    for (const tile of this.tiles) tile.dispose();
    this.#mesh?.removeFromParent();
    this.#mesh?.geometry.dispose();
    this.#mesh = undefined;
  }
}
