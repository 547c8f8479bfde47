import { BufferAttribute, Color, PlaneGeometry, Vector3 } from "three";
import { expect, it } from "vitest";
import { modelGeometry } from "../../files/models/modelGeometry";
import type { ModelPart } from "../../files/models/worldModel";
import { litPanesOf } from "./litPanes";

/** Two panes of one window above each other, for each of the places along a wall. */
function panes(name: string, count: number): ModelPart {
  const halves = Array.from(
    { length: 2 * count },
    (_, i) =>
      new PlaneGeometry(0.9, 0.6).toNonIndexed().translate(2 * Math.floor(i / 2), 1.5 + 0.6 * (i % 2), 4).attributes
        .position.array,
  );
  const geometry = new PlaneGeometry();
  geometry.index = null;
  const positions = halves.flatMap((half) => [...half]);
  for (const attribute of ["position", "normal", "color"])
    geometry.setAttribute(attribute, new BufferAttribute(new Float32Array(positions), 3));
  return { name, geometry: geometry.deleteAttribute("uv"), color: new Color(0x2c3a44) };
}

it("lights some windows of a home, each as a whole, but neither its walls nor a barn", () => {
  const litOf = (model: string, part: string) => {
    const { aSurf } = modelGeometry(
      { name: model, parts: [panes(part, 40)], size: new Vector3(80, 4, 1) },
      { isLit: litPanesOf(model) },
    ).attributes;
    return Array.from({ length: 40 }, (_, i) => new Set(aSurf.array.slice(12 * i, 12 * i + 12) as Uint8Array));
  };
  const home = litOf("house_a", "fenster_glas");
  expect(home.every(({ size }) => size === 1)).toBe(true);
  const lit = home.filter((window) => window.has(9)).length;
  expect([lit > 8, lit < 30]).toEqual([true, true]);
  expect(
    [...litOf("house_a", "putz_wand"), ...litOf("hs_scheune_rot", "fenster_glas")].some((part) => part.has(9)),
  ).toBe(false);
});
