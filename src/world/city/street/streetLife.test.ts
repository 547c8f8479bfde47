import { BufferGeometry, Group, MeshStandardMaterial, Vector3 } from "three";
import { expect, it } from "vitest";
import { whole } from "../../../core/steps";
import { sectionIndexAt } from "../../landscape/worldSections";
import { buildWorldLayout } from "../../landscape/worldLayout";
import { routeEntryById } from "../../routes/catalog";
import { besideRoute } from "../../routes/besideRoute";
import { ColorMeshBuilder } from "../mesh/colorMeshBuilder";
import { plazaPits } from "../churches/plaza/plazaPlaces";
import { cityRowAt } from "../sites/cityRowAt";
import { fairStep, triangleSite } from "../sites/fairTower";
import { streetMouths } from "../sites/houseGaps";
import { plazaFrame } from "../sites/plaza";
import { ensureTramLines, tramStretchOf } from "../sites/tramLines";
import { buildStreetLife } from "./buildStreetLife";
import { type CityDetailChunk, CityDetailChunks } from "./cityDetailChunks";
import { parkPieces } from "./parkPieces";
import { flagM } from "./props/flag";
import { runTram } from "./runTram";
import type { StreetLifeOut } from "./streetLifeContext";

const city = buildWorldLayout(routeEntryById("domrunde")!);
const heightAt = (x: number, z: number) => city.field.heightAt(x, z);

function buildStreet(i: number, isPlain = false, watch: (chunk: CityDetailChunk) => void = () => {}): StreetLifeOut {
  const section = city.sections[i];
  for (const near of [i - 1, i, i + 1]) if (city.sections[near]) whole(ensureTramLines(city, near));
  const out: StreetLifeOut = {
    walk: new ColorMeshBuilder(isPlain),
    chunks: new CityDetailChunks(city, section, isPlain),
    trees: [],
    lamps: [],
    oldLamps: [],
  };
  out.chunks.list.forEach(watch);
  whole(
    buildStreetLife(
      city,
      section,
      heightAt,
      out,
      city.scenery.cityBlocksIn(section.a - 120, section.b + 120),
      () => false,
    ),
  );
  return out;
}

const built = new Map<number, StreetLifeOut>();

/** A section's street life, built once for all tests that only look at it. */
function streetLife(i: number): StreetLifeOut {
  const street = built.get(i) ?? buildStreet(i);
  built.set(i, street);
  return street;
}

const standing = (out: StreetLifeOut) => [
  ...out.trees,
  ...out.lamps,
  ...out.oldLamps,
  ...out.chunks.list.flatMap(({ stand, coat, sit, chat, flags }) => [...stand, ...coat, ...sit, ...chat, ...flags]),
];

it("streets are full of people, trees and lamps, and none of them stands on a road or in the water", () => {
  let people = 0;
  for (const { i } of city.sections) {
    const out = streetLife(i);
    people += standing(out).length;
    for (const { x, z } of standing(out)) {
      expect(city.grid.dRoadAt(x, z)).toBeGreaterThan(5.7);
      expect(city.field.riverClear(x, z)).toBeGreaterThan(0);
    }
    const walkers = out.chunks.list.flatMap((chunk) => chunk.walkers);
    for (const { lat, phase } of walkers) {
      expect(Math.abs(lat)).toBeGreaterThan(6);
      // Who walks with others has room beside them.
      expect(walkers.filter((other) => other.phase === phase && Math.abs(other.lat - lat) < 0.6)).toHaveLength(1);
    }
  }
  expect(people).toBeGreaterThan(1500);
});

it("nobody stands in the open earth around a pavement's tree", () => {
  for (const { i } of city.sections) {
    const { chunks, trees } = streetLife(i);
    const paved = [...trees.filter(({ x, y, z }) => y > heightAt(x, z) + 0.04), ...plazaPits(city, plazaFrame(city)!)];
    const people = chunks.list.flatMap(({ stand, coat, chat }) => [...stand, ...coat, ...chat]);
    expect(
      people
        .filter(({ x, z }) => paved.some((tree) => Math.hypot(tree.x - x, tree.z - z) < 0.85))
        .map(({ x, z }) => [i, x, z]),
    ).toEqual([]);
  }
});

it("nobody wears the colour of somebody beside them", () => {
  for (const { i } of city.sections) {
    const people = streetLife(i).chunks.list.flatMap(({ stand, coat, sit, chat }) => [
      ...stand,
      ...coat,
      ...sit,
      ...chat,
    ]);
    const alike = people.filter(({ x, z, c }, at) =>
      people.some((other, k) => k < at && other.c === c && Math.hypot(other.x - x, other.z - z) < 2),
    );
    expect(alike.map(({ x, z }) => [i, x, z])).toEqual([]);
  }
});

it("lamps stand on both sides where another road joins before the cathedral", () => {
  const { lamps, oldLamps } = streetLife(sectionIndexAt(city, 7720));
  for (const [side, at] of [
    [1, 7700],
    [-1, 7714],
    [1, 7728],
    [-1, 7742],
  ]) {
    const beside = besideRoute(city.route, at, 12 * side);
    expect([...lamps, ...oldLamps].some(({ x, z }) => Math.hypot(x - beside.x, z - beside.z) < 8)).toBe(true);
  }
});

it("guests sit before the old town's houses, and the station's forecourt is as busy as the cathedral's square across the road", () => {
  const seats = streetLife(1)
    .chunks.list.flatMap(({ sit }) => sit)
    .map(({ x, z }) => city.grid.dRoadAt(x, z));
  expect(seats.filter((awayM) => awayM > 8 && awayM < 12).length).toBeGreaterThan(20);
  const station = city.scenery.citySites().find(({ kind }) => kind === "hbf")!;
  const chunks = streetLife(sectionIndexAt(city, station.at)).chunks.list;
  const onForecourt = ({ x, z }: { x: number; z: number }) =>
    Math.abs(x - station.x) < 60 && z - station.z > 60 && z - station.z < 74;
  expect(chunks.flatMap(({ flags }) => flags).filter(onForecourt)).toHaveLength(3);
  const waiting = chunks.flatMap(({ stand, coat }) => [...stand, ...coat]).filter(onForecourt);
  expect(waiting.length).toBeGreaterThan(15);
  // The station's doors stay free.
  expect(Math.min(...waiting.map(({ z }) => z - station.z))).toBeGreaterThan(62.2);
});

it("bollards stand at both edges of each side street", () => {
  const bollards = streetLife(5)
    .chunks.list.flatMap(({ feet }) => feet)
    .filter(({ s }) => s === 0.35);
  expect(bollards.length).toBeGreaterThan(0);
  expect(bollards).toHaveLength(4 * streetMouths(city, 5).length);
});

it("whoever sits in a beer garden has light at night", () => {
  const chunks = streetLife(0).chunks.list;
  const lights = chunks.flatMap((chunk) => chunk.lights);
  const guests = chunks.flatMap(({ sit }) => sit).filter(({ x, z }) => city.grid.dRoadAt(x, z) > 25.2);
  expect(guests.length).toBeGreaterThan(10);
  expect(guests.filter(({ x, z }) => lights.every((light) => Math.hypot(light.x - x, light.z - z) > 5))).toEqual([]);
});

it("a section built again has the same street, and a tram line only where one fits", () => {
  expect(standing(buildStreet(0))).toEqual(standing(streetLife(0)));
  expect(city.sections.flatMap(({ i }) => (tramStretchOf(city, i) ? [i] : []))).toEqual([0, 2, 6]);
});

it("a tram changes its track while it rolls, and never turns around", () => {
  const group = new Group();
  const line = runTram(
    city,
    { tram: new BufferGeometry(), plain: new MeshStandardMaterial() },
    tramStretchOf(city, 0)!,
    group,
  );
  const doorAt = () => group.children[0].localToWorld(new Vector3(10, 0, 0));
  const steps = Array.from({ length: 1500 }, (_, i) => {
    const before = doorAt();
    line.update(i / 10);
    return i > 0 ? doorAt().distanceTo(before) : 0;
  });
  expect(Math.max(...steps)).toBeLessThan(1.4);
});

it("who walks along the river has their feet on the path, not at the road's height", () => {
  const { route, def } = city;
  const park = triangleSite(city)!;
  const feetM = city.sections
    .flatMap(({ i }) => streetLife(i).chunks.list.flatMap(({ walkers }) => walkers))
    .flatMap(({ d, lat, range, floors }) => {
      const from = route.wrap(d - range / 2);
      const hasPavement =
        cityRowAt(def.city!.rows, from / route.length, lat < 0 ? -1 : 1) !== undefined ||
        (park.a < from && from < park.b);
      const { x, z, alt } = besideRoute(route, from, lat);
      return hasPavement ? [] : [alt + floors[0] - heightAt(x, z)];
    });
  expect(feetM.length).toBeGreaterThan(50);
  expect(Math.max(...feetM.map(Math.abs))).toBeLessThan(0.2);
});

it("no flag hangs in a tree, and the camera flies in through none", () => {
  const streets = city.sections.map(({ i }) => streetLife(i));
  const trees = streets.flatMap((out) => out.trees);
  const flags = streets.flatMap((out) => out.chunks.list.flatMap((chunk) => chunk.flags));
  expect(flags.length).toBeGreaterThan(25);
  const leavesM = flags.map(({ x, z }) =>
    Math.min(...trees.map((tree) => Math.hypot(tree.x - x, tree.z - z) - 3.9 * tree.s)),
  );
  expect(Math.min(...leavesM)).toBeGreaterThan(flagM);
  const way = besideRoute(city.route, 0, 13);
  expect(trees.filter(({ x, z }) => Math.hypot(x - way.x, z - way.z) < 8)).toEqual([]);
});

it("people and bins on the fair tower's forecourt stand on its paving, not on the ground below", () => {
  const { a, side, at } = triangleSite(city)!;
  const { x, z, alt } = besideRoute(city.route, a + 10, 10 * side);
  const feetM = streetLife(sectionIndexAt(city, at))
    .chunks.list.flatMap(({ stand, coat, chat, feet }) => [...stand, ...coat, ...chat, ...feet])
    .flatMap((one) => (Math.hypot(one.x - x, one.z - z) < 8 ? [one.y - alt] : []));
  expect(feetM.length).toBeGreaterThan(5);
  expect(Math.min(...feetM)).toBeGreaterThan(0.08);
});

it("nobody stands or walks in the step around the fair's tower and its hall", () => {
  const { side, at, lat } = triangleSite(city)!;
  const { dirX, dirZ, x, z } = besideRoute(city.route, at, lat);
  const isInside = (place: { x: number; z: number }) => {
    const [dx, dz] = [place.x - x, place.z - z];
    const [along, across] = [dx * dirX + dz * dirZ, dz * dirX - dx * dirZ];
    return Object.values(fairStep).some(([x0, z0, x1, z1]) => along > x0 && along < x1 && across > z0 && across < z1);
  };
  const { list } = streetLife(sectionIndexAt(city, at)).chunks;
  const walking = list
    .flatMap(({ walkers }) => walkers)
    .filter((walker) => Math.sign(walker.lat) === side)
    .flatMap(({ d, lat: beside, range }) =>
      [-0.5, -0.25, 0, 0.25, 0.5].map((share) => besideRoute(city.route, d + range * share, beside)),
    );
  expect(
    [...list.flatMap(({ stand, coat, chat }) => [...stand, ...coat, ...chat]), ...walking]
      .filter(isInside)
      .map((one) => [one.x, one.z]),
  ).toEqual([]);
});

it("a road without houses leads along a park: a path with benches under trees, and gardens", () => {
  const pieces = parkPieces(city, city.sections[3]);
  expect([1, -1].map((side) => pieces.filter((piece) => piece.side === side && piece.isGarden).length > 8)).toEqual([
    true,
    true,
  ]);
  const out = streetLife(3);
  const seats = out.chunks.list.flatMap(({ sit }) => sit);
  const bare = pieces.filter(({ d, side }) => {
    const { x, z } = besideRoute(city.route, d, 21 * side);
    return [...out.trees, ...seats].every((one) => Math.hypot(one.x - x, one.z - z) > 60);
  });
  expect(bare).toEqual([]);
  expect(out.trees.length).toBeGreaterThan(60);
});

/** Notes where each thing stands, with each of its colours. */
class Notes extends ColorMeshBuilder {
  readonly list = new Set<string>();
  #place = "";

  override frame(...at: Parameters<ColorMeshBuilder["frame"]>): this {
    this.#place = at.map((number) => number?.toFixed(2)).join(" ");
    return super.frame(...at);
  }

  override hull(...solid: Parameters<ColorMeshBuilder["hull"]>): void {
    this.#note(solid[2]);
    super.hull(...solid);
  }

  override panel(...sheet: Parameters<ColorMeshBuilder["panel"]>): void {
    this.#note(sheet[1]);
    super.panel(...sheet);
  }

  #note(colour: number): void {
    this.list.add(`${this.#place} #${colour.toString(16)}`);
  }
}

/** All that a section shows, at low graphics quality or otherwise. */
function shown(i: number, isPlain: boolean): Record<"things" | "people", string[]> {
  const notes: Notes[] = [];
  const {
    trees,
    lamps,
    oldLamps,
    chunks: { list },
  } = buildStreet(i, isPlain, (chunk) => notes.push(Object.assign(chunk, { detail: new Notes(isPlain) }).detail));
  const texts = (all: readonly object[]) => all.map((one) => JSON.stringify(one));
  return {
    things: [
      ...texts([...trees, ...lamps, ...oldLamps, ...list.flatMap(({ flags }) => flags)]),
      ...notes.flatMap((one) => [...one.list]),
    ].sort(),
    people: texts(
      list.flatMap(({ stand, coat, sit, chat, walkers }) => [...stand, ...coat, ...sit, ...chat, ...walkers]),
    ),
  };
}

it.each([
  { street: "shops", i: 7 },
  { street: "a park", i: 9 },
])("along $street, plain machines show the same things in the same colours, and fewer people", ({ i }) => {
  const [high, low] = [shown(i, false), shown(i, true)];
  expect(low.things).toEqual(high.things);
  expect(low.people.filter((one) => !high.people.includes(one))).toEqual([]);
  expect(low.people.length).toBeLessThan(high.people.length);
});
