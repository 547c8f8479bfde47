import { expect, it } from "vitest";
import { socialPeers } from "./neighbours";

type Stage = Parameters<typeof socialPeers>[0];

/** On a lap of 10 km, with a side road behind the rider that was 500 m longer than the main one. */
const peersOf = (mainM: number | null, friendM: { mainM: number | null; ridden: { distM: number } }) => socialPeers({
  field: { bots: [{ id: "bot0", name: "Kim", snapshot: { distM: 12_030, finished: false } }] },
  online: { social: true, visible: [{ id: "net:a", name: "Ada", ...friendM }] },
  course: { lapM: 2500, mainOverLaps: () => mainM }, world: { layout: { route: { length: 10_000, loop: true } } },
} as unknown as Stage).map(({ name, gapM }) => [name, gapM]);

it.each([
  { where: "behind a side road", mainM: 12_000, friend: { mainM: 2010, ridden: { distM: 2010 } }, peers: [["Kim", 30], ["Ada", 10]] },
  { where: "before the line", mainM: 12_000, friend: { mainM: 9900, ridden: { distM: 9900 } }, peers: [["Kim", 30], ["Ada", -2100]] },
  { where: "on the same side road", mainM: null, friend: { mainM: null, ridden: { distM: 2520 } }, peers: [["Ada", 20]] },
])("measures how far others are ahead: $where", ({ mainM, friend, peers }) => {
  expect(peersOf(mainM, friend)).toEqual(peers);
});
