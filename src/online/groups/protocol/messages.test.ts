import { expect, it, test } from "vitest";
import { cleanRiderRow, parseGroupMessage, phraseCount } from "./messages";

const parse = (message: unknown) => parseGroupMessage(JSON.stringify(message));
const row = ["a1", 10, 0, 5, 80, 200, -1];

test.each<[string, unknown, unknown]>([
  ["a welcome with a broken clock", { t: "hi", id: "a1", now: -1, f: 1.5 }, { t: "hi", id: "a1" }],
  ["a welcome without an id", { t: "hi", now: 1 }, undefined],
  ["half an answer to a ping", { t: "tm", s: 5 }, undefined],
  [
    "a name full of nothing",
    { t: "in", id: "a1", name: "\u200b\u200b", b: "Road" },
    { t: "in", id: "a1", name: "Rider" },
  ],
  ["a greeting nobody knows", { t: "g", id: "a1", k: 2 }, undefined],
  ["a phrase beyond the last", { t: "m", id: "a1", m: phraseCount }, undefined],
  ["a member of all objects", { t: "toString" }, undefined],
  ["a list", [1], undefined],
  [
    "counts, one of them broken",
    {
      t: "n",
      e: [
        ["ev-1", 4, 2.4],
        ["ev 2", 1, 1],
      ],
    },
    { t: "n", counts: [{ event: "ev-1", registered: 4, present: 2 }] },
  ],
])("reads %s", (_, message, expected) => {
  expect(parse(message)).toEqual(expected);
});

it("keeps all ages of the rows or none", () => {
  const ages = (a: unknown) => {
    const message = parse({ t: "r", r: [row, row, row], a });
    return message?.t === "r" && [message.rows.length, message.ages];
  };
  expect([ages([1, 2, 3]), ages([1, 2, 20_000]), ages([1, 2])]).toEqual([
    [3, [1, 2, 3]],
    [3, undefined],
    [3, undefined],
  ]);
});

it("drops impossible rows and rounds the others, halves upwards", () => {
  const values = { d: 1.256, l: -1.236, v: 5, c: 80, p: 200, j: -1 };
  expect(cleanRiderRow(values)).toMatchObject({ d: 1.3, l: -1.24 });
  expect(cleanRiderRow({ ...values, l: -0.125 })).toMatchObject({ l: -0.12 });
  expect(
    [{ c: 250.4 }, { v: 40.01 }, { j: 2.5 }, { p: "200" }].map((wrong) => cleanRiderRow({ ...values, ...wrong })),
  ).toEqual([undefined, undefined, undefined, undefined]);
  const result = parse({ t: "res", r: Array.from({ length: 400 }, (_, i) => ["a1", "Ada", i, 0]) });
  expect(result?.t === "res" && result.rows.length).toBe(300);
});
