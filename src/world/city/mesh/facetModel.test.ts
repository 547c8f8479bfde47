import { Box3, type BufferAttribute, MeshBasicMaterial } from "three";
import { expect, it } from "vitest";
import { FacetMeshBuilder } from "./facetMeshBuilder";
import { FacetModelAssembler, yawMatrix } from "./facetModel";

const material = new MeshBasicMaterial();

function bench(seed = 3): FacetMeshBuilder {
  const builder = new FacetMeshBuilder().saat(seed).rahmen(30, 2, -8, 0.7);
  builder.streuung = 0.12;
  builder.box(-1, 0, -0.2, 1, 0.5, 0.2, 0x8a6a4a);
  builder.ring(0, 0, 0.5, 2, 0.4, 0, 6, 0x8a6a4a);
  return builder;
}

it("knows its bounds without looking at its points again", () => {
  const { attributes, boundingBox, boundingSphere } = bench().geometrie();
  const box = new Box3().setFromBufferAttribute(attributes.position as BufferAttribute);
  for (const end of ["min", "max"] as const) expect(boundingBox![end].distanceTo(box[end])).toBeLessThan(1e-5);
  expect(boundingSphere!.radius).toBeCloseTo(box.min.distanceTo(box.max) / 2);
});

it("gives the same shades for the same seed alone", () => {
  const shades = (seed: number) => Array.from(bench(seed).geometrie().attributes.color.array);
  expect(shades(3)).toEqual(shades(3));
  expect(shades(3)).not.toEqual(shades(4));
});

it("a beam between two equal points is none, and its texture repeats twice a metre", () => {
  const builder = new FacetMeshBuilder();
  builder.balken([1, 1, 1], [1, 1, 1], 0.2, 0.2, 0);
  expect(builder.leer).toBe(true);
  builder.balken([0, 0, 0], [3, 0, 4], 0.2, 0.2, 0, { uv: true, ohneEnden: true });
  const { uv } = builder.geometrie(true).attributes;
  expect(builder.dreiecke).toBe(8);
  expect(new Set(Array.from({ length: uv.count }, (_, i) => `${uv.getX(i)} ${uv.getY(i)}`))).toEqual(
    new Set(["0 0", "0 1", "10 0", "10 1"]),
  );
});

it("counts each instance, and nothing that wasn't built", () => {
  const model = new FacetModelAssembler("benches");
  const builder = bench();
  model.instanzen(
    "many",
    builder,
    material,
    Array.from({ length: 12 }, (_, i) => yawMatrix(i, 0, 0)),
  );
  model.netz("none", new FacetMeshBuilder(), material);
  model.instanzen("nowhere", builder, material, []);
  const { group, triangles } = model.fertig();
  expect(triangles).toBe(12 * builder.dreiecke);
  expect(group.children.map(({ name }) => name)).toEqual(["many"]);
});
