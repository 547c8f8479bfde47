import { afterEach, expect, it, vi } from "vitest";
import { SampleBank } from "./sampleBank";
import { soundCatalog, soundEntry, soundIdsWithPrefix } from "./soundCatalog";

afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
});

it("knows all recordings by id and by beginning", () => {
  expect(soundCatalog.size).toBe(94);
  expect(soundEntry("so_bird_03")).toEqual({ file: "so_bird_03.ogg", dur: 3.18, loop: false, kind: "shot" });
  expect(soundEntry("so_amb_mountain_wind")).toMatchObject({ dur: 30, loop: true, kind: "loop" });
  expect(soundIdsWithPrefix("so_jingle_").map((id) => id.slice(10))).toEqual([
    "down_01",
    "up_01",
    "up_02",
    "win_01",
    "win_02",
    "win_03",
  ]);
  expect(soundIdsWithPrefix("so_crow_")).toHaveLength(5);
  expect(soundIdsWithPrefix("so_ride_")).toEqual([]);
});

it("loads once for all who ask, and after a failure waits half a minute without another warning", async () => {
  vi.useFakeTimers();
  const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
  const buffer = {} as AudioBuffer;
  const fetchFile = vi.fn(async () => new ArrayBuffer(1));
  const bank = new SampleBank({ decodeAudioData: async () => buffer } as unknown as BaseAudioContext, fetchFile);
  expect([bank.get("so_dog_01"), bank.get("so_dog_01"), bank.get("so_cat_01")]).toEqual([null, null, null]);
  expect(await bank.load("so_dog_01")).toBe(buffer);
  expect(bank.get("so_dog_01")).toBe(buffer);
  expect(fetchFile).toHaveBeenCalledTimes(1);

  fetchFile.mockRejectedValue(new Error("HTTP 404"));
  expect(await bank.load("so_horse_01")).toBeNull();
  vi.advanceTimersByTime(29_000);
  expect(await bank.load("so_horse_01")).toBeNull();
  expect(fetchFile).toHaveBeenCalledTimes(2);
  vi.advanceTimersByTime(2_000);
  expect(await bank.load("so_horse_01")).toBeNull();
  expect(fetchFile).toHaveBeenCalledTimes(3);
  expect(warn).toHaveBeenCalledTimes(1);
});
