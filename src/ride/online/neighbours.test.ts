import { expect, it } from "vitest";
import { nearbyOf, socialPeers } from "./neighbours";

type Stage = Parameters<typeof socialPeers>[0];

/**
 * Names everybody near the rider, with their gaps. A lap has 10 km, and behind the rider lies a side road that was 500
 * m longer than the main one.
 */
const peersOf = (mainM: number | null, friendM: { mainM: number | null; ridden: { distM: number } }) =>
  socialPeers({
    field: { bots: [{ id: "bot0", name: "Kim", snapshot: { distM: 12_030, finished: false } }] },
    online: { social: true, visible: [{ id: "net:a", name: "Ada", ...friendM }] },
    course: { lapM: 2500, mainOverLaps: () => mainM },
    world: { layout: { route: { length: 10_000, loop: true } } },
  } as unknown as Stage).map(({ name, gapM }) => [name, gapM]);

it.each([
  {
    where: "behind a side road",
    mainM: 12_000,
    friend: { mainM: 2010, ridden: { distM: 2010 } },
    peers: [
      ["Kim", 30],
      ["Ada", 10],
    ],
  },
  {
    where: "before the line",
    mainM: 12_000,
    friend: { mainM: 9900, ridden: { distM: 9900 } },
    peers: [
      ["Kim", 30],
      ["Ada", -2100],
    ],
  },
  {
    where: "on the same side road",
    mainM: null,
    friend: { mainM: null, ridden: { distM: 2520 } },
    peers: [["Ada", 20]],
  },
])("measures how far others are ahead: $where", ({ mainM, friend, peers }) => {
  expect(peersOf(mainM, friend)).toEqual(peers);
});

it("knows who is ahead while both roll out beyond the line", () => {
  const stage = {
    field: { bots: [] },
    online: { social: true, visible: [{ id: "net:a", name: "Ada", mainM: 24, ridden: { distM: 24 } }] },
    own: { snapshot: { distM: 10_026 } },
    course: { lapM: 10_000, distM: 10_000, totalM: 10_000, mainOverLaps: () => 10_000 },
    world: { layout: { route: { length: 10_000, loop: true } } },
  } as unknown as Stage;
  expect(socialPeers(stage)).toMatchObject([{ name: "Ada", gapM: -2 }]);
});

it.each([
  { when: "on the road", distM: 900, rideS: 100, gaps: [10, 0, -5] },
  { when: "while one rolls out behind the line", distM: 960, rideS: 106, finished: true, gaps: [7, 0, -11] },
  { when: "after the rider's own finish", distM: 1000, rideS: 110, speedMs: 2, finished: true, gaps: [7, 0, -8] },
])(
  "says how many seconds lie between companions and the rider: $when",
  ({ distM, rideS, speedMs = 10, finished = false, gaps }) => {
    const bot = (id: string, atM: number, atLineS: number, isOver = false) => ({
      id,
      name: id,
      snapshot: { distM: atM, finished: isOver },
      atLineS,
      shownW: 200,
      spec: { riderKg: 70 },
    });
    const riders = nearbyOf({
      field: { bots: [bot("Kim", finished ? 1020 : 1000, 103, finished), bot("Ada", 850, 118)] },
      online: { visible: [] },
      own: { speedMs },
      course: { distM, totalM: 1000, mainOverLaps: () => distM },
      session: { rideS, parts: { hub: { live: { powerW: 200 }, settings: { riderName: "", riderKg: 70 } } } },
    } as unknown as Parameters<typeof nearbyOf>[0]);
    expect(riders?.map(({ gapS }) => gapS)).toEqual(gaps);
  },
);
