import { expect, it } from "vitest";
import { emptyDatabase } from "../../tests/tools/emptyDatabase";
import { hashText } from "../storage/tokens";
import { openFinishes } from "./finishes";
import { openClearing } from "./keptFor";
import { openMembers } from "./rides/members";
import { openPlannedRides } from "./rides/plannedRides";

const hourMs = 3_600_000;
const dayMs = 24 * hourMs;

it("forgets rides after 30 days, riders after 180 and finishes after 4 hours, unless somebody still rides", async () => {
  const database = emptyDatabase();
  const [members, rides, finishes] = [openMembers(database), openPlannedRides(database), openFinishes(database)];
  const ridden = new Set(["gr-long"]);
  const clear = openClearing(database, (room) => ridden.has(room));
  const ada = members.greet("a".repeat(32), "Ada", 0);
  const { code } = rides.plan(ada, { title: 0, route: "rebenhang", start: hourMs, laps: 1, pace: { m: "t" } }, 0)!;
  for (const room of ["gr-long", "gr-short"]) await finishes.add(room, hashText("token"), ["peer", "Ada", 3600.5, 0], hourMs);
  const left = async () => [(await finishes.read("gr-long")).size, (await finishes.read("gr-short")).size, rides.startOf(code) !== undefined, members.byCode(ada.code) !== undefined];

  clear(5 * hourMs - 1);
  expect(await left()).toEqual([1, 1, true, true]);
  clear(5 * hourMs);
  expect(await left()).toEqual([1, 0, true, true]);
  expect(await finishes.read("gr-long")).toEqual(new Map([[hashText("token"), ["peer", "Ada", 3600.5, 0]]]));
  ridden.clear();
  clear(30 * dayMs + hourMs);
  expect(await left()).toEqual([0, 0, false, true]);
  clear(180 * dayMs);
  expect(await left()).toEqual([0, 0, false, false]);
});

it("keeps no key in the clear", () => {
  const database = emptyDatabase();
  openMembers(database).greet("a".repeat(32), "Ada", 0);
  expect(database.prepare("SELECT key FROM groupMembers").get()).toEqual({ key: hashText("a".repeat(32)) });
});
