import { Group, type Mesh, PerspectiveCamera } from "three";
import { afterEach, expect, it } from "vitest";
import { boxModels, boxSite } from "../../../../tests/tools/boxModels";
import { bytesPerCall } from "../../../../tests/tools/bytesPerCall";
import { people as figures } from "../../../../tests/tools/people";
import { StepRunner } from "../../../core/steps";
import type { WorldModel } from "../../files/models/worldModel";
import { currentQuality, qualityPreset, setCurrentQuality } from "../../quality/preset";
import type { Tier } from "../../quality/tiers";
import { peopleBudget } from "../../riders/crowd/peopleBudget";
import { DecorKit } from "../decor/decorKit";
import { eggSink } from "../decor/eggSink";
import type { PlacedPerson } from "../placement/placed";
import { layoutSpotPeople } from "./layoutSpotPeople";
import { PeopleSet } from "./peopleSet";
import { Walker, walkPath } from "./walkPath";

const usual = currentQuality();
afterEach(() => setCurrentQuality(usual));

it.each([
  { spot: "finish", lengthM: 70, density: 1, most: 45, rows: 3 },
  { spot: "sprint", lengthM: 120, density: 0.7, most: 25, rows: 2 },
  { spot: "finish", lengthM: 70, density: 0.5, most: 15, rows: 3 },
] as const)(
  "packs a $spot of $most people at its line, with gaps towards both ends and children in front",
  ({ rows, ...more }) => {
    const lineAtM = more.lengthM / 2 - 12;
    const [nearLine, atEnd] = [0, 0].map((): number[] => []);
    for (const side of ["left", "right"] as const) {
      for (let seed = 1; seed < 6; seed++) {
        const members = layoutSpotPeople({ ...more, lineAtM, side, seed, theme: "hills" });
        const within = (fromM: number, toM: number) =>
          members.filter(({ alongM }) => alongM >= fromM && alongM < toM).length;
        expect(members.length).toBe(more.most);
        expect(within(lineAtM - 2, lineAtM + 2)).toBeGreaterThan(0);
        nearLine.push(within(lineAtM - 10, lineAtM));
        atEnd.push(within(-more.lengthM / 2, 10 - more.lengthM / 2));
        expect(
          members.every(({ row, role }) => row < rows && (row === 0 || (role !== "child" && role !== "photographer"))),
        ).toBe(true);
        expect(members.filter(({ role }) => role === "marshal").length).toBeGreaterThan(1);
        // They look at the road, which lies to the right of whoever stands on its left.
        expect(members.every(({ lateralM, yaw }) => lateralM * Math.sin(yaw) < -0.5 * Math.abs(lateralM))).toBe(true);
        const tightM = Math.min(
          ...members.flatMap((one, i) =>
            members.slice(0, i).map((other) => Math.hypot(one.alongM - other.alongM, one.lateralM - other.lateralM)),
          ),
        );
        expect(tightM).toBeGreaterThan(0.69);
      }
    }
    const sum = (counts: readonly number[]) => counts.reduce((all, one) => all + one, 0);
    expect(sum(nearLine)).toBeGreaterThan(2 * sum(atEnd));
  },
);

/**
 * Index entries and vertices of a box, which stands for each model: it has 12 triangles, and vertices of its own on
 * each side. The light form is a box, too.
 */
const [corners, vertices] = [36, 24];
const light = (name: string, models: Map<string, WorldModel>) =>
  models.set(`${name}_low`, { ...models.get(name)!, name: `${name}_low` });

async function crowd(tier: Tier, count: number) {
  setCurrentQuality(qualityPreset(tier, false));
  const models = new Map(boxModels());
  for (const name of ["pp_fan_clap_f", "pp_fan_flag_m"]) light(name, models);
  const set = new PeopleSet("hills");
  const person = (i: number): PlacedPerson => ({
    name: i % 2 ? "pp_fan_flag_m" : "pp_fan_clap_f",
    x: i,
    y: 0,
    z: -6,
    yaw: 0,
    scale: 1,
    key: 100 + i,
    isBehind: false,
    ...(i % 2 === 0 && { clip: "Clap" }),
  });
  for (let i = 0; i < count; i++) set.stand(person(i));
  set.walk(
    walkPath(
      Array.from({ length: 12 }, (_, i) => [2 * i, -5]),
      2,
      () => 0,
    ),
    1.2,
    7,
  );
  const sink = eggSink(new Group());
  new StepRunner(set.build(sink, new DecorKit(boxSite(models, tier)), "medium", figures)).runUntil(Infinity);
  await expect.poll(() => sink.group.getObjectByName("passanten")?.children.length).toBeGreaterThan(0);
  const camera = new PerspectiveCamera();
  let timeS = 0;
  const live = () => {
    peopleBudget.see(camera);
    timeS += 1 / 60;
    for (const animate of sink.animators) animate(timeS);
  };
  live();
  const still = sink.group.getObjectByName("people-still") as Mesh;
  const shown = () => {
    const {
      index,
      drawRange: { start, count: drawn },
    } = still.geometry;
    return new Set(Array.from(index!.array).slice(start, start + drawn)).size / vertices;
  };
  return { sink, camera, live, still, shown };
}

it("lets as many cheer as the machine can draw, and shows the others as they stand", async () => {
  const { sink, camera, live, still, shown } = await crowd("medium", 40);
  // Fourteen people move: 13 of these, and one who walks past.
  expect(shown()).toBe(40 - 13);
  expect(still.castShadow).toBe(false);
  camera.position.set(0, 0, 900);
  camera.updateMatrixWorld();
  live();
  expect([still.visible, sink.group.getObjectByName("passanten")!.visible]).toEqual([false, false]);
  sink.owned.dispose();
});

it("draws light forms of those further away, and for all shadows", async () => {
  const { sink, still, camera, live } = await crowd("high", 6);
  const { drawRange } = still.geometry;
  const drawn = () => [drawRange.start / corners, drawRange.count / corners];
  const seen = drawn();
  const shadowPass = still as unknown as Record<"onBeforeShadow" | "onAfterShadow", () => void>;
  shadowPass.onBeforeShadow();
  const shadow = drawn();
  shadowPass.onAfterShadow();
  // Three with flags are drawn in full form, and in their light form for shadows. Those who clap are drawn as moving
  // figures.
  expect([still.castShadow, seen, shadow, drawn()]).toEqual([true, [0, 3], [9, 3], seen]);
  camera.position.set(0, 0, 40);
  camera.updateMatrixWorld();
  live();
  expect(drawn()).toEqual([3, 3]);
  sink.owned.dispose();
});

it("leaves next to no garbage", async () => {
  const { sink, live } = await crowd("high", 40);
  expect(bytesPerCall(live)).toBeLessThan(300);
  sink.owned.dispose();
});

it("walks a path up and down on the right, no faster than its steps, and never backwards", () => {
  const path = walkPath(
    Array.from({ length: 11 }, (_, i) => [100 + 2 * i, 50]),
    2,
    (x) => 0.1 * x,
  );
  const somebody = new Walker(path, 1.4, 3, { x: 100, y: 10, z: 50 });
  const places = Array.from({ length: 60 * 60 }, () => {
    const { x: fromX, z: fromZ } = somebody.state;
    somebody.advance(1 / 60);
    const { x, y, z, dirRad, speed } = somebody.state;
    const [wayX, wayZ] = [x - fromX, z - fromZ];
    expect(wayX * Math.sin(dirRad) + wayZ * Math.cos(dirRad)).toBeGreaterThan(-0.01);
    expect(60 * Math.hypot(wayX, wayZ)).toBeLessThan(speed + 0.01);
    return { x, y, z, dirRad };
  });
  const ends = [Math.min, Math.max].map((most) => most(...places.map(({ x }) => x)));
  expect([ends[0] < 0.1, ends[1] > 19.9]).toEqual([true, true]);
  // Whoever walks towards +x has +z on their right.
  expect(
    places
      .filter(({ x }) => x > 2 && x < 18)
      .every(({ x, y, z, dirRad }) => Math.abs(z - 0.2 * Math.sin(dirRad)) < 0.01 && Math.abs(y - 0.1 * x) < 0.03),
  ).toBe(true);
});
