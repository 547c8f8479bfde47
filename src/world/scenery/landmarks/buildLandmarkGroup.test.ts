import { Box3, Mesh, PerspectiveCamera } from "three";
import { expect, it } from "vitest";
import { StepRunner } from "../../../core/steps";
import type { BuildSite } from "../../landscape/buildSite";
import { buildWorldLayout } from "../../landscape/worldLayout";
import { routeEntryById } from "../../routes/catalog";
import { groundOf } from "./builders/landmarkGround";
import { buildLandmarkGroup, landmarkNight } from "./buildLandmarkGroup";
import { joinWalls } from "./joinWalls";
import { routeLandmarks } from "./siting/routeLandmarks";

function groupOf(id: string) {
  const layout = buildWorldLayout(routeEntryById(id)!);
  const camera = new PerspectiveCamera();
  const { x, z, alt } = layout.route.pointAt(0);
  camera.position.set(x, alt + 2, z);
  const site = {
    layout,
    camera,
    groundAt: (atX: number, atZ: number) => layout.grid.heightAt(atX, atZ),
    preset: { streamBudgetMs: 6 },
  } as unknown as BuildSite;
  const steps = new StepRunner(buildLandmarkGroup(layout, () => 1, site));
  steps.runUntil(Infinity);
  return { layout, piece: steps.result! };
}

it("has something in the place of each landmark, and nothing on the road", () => {
  const { layout, piece } = groupOf("falkenjoch-runde");
  const placements = joinWalls(routeLandmarks(layout.def.id, layout));
  expect(piece.group.name).toBe("wahrzeichen");
  const landmarks = piece.group.children.filter(({ visible }) => visible);
  expect(landmarks.map(({ name }) => name)).toEqual(placements.map(({ kind }) => `wahrzeichen-${kind}`));
  for (const [i, landmark] of landmarks.entries()) {
    const { x, y, z } = placements[i];
    expect(new Box3().setFromObject(landmark).distanceToPoint({ x, y: y + 1, z } as never)).toBeLessThan(12);
  }
  const freed: string[] = [];
  piece.group.traverse((part) => {
    if (part instanceof Mesh) part.geometry.addEventListener("dispose", () => freed.push(part.name));
  });
  piece.update?.(1);
  piece.dispose();
  expect(freed.length).toBeGreaterThanOrEqual(placements.length);
});

it.each([
  [1, 0],
  [0.7, 0],
  [0.6, 0.104],
  [0.45, 0.5],
  [0.2, 1],
  [0, 1],
])("has lamps for daylight of %d shine at %d", (daylight, night) => {
  expect(landmarkNight(daylight)).toBeCloseTo(night, 3);
});

it("tells builders of the ground in the landmark's own metres", () => {
  const slope = (x: number, z: number) => 100 + 0.1 * x + 0.3 * z;
  // The landmark's front looks along +x, so its own x axis runs towards -z.
  const groundAt = groundOf({ x: 10, y: slope(10, 20), z: 20, yaw: Math.PI / 2 }, slope);
  expect([groundAt(0, 0), groundAt(0, 5), groundAt(5, 0)].map((height) => Math.round(100 * height) / 100)).toEqual([
    0, 0.5, -1.5,
  ]);
});
