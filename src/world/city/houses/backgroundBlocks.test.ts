import { Mesh, Raycaster, Vector3 } from "three";
import { expect, it } from "vitest";
import { whole } from "../../../core/steps";
import { buildWorldLayout } from "../../landscape/worldLayout";
import { routeEntryById } from "../../routes/catalog";
import { ColorMeshBuilder } from "../mesh/colorMeshBuilder";
import { buildBackgroundBlocks, footprintRadius, standingBlocks } from "./backgroundBlocks";

const city = buildWorldLayout(routeEntryById("domrunde")!);

it("no house behind the streets stands in another one, also where the road comes back to the same quarter", () => {
  const blocks = city.sections.flatMap((section) => whole(standingBlocks(city, section, () => false)));
  expect(blocks.length).toBeGreaterThan(1200);
  const touching = blocks.flatMap((block, k) =>
    blocks
      .slice(k + 1)
      .filter(
        (other) => Math.hypot(other.x - block.x, other.z - block.z) < footprintRadius(other) + footprintRadius(block),
      )
      .map((other) => `${block.key} and ${other.key}`),
  );
  expect(touching).toEqual([]);
  const dom = city.scenery.citySites().find(({ kind }) => kind === "dom")!;
  expect(
    Math.min(...blocks.filter(({ style }) => style === 2).map(({ x, z }) => Math.hypot(x - dom.x, z - dom.z))),
  ).toBeGreaterThanOrEqual(900);
});

it("nobody sees the sky between a roof and the wall below it", () => {
  const [section] = city.sections;
  const main = new ColorMeshBuilder();
  whole(
    buildBackgroundBlocks(
      city,
      section,
      () => 0,
      { main, walk: new ColorMeshBuilder() },
      () => false,
    ),
  );
  const houses = new Mesh(main.toGeometry(false));
  const roofed = whole(standingBlocks(city, section, () => false)).filter(({ style }) => style === 0);
  expect(roofed.length).toBeGreaterThan(10);
  for (const { x, z, ax, az, w, h } of roofed) {
    const beforeWall = new Vector3(x + ax * (w / 2 + 0.2), 1, z + az * (w / 2 + 0.2));
    expect(new Raycaster(beforeWall, new Vector3(0, 1, 0)).intersectObject(houses)[0]?.point.y).toBeCloseTo(h);
  }
});
