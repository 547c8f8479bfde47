import { expect, it } from "vitest";
import type { RideTarget } from "../../core/records";
import { defaultRiderModel } from "../../core/riderModel";
import { TargetSender, trainerGrade, type TrainerRoad } from "./trainerTarget";

const road: TrainerRoad = { gradePct: 0, altM: 0, lateralM: 0, speedMs: 10, draftSaving: 0, boostPct: 0 };

it.each<[string, Partial<TrainerRoad>, number]>([
  ["on the road", { lateralM: 4.6 }, 0],
  ["on the shoulder", { lateralM: -5 }, 1.5],
  ["in thin air", { altM: 2000 }, -0.43],
  ["behind a wheel", { draftSaving: 0.3 }, -0.72],
  ["behind a wheel with a boost, of which the larger counts", { draftSaving: 0.3, boostPct: 2 }, -2],
])("a flat road feels different %s", (_, more, gradePct) => {
  expect(trainerGrade(defaultRiderModel, { ...road, ...more })).toBeCloseTo(gradePct, 2);
});

it("tells the trainer of each new target once, four times a second at most, and of a pause at once", () => {
  const sent: [number, RideTarget][] = [];
  let nowMs = 0;
  const sender = new TargetSender(
    (target) => sent.push([nowMs, target]),
    () => nowMs,
  );
  for (; nowMs <= 1000; nowMs += 50) sender.send({ kind: "ride", gradePct: nowMs < 400 ? 2 : 2.1 });
  for (; nowMs <= 1300; nowMs += 50) sender.send({ kind: "ride", gradePct: nowMs / 100 });
  sender.send({ kind: "free" }, true);
  expect(sent.map(([atMs, { kind }]) => `${atMs} ${kind}`)).toEqual([
    "0 ride",
    "400 ride",
    "1050 ride",
    "1300 ride",
    "1350 free",
  ]);
});
