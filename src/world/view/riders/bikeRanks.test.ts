import { Group } from "three";
import { expect, it } from "vitest";
import type { BikeLevel, RiderFigure } from "../../records";
import { BikeRanks, type BikeRider } from "./bikeRanks";

interface Bike {
  kind?: string;
  awayM: number;
  level?: BikeLevel;
}

/** Riders after a few frames: the level of each bike, with a star if it casts a shadow. */
function ridden(bikes: readonly Bike[], mostFine: number, { hasShadows = true } = {}) {
  const ranks = new BikeRanks();
  const riders = bikes.map(({ kind = "bot", awayM, level = "low" }) => {
    const bike = { level, hasShadow: false };
    const figure: RiderFigure = {
      root: new Group(),
      update() {},
      setBlobShadow() {},
      setBlobSun() {},
      dispose() {},
      get bikeLevel() {
        return bike.level;
      },
      setBikeLevel(next) {
        bike.level = next;
        return true;
      },
      setBikeShadow(isCast) {
        bike.hasShadow = isCast;
      },
    };
    const rider: BikeRider = { figure, kind, awayM, isFine: level === "medium" };
    ranks.add(rider);
    return { rider, bike };
  });
  for (let frame = 0; frame < 3; frame++) {
    for (const { rider } of riders) if (rider.awayM < Infinity) ranks.choose(rider);
    ranks.rank(mostFine, hasShadows);
  }
  return { ranks, levels: riders.map(({ bike: { level, hasShadow } }) => `${level}${hasShadow ? "*" : ""}`) };
}

it.each([
  {
    what: "the nearest two",
    bikes: [{ awayM: 12 }, { awayM: 5 }, { awayM: 9 }, { awayM: 60 }],
    mostFine: 2,
    levels: ["low", "medium*", "medium*", "far"],
  },
  { what: "nobody on weak machines", bikes: [{ awayM: 5 }, { awayM: 60 }], mostFine: 0, levels: ["low", "far"] },
  {
    what: "who was fine already, until somebody is clearly nearer",
    bikes: [{ awayM: 9.5 }, { awayM: 10, level: "medium" }],
    mostFine: 1,
    levels: ["low", "medium*"],
  },
  {
    what: "neither ghosts nor hidden riders",
    bikes: [{ awayM: 4, kind: "ghost" }, { awayM: Infinity }, { awayM: 12 }],
    mostFine: 1,
    levels: ["low", "low", "medium*"],
  },
] satisfies { what: string; bikes: Bike[]; mostFine: number; levels: string[] }[])(
  "draws finely: $what",
  ({ bikes, mostFine, levels }) => {
    expect(ridden(bikes, mostFine).levels).toEqual(levels);
  },
);

it("casts no shadows where there are none", () => {
  expect(ridden([{ awayM: 10 }], 1, { hasShadows: false }).levels).toEqual(["medium"]);
});

it("sums up all bikes in one line", () => {
  const { ranks } = ridden([{ awayM: 5 }, { awayM: 20 }, { awayM: 80 }, { awayM: Infinity }], 3);
  expect(
    ranks.line({ templates: 4, queued: 1, maxSliceMs: 1.26, maxStepMs: 0.9, syncBuilds: 2, maxSyncMs: 6.4 }),
  ).toMatch(/^bikes m1 l1 f1  tpl 4 q1  slice 1\.3 step 0\.9 sync 6 switch \d+\.\d\d ms$/);
});
