import { type Mesh, MeshStandardMaterial, PerspectiveCamera, Scene, Vector2 } from "three";
import { describe, expect, it } from "vitest";
import { bytesPerCall } from "../../../tests/tools/bytesPerCall";
import { countingRenderer, held } from "../../../tests/tools/countingRenderer";
import { besideRoute } from "../routes/besideRoute";
import { routeEntryById } from "../routes/catalog";
import { Terrain } from "./terrain";
import { groundMix, sampleGroundMix } from "./tiles/groundMix";
import { LandEnd } from "./tiles/landEnd";
import { skirtM } from "./tiles/tileGeometry";
import { buildWorldLayout } from "../landscape/worldLayout";

describe("the ground of a world", () => {
  const world = buildWorldLayout(routeEntryById("spiegelsee")!);
  const { x, z } = world.route.pointAt(3000);
  const material = new MeshStandardMaterial();
  const ready = (more: Partial<Terrain> = {}) => {
    const terrain = Object.assign(new Terrain(world, material), more);
    for (let round = 0; round < 4; round++) terrain.update(x, z, Infinity);
    return terrain;
  };
  /** Vertices of each level's mesh, skirts included. */
  const levelOf = ({ geometry }: Mesh) => [1221, 357, 117].indexOf(geometry.attributes.position.count);
  const shown = (terrain: Terrain) => (terrain.group.children as Mesh[]).filter(({ visible }) => visible);

  it("rests while the camera stands, and looks again when asked", () => {
    const terrain = ready();
    expect(terrain.update(x, z, Infinity)).toBe(true);
    const near = x + 2.9;
    // Numbers on their way between functions take 16 bytes each: a few of them, but no list and no record.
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

  it("lets land that is built during a ride rise as a whole, and ends it softly", () => {
    const time = { value: 100 };
    const land = { uLand: { value: new Float32Array(84) }, uLandFrom: { value: new Vector2() } };
    const terrain = new Terrain(world, material, new LandEnd(land, time));
    const rideOn = (metres: number) => { for (let round = 0; round < 4; round++) terrain.update(x + metres, z, Infinity); };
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
    expect(heights().filter((height) => height < 1)).toEqual(Array.from({ length: added }, () => expect.closeTo(0.33, 1)));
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
    const isThere = () => terrain.group.children.some(({ position }) => Math.hypot(position.x - x, position.z - z) < 600);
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

it.each([[4, 5.2], [8, 6.4], [16, 8.8]])("hangs skirts below flat ground: every %d m", (step, lengthM) => {
  expect(skirtM(step, 1)).toBeCloseTo(lengthM);
});
