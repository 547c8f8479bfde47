import { describe, expect, it } from "vitest";
import { LapTimer } from "./lapTimer";
import { BoostCharges, PickupTrack, placePickups, RingScorer } from "./pickups";

describe("laps", () => {
  it("compare with the course's best first, then with this ride", () => {
    const timer = new LapTimer(100);
    expect(
      [timer.update(2, 110, false), timer.update(3, 215, false), timer.update(4, 300, false)].map((lap) => [
        lap?.timeS,
        lap?.record,
        lap?.prevBestS,
      ]),
    ).toEqual([
      [110, null, 100],
      [105, "ride", 100],
      [85, "all", 100],
    ]);
    expect(timer.update(4, 310, true)).toBeNull();
    expect(timer.finish(340)).toEqual({ n: 4, timeS: 40, record: null, prevBestS: 85, short: true });
    expect([timer.update(5, 400, false), timer.finish(400)]).toEqual([null, null]);
  });

  it("over a side road set no record, also when the next lap tells of it", () => {
    expect(new LapTimer(100).update(2, 90, true)).toMatchObject({ record: null, short: true });
  });

  it("of less than 20 s are none", () => {
    expect(new LapTimer(null).update(2, 19.9, false)).toBeNull();
  });
});

describe("rings", () => {
  it("stand after every kilometre of each lap, except close to a lap's end and the finish", () => {
    expect(placePickups(12_900, 4300).map(({ distM }) => distM)).toEqual([
      1000, 2000, 3000, 4000, 5300, 6300, 7300, 8300, 9600, 10_600, 11_600, 12_600,
    ]);
  });

  it("leave boosts their own places, up to 3.5 m beside the middle, and only where they are asked for", () => {
    const pickups = placePickups(20_000, 20_000, 7, true);
    const boosts = pickups.filter(({ kind }) => kind === "boost");
    const rings = pickups.filter(({ kind }) => kind === "ring");
    expect([boosts.length > 12, rings.length, pickups.map(({ id }) => id)]).toEqual([
      true,
      19,
      pickups.map((_, i) => i),
    ]);
    expect(pickups.every(({ distM }, i) => i === 0 || distM >= pickups[i - 1].distM)).toBe(true);
    expect(
      boosts.filter(
        ({ distM, latM }) => latM < 0 || latM > 3.5 || rings.some((ring) => Math.abs(ring.distM - distM) < 200),
      ),
    ).toEqual([]);
    expect(placePickups(20_000, 20_000, 7).every(({ kind }) => kind === "ring")).toBe(true);
  });

  it("that a side road cuts out are neither taken nor offered again", () => {
    const track = new PickupTrack(placePickups(5000));
    expect(track.pass(900, 1100, 4).map(({ id }) => id)).toEqual([0]);
    expect(track.pass(2500, 2600, 0)).toEqual([]);
    expect([track.cursor, track.pickups[1].taken]).toEqual([2, false]);
  });

  it("praise a faster stretch and round numbers", () => {
    const scorer = new RingScorer();
    const hits = placePickups(12_000).map((ring, i) => scorer.hit(ring, ring.distM, ring.distM / (i < 3 ? 8 : 9)));
    expect(hits.map((list) => list.map(({ kind }) => kind))).toEqual([
      [],
      [],
      [],
      ["fastest"],
      ["count"],
      [],
      [],
      [],
      [],
      ["count"],
      [],
    ]);
  });
});

it("has no boost to give without a charge", () => {
  const boost = new BoostCharges();
  expect([boost.trigger(5), boost.active(5), boost.remaining(5), boost.apply(4, 5)]).toEqual([false, false, 0, 4]);
  expect([boost.add(), boost.add(), boost.add(), boost.charges]).toEqual([true, true, false, 2]);
  boost.charges = 1;
  expect([boost.trigger(5), boost.trigger(6), boost.apply(4, 14.9), boost.apply(4, 15)]).toEqual([true, false, 2, 4]);
});
