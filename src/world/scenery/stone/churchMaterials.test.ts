import type { Mesh } from "three";
import { afterEach, expect, it } from "vitest";
import { whole } from "../../../core/steps";
import { disposeGeometries } from "../../mesh/disposeGeometries";
import { churchGroup } from "./churchGroup";
import { churchMaterials, churchMaterialSet, disposeChurchMaterials, stoneMaterial } from "./churchMaterials";
import { frameDeadline } from "./frameDeadline";
import { cellPainters } from "./painting/cellPainters";
import { cellPx, paintTracery } from "./painting/paintCells";
import { type StoneCell, stoneCellNames, stoneCellSpec } from "./stoneCells";
import { StoneMeshBuilder } from "./stoneMeshBuilder";

afterEach(disposeChurchMaterials);

it("pauses while it paints, makes one set for all, and a new one after its end", () => {
  const steps = churchMaterials();
  let pauses = 0;
  let step = steps.next();
  for (; !step.done; step = steps.next()) pauses++;
  expect(pauses).toBeGreaterThanOrEqual(stoneCellNames.length * cellPx);
  const first = step.value;
  expect(churchMaterialSet()).toBe(first);
  expect(churchMaterials().next()).toEqual({ done: true, value: first });

  expect(stoneMaterial({})).toBe(first.stone);
  const unlit = stoneMaterial({ floodlight: 0 });
  expect(unlit).not.toBe(first.stone);
  expect(unlit.customProgramCacheKey()).toBe(first.stone.customProgramCacheKey());

  const freed: string[] = [];
  const parts = { ...first, unlit, tracery: first.openwork.map! };
  for (const [name, part] of Object.entries(parts)) part.addEventListener("dispose", () => freed.push(name));
  disposeChurchMaterials();
  disposeChurchMaterials();
  expect(freed.toSorted()).toEqual(["openwork", "stone", "tracery", "unlit"]);
  expect(churchMaterialSet().stone).not.toBe(first.stone);
});

it("is late every so many milliseconds", () => {
  let nowMs = 100;
  const isLate = frameDeadline(6, () => nowMs);
  const seen = [103, 106, 108, 112, 113].map((ms) => {
    nowMs = ms;
    return isLate();
  });
  expect(seen).toEqual([false, true, false, true, false]);
});

it.each<[StoneCell, place: string, u: number, v: number, looks: "stone" | "glass" | "dark"]>([
  ["LANCET2", "a light", 0.35, 0.8, "glass"],
  ["LANCET2", "the post between", 0.5, 0.8, "stone"],
  ["LANCET4", "the rosette", 0.5, 2.55, "glass"],
  ["PORTAL", "a door at the ground", 0.4, 0.01, "dark"],
  ["PORTAL", "its post", 0.5, 0.3, "stone"],
  ["PORTAL", "the field above", 0.5, 0.7, "stone"],
  ["BELFRY", "louvres", 0.3, 1, "dark"],
  ["ROMWIN", "the window", 0.5, 0.8, "glass"],
  ["ZWERG", "the passage", 0.1, 0.2, "dark"],
  ["ROMTOWER", "a light", 0.36, 0.6, "dark"],
  ["ROSE", "between the spokes", 0.5 + 0.17 * Math.cos(Math.PI / 12), 0.5 + 0.17 * Math.sin(Math.PI / 12), "glass"],
  ["ROSE", "a spoke", 0.65, 0.5, "stone"],
  ["BLIND", "a recess", 0.25, 0.8, "stone"],
])("%s: paints %s", (cell, _, u, v, looks) => {
  const { r, isStone, isLit = false } = cellPainters[cell].paint(u, v);
  expect(isStone ? "stone" : isLit ? "glass" : "dark").toBe(looks);
  if (isStone) expect(r).toBeGreaterThan(0.3);
  else expect(r).toBeLessThan(0.3);
});

it("cuts holes into tracery that meet at its edges", () => {
  const bytes = whole(paintTracery());
  const alpha = (x: number, y: number) => bytes[4 * (y * cellPx + x) + 3];
  expect([alpha(0, 0), alpha(127, 127), alpha(84, 64), alpha(20, 64)]).toEqual([0, 0, 0, 255]);
});

it("makes a mesh for each material that is used", () => {
  const empty = new StoneMeshBuilder(1);
  const full = new StoneMeshBuilder(2);
  full.box(0, 0, 0, 1, 1, 1, 0x999999, stoneCellSpec("STONE", 2));
  const names = (...args: Parameters<typeof churchGroup>) =>
    whole(churchGroup(...args)).children.map(({ name }) => name);
  expect(names("dom", empty, empty)).toEqual([]);
  expect(names("dom", full)).toEqual(["dom-stein"]);
  expect(names("dom", full, full)).toEqual(["dom-stein", "dom-masswerk"]);

  const group = whole(churchGroup("dom", full, full));
  let freed = 0;
  for (const mesh of group.children as Mesh[]) mesh.geometry.addEventListener("dispose", () => freed++);
  disposeGeometries(group);
  expect(freed).toBe(2);
});
