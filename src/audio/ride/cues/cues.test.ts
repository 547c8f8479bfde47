import { expect, it, test } from "vitest";
import type { RideEvent } from "../../../core/rideEvents";
import { cueForms } from "./cueForms";
import {
  cueForEvent,
  CueThrottle,
  edgeBumpTone,
  makeCue,
  pickByPrefix,
  pointsNote,
  pointsStreak,
  unlockCue,
  type CueId,
} from "./cueTable";

test.each<[RideEvent, object | null]>([
  [{ kind: "go" }, null],
  [{ kind: "markEnd", mark: "kom", timeS: 60, best: false }, null],
  [{ kind: "markEnd", mark: "kom", timeS: 60, best: true }, { id: "markBest" }],
  [{ kind: "lap", n: 2, timeS: 60, record: "ride" }, { id: "lapFast" }],
  [
    { kind: "forkChoice", dir: -1 },
    { id: "forkChoice", dir: -1 },
  ],
  [{ kind: "edgeBump", strength: 0.02 }, null],
  [{ kind: "overtake", byMe: false }, null],
  [{ kind: "points", n: 0 }, null],
  [{ kind: "interval", ok: false }, { id: "intervalDone" }],
])("answers %o", (event, cue) => {
  if (cue) expect(cueForEvent(event)).toMatchObject(cue);
  else expect(cueForEvent(event)).toBeNull();
});

it("keeps small cues quiet behind a big one, and groups waiting for each other", () => {
  const throttle = new CueThrottle();
  const asked: [CueId, number, boolean][] = [
    ["markBest", 0, true],
    ["overtake", 1, false],
    ["intervalOk", 1, true],
    ["overtake", 1.5, true],
    ["lapRecord", 10, true],
    ["lapFast", 11, false],
    ["lapFast", 12.1, true],
  ];
  expect(asked.map(([id, atS]) => throttle.allow(id, atS))).toEqual(asked.map(([, , allowed]) => allowed));
});

it("climbs with quick points and stays at the top", () => {
  let step = 0;
  const heard = [pointsNote(0)];
  for (let i = 0; i < 9; i++) heard.push(pointsNote((step = pointsStreak(i, i + 1, step))));
  expect(heard).toEqual([84, 86, 88, 91, 93, 96, 98, 100, 100, 100]);
  expect(pointsStreak(0, 1.7, 5)).toBe(0);
});

it("chooses what fits", () => {
  expect(unlockCue([false, false, true])).toBe("badge");
  expect(unlockCue([true])).toBe("level");
  expect(pickByPrefix(["so_a_01", "so_b_01", "so_b_02"], ["so_c", "so_b"], 1)).toBe("so_b_02");
  expect(pickByPrefix(["so_a_01"], ["so_c"], 0)).toBeNull();
  expect(edgeBumpTone(1)).toEqual({ gain: 1, cutoffHz: 1400 });
  const { pan, voices } = cueForms.forkChoice(makeCue("forkChoice", { dir: -1 }), {
    random: () => 0.5,
    pointsNote: 84,
  });
  expect(pan).toBe(-0.75);
  expect(voices).toContainEqual(expect.objectContaining({ hz: expect.closeTo(1568, 0) as number }));
});
