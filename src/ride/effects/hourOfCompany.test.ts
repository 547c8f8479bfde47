import { expect, it } from "vitest";
import { blindView } from "../../../tests/tools/blindView";
import { FastRide } from "../../../tests/tools/fastRide";
import { defaultRiderModel } from "../../core/riderModel";
import { powerAtSpeed } from "../../core/ridePhysics";
import { routeEntryById } from "../../world/routes/catalog";
import { RideSession } from "../session/rideSession";

const rideS = 20 * 60;

/** Rides with four companions, and watches them in every frame. */
async function ride(routeId: string, framesPerS: number) {
  const fast = new FastRide({ frameMs: 1000 / framesPerS });
  const session = new RideSession(
    {} as HTMLElement,
    { def: routeEntryById(routeId)!, laps: 2, bots: 4, ghost: false, collect: false, quality: 2 },
    {
      ...fast.parts,
      ports: { ...fast.parts.ports, createView: blindView },
    },
  );
  await session.load(() => {});
  fast.pass(4);
  const {
    course,
    own,
    field: { bots },
    world: {
      layout: { route },
    },
  } = session.stage!;
  const selfM = () => course.mainOverLaps()!;

  const drafted = { usedW: 0, aloneW: 0 };
  const beside = bots.map(() => ({ sinceS: 0, lastS: -Infinity }));
  /** Metres by which each companion fell short of its own speed, for every frame of the last second. */
  const heldM = bots.map(() => Array<number>(framesPerS).fill(0));
  let besideS = 0;
  let jumpedM = 0;
  let throughS = 0;
  for (let frame = 0; frame < rideS * framesPerS; frame++) {
    const before = bots.map(({ snapshot: { distM, speedMs } }) => ({ distM, speedMs }));
    fast.pass(1 / framesPerS);
    const timeS = frame / framesPerS;
    for (const [
      i,
      {
        snapshot: { distM, lateralM, speedMs, powerW },
        draft,
        surge,
        spec,
      },
    ] of bots.entries()) {
      const gradePct = route.gradeAt(distM);
      if (draft > 0.7 && !surge && Math.abs(gradePct) < 1) {
        drafted.usedW += powerW;
        drafted.aloneW += powerAtSpeed({ ...defaultRiderModel, massKg: spec.riderKg + 8 }, speedMs, gradePct);
      }
      // A companion with a wheel in its way falls back by a metre a second, and mustn't stop dead for an instant.
      heldM[i][frame % framesPerS] = before[i].speedMs / framesPerS - (distM - before[i].distM);
      jumpedM = Math.max(
        jumpedM,
        heldM[i].reduce((sum, m) => sum + m, 0),
      );
      const alongM = Math.abs(distM - selfM());
      const acrossM = Math.abs(lateralM - own.lateralM);
      if (alongM < 1 && acrossM < 0.4) throughS += 1 / framesPerS;
      const isPassing = speedMs > own.speedMs + 0.25;
      if (alongM > 1.6 || acrossM > 1.8 || isPassing) continue;
      const spell = beside[i];
      // Somebody who is back within a second was never away.
      if (timeS - spell.lastS > 1) spell.sinceS = timeS;
      spell.lastS = timeS;
      besideS = Math.max(besideS, timeS - spell.sinceS);
    }
  }
  const here = bots.filter(({ snapshot: { distM } }) => Math.abs(distM - selfM()) < 150).length;
  session.dispose();
  return { draftedShare: drafted.usedW / drafted.aloneW, besideS, jumpedM, throughS, here };
}

it.each(["spiegelsee", "rebenhang", "klippenkueste"])(
  "on %s, companions save the same in a wheel at any frame rate, and nobody stays beside the rider",
  async (routeId) => {
    const rides = [await ride(routeId, 60), await ride(routeId, 20), await ride(routeId, 10)];
    for (const { draftedShare, besideS, jumpedM, throughS } of rides) {
      expect(draftedShare).toBeGreaterThan(0.65);
      expect(draftedShare).toBeLessThan(0.9);
      expect(besideS).toBeLessThan(12);
      expect(jumpedM).toBeLessThan(1.1);
      expect(throughS).toBeLessThan(0.5);
    }
    expect(
      rides.reduce((sum, { here }) => sum + here, 0),
      "of 12",
    ).toBeGreaterThan(8);
  },
);
