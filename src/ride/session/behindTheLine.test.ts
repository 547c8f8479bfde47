import { expect, it } from "vitest";
import { blindView } from "../../../tests/tools/blindView";
import { FastRide } from "../../../tests/tools/fastRide";
import { routeEntryById } from "../../world/routes/catalog";
import { RideSession } from "./rideSession";

it("lets nobody stand in somebody else after the finish", async () => {
  const fast = new FastRide({ powerW: 180 });
  const session = new RideSession(
    {} as HTMLElement,
    { def: routeEntryById("domrunde")!, laps: 1, bots: 8, ghost: false, collect: false, quality: 2 },
    {
      ...fast.parts,
      ports: { ...fast.parts.ports, createView: blindView },
    },
  );
  await session.load(() => {});
  fast.pass(30);
  const {
    course,
    field: { bots, snaps },
  } = session.stage!;
  const skippedM = course.totalM - 300 - course.distM;
  course.distM += skippedM;
  for (const { snapshot } of bots) snapshot.distM += skippedM;
  fast.pass(60);
  expect(session.phase).toBe("finish");

  const standing = [...snaps.values()].filter(({ reverse }) => !reverse);
  expect(standing.map(({ speedMs }) => Math.round(speedMs))).toEqual(standing.map(() => 0));
  const merged = standing.flatMap((one, i) =>
    standing
      .slice(0, i)
      .filter((other) => Math.abs(one.distM - other.distM) < 1.7 && Math.abs(one.lateralM - other.lateralM) < 0.5),
  );
  expect(merged).toEqual([]);
  session.dispose();
});
