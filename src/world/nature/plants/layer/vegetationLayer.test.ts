import {
  BoxGeometry,
  Color,
  InstancedMesh,
  MeshStandardMaterial,
  OrthographicCamera,
  PerspectiveCamera,
  Scene,
} from "three";
import { expect, it } from "vitest";
import { countingRenderer, held } from "../../../../../tests/tools/countingRenderer";
import { cellKey } from "../../../space/cells";
import { type LayerOptions, VegetationLayer } from "./vegetationLayer";

const layerOf = (more: Partial<LayerOptions> = {}) =>
  new VegetationLayer({
    near: new BoxGeometry(),
    far: new BoxGeometry(),
    material: new MeshStandardMaterial({ vertexColors: true }),
    palette: [new Color(0.5, 0.6, 0.2)],
    nearR: 100,
    farR: 600,
    nearCapacity: 5000,
    farCapacity: 5000,
    ...more,
  });

/** Puts one plant at each of these places along x, with z = 1. */
function plant(layer: VegetationLayer, xs: readonly number[], pick = 0): void {
  const tiles = new Map<number, number[]>();
  for (const x of xs) {
    const ix = Math.floor(x / 128);
    tiles.set(ix, [...(tiles.get(ix) ?? []), x, 0, 1, 0, 1, pick]);
  }
  for (const [ix, items] of tiles) layer.setTile(cellKey(ix, 0), Float32Array.from(items));
}

/** Where the plants stand that a mesh draws into a shadow map. */
function cast(mesh: InstancedMesh, map: OrthographicCamera): number[] {
  const nothing = undefined as never;
  mesh.onBeforeShadow(nothing, nothing, nothing, map, nothing, nothing, nothing);
  const places = Array.from({ length: mesh.count }, (_, i) => mesh.instanceMatrix.array[16 * i + 12]);
  mesh.onAfterShadow(nothing, nothing, nothing, map, nothing, nothing, nothing);
  return places;
}

const drawn = (layer: VegetationLayer) => layer.all.map(({ visible, count }) => (visible ? count : 0));

it.each([
  { place: "69 m away", x: 69, nearR: 220, shadowFar: 0, is: "near with shadow" },
  { place: "71 m away", x: 71, nearR: 220, shadowFar: 0, is: "near" },
  { place: "56 m away on plain machines", x: 56, nearR: 55, shadowFar: 0, is: "near and far" },
  { place: "95 m away, where stages meet", x: 95, nearR: 100, shadowFar: 0, is: "near and far" },
  { place: "130 m away", x: 130, nearR: 100, shadowFar: 0, is: "far" },
  { place: "130 m away with long shadows", x: 130, nearR: 100, shadowFar: 170, is: "far with shadow" },
  { place: "out of reach", x: 620, nearR: 100, shadowFar: 0, is: "" },
])("a tree $place is drawn as: $is", ({ x, nearR, shadowFar, is }) => {
  const layer = layerOf({ nearR });
  layer.shadowFar = shadowFar;
  layer.thin = 0;
  plant(layer, [x]);
  layer.refresh(0, 0, 1, 0);
  const map = new OrthographicCamera();
  const names = layer.all.flatMap((mesh, i) =>
    mesh.count > 0 ? `${["near", "far"][i]}${cast(mesh, map).length > 0 ? " with shadow" : ""}` : [],
  );
  expect(names.join(" and ")).toBe(is);
});

it("casts each tree's shadow once, and only near ones into the sharp map", () => {
  const layer = layerOf({ nearR: 35, mid: { geometry: new BoxGeometry(), endR: 150, capacity: 2000 } });
  layer.shadowFar = 120;
  const xs = [100, 25, 8, 60, 45, 20, 110];
  const maps = [18, 110].map((r) => new OrthographicCamera(-r, r, r, -r, 1, 200));
  for (const map of maps) {
    map.position.set(10, 100, 1);
    map.lookAt(10, 0, 1);
    map.updateMatrixWorld();
  }
  const all = () =>
    maps.map((map) =>
      layer.all
        .slice(0, 2)
        .flatMap((mesh) => cast(mesh, map))
        .sort((a, b) => a - b),
    );
  plant(layer, xs);
  layer.refresh(0, 0, 1, 0);
  const before = drawn(layer);
  all();
  layer.refresh(0, 0, 1, 0);
  expect(all()).toEqual([
    [8, 20, 25],
    [8, 20, 25, 45, 60, 100, 110],
  ]);
  expect(drawn(layer)).toEqual(before);
  // After the sharp map has jumped, all plants are drawn into it, until the lists are written for its new place.
  maps[0].position.x += 50;
  maps[0].updateMatrixWorld();
  expect(all()[0]).toEqual([8, 20, 25, 45, 60, 100, 110]);
  layer.refresh(0, 0, 1, 0);
  expect(all()[0]).toEqual([45, 60]);
});

it("grows in place, up to its limit", () => {
  const layer = layerOf({ nearCapacity: 3000 });
  const [near] = layer.all;
  const { material } = near;
  layer.grow(0, 900);
  expect([near.instanceMatrix.count, near.instanceColor!.count]).toEqual([2048, 2048]);
  layer.grow(0, 9000);
  expect([near.instanceMatrix.count, layer.near, layer.near.material]).toEqual([3000, near, material]);
  const tight = layerOf({ nearCapacity: 300 });
  plant(
    tight,
    Array.from({ length: 400 }, (_, i) => 75 + 0.01 * i),
  );
  tight.refresh(0, 0, 1, 0);
  expect(drawn(tight)[0]).toBe(300);
});

it("thins out far plants and those behind, and always the same ones", () => {
  const xs = Array.from({ length: 400 }, (_, i) => 560 + 0.1 * i);
  const layer = layerOf();
  plant(layer, xs);
  const counts = [1, 1, -1].map((dirX) => {
    layer.refresh(0, 0, dirX, 0);
    return drawn(layer)[1];
  });
  expect(counts).toEqual([expect.closeTo(400 * 0.3, -2), counts[0], 0]);
  layer.thin = 0;
  layer.density = 0.6;
  plant(layer, xs, 0.05);
  layer.refresh(0, 0, 1, 0);
  expect(drawn(layer)[1]).toBe(0);
});

it.each([undefined, { height: 0.7, girth: 0.5, lean: 0.1 }])(
  "makes plants of one model as different as %o asks for",
  (variety) => {
    const layer = layerOf({ variety });
    const { height: high, girth: wide } = variety ?? { height: 0, girth: 0 };
    const sizes = [0.1, 0.4, 0.7].map((pick) => {
      plant(layer, [20], pick);
      layer.refresh(0, 0, 1, 0);
      const { array } = layer.near.instanceMatrix;
      return [array[0], array[5]];
    });
    for (const [girth, height] of sizes) {
      expect(Math.abs(girth - 1 + wide / 2)).toBeLessThanOrEqual(wide / 2);
      expect(Math.abs(height - 1)).toBeLessThanOrEqual(high / 2);
    }
    expect(new Set(sizes.flat()).size).toBe(variety ? 6 : 1);
  },
);

it("lays plants on slopes, but not on steep ones", () => {
  const layer = layerOf();
  layer.ground = (x, z) => 0.1 * x + 0.5 * z;
  plant(layer, [20]);
  layer.refresh(0, 0, 1, 0);
  const { array } = layer.near.instanceMatrix;
  expect([array[1], array[9]]).toEqual([expect.closeTo(0.1), expect.closeTo(0.35)]);
});

it("fills a tint's place for each plant, and leaves nothing behind", () => {
  const renderer = countingRenderer();
  const before = held(renderer);
  const scene = new Scene();
  const layer = layerOf({ mid: { geometry: new BoxGeometry(), endR: 200, capacity: 2000 } });
  scene.add(layer.group);
  for (const count of [10, 1000]) {
    plant(
      layer,
      Array.from({ length: count }, (_, i) => 20 + 0.5 * i),
    );
    layer.refresh(0, 0, 1, 0);
    renderer.render(scene, new PerspectiveCamera());
  }
  expect(
    layer.all.every((mesh) => mesh instanceof InstancedMesh && mesh.instanceColor!.count === mesh.instanceMatrix.count),
  ).toBe(true);
  layer.dispose();
  expect(held(renderer)).toEqual(before);
});
