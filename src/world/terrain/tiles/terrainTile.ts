import { type BufferGeometry, type Group, type Material, Mesh } from "three";
import { clamp } from "../../../core/numbers";
import { StepRunner } from "../../../core/steps";
import type { Place, WorldLayout } from "../../records";
import { tileM } from "../../space/cells";
import { heightNearTop, isCutForwards } from "./levelTops";
import { tileSteps } from "./tileGeometry";
import { type TerrainLevel, terrainLevels, terrainLevelSteps, type TileLevel } from "./tileLevel";

/** Where the ground's meshes go, and how they look. */
export interface TerrainScene {
  world: WorldLayout;
  group: Group;
  material: Material;
}

/** A square of ground in up to three levels of detail, one of them on show at most. */
export class TerrainTile {
  readonly x0: number;
  readonly z0: number;
  readonly #scene: TerrainScene;
  readonly #origin: Place;
  readonly #sizeM: number;
  readonly #whole: TerrainTile | undefined;
  readonly #levels: ((TileLevel & { mesh: Mesh }) | undefined)[] = [undefined, undefined, undefined];
  #work: { level: TerrainLevel; steps: StepRunner<TileLevel> } | undefined;
  /** Level that is drawn; −1 for none. */
  #shown = -1;

  /** `whole`: the larger square that stands for it far away, with its first corner at `origin`. */
  constructor(scene: TerrainScene, ix: number, iz: number, origin: Place, sizeM = tileM, whole?: TerrainTile) {
    this.#scene = scene;
    this.#origin = origin;
    this.#sizeM = sizeM;
    this.#whole = whole;
    this.x0 = ix * sizeM;
    this.z0 = iz * sizeM;
  }

  has(level: TerrainLevel): boolean {
    return this.#levels[level] !== undefined;
  }

  /** Whether there is anything to show. */
  get isBuilt(): boolean {
    return this.#levels.some(isBuilt);
  }

  /** Works on a level until the clock reaches `deadlineMs`. True once it is there. */
  build(level: TerrainLevel, deadlineMs: number): boolean {
    if (this.has(level)) return true;
    const { world, group, material } = this.#scene;
    if (this.#work?.level !== level) {
      const before = level === 1 && this.#whole ? this.#whole.#levels[2] : undefined;
      this.#work = {
        level,
        steps: new StepRunner(tileSteps(world, [this.x0, this.z0], level, this.#origin, this.#sizeM, before)),
      };
    }
    if (!this.#work.steps.runUntil(deadlineMs)) return false;
    const built = this.#work.steps.result!;
    this.#work = undefined;
    const mesh = groundMesh(built.geometry, material, this.#origin);
    mesh.castShadow = level === 0;
    group.add(mesh);
    this.#levels[level] = { ...built, mesh };
    return true;
  }

  /** Draws a level. While it is missing, the level that is drawn stays, or any other one that is built is drawn. */
  show(level: TerrainLevel): void {
    const best = this.has(level) ? level : this.#shown >= 0 ? this.#shown : this.#levels.findIndex(isBuilt);
    if (best === this.#shown) return;
    this.hide();
    this.#levels[best]!.mesh.visible = true;
    this.#shown = best;
  }

  hide(): void {
    if (this.#shown >= 0) this.#levels[this.#shown]!.mesh.visible = false;
    this.#shown = -1;
  }

  /** Frees a level that nobody sees. */
  drop(level: TerrainLevel): void {
    const built = this.#levels[level];
    if (!built || this.#shown === level) return;
    built.mesh.removeFromParent();
    built.mesh.geometry.dispose();
    this.#levels[level] = undefined;
  }

  /** Height on the triangles of the finest level that is built; undefined without any. */
  heightAt(x: number, z: number): number | undefined {
    const level = this.#levels.findIndex(isBuilt);
    if (level < 0) return undefined;
    const { heights, tops } = this.#levels[level]!;
    const step = terrainLevelSteps[level];
    const cells = this.#sizeM / step;
    const u = clamp((x - this.x0) / step, 0, cells - 0.0001);
    const v = clamp((z - this.z0) / step, 0, cells - 0.0001);
    const i = Math.floor(u);
    const j = Math.floor(v);
    const fu = u - i;
    const fv = v - j;
    const at = j * (cells + 1) + i;
    const nearTop = tops && heightNearTop(heights, tops, at, cells + 1, fu, fv, isCutForwards(heights, at, cells + 1));
    if (nearTop !== undefined) return nearTop;
    const h00 = heights[at];
    const h10 = heights[at + 1];
    const h01 = heights[at + cells + 1];
    const h11 = heights[at + cells + 2];
    if (!isCutForwards(heights, at, cells + 1)) {
      return fu + fv <= 1
        ? h00 + (h10 - h00) * fu + (h01 - h00) * fv
        : h11 + (h01 - h11) * (1 - fu) + (h10 - h11) * (1 - fv);
    }
    if (fu >= fv) return h00 + (h10 - h00) * fu + (h11 - h10) * fv;
    return h00 + (h11 - h01) * fu + (h01 - h00) * fv;
  }

  dispose(): void {
    this.hide();
    this.#work = undefined;
    for (const level of terrainLevels) this.drop(level);
  }
}

/** Makes a mesh of ground, hidden at first and fixed at its place. */
export function groundMesh(geometry: BufferGeometry, material: Material, [x, z]: Place): Mesh<BufferGeometry> {
  const mesh = new Mesh(geometry, material);
  mesh.position.set(x, 0, z);
  mesh.updateMatrix();
  mesh.matrixAutoUpdate = false;
  mesh.receiveShadow = true;
  mesh.visible = false;
  return mesh;
}

const isBuilt = (level: object | undefined) => level !== undefined;
