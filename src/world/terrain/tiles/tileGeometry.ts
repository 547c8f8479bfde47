import { BufferAttribute, BufferGeometry } from "three";
import type { Steps } from "../../../core/steps";
import type { Place, WorldLayout } from "../../records";
import { tileM } from "../../space/cells";
import { horizonM } from "../skyShade";
import { placeOnBrink } from "./brink";
import { CoarserForm } from "./coarserForm";
import { farStepM, type GroundMix, groundMix, sampleGroundMix } from "./groundMix";
import { findTops, isCutForwards, withLevelTops } from "./levelTops";
import { type TerrainLevel, terrainLevelSteps, type TileLevel } from "./tileLevel";

/** Metres between two points of the height grid. */
const gridStepM = 8;
/** Distance from a road up to which the drawn ground is kept below it. */
const besideRoadM = 30;

/**
 * Builds one level of detail of a square. Its vertices are measured from `origin`: places in the world are too large
 * for a graphics card's 32-bit numbers. Near ground takes up to 30 ms, so it may be spread over frames. `before` is the
 * coarser ground that stood there until now, with its first vertex at `origin`.
 */
export function* tileSteps(
  world: WorldLayout,
  [x0, z0]: Place,
  level: TerrainLevel,
  origin: Place,
  sizeM = tileM,
  before?: TileLevel,
): Steps<TileLevel> {
  const step = terrainLevelSteps[level];
  const cells = sizeM / step;
  const side = cells + 1;
  const surface = side * side;
  const vertices = surface + 4 * side;
  const position = new Float32Array(3 * vertices);
  const normal = new Float32Array(3 * vertices);
  const mix = groundMix(vertices);
  const heights = new Float32Array(surface);
  const coarser = before && new CoarserForm(before, vertices);
  if (step < farStepM) yield* wakeLand(world, x0, z0, step);
  else yield* wakeHorizon(world, x0, z0, sizeM);
  const { ground, roadM } = yield* groundAround(world, x0, z0, step, side + 2);

  for (let j = 0, vertex = 0; j < side; j++) {
    for (let i = 0; i < side; i++, vertex++) {
      const at = (j + 1) * (side + 2) + i + 1;
      let h = ground[at];
      let slopeX = (ground[at + 1] - ground[at - 1]) / (2 * step);
      let slopeZ = (ground[at + side + 2] - ground[at - side - 2]) / (2 * step);
      let x = x0 + i * step;
      let z = z0 + j * step;
      const moved =
        world.coast && Math.abs(slopeX) + Math.abs(slopeZ) > 0.3
          ? placeOnBrink(world.field, x, z, step, x % tileM !== 0, z % tileM !== 0)
          : undefined;
      if (moved) {
        [x, z] = moved;
        const heightAt = (x: number, z: number) => world.field.sample(x, z, step).h;
        h = heightAt(x, z);
        slopeX = (heightAt(x + step, z) - heightAt(x - step, z)) / (2 * step);
        slopeZ = (heightAt(x, z + step) - heightAt(x, z - step)) / (2 * step);
      }
      const normalY = 1 / Math.sqrt(slopeX * slopeX + slopeZ * slopeZ + 1);
      heights[vertex] = h;
      position[3 * vertex] = x - origin[0];
      position[3 * vertex + 1] = h;
      position[3 * vertex + 2] = z - origin[1];
      normal[3 * vertex] = -slopeX * normalY;
      normal[3 * vertex + 1] = normalY;
      normal[3 * vertex + 2] = -slopeZ * normalY;
      sampleGroundMix(world, x, z, h, normalY, vertex, mix, step, roadM?.[at]);
      coarser?.read(x0 + i * step - origin[0], z0 + j * step - origin[1], vertex);
    }
    yield;
  }

  const index = new Uint16Array(6 * (cells * cells + 4 * cells));
  let o = 0;
  const quad = (a: number, b: number, c: number, d: number) => {
    index[o++] = a;
    index[o++] = b;
    index[o++] = c;
    index[o++] = a;
    index[o++] = c;
    index[o++] = d;
  };
  for (let j = 0; j < cells; j++) {
    for (let i = 0; i < cells; i++) {
      const a = j * side + i;
      if (isCutForwards(heights, a, side)) quad(a, a + side, a + side + 1, a + 1);
      else quad(a + side, a + side + 1, a + 1, a);
    }
  }

  // A skirt hangs from each edge and hides the gap to a neighbour of another level.
  const edges = [
    { first: 0, stride: 1, isTurned: true },
    { first: cells * side, stride: 1, isTurned: false },
    { first: 0, stride: side, isTurned: false },
    { first: cells, stride: side, isTurned: true },
  ];
  edges.forEach(({ first, stride, isTurned }, edge) => {
    for (let k = 0; k < side; k++) {
      const above = first + k * stride;
      const below = surface + edge * side + k;
      for (const [values, size] of [
        [position, 3],
        [normal, 3],
        [mix.aMix, 4],
        [mix.aTint, 1],
        [mix.aWl, 1],
        [mix.aRoad, 1],
        [mix.aShade, 1],
        [mix.aWood, 1],
      ] as const) {
        values.copyWithin(below * size, above * size, (above + 1) * size);
      }
      const hangsM = skirtM(step, normal[3 * above + 1]);
      position[3 * below + 1] -= hangsM;
      coarser?.hang(below, above, hangsM);
      if (k === cells) continue;
      if (isTurned) quad(above, above + stride, below + 1, below);
      else quad(above, below, below + 1, above + stride);
    }
  });

  const plain = new BufferGeometry()
    .setAttribute("position", new BufferAttribute(position, 3))
    .setAttribute("normal", new BufferAttribute(normal, 3))
    .setIndex(new BufferAttribute(index, 1));
  setGroundMix(plain, mix);
  coarser?.addTo(plain);
  const tops = findTops(world, ground, side, step, x0, z0);
  const geometry = withLevelTops(plain, tops, side);
  geometry.computeBoundingSphere();
  return { geometry, heights, tops };
}

/** Adds what the ground's material reads of every vertex. */
export function setGroundMix(geometry: BufferGeometry, { aMix, aTint, aWl, aRoad, aShade, aWood }: GroundMix): void {
  geometry
    .setAttribute("aMix", new BufferAttribute(aMix, 4))
    .setAttribute("aTint", new BufferAttribute(aTint, 1))
    .setAttribute("aWl", new BufferAttribute(aWl, 1))
    .setAttribute("aRoad", new BufferAttribute(aRoad, 1))
    .setAttribute("aShade", new BufferAttribute(aShade, 1))
    .setAttribute("aWood", new BufferAttribute(aWood, 1));
}

/** Length of the skirt at a tile's edge. Longer on slopes, where two levels of detail lie further apart. */
export function skirtM(step: number, normalY: number): number {
  return 4 + step * (0.3 + 0.6 * Math.sqrt(Math.max(0, 1 / normalY ** 2 - 1)));
}

/**
 * Works out beforehand the land and woods that near ground asks for. They come in large blocks, and more than one would
 * be too much for a step.
 */
export function* wakeLand(world: WorldLayout, x0: number, z0: number, step: number): Steps<void> {
  const { grid, scenery } = world;
  for (let k = 0; k < 9; k++) {
    const x = x0 + ((k % 3) - 0.5) * tileM;
    const z = z0 + (Math.floor(k / 3) - 0.5) * tileM;
    grid.heightAt(x, z);
    yield;
    if (step >= farStepM) continue;
    yield* scenery.canopySteps(x, z);
    scenery.canopyAt(x, z, 0);
    yield;
  }
  yield* wakeHorizon(world, x0, z0, tileM);
}

/** Works out beforehand the land that may shade a square. */
function* wakeHorizon({ field }: WorldLayout, x0: number, z0: number, sizeM: number): Steps<void> {
  for (let dx = -horizonM; dx <= sizeM + horizonM; dx += 160) {
    for (let dz = -horizonM; dz <= sizeM + horizonM; dz += 160) {
      field.heightAt(x0 + dx, z0 + dz);
      yield;
    }
  }
}

/**
 * Heights of a square's nodes and of one more row on each side. For far ground, they and the distances to roads come
 * from the land itself: the height grid would work out four times as many nodes.
 */
function* groundAround(
  world: WorldLayout,
  x0: number,
  z0: number,
  step: number,
  side: number,
): Steps<{ ground: Float32Array; roadM: Float32Array | undefined }> {
  const ground = new Float32Array(side * side);
  const roadM = step < farStepM ? undefined : new Float32Array(side * side);
  for (let j = 0, at = 0; j < side; j++) {
    for (let i = 0; i < side; i++, at++) {
      const x = x0 + (i - 1) * step;
      const z = z0 + (j - 1) * step;
      if (!roadM) ground[at] = nodeHeight(world, x, z, step);
      else ({ h: ground[at], d: roadM[at] } = world.field.sample(x, z, step));
    }
    yield;
  }
  return { ground, roadM };
}

/**
 * Height of a node of the drawn ground. The height grid has worked out most of them already: the ground with another
 * step than the grid's own only differs beside roads and cliffs.
 */
export function nodeHeight(
  { field, grid, coast }: Pick<WorldLayout, "field" | "grid" | "coast">,
  x: number,
  z: number,
  step: number,
): number {
  const isKnown =
    step === gridStepM || (!coast && x % gridStepM === 0 && z % gridStepM === 0 && grid.dRoadAt(x, z) > besideRoadM);
  return isKnown ? grid.heightAt(x, z) : field.sample(x, z, step).h;
}
