import {
  DataTexture,
  DirectionalLight,
  type Material,
  Mesh,
  MeshStandardMaterial,
  PerspectiveCamera,
  Scene,
  SphereGeometry,
  Texture,
  Vector3,
  WebGLRenderTarget,
} from "three";
import { afterEach, expect, it, vi } from "vitest";
import { countingRenderer, held } from "../../../../tests/tools/countingRenderer";
import { shaderLookups } from "../../../../tests/tools/shaderLookups";
import { whole } from "../../../core/steps";
import { buildWorldLayout } from "../../landscape/worldLayout";
import { qualityPreset, setCurrentQuality } from "../../quality/preset";
import type { WorldLayout } from "../../records";
import { routeCatalog } from "../../routes/catalog";
import type { WaterUniforms } from "./records";
import { farWoodsFootM, farWoodsSteps, hasFarWoods } from "./surfaces/farWoods";
import { lakeDiscGeometry } from "./surfaces/lakeDisc";
import { seaStackSites } from "./surfaces/seaStacks";
import { coastRuns, seaStrip } from "./surfaces/seaStrip";
import { WaterSystem } from "./waterSystem";

const layout = (id: string) => buildWorldLayout(routeCatalog.find((entry) => entry.id === id)!);

/** A world with nothing but water in it, and somebody who looks at it. */
function flooded(world: WorldLayout) {
  const renderer = countingRenderer();
  const before = held(renderer);
  const scene = new Scene();
  const camera = new PerspectiveCamera(60, 16 / 9, 0.1, 5000);
  const water = new WaterSystem(world, { waterNormals: new DataTexture(new Uint8Array(4)) }, new Vector3(0, 1, 0));
  scene.add(water.group);
  const look = (x: number, z: number, force?: boolean) => {
    camera.position.set(x, 2000, z);
    camera.lookAt(x + 1, 0, z);
    water.stream(x, z, force);
    water.update(1);
    renderer.render(scene, camera);
  };
  const mirror = () => {
    let found: Partial<WaterUniforms> = {};
    water.group.traverse((object) => {
      const { uniforms } = renderer.properties.get(((object as Partial<Mesh>).material as Material) ?? {}) as {
        uniforms?: WaterUniforms;
      };
      if (uniforms?.uMirrorOn) found = uniforms;
    });
    return found.uMirrorOn?.value === 1 ? found.uMirrorY?.value : undefined;
  };
  const programs = () => renderer.info.programs!.length;
  return {
    renderer,
    scene,
    water,
    look,
    mirror,
    programs,
    compile: () => renderer.compile(scene, camera),
    left: () => {
      water.dispose();
      return JSON.stringify(held(renderer)) === JSON.stringify(before);
    },
  };
}

afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
  setCurrentQuality(qualityPreset("high", false));
});

it("a lake's disc crowds its rings towards the shore, and looks up", () => {
  const {
    attributes: { position },
    index,
  } = lakeDiscGeometry(100);
  expect([position.count, index!.count / 3]).toEqual([1153, 2208]);
  const [a, b, c] = [0, 1, 2].map((i) => new Vector3().fromBufferAttribute(position, index!.getX(i)));
  expect(b.sub(a).cross(c.sub(a)).y).toBeGreaterThan(0);
});

it("joins a coast that runs over the start, and reaches the horizon", () => {
  const world = layout("klippenkueste");
  const { route } = world;
  const runs = coastRuns(route, world.coast!.extra);
  expect(runs.map((run) => [run[0], run.at(-1)!].map((i) => Number(((i * route.ds) / 1000).toFixed(1))))).toEqual([
    [61.3, 23],
  ]);
  const { position, aEdge } = seaStrip(world, world.coast!, [0, 0]).attributes;
  for (let i = 6; i < position.count; i += 7 * 20) {
    expect(aEdge.getX(i)).toBe(1);
    const sample = runs[0][Math.floor(i / 7)];
    expect(Math.hypot(position.getX(i) - route.xs[sample], position.getZ(i) - route.zs[sample])).toBeGreaterThan(2999);
  }
  const stacks = seaStackSites(world, world.coast!);
  expect([stacks.length, Math.round(world.field.nearestIdx(stacks[0].x, stacks[0].z) * route.ds)]).toEqual([22, 6240]);
  const { water, look, mirror, left } = flooded(world);
  water.setReflections(true);
  look(stacks[0].x, stacks[0].z, true);
  expect([mirror(), left()]).toEqual([world.coast!.level, true]);
});

it("keeps the water near the rider, mirrors in the nearest, and frees it all", () => {
  const world = layout("spiegelsee");
  const { water, look, mirror, left } = flooded(world);
  water.setReflections(true);
  const [lake] = world.lakes;
  const northOf = (awayM: number) => [lake.x, lake.z - 1.2 * lake.r - awayM] as const;
  const isThere = () => water.features.some(({ mesh }) => mesh?.position.x === lake.x && mesh.position.z === lake.z);
  look(lake.x, lake.z, true);
  expect([isThere(), mirror()]).toEqual([true, lake.level]);
  look(...northOf(1200));
  expect(isThere()).toBe(true);
  look(1e5, 1e5);
  expect([water.loadedCount, mirror()]).toEqual([0, undefined]);
  look(...northOf(1200));
  expect(isThere()).toBe(false);
  look(...northOf(1161));
  expect(isThere()).toBe(false);
  look(...northOf(1090));
  expect(isThere()).toBe(true);
  const woods = () => water.group.children.filter(({ name }) => name === "far-woods").length;
  const before = woods();
  for (let frame = 0; woods() === before && frame < 2000; frame++) water.update(frame / 60);
  expect(woods()).toBe(before + 1);
  expect(left()).toBe(true);
});

it("shows woods around a wide lake, with none in its water", () => {
  const world = layout("spiegelsee");
  const lake = world.lakes.findIndex((one) => hasFarWoods(world, one));
  const { x, z, level } = world.lakes[lake];
  const { position } = whole(farWoodsSteps(world, world.lakes[lake], lake)).attributes;
  const grounds = Array.from(
    { length: position.count },
    (_, i) => world.field.heightAt(x + position.getX(i), z + position.getZ(i)) - level,
  );
  expect([position.count > 5000, position.count < 30_000, Math.min(...grounds) > farWoodsFootM]).toEqual([
    true,
    true,
    true,
  ]);
});

it("draws its mirror without a new look for the shaders of what is lit", () => {
  const world = layout("spiegelsee");
  const { renderer, scene, water, look, mirror, left } = flooded(world);
  // Every quality with mirroring water also has effects, for which the picture is drawn into a target.
  const target = new WebGLRenderTarget(16, 9);
  renderer.setRenderTarget(target);
  const [{ x, z, level }] = world.lakes;
  const ball = new Mesh(new SphereGeometry(20), new MeshStandardMaterial());
  ball.position.set(x, level + 100, z);
  scene.add(ball, new DirectionalLight());
  water.setReflections(true);
  look(x, z, true);
  const lookups = shaderLookups(scene);
  for (let i = 0; i < 4; i++) look(x, z);
  expect([mirror(), lookups()]).toEqual([level, 0]);
  for (const thing of [ball.geometry, ball.material, target]) thing.dispose();
  expect(left()).toBe(true);
});

it("has a new mirror in each picture of a film that leaves out every other frame", () => {
  const world = layout("spiegelsee");
  const { renderer, water, look, left } = flooded(world);
  water.setReflections(true);
  const [{ x, z }] = world.lakes;
  look(x, z, true);
  const draw = vi.spyOn(renderer, "render");
  const film = () =>
    Array.from({ length: 2 }, () => {
      draw.mockClear();
      water.update(1);
      look(x, z);
      return draw.mock.calls.length;
    });
  const first = film();
  look(x, z);
  expect([first, film()]).toEqual([
    [2, 2],
    [2, 2],
  ]);
  expect(left()).toBe(true);
});

it("links no program when it follows another quality", () => {
  const world = layout("klippenkueste");
  const { xs, zs } = world.route;
  const { water, look, programs, compile, left } = flooded(world);
  water.setReflections(true);
  look(xs[0], zs[0], true);
  for (const tier of ["medium", "low", "ultra"] as const) {
    const preset = qualityPreset(tier, false);
    setCurrentQuality(preset);
    compile();
    const before = programs();
    water.setReflections(preset.waterReflections);
    look(xs[0], zs[0]);
    expect(programs()).toBe(before);
  }
  expect(left()).toBe(true);
});

it("a frozen world has no open water, and photos of ice that come after its end are freed", async () => {
  const loading: (() => void)[] = [];
  vi.stubGlobal("document", { baseURI: "http://localhost/", createElement: () => ({ getContext: () => null }) });
  vi.stubGlobal(
    "Image",
    class {
      width = 1;
      height = 1;
      onload?: () => void;
      set src(_: string) {
        loading.push(() => this.onload?.());
      }
    },
  );
  const { water, look, mirror, left } = flooded(layout("raureif"));
  water.setReflections(true);
  look(water.features.at(-1)!.box.minX, water.features.at(-1)!.box.minZ, true);
  expect([water.loadedCount > 0, mirror()]).toEqual([true, undefined]);
  expect(left()).toBe(true);
  expect(loading).toHaveLength(2);
  const freed = vi.spyOn(Texture.prototype, "dispose");
  loading.forEach((finish) => finish());
  await expect.poll(() => freed).toHaveBeenCalledTimes(2);
});

it("a lake as wide as its world mirrors or stays plain, as the machine can", () => {
  const world = { ...layout("buchenhoehen"), waterLevel: 300 };
  const { water, look, left } = flooded(world);
  const panes = () => {
    const found: string[] = [];
    water.group.traverse((object) => {
      if (object.position.y === 300) found.push((object as Mesh & { isWater?: true }).isWater ? "mirror" : "plain");
    });
    return found;
  };
  for (const [on, pane] of [
    [true, "mirror"],
    [false, "plain"],
    [true, "mirror"],
  ] as const) {
    water.setReflections(on);
    look(0, 0);
    expect(panes()).toEqual([pane]);
  }
  expect(left()).toBe(true);
});
