import { expect, it } from "vitest";
import { buildWorldLayout } from "../../../landscape/worldLayout";
import { sectionIndexAt } from "../../../landscape/worldSections";
import { routeEntryById } from "../../../routes/catalog";
import { besideRoute } from "../../../routes/besideRoute";
import { isCityPaved } from "../../sites/cityPaving";
import { isSightPaved } from "../../sites/sightPaving";
import { landingStages } from "./landingStages";
import { thinOut } from "./people";
import { planFrankenwerft } from "./planFrankenwerft";
import { planRiverSteps, stepsFrom, stepsTo } from "./planRiverSteps";

const city = buildWorldLayout(routeEntryById("domrunde")!);
const { grid, field, route } = city;
const heightAt = (x: number, z: number) => grid.heightAt(x, z);

it("three landing stages float before the old town", () => {
  const stages = landingStages(city);
  expect(stages.map(({ d, kante }) => [d, kante])).toEqual([
    [1060, 78.5],
    [1145, 78.5],
    [1230, 78.5],
  ]);
  for (const { steg, ponton, schiff, wasser, nx, nz } of stages) {
    expect(field.riverClear(schiff.x, schiff.z)).toBeLessThan(-5.2);
    const gangwayM = Math.hypot(ponton.x - 3 * nx - steg.x, ponton.z - 3 * nz - steg.z);
    expect((steg.y - wasser - 0.85) / gangwayM).toBeLessThan(0.25);
  }
});

it("people wait there in the same places on each visit, and nobody within a kiosk", () => {
  const section = city.sections[sectionIndexAt(city, 1100)];
  const plan = planFrankenwerft(city, section, heightAt, 1)!;
  expect(planFrankenwerft(city, section, heightAt, 1)).toEqual(plan);
  expect(plan.stages).toHaveLength(3);
  expect(plan.standing.length).toBeGreaterThan(40);
  for (const { kiosk } of plan.stages)
    expect(plan.standing.every(({ x, z }) => Math.hypot(x - kiosk.x, z - kiosk.z) > 2.3)).toBe(true);
  expect(planFrankenwerft(city, { ...section, a: 1257, b: 2000 }, heightAt, 1)).toBeUndefined();
});

it("nobody sits or stands in the deck of the museum, which reaches onto the square", () => {
  const sunk = [0.4, 0.7, 1].flatMap((density) =>
    city.sections.slice(0, 2).flatMap((section) => {
      const { benches, seated, standing } = planFrankenwerft(city, section, heightAt, density)!;
      return [...benches, ...seated, ...standing].filter(({ x, z }) => isSightPaved(city, x, z));
    }),
  );
  expect(sunk).toEqual([]);
});

it("steps lead from the square on the other bank into the water, and no ground comes through them", () => {
  const { steps, seated } = planRiverSteps(city, "high")!;
  const lower = steps.slice(-6);
  expect(lower[0].inner).toBeCloseTo(75.7);
  expect(lower[5].top).toBeLessThan(field.riverAt(...placeAt(8585, 80))!.alt + 0.2);
  const poking = steps.flatMap(({ inner, outer, top }) => {
    const places = Array.from({ length: 22 }, (_, k) => stepsFrom + ((stepsTo - stepsFrom) * k) / 21).flatMap((d) => [
      placeAt(d, inner),
      placeAt(d, outer),
    ]);
    const highest = Math.max(...places.map((place) => field.heightAt(...place)));
    return highest > top + 0.01 ? [`${inner.toFixed(1)}: ${(highest - top).toFixed(2)}`] : [];
  });
  expect(poking).toEqual([]);
  // The square reaches farther along the river than its steps.
  const grown = [8462, 8482, 8585, 8708].flatMap((d) =>
    Array.from({ length: 45 }, (_, k) => 35 + k)
      .filter((leftM) => !isCityPaved(city, ...placeAt(d, leftM)))
      .map((leftM) => [d, leftM]),
  );
  expect(grown, "grass grows between the slabs").toEqual([]);
  expect(seated.length).toBeGreaterThan(200);
});

it("takes people evenly from a long list", () => {
  expect(thinOut([0, 1, 2, 3, 4, 5, 6, 7], 3)).toEqual([0, 2, 5]);
  expect(thinOut([0, 1], 3)).toEqual([0, 1]);
});

function placeAt(d: number, leftM: number): [x: number, z: number] {
  const { x, z } = besideRoute(route, d, -leftM);
  return [x, z];
}
