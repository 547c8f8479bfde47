import { expect, it } from "vitest";
import { FakeStorage } from "../../../tests/tools/fakeStorage";
import { TextStore } from "../../core/storage";
import { summarizeRide } from "../record/samples";
import type { RideRecord } from "../records";
import { newBests, personalBests, PowerCurves } from "./powerCurves";

const key = "quenmark.training.curve.v2";

function rideOf(id: string, seconds: number, powerW: number): RideRecord {
  return summarizeRide(
    { id, kind: "free", title: "", startedAt: Number(id), ftpW: 200 },
    Array.from({ length: seconds }, (_, s) => ({
      s,
      powerW,
      cadenceRpm: 90,
      heartRateBpm: null,
      speedMs: 8,
      distanceM: s * 8,
      gradePct: 0,
      altM: 0,
      gear: 1,
    })),
  );
}

/** Opens the history of these rides. After `readable` of them nothing more is read, as if the page had been closed. */
function openHistory(rides: readonly RideRecord[], texts = {}, readable = Infinity) {
  const storage = new FakeStorage(texts);
  const loaded: string[] = [];
  const curves = new PowerCurves(
    new TextStore(() => storage),
    async (id) => {
      if (loaded.length === readable) await new Promise(() => {});
      loaded.push(id);
      return rides.find((ride) => ride.id === id) ?? null;
    },
    () => loaded.length * 50,
  );
  return { curves, loaded, storage };
}

it("reads each ride's seconds once, however often and by however many the history is opened", async () => {
  const rides = [rideOf("1", 60, 200), rideOf("2", 300, 250), rideOf("__proto__", 60, 100)];
  const { curves, loaded, storage } = openHistory(rides);
  const [first, second] = await Promise.all([curves.sync(rides), curves.sync(rides)]);
  expect(second).toEqual(first);
  expect(await openHistory([], Object.fromEntries(storage.texts)).curves.sync(rides)).toEqual(first);
  expect(loaded).toEqual(["1", "2", "__proto__"]);
  await curves.drop("2");
  expect((await curves.sync(rides.slice(0, 2))).map(({ id }) => id)).toEqual(["1", "2"]);
  expect(loaded.slice(3)).toEqual(["2"]);
});

it("keeps what years of rides have told so far when the page is closed before the end", async () => {
  const rides = Array.from({ length: 50 }, (_, i) => rideOf(String(i), 60, 200));
  const { curves, loaded, storage } = openHistory(rides, {}, 45);
  void curves.sync(rides);
  await expect.poll(() => loaded.length).toBe(45);
  const next = openHistory(rides, Object.fromEntries(storage.texts));
  expect([(await next.curves.sync(rides)).length, next.loaded.length]).toEqual([50, 10]);
});

it.each(["{", "null", "[]", "7", JSON.stringify({ 1: { np: 200, bests: { 1: 200 } }, 2: null, 3: { np: "x" } })])(
  "works a curve out anew where %s was stored",
  async (text) => {
    const ride = rideOf("1", 60, 200);
    const { curves } = openHistory([ride], { [key]: text });
    expect(await curves.sync([ride, rideOf("9", 60, 1)])).toMatchObject([
      { id: "1", np: 200, bests: { 60: 200, 120: null } },
    ]);
  },
);

it("announces only what beats all others", async () => {
  const rides = [rideOf("1", 60, 200), rideOf("2", 300, 200)];
  const bests = personalBests(await openHistory(rides).curves.sync(rides));
  expect(bests[60]).toEqual({ watts: 200, rideId: "1", startedAt: 1 });
  expect(newBests({ 5: 201, 60: 200, 300: 150, 1200: 100 }, bests)).toEqual([5, 1200]);
  expect(newBests({ 5: 1, 60: 0, 300: null, 1200: null }, personalBests([]))).toEqual([5]);
});
