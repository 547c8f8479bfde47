import {
  type BufferGeometry,
  DirectionalLight,
  type Mesh,
  MeshStandardMaterial,
  PerspectiveCamera,
  Scene,
} from "three";
import { afterAll, afterEach, beforeAll, describe, expect, it, vi } from "vitest";
import { countingRenderer, held } from "../../../tests/tools/countingRenderer";
import { textureUnits } from "../../../tests/tools/textureUnits";
import { StepRunner } from "../../core/steps";
import type { Side } from "../records";
import { routeEntryById } from "../routes/catalog";
import { PhotoTexturePacks } from "../terrain/surface/photoTexturePacks";
import { TerrainMaterial } from "../terrain/surface/terrainMaterial";
import { texturePackFor } from "../terrain/surface/texturePacks";
import { acquireWorldTextures, releaseWorldTextures } from "../terrain/surface/worldTextures";
import { buildWorldLayout } from "../landscape/worldLayout";
import { buildRoadSection } from "./buildRoadSection";
import { createRoadKit, type RoadKit } from "./roadKit";
import { roadStyle } from "./roadStyles";
import { asphaltStrips, forkMouths } from "./section/forkMouths";
import { roadEdges } from "./section/roadEdges";
import { roadSection } from "./section/roadSection";
import { SectionMeshes } from "./section/sectionMeshes";
import { mountainLats, mountainPoints, mountainRows } from "./section/tunnelMountain";

const blankCanvas = () => ({ getContext: () => null }) as unknown as HTMLCanvasElement;

describe("the section with the tunnel", () => {
  afterEach(() => {
    vi.restoreAllMocks();
  });
  const world = buildWorldLayout(routeEntryById("falkenjoch-runde")!);
  const tunnel = world.sections.find(({ a, b }) => a <= world.route.tunnels[0][0] && world.route.tunnels[0][0] < b)!;

  function stage() {
    const textures = acquireWorldTextures(blankCanvas);
    const set = texturePackFor("alpine");
    const photos = new PhotoTexturePacks("ultra", false, set, async () => undefined);
    const ground = new TerrainMaterial({ theme: world.theme, seed: world.def.seed, textures, set, photos });
    const kit = createRoadKit(textures, ground.material);
    kit.usePhotos(photos);
    const build = () => new StepRunner(buildRoadSection(world, kit, tunnel.a, tunnel.b, tunnel.villages));
    const dispose = () => {
      kit.dispose();
      ground.dispose();
      photos.dispose();
      releaseWorldTextures();
    };
    return { build, dispose };
  }

  it("fits into every graphics card, and leaves nothing there", () => {
    const { build, dispose } = stage();
    const renderer = countingRenderer();
    renderer.shadowMap.enabled = true;
    const scene = new Scene();
    for (let k = 0; k < 2; k++) scene.add(Object.assign(new DirectionalLight(), { castShadow: true }));
    const run = build();
    run.runUntil(Infinity);
    const { group } = run.result!;
    scene.add(group);
    group.traverse((part) => {
      part.frustumCulled = false;
    });
    renderer.render(scene, new PerspectiveCamera());
    expect(group.children.length).toBeLessThanOrEqual(14);
    // The sky's light needs one more texture unit, and some graphics cards have only 16.
    expect(textureUnits(renderer)[0].units).toBeLessThanOrEqual(15);
    run.result!.dispose();
    dispose();
    for (const light of scene.children) if (light instanceof DirectionalLight) light.dispose();
    expect(held(renderer)).toEqual({ geometries: 0, textures: 0, programs: 0 });
  });

  it("frees what it has made when it is given up halfway", () => {
    const { build, dispose } = stage();
    const alive = new Set<BufferGeometry>();
    const add = vi.spyOn(SectionMeshes.prototype, "add");
    const run = build();
    while (add.mock.calls.length < 12) run.runUntil(performance.now() + 1);
    for (const [geometry] of add.mock.calls) {
      alive.add(geometry);
      geometry.addEventListener("dispose", () => alive.delete(geometry));
    }
    run.dispose();
    expect(alive.size).toBe(0);
    dispose();
  });

  it("lies below a mountain that covers its vault and leaves no gap to the land", () => {
    const {
      route,
      field,
      def: { seed },
    } = world;
    const [span] = route.tunnels;
    for (const row of mountainRows(span)) {
      const points = mountainPoints(route, { field, seed }, span, row);
      const depthsM = points.map(({ x, y, z, buriedM }) => field.heightAt(x, z) - y + buriedM);
      const isFoot = row.risen === 0;
      expect(
        Math.min(
          ...depthsM.filter((_, i) => (isFoot ? Math.abs(mountainLats[i]) > 8 : i === 0 || i === depthsM.length - 1)),
        ),
      ).toBeGreaterThan(0.3);
      const { alt } = route.pointAt(row.distanceM);
      expect(
        Math.min(...points.filter((_, i) => Math.abs(mountainLats[i]) < 7).map(({ y, buriedM }) => y - buriedM - alt)),
      ).toBeGreaterThan(7.5);
    }
  });

  it("opens the road's edge at each fork, as far as the other road's asphalt reaches", () => {
    const whole = roadSection({ world, from: 0, to: world.route.length, isCity: false, style: roadStyle("berg") });
    for (const { a, b, side, kind } of world.forks) {
      const [[from, to], ...others] = forkMouths(whole, a, b, side);
      expect(others).toEqual([]);
      expect(to - from).toBeGreaterThan(kind === "side" ? 6 : 15);
      expect(to - from).toBeLessThan(kind === "side" ? 14 : 70);
      expect(forkMouths(whole, a, b, -side as Side)).toEqual([]);
      // Two sections may meet in the middle of a fork.
      const cut = from + 2.7;
      expect([...forkMouths(whole, a, cut, side), ...forkMouths(whole, cut, b, side)]).toEqual([
        [from, cut],
        [cut, to],
      ]);
    }
  });

  it("ends pavements and verges at the asphalt of another road, where riders would run into their corners", () => {
    const stone = new MeshStandardMaterial();
    const kit = createRoadKit(acquireWorldTextures(blankCanvas), stone);
    for (const { a, b } of world.forks.filter(({ kind }) => kind !== "side")) {
      const section = roadSection({ world, from: a, to: b, isCity: true, style: roadStyle("berg") });
      const meshes = new SectionMeshes(section.start);
      new StepRunner(
        roadEdges(section, kit, meshes, {
          paving: { cobble: stone, gutter: stone, curb: stone, walk: stone },
          lift: () => 0,
        }),
      ).runUntil(Infinity);
      for (const {
        geometry: {
          attributes: { position },
        },
        material,
      } of meshes.group.children as Mesh[]) {
        for (let i = 0; material === stone && i < position.count; i++) {
          for (const { index } of world.field.roads.slice(1)) {
            // Within 3.5 m of the other road's middle there may only be the verge's foot, more than 1 m below the
            // asphalt. The kerb's first stones reach over the asphalt as well, but not so far.
            const hit = index.nearest(position.getX(i) + section.start.x, position.getZ(i) + section.start.z, 3.5);
            if (hit) expect(position.getY(i)).toBeLessThan(index.route.altAt((hit.i + hit.t) * index.route.ds) - 1);
          }
        }
      }
      meshes.dispose();
    }
    kit.dispose();
    releaseWorldTextures();
  });

  it("wears the road's edges, but for where wheels cross one into another road", () => {
    const whole = roadSection({ world, from: 0, to: world.route.length, isCity: false, style: roadStyle("berg") });
    const { a, b, side } = world.forks.find(({ kind }) => kind !== "side")!;
    const [[from, to]] = forkMouths(whole, a, b, side);
    const wornShare = (first: number, last: number, edge: Side) => {
      const us = asphaltStrips(whole, first, last).flatMap(({ attributes: { uv } }) =>
        Array.from({ length: uv.count }, (_, i) => uv.getX(i)),
      );
      return edge > 0 ? Math.max(...us) : 1 - Math.min(...us);
    };
    // Two sections may meet in the middle of a fork.
    const middle = (from + to) / 2;
    expect(wornShare(middle - 1, middle, side)).toBeLessThan(0.9);
    expect(wornShare(middle, middle + 1, side)).toBeLessThan(0.9);
    expect(wornShare(middle - 1, middle + 1, -side as Side)).toBeCloseTo(1);
    expect(wornShare(to + 1, to + 9, side)).toBeCloseTo(1);
  });

  it("comes out the same each time", () => {
    const { build, dispose } = stage();
    const shapes = [0, 1].map(() => {
      const run = build();
      run.runUntil(Infinity);
      return run.result!.group.children.map((part) =>
        Array.from((part as unknown as { geometry: BufferGeometry }).geometry.attributes.position.array).reduce(
          (sum, value) => sum + value,
        ),
      );
    });
    expect(shapes[0]).toEqual(shapes[1]);
    dispose();
  });
});

describe("the road kit", () => {
  let kit: RoadKit;
  beforeAll(() => {
    kit = createRoadKit(acquireWorldTextures(blankCanvas), new MeshStandardMaterial());
  });
  afterAll(() => {
    kit.dispose();
    releaseWorldTextures();
  });

  it.each([
    { wetness: NaN, roughness: 0.62 },
    { wetness: 0.5, roughness: 0.46 },
    { wetness: 2, roughness: 0.3 },
  ])("makes paint smoother in rain: $wetness", ({ wetness, roughness }) => {
    kit.setWet(wetness);
    expect(kit.paint.roughness).toBeCloseTo(roughness);
  });

  it("bakes the paving of cities once, as wet as the road", () => {
    kit.setWet(1);
    const first = new StepRunner(kit.city());
    first.runUntil(Infinity);
    expect(first.result!.walk.roughness).toBeCloseTo(0.9 * 0.45);
    expect(kit.city().next()).toEqual({ done: true, value: first.result });
  });
});
