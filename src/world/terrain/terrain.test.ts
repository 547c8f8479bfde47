import { type Mesh, MeshStandardMaterial, PerspectiveCamera, Scene, Vector2 } from "three";
import { afterAll, describe, expect, it } from "vitest";
import { bytesPerCall } from "../../../tests/tools/bytesPerCall";
import { countingRenderer, held } from "../../../tests/tools/countingRenderer";
import { cellKey, tileM, toSquare } from "../space/cells";
import { besideRoute } from "../routes/besideRoute";
import { routeEntryById } from "../routes/catalog";
import { Terrain } from "./terrain";
import { groundMix, sampleGroundMix } from "./tiles/groundMix";
import { builtLand, landDrop, LandEnd } from "./tiles/landEnd";
import { chunkM } from "./tiles/terrainChunk";
import { skirtM } from "./tiles/tileGeometry";
import { buildWorldLayout } from "../landscape/worldLayout";

describe("mountains ahead", () => {
  const world = buildWorldLayout(routeEntryById("falkenjoch-runde")!);
  const time = { value: 0 };
  const terrain = new Terrain(world, new MeshStandardMaterial(), new LandEnd(builtLand, time));
  const rideTo = (metres: number) => {
    const { x, z, alt } = world.route.pointAt(metres);
    while (!terrain.update(x, z, Infinity));
    return { x, y: alt + 2, z };
  };
  afterAll(() => {
    terrain.dispose();
    builtLand.uLand.value.fill(0);
  });

  it("stand two kilometres away, each 512 m of them in one mesh", () => {
    const { x, z } = rideTo(4600);
    for (const [aheadX, aheadZ] of [
      [2200, 0],
      [-2200, 0],
      [0, 2200],
      [0, -2200],
    ]) {
      expect(
        terrain.group.children.filter(
          ({ position }) => toSquare(position.x, position.z, chunkM, x + aheadX, z + aheadZ) === 0,
        ),
      ).toHaveLength(1);
    }
    // What is placed there stays until riders have come near. So it stands on the land's own height, not on the coarse
    // mesh.
    expect(terrain.heightAt(x + 1500, z)).toBe(world.grid.heightAt(x + 1500, z));
  });

  it("rise evenly, and never shoot out of the ground", () => {
    const sunkDeg = new Map<number, number>();
    for (let second = 0; second < 30; second++) {
      let eye = rideTo(51_950 + 8 * second);
      for (let tenth = 0; tenth < 10; tenth++) {
        time.value += 0.1;
        eye = rideTo(51_950 + 8 * (second + tenth / 10));
      }
      for (let k = 0; k < 900; k++) {
        const [x, z] = [eye.x, eye.z].map(
          (value, axis) => 200 * (Math.round(value / 200) - 15 + (axis === 0 ? k % 30 : Math.floor(k / 30))),
        );
        const aboveM = world.field.heightAt(x, z) - eye.y;
        // Nobody sees what is behind the horizon.
        const sunkM = Math.max(0, Math.min(aboveM, landDrop({ x, y: eye.y + aboveM, z }, eye, 100, 50)));
        const angle = (Math.atan2(sunkM, Math.hypot(x - eye.x, z - eye.z)) * 180) / Math.PI;
        expect(Math.abs(angle - (sunkDeg.get(cellKey(x, z)) ?? angle)), `${x}, ${z} after ${second} s`).toBeLessThan(
          0.3,
        );
        sunkDeg.set(cellKey(x, z), angle);
      }
    }
  });
});

describe("the ground of a world", () => {
  const world = buildWorldLayout(routeEntryById("spiegelsee")!);
  const { x, z } = world.route.pointAt(3000);
  const material = new MeshStandardMaterial();
  const ready = (more: Partial<Terrain> = {}) => {
    const terrain = Object.assign(new Terrain(world, material), more);
    for (let round = 0; round < 4; round++) terrain.update(x, z, Infinity);
    return terrain;
  };
  /** Level of detail of a mesh, told by its number of vertices, skirts included; −1 for 512 m in one mesh. */
  const levelOf = ({ geometry }: Mesh) =>
    geometry.boundingSphere!.radius > 300 ? -1 : [1221, 357, 117].indexOf(geometry.attributes.position.count);
  const shown = (terrain: Terrain) => (terrain.group.children as Mesh[]).filter(({ visible }) => visible);

  it("rests while the camera stands, and looks again when asked", () => {
    const terrain = ready();
    expect(terrain.update(x, z, Infinity)).toBe(true);
    const near = x + 2.9;
    // A number handed from function to function may take 16 bytes: room for a few of them, but for no array and no
    // object.
    expect(bytesPerCall(() => terrain.update(near, z, 5))).toBeLessThanOrEqual(32);
    expect(bytesPerCall(() => terrain.heightAt(near, z))).toBeLessThanOrEqual(64);
    terrain.near0 = 400;
    expect(terrain.update(near, z, -1)).toBe(true);
    terrain.invalidate();
    expect(terrain.update(near, z, -1)).toBe(false);
    terrain.dispose();
  });

  it("covers all around exactly once, finer near by, in one mesh for far chunks", () => {
    const terrain = ready({ near0: 170, near1: 380, minLod: 1 });
    const levels = shown(terrain).map(levelOf);
    expect(levels).not.toContain(0);
    expect(levels.filter((level) => level < 0).length).toBeGreaterThan(8);
    const covered = shown(terrain).reduce((tiles, mesh) => tiles + (levelOf(mesh) < 0 ? 16 : 1), 0);
    expect(covered).toBe(terrain.tileCount);
    terrain.dispose();
  });

  it("has neither holes nor ground twice where finer ground is still missing", () => {
    const terrain = ready();
    /** Keys of the tiles that the shown meshes cover. */
    const covered = () =>
      shown(terrain).flatMap((mesh) => {
        const side = levelOf(mesh) < 0 ? 4 : 1;
        const { center } = mesh.geometry.boundingSphere!;
        const [ix, iz] = [mesh.position.x + center.x, mesh.position.z + center.z].map((middle) =>
          Math.round(middle / tileM - side / 2),
        );
        return Array.from({ length: side ** 2 }, (_, k) => cellKey(ix + (k % side), iz + Math.floor(k / side)));
      });
    for (let metres = 0; metres < 1500; metres += 60) {
      // Nothing is built, then everything.
      for (const budgetMs of [-1, Infinity]) {
        terrain.update(x + metres, z, budgetMs);
        const keys = covered();
        expect(new Set(keys).size, `${metres} m on`).toBe(keys.length);
        const near = Array.from({ length: 12 ** 2 }, (_, k) =>
          cellKey(Math.round((x + metres) / tileM) - 6 + (k % 12), Math.round(z / tileM) - 6 + Math.floor(k / 12)),
        );
        expect(
          near.filter((key) => !keys.includes(key)),
          `${metres} m on`,
        ).toEqual([]);
      }
    }
    terrain.dispose();
  });

  it("lets land that is built during a ride rise as a whole, and ends it softly", () => {
    const time = { value: 100 };
    const land = { uLand: { value: new Float32Array(172) }, uLandFrom: { value: new Vector2() }, uRise: { value: 0 } };
    const terrain = new Terrain(world, material, new LandEnd(land, time));
    const rideOn = (metres: number) => {
      for (let round = 0; round < 4; round++) terrain.update(x + metres, z, Infinity);
    };
    const heights = () => Array.from(land.uLand.value).filter((height) => height > 0);
    rideOn(0);
    const before = terrain.tileCount / 16;
    expect(heights()).toEqual(Array.from({ length: before }, () => 1));
    let metres = 0;
    while (terrain.tileCount / 16 === before) terrain.update(x + (metres += 50), z, -1);
    expect(heights()).toHaveLength(before);
    rideOn(metres);
    for (let frame = 0; frame < 60; frame++) {
      time.value += 0.1;
      terrain.update(x + metres, z, 1);
    }
    const added = terrain.tileCount / 16 - before;
    expect(heights().filter((height) => height < 1)).toEqual(
      Array.from({ length: added }, () => expect.closeTo(0.33, 1)),
    );
    terrain.dispose();
  });

  it("answers with the height that is drawn, and with the land's own where nothing is", () => {
    const terrain = ready();
    expect(terrain.heightAt(x + 5000, z)).toBe(world.grid.heightAt(x + 5000, z));
    const node = [Math.round(x / 4) * 4 + 40, Math.round(z / 4) * 4] as const;
    expect(terrain.heightAt(...node)).toBeCloseTo(world.field.sample(...node, 4).h, 3);
    terrain.dispose();
  });

  it("forgets what lies far behind, unless somebody is expected there", () => {
    const terrain = ready();
    const isThere = () =>
      terrain.group.children.some(({ position }) => Math.hypot(position.x - x, position.z - z) < 600);
    terrain.update(x + 4000, z, -1, [{ x, z }]);
    expect(isThere()).toBe(true);
    terrain.update(x + 4010, z, -1);
    expect(isThere()).toBe(false);
    terrain.dispose();
    expect(terrain.tileCount).toBe(0);
  });

  it("leaves nothing on the graphics card", () => {
    const renderer = countingRenderer();
    const terrain = ready();
    renderer.render(new Scene().add(terrain.group), new PerspectiveCamera());
    terrain.dispose();
    material.dispose();
    expect(held(renderer)).toEqual({ geometries: 0, textures: 0, programs: 0 });
  });

  it("tells the shore from dry land", () => {
    const lake = world.lakes[0];
    const mix = groundMix(2);
    const { beach } = world.theme.ground;
    sampleGroundMix(world, lake.x, lake.z, lake.level + 0.2 * beach, 1, 0, mix);
    sampleGroundMix(world, lake.x, lake.z, lake.level + 1.1 * beach, 1, 1, mix);
    expect([mix.aMix[1], mix.aMix[5]]).toEqual([1, 0]);
    expect(mix.aWl[0]).toBeCloseTo(0.2 * beach, 4);
  });

  it("lets fields know how far they are from a road", () => {
    const mix = groundMix(2);
    for (const [k, besideM] of [8.5, 12].entries()) {
      const { x, z } = besideRoute(world.route, 300, besideM);
      sampleGroundMix(world, x, z, world.route.altAt(300), 1, k, mix);
    }
    expect(mix.aRoad[0]).toBeCloseTo(8.5, 1);
    expect(mix.aRoad[1]).toBeCloseTo(12, 1);
  });
});

it.each([
  [4, 5.2],
  [8, 6.4],
  [16, 8.8],
])("hangs skirts below flat ground: every %d m", (step, lengthM) => {
  expect(skirtM(step, 1)).toBeCloseTo(lengthM);
});
