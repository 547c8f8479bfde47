import { expect, it } from "vitest";
import { RideScore } from "./rideScore";

it("has room for two boosts, and gives points for each of them", () => {
  const score = new RideScore(true, 5000, 5000);
  const told: string[] = [];
  for (const id of [0, 1, 2])
    score.collect({ id, kind: "boost", distM: 500, latM: 0, taken: true }, 500, 60, 60, (text) => {
      told.push(text);
    });
  expect(told).toEqual(["Windschatten geladen", "Windschatten geladen", "+25"]);
  expect([score.points, score.rings, score.ringsTotal, score.boost.charges]).toEqual([75, 0, 4, 2]);
});
