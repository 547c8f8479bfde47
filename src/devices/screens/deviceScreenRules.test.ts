import { afterEach, expect, it } from "vitest";
import type { ControllerButton } from "../../core/records";
import { commandLabel } from "../../core/trainer/commands";
import { setLanguage } from "../../i18n/translate";
import { analogBarStyle } from "./analogBar";
import { withActiveHints, type PadKind } from "./checkedHints";
import { commandText, deviceMessage, trainerInfoText } from "../deviceMessages";
import { logLine, logText } from "./logText";
import { probeWatts } from "./testTargets";

afterEach(() => setLanguage("system"));

const checkedAfter = (kind: PadKind, steps: readonly { pressed?: ControllerButton[]; paddle?: number }[]) => {
  let checked: ReadonlySet<number> = new Set();
  for (const { pressed = [], paddle = 0 } of steps)
    checked = withActiveHints(checked, kind, { pressed: new Set(pressed), paddle });
  return [...checked];
};

it.each([
  {
    does: "presses down, shifts and pulls the paddle",
    kind: "left",
    steps: [{ pressed: ["down"] }, { pressed: ["shiftUpL"] }, { paddle: -0.3 }, {}],
    ticks: [0, 1, 2],
  },
  { does: "rests a finger on the paddle", kind: "left", steps: [{ paddle: 0.25 }], ticks: [] },
  { does: "just pulls the paddle", kind: "left", steps: [{ paddle: 0.26 }], ticks: [2] },
  { does: "presses both halves", kind: "click", steps: [{ pressed: ["shiftUpL", "shiftUpR"] }], ticks: [0, 1] },
  { does: "presses keys of the other hand", kind: "right", steps: [{ pressed: ["up", "shiftUpL"] }], ticks: [] },
] as const)("a rider who $does has tried $ticks", ({ kind, steps, ticks }) => {
  expect(
    checkedAfter(
      kind,
      steps.map((step) => ({ ...step, pressed: "pressed" in step ? [...step.pressed] : [] })),
    ),
  ).toEqual(ticks);
});

it.each([
  { powerW: 0, maxWatt: 400, watts: 200 },
  { powerW: 0, maxWatt: 150, watts: 150 },
  { powerW: 350, maxWatt: 400, watts: 400 },
  { powerW: 181, maxWatt: 400, watts: 281 },
])("from $powerW W with a limit of $maxWatt W the step goes to $watts W", ({ powerW, maxWatt, watts }) => {
  expect(probeWatts(powerW, maxWatt)).toBe(watts);
});

it("fills the bar from its middle", () => {
  expect([-0.5, 0, 1.7].map(analogBarStyle)).toEqual([
    { left: "25%", width: "25%" },
    { left: "50%", width: "0%" },
    { left: "50%", width: "50%" },
  ]);
});

it("writes the log in universal time", () => {
  const entry = { t: Date.UTC(2030, 0, 1, 7, 5, 9, 42), dir: "in", source: "Trainer", text: "CP 80 05 01" } as const;
  expect(logLine(entry)).toBe("07:05:09 Trainer: CP 80 05 01");
  expect(logText([entry, { ...entry, dir: "error" }])).toBe(
    "07:05:09.042 in    Trainer: CP 80 05 01\n07:05:09.042 error Trainer: CP 80 05 01",
  );
});

it("tells English riders which step got no answer", () => {
  setLanguage("en");
  expect(
    [
      "Verbindung: keine Antwort nach 15 s",
      "Kontrolle anfordern: keine Antwort nach 8 s",
      "nur Messung",
      "GATT Error",
    ].map(deviceMessage),
  ).toEqual([
    "Connection: no answer after 15 s",
    "Request for control: no answer after 8 s",
    "measures only",
    "GATT Error",
  ]);
});

it.each([
  {
    language: "de",
    sent: ["Steigung -2,5 %", "Stufe 3", "ERG 200 W", ""],
    info: ["0 bis 1000 W", "0 bis 12,5", "1.2.10", "nein"],
  },
  {
    language: "en",
    sent: ["Grade -2.5 %", "Level 3", "ERG 200 W", ""],
    info: ["0 to 1000 W", "0 to 12.5", "1.2.10", "no"],
  },
] as const)(
  "tells in the rider's language what was sent to the trainer, and what it says of itself: $language",
  ({ language, sent, info }) => {
    setLanguage(language);
    expect(
      [
        commandLabel({ kind: "sim", gradePct: -2.5, crr: 0.004, cwKgM: 0.4 }),
        commandLabel({ kind: "resistance", level: 3 }),
        commandLabel({ kind: "erg", watts: 200 }),
        "",
      ].map(commandText),
    ).toEqual(sent);
    expect(["0 bis 1000 W", "0 bis 12.5", "1.2.10", "nein"].map(trainerInfoText)).toEqual(info);
  },
);
