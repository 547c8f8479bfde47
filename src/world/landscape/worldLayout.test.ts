import { expect, it } from "vitest";
import { hillyLand } from "../../../tests/tools/hillyWorld";
import type { RouteEntry } from "../records";
import { besideRoute } from "../routes/besideRoute";
import { routeEntryById } from "../routes/catalog";
import { roadTopAt } from "./groundUse";
import { buildWorldLayout } from "./worldLayout";
import { sectionIndexAt } from "./worldSections";

/** A circle, or half of one, with hills. Paths are kept by their id, so each needs its own. */
function circle(id: string, lengthM: number, more: Partial<RouteEntry> = {}): RouteEntry {
  return {
    ...hillyLand("coast").def,
    id,
    elevation: [
      [0, 40],
      [0.5, 60],
    ],
    path: { type: "turtle", start: [0, 0], heading: 0, steps: [{ len: lengthM, turn: 360 }] },
    ...more,
  };
}

it.each([
  { lengthM: 1000, loop: true, sections: 1 },
  { lengthM: 2500, loop: true, sections: 3 },
  { lengthM: 1000.5, loop: false, sections: 2 },
])("a route of $lengthM m is built in $sections pieces of one length", ({ lengthM, loop, sections: wanted }) => {
  const world = buildWorldLayout(circle(`pieces${lengthM}`, lengthM, { loop }));
  const { route, sections } = world;
  expect(sections.map(({ i, a, b }) => [i, Math.round(a), Math.round(b)])).toEqual(
    Array.from({ length: wanted }, (_, i) => [
      i,
      Math.round((i * lengthM) / wanted),
      Math.round(((i + 1) * lengthM) / wanted),
    ]),
  );
  expect([0, 0.7 * lengthM, route.length, -1].map((d) => sectionIndexAt(world, d))).toEqual(
    loop ? [0, Math.floor(0.7 * wanted), 0, wanted - 1] : [0, 1, 1, 0],
  );
});

it("each feature belongs to the section beside it, which reaches around it", () => {
  const { sections, scenery, lakes, field } = buildWorldLayout(
    circle("features", 10_000, {
      lakes: [
        { at: 0.55, side: -1, r: 200, offset: 320 },
        { at: 0.15, side: -1, r: 300, offset: 420, boats: 2 },
      ],
      ponds: [{ at: 0.15, offset: 90, r: 20, depth: 2 }],
      landmarks: [{ kind: "pylons", at: 0.95, side: 1, offset: 60 }],
      villages: [{ at: 0.999, side: 1, houses: 9, church: true }],
      windparks: [{ at: 0.55, count: 4, side: -1 }],
      windmills: 1,
      city: { rows: [], sites: [{ kind: "colonius", at: 0.25, vor: 600, side: 1, offset: 70, rot: 0, r: 26 }] },
    }),
  );
  const lists = ({ villages, windGroups, lakes: shores, ponds, landmarks }: (typeof sections)[number]) => ({
    villages,
    windGroups,
    lakes: shores,
    ponds,
    landmarks,
  });
  const none = { villages: [], windGroups: [], lakes: [], ponds: [], landmarks: [] };
  expect(lists(sections[1])).toEqual({ ...none, lakes: [1], ponds: [0] });
  expect(lists(sections[5])).toEqual({ ...none, lakes: [0], windGroups: expect.arrayContaining([1]) });
  expect(lists(sections[9])).toEqual({ ...none, villages: [0], landmarks: [0] });
  const { x, z, r } = lakes[1];
  expect(sections[1].featBox.minX).toBeLessThanOrEqual(x - 1.3 * r - 40);
  expect(sections[1].featBox.maxZ).toBeGreaterThanOrEqual(z + 1.3 * r + 40);
  const [site] = scenery.citySites();
  // The tower stands 600 m on from where it is seen.
  expect(sections[3].featBox.maxX).toBeGreaterThanOrEqual(site.x + site.reach);
  expect([lakes[1].level, field.waterAt(x, z)]).toEqual([field.route.altAt(1500) - 2.5, lakes[1].level]);
});

it("a bay belongs to the sea and has its level; a lake across the road is a lake", () => {
  const bay = { at: 0.3, side: -1, r: 120, offset: 200, boats: 1 } as const;
  const { lakes, field, coast } = buildWorldLayout(
    circle("bay", 10_000, {
      coast: { side: -1, level: 30, depth: 10, from: 0.1, to: 0.5 },
      lakes: [bay, { ...bay, side: 1 }, { ...bay, at: 0.6 }],
    }),
  );
  expect(lakes.map(({ sea, level }) => [sea, level])).toEqual([
    [true, 30],
    [false, field.route.altAt(3000) - 2.5],
    [false, field.route.altAt(6000) - 2.5],
  ]);
  expect(field.opt.lakes).toHaveLength(2);
  const room = (share: number) => coast!.extra[Math.round(share * coast!.extra.length)];
  expect([room(0.6), room(0.02)]).toEqual([1200, 1200]);
  // High above the sea, headlands stand between places where the road runs along the edge.
  const edge = coast!.extra.slice(Math.round(0.35 * coast!.extra.length), Math.round(0.5 * coast!.extra.length));
  expect([Math.min(...edge) < 12, Math.max(...edge) > 100, Math.max(...edge) <= 190]).toEqual([true, true, true]);
});

it("the land makes room for what stands between road and sea", () => {
  const sea = { side: -1, level: 30, depth: 10, from: 0, to: 0.9 } as const;
  const landmark = { at: 0.3, side: -1, offset: 150 } as const;
  const { coast, route } = buildWorldLayout(
    circle("shore", 10_000, {
      elevation: [
        [0, 40],
        [0.5, 40.1],
      ],
      coast: sea,
      landmarks: [
        { ...landmark, kind: "lighthouse" },
        { ...landmark, at: 0.5, kind: "pier" },
        { ...landmark, at: 0.6, kind: "duck" },
        { ...landmark, at: 0.7, side: 1, kind: "tower" },
      ],
      villages: [{ at: 0.1, side: -1, houses: 9, church: true }],
    }),
  );
  const room = [0.1, 0.3, 0.5, 0.6, 0.7].map((share) => Math.round(coast!.extra[Math.round(share * route.count)]));
  expect(room.slice(0, 2)).toEqual([Math.round(207.6 / 2 + 40 - 12.68 - 8), Math.round(175 - 12.68 - 8)]);
  expect(Math.max(...room.slice(2))).toBeLessThanOrEqual(10);
});

it("single turbines of the cliff coast stand where riders know them", () => {
  const { windGroups, route } = buildWorldLayout(routeEntryById("klippenkueste")!);
  expect(windGroups.slice(0, 3).map(({ at }) => at / route.length)).toEqual(
    [0.2075, 0.4686, 0.8477].map((at) => expect.closeTo(at, 4)),
  );
});

it("a second ride has the ground of the first, and the same roads", () => {
  const entry = routeEntryById("buchenhoehen")!;
  const [first, second] = [buildWorldLayout(entry), buildWorldLayout(entry)];
  expect(second.junctions).toBe(first.junctions);
  expect(first.linkSections.map(({ i }) => i)).toEqual(first.linkSections.map((_, k) => first.sections.length + k));
  for (let n = 0; n < 300; n++) {
    const { x, z } = besideRoute(first.route, (n * first.route.length) / 300, ((n * 37) % 900) - 450);
    expect([second.field.heightAt(x, z), second.field.riverAt(x, z)]).toEqual([
      first.field.heightAt(x, z),
      first.field.riverAt(x, z),
    ]);
  }
  const { route } = first.links[0];
  for (let k = 0; k < route.count; k += 50)
    expect(first.field.heightAt(route.xs[k], route.zs[k])).toBeLessThan(route.alts[k] - 0.1);
});

it("another theme gives the same road another land", () => {
  const entry = routeEntryById("domrunde")!;
  const [city, winter] = [buildWorldLayout(entry), buildWorldLayout(entry, "winter")];
  expect([city.theme, winter.theme.id, winter.route]).toEqual([entry.look, "winter", city.route]);
});

it("where a side road leaves the main one, the main one covers it", () => {
  const { field, forks, route } = buildWorldLayout(routeEntryById("rebenhang")!);
  const covered = forks
    .flatMap(({ a, b, side }) =>
      Array.from({ length: 20 }, (_, k) => besideRoute(route, route.wrap(a + ((b - a) * k) / 20), side * 4.5)),
    )
    .map(({ x, z, alt }) => ({ alt, ...roadTopAt(field, x, z) }))
    .filter(({ awayM }) => awayM < 4);
  expect(covered.length).toBeGreaterThan(forks.length);
  expect(covered.filter(({ y, alt }) => Math.abs(y - alt) > 0.05)).toEqual([]);
});
