import { expect, it } from "vitest";
import { deviceHints, type HintInput } from "./deviceHints";

const now = 1_000_000;
const logged = (agoS: number, source: string, text: string) => ({
  t: now - agoS * 1000,
  dir: "error" as const,
  source,
  text,
});
const timeout = "Verbindung: keine Antwort nach 15 s";
const lost = "Verbindung verloren, verbinde neu";
const trainer = (state: "connected" | "error", connectedS: number, sampleAgoS: number) => ({
  state,
  connectedMs: connectedS * 1000,
  sampleAgoMs: sampleAgoS * 1000,
});
const strap = (connectedS: number, bpm: number | null) => ({
  state: "connected" as const,
  connectedMs: connectedS * 1000,
  bpm,
});

it.each<{ when: string; input: Partial<HintInput>; ids: string[] }>([
  { when: "all is well", input: {}, ids: [] },
  {
    when: "much is wrong",
    input: { otherTabs: 1, btOn: false, env: { browser: "firefox", os: "linux", bluetooth: "firefox" } },
    ids: ["tabs", "env", "bt-off"],
  },
  {
    when: "the trainer's time-out is 59 s old",
    input: { log: [logged(59, "Trainer", timeout)] },
    ids: ["trainer-silent"],
  },
  { when: "it is 61 s old", input: { log: [logged(61, "Trainer", timeout)] }, ids: [] },
  { when: "a strap timed out", input: { log: [logged(1, "Puls", timeout)] }, ids: [] },
  {
    when: "the trainer has connected since",
    input: { log: [logged(5, "Trainer", timeout)], trainer: trainer("connected", 3, 1) },
    ids: [],
  },
  {
    when: "it has connected, and says nothing",
    input: { log: [logged(50, "Trainer", timeout)], trainer: trainer("connected", 13, 13) },
    ids: ["trainer-quiet"],
  },
  { when: "it has only just connected", input: { trainer: trainer("connected", 12, 60) }, ids: [] },
  {
    when: "a controller slept",
    input: {
      log: [
        logged(5, "Controller L", "Controller antwortet nicht. Controller einschalten (Taste drücken, LED blinkt)."),
      ],
    },
    ids: ["ctrl-silent"],
  },
  {
    when: "two links were lost",
    input: { log: [logged(110, "Trainer", lost), logged(5, "Controller R", lost)] },
    ids: [],
  },
  {
    when: "three links were lost",
    input: { log: [logged(119, "Trainer", lost), logged(60, "Sensor", lost), logged(5, "Controller R", lost)] },
    ids: ["drops"],
  },
  { when: "a strap hears no heart", input: { heartRate: strap(25, 0) }, ids: ["hr-none"] },
  { when: "a strap has 20 s to hear it", input: { heartRate: strap(20, null) }, ids: [] },
])("when $when: $ids", ({ input, ids }) => {
  const hints = deviceHints({
    env: { browser: "chrome", os: "linux", bluetooth: "ok" },
    btOn: null,
    otherTabs: 0,
    log: [],
    now,
    trainer: null,
    heartRate: null,
    ...input,
  });
  expect(hints.map(({ id }) => id)).toEqual(ids);
});

it.each([
  ["chrome", "chrome://flags"],
  ["brave", "brave://flags"],
] as const)("sends %s to its own switches", (browser, address) => {
  const [hint] = deviceHints({
    env: { browser, os: "linux", bluetooth: "flag" },
    btOn: null,
    otherTabs: 0,
    log: [],
    now,
    trainer: null,
    heartRate: null,
  });
  expect(hint?.text).toContain(address);
});
