import { BoxGeometry, BufferAttribute, Color, Vector3 } from "three";
import { expect, it } from "vitest";
import { linearColour } from "../../../core/colour";
import { leafWoodColors, modelGeometry } from "./modelGeometry";
import { surfaceKinds } from "./surfaceKinds";
import type { WorldModel } from "./worldModel";

/** A pillar of 5 m with vertices at both ends and every metre. */
function pillar(name: string, color: Color): WorldModel {
  const geometry = new BoxGeometry(1, 5, 1, 1, 5, 1).translate(0, 2.5, 0).toNonIndexed().deleteAttribute("uv");
  const { count } = geometry.attributes.position;
  geometry.setAttribute(
    "color",
    new BufferAttribute(
      Float32Array.from({ length: count * 3 }, (_, i) => color.toArray()[i % 3]),
      3,
    ),
  );
  return { name: "pillar", parts: [{ geometry, color, name }], size: new Vector3(1, 5, 1) };
}

const brown = new Color(0.4, 0.3, 0.2);
const green = new Color(0.2, 0.4, 0.1);

/** Attributes of a vertex at one height. */
function at(heightM: number, geometry: ReturnType<typeof modelGeometry>) {
  const { position, color, aWind, aLeaf, aSurf } = geometry.attributes;
  const i = Array.from({ length: position.count }, (_, vertex) => vertex).find(
    (vertex) => Math.abs(position.getY(vertex) - heightM) < 1e-4,
  )!;
  return { red: color.getX(i), wind: aWind.getX(i), leaf: aLeaf.getX(i), surface: aSurf.getX(i) };
}

it("scales to a height, sways from 35 % of it on, and darkens towards the ground", () => {
  const geometry = modelGeometry(pillar("rinde", brown), { height: 10 });
  expect(at(2, geometry).wind).toBe(0);
  expect(at(10, geometry).wind).toBeCloseTo(6.5);
  expect(at(0, geometry).red).toBeCloseTo(0.4 * 0.72);
  expect(at(4, geometry).red).toBeCloseTo(0.4 * (0.72 + (0.28 * 4) / 6));
  expect(at(6, geometry).red).toBeCloseTo(0.4);
});

it.each([
  { part: "a trunk", name: "rinde", color: brown, leaf: 0, surface: surfaceKinds.rinde },
  { part: "needles of any colour", name: "needles", color: brown, leaf: 1, surface: surfaceKinds.none },
  { part: "something green", name: "rock", color: green, leaf: 1, surface: surfaceKinds.none },
  {
    part: "something green that the caller knows better",
    name: "rock",
    color: green,
    options: { leaf: () => false },
    leaf: 0,
    surface: surfaceKinds.fels,
  },
])("$part has leaf $leaf and surface $surface", ({ name, color, options, leaf, surface }) => {
  expect(at(5, modelGeometry(pillar(name, color), options))).toMatchObject({ leaf, surface });
});

it("tints the mean and leaves the shared model as it is", () => {
  const model = pillar("rinde", brown);
  const geometry = modelGeometry(model, { tint: (color) => color.setRGB(0.8, 0.3, 0.2) });
  expect(at(5, geometry).red).toBeCloseTo(0.8);
  expect(model.parts[0].color.r).toBe(0.4);
  expect(model.parts[0].geometry.attributes.color.getX(0)).toBeCloseTo(0.4);
});

it("gives the usual green where a model has none", () => {
  const { leaf, wood } = leafWoodColors(pillar("rinde", brown));
  expect(leaf.toArray()).toEqual(linearColour(0x4a7a32));
  expect(wood.r).toBeCloseTo(0.4);
});
