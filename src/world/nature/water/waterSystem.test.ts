import { DataTexture, PerspectiveCamera, Scene, Vector3 } from "three";
import { expect, it } from "vitest";
import { countingRenderer, held } from "../../../../tests/tools/countingRenderer";
import { buildWorldLayout } from "../../landscape/worldLayout";
import { routeCatalog } from "../../routes/catalog";
import { lakeDiscGeometry } from "./surfaces/lakeDisc";
import { coastRuns, seaStrip } from "./surfaces/seaStrip";
import { WaterSystem } from "./waterSystem";

it("a lake's disc crowds its rings towards the shore, and looks up", () => {
  const { attributes: { position }, index } = lakeDiscGeometry(100);
  expect([position.count, index!.count / 3]).toEqual([1153, 2208]);
  const [a, b, c] = [0, 1, 2].map((i) => new Vector3().fromBufferAttribute(position, index!.getX(i)));
  expect(b.sub(a).cross(c.sub(a)).y).toBeGreaterThan(0);
});

it("joins a coast that runs over the start, and reaches the horizon", () => {
  const world = buildWorldLayout(routeCatalog.find(({ id }) => id === "klippenkueste")!);
  const { route } = world;
  const runs = coastRuns(route, world.coast!.extra);
  expect(runs.map((run) => [run[0], run.at(-1)!].map((i) => Number((i * route.ds / 1000).toFixed(1))))).toEqual([[61.3, 23]]);
  const { position, aEdge } = seaStrip(world, world.coast!, [0, 0]).attributes;
  for (let i = 6; i < position.count; i += 7 * 20) {
    expect(aEdge.getX(i)).toBe(1);
    const sample = runs[0][Math.floor(i / 7)];
    expect(Math.hypot(position.getX(i) - route.xs[sample], position.getZ(i) - route.zs[sample])).toBeGreaterThan(2999);
  }
});

it("keeps the water near the rider, and frees it all", () => {
  const world = buildWorldLayout(routeCatalog.find(({ id }) => id === "buchenhoehen")!);
  const renderer = countingRenderer();
  const before = held(renderer);
  const scene = new Scene();
  const water = new WaterSystem(world, { waterNormals: new DataTexture(new Uint8Array(4)) }, new Vector3(0, 1, 0));
  scene.add(water.group);
  const { x, z } = world.route.pointAt(21_030);
  water.stream(x, z, true);
  const near = water.loadedCount;
  expect(near).toBeGreaterThan(0);
  renderer.render(scene, new PerspectiveCamera());
  water.stream(x + 39, z);
  water.stream(x + 1e5, z + 1e5);
  expect(water.loadedCount).toBe(0);
  water.dispose();
  expect(held(renderer)).toEqual(before);
});
