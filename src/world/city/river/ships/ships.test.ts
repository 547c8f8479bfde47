import { Group, Vector3 } from "three";
import { expect, it } from "vitest";
import { seededRandom } from "../../../../core/random";
import { bytesPerCall } from "../../../../../tests/tools/bytesPerCall";
import { buildWorldLayout } from "../../../landscape/worldLayout";
import { routeEntryById } from "../../../routes/catalog";
import { BridgeMaterials } from "../../materials/bridge/bridgeMaterials";
import { landingStages } from "../promenades/landingStages";
import { addCruisingShip } from "./addCruisingShip";
import { drawCargo } from "./cargo";
import { floatShip } from "./floatingShip";
import { emptyPlace, laneLength, type LanePlace, shipLane } from "./shipLane";
import { cruisingVoyages, type ShipKind, shipVoyages } from "./shipVoyages";
import { wakingShips } from "./wakingShips";

const city = buildWorldLayout(routeEntryById("domrunde")!);
const sites = city.scenery.citySites();
const sizes: Record<ShipKind | "party", { half: number; beam: number }> = {
  party: { half: 19, beam: 3.5 },
  fracht: { half: 56, beam: 5.8 },
  ausflug: { half: 32, beam: 5.3 },
  motor: { half: 4, beam: 1.4 },
};

/** Places along a ship's keel. */
function keel({ x, z, kurs }: LanePlace, { half }: { half: number }): [x: number, z: number][] {
  return Array.from({ length: 9 }, (_, k) => (k / 4 - 1) * half).map((along) => [
    x + Math.cos(kurs) * along,
    z + Math.sin(kurs) * along,
  ]);
}

const sailing = [...shipVoyages(city, 4), ...cruisingVoyages(city)];
const all = [...sailing, { art: "party" as const, at: wakingShips(city, []).at(-1)!.at }];

it("the river's lane runs through the whole town", () => {
  expect(Math.round(laneLength(shipLane(city)!))).toBe(8252);
  expect(sailing.map(({ art }) => art)).toEqual(["fracht", "ausflug", "fracht", "motor", "ausflug", "fracht"]);
});

it("for three hours, no ship touches another one, the bank or a bridge that is too low for it", () => {
  const moored = landingStages(city).map(({ schiff, dx, dz }) =>
    keel({ ...emptyPlace(), ...schiff, kurs: Math.atan2(dz, dx) }, sizes.ausflug),
  );
  const faults = new Set<string>();
  for (let timeS = 0; timeS < 3 * 3600; timeS += 4) {
    const ships = all.map(({ art, at }) => ({
      art,
      size: sizes[art],
      keel: keel(at(timeS, emptyPlace()), sizes[art]),
    }));
    const others = [...ships, ...moored.map((line) => ({ art: "moored", size: sizes.ausflug, keel: line }))];
    ships.forEach((ship, i) => {
      for (const [x, z] of ship.keel) {
        if (Math.abs(z) < 3000 && city.field.riverClear(x, z) > -ship.size.beam) faults.add(`${ship.art} ${i} on land`);
        for (const { kind, z: bridgeZ } of sites) {
          if (
            ["hohenzollern", "severin", "deutzerBruecke"].includes(kind) &&
            !["motor", "party"].includes(ship.art) &&
            Math.abs(z - bridgeZ) < 60
          )
            faults.add(`${ship.art} ${i} at ${kind}`);
        }
        for (const other of others.slice(i + 1)) {
          if (other.keel.some(([ox, oz]) => Math.hypot(ox - x, oz - z) < ship.size.beam + other.size.beam))
            faults.add(`${ship.art} ${i} and ${other.art}`);
        }
      }
    });
  }
  expect([...faults]).toEqual([]);
});

it("ships turn and change their speed like ships", () => {
  const jumps = all.flatMap(({ art, at }, ship) => {
    const before = at(0, emptyPlace());
    const now = emptyPlace();
    for (let timeS = 0.5; timeS < 1000; timeS += 0.5) {
      at(timeS, now);
      const turn = Math.abs(Math.sin((now.kurs - before.kurs) / 2));
      if (Math.hypot(now.x - before.x, now.z - before.z) > 5 || turn > 0.03) return [`${art} ${ship} after ${timeS} s`];
      Object.assign(before, now);
    }
    return [];
  });
  expect(jumps).toEqual([]);
});

it("sailing leaves no garbage", () => {
  const place = emptyPlace();
  let timeS = 0;
  expect(
    bytesPerCall(() => {
      timeS += 0.02;
      for (const { at } of sailing) at(timeS, place);
    }),
  ).toBeLessThan(160);
});

it("ships that are moored in one row rise and sink no more than a single one", () => {
  const row = new Group();
  const lastM = 170;
  const heights = Array.from({ length: 600 }, (_, timeS) => {
    floatShip(row, emptyPlace(), timeS, 0, true, true);
    return new Vector3(lastM, 0, 0).applyMatrix4(row.matrix).y;
  });
  expect(Math.max(...heights) - Math.min(...heights)).toBeLessThan(0.11);
});

it("a ship leaves the river with the section that built it", () => {
  const [river, mats, owned] = [new Group(), new BridgeMaterials(), [] as { dispose: () => void }[]];
  addCruisingShip(
    { rhein: mats },
    city,
    sites.find(({ kind }) => kind === "ship")!,
    1,
    river,
    owned,
  );
  const built = river.children.length;
  for (const one of [...owned, mats]) one.dispose();
  expect([built, river.children.length]).toEqual([1, 0]);
});

it("stacks one to three containers everywhere", () => {
  for (let seed = 0; seed < 40; seed++) {
    const cargo = drawCargo(seededRandom(seed));
    const places = new Map<string, number[]>();
    for (const { from, row, tier } of cargo)
      places.set(`${from} ${row}`, [...(places.get(`${from} ${row}`) ?? []), tier]);
    for (const tiers of places.values()) expect([[0], [0, 1], [0, 1, 2]]).toContainEqual(tiers);
    expect(new Set(cargo.map(({ row }) => row)).size).toBe(4);
  }
});
