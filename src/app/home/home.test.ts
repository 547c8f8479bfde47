import { expect, it } from "vitest";
import { deviceStatus } from "./deviceStatus";
import { homeTiles } from "./homeTiles";

const devices = (...states: ("connected" | "connecting")[]) => states.map((state) => ({ state }));

it.each([
  { controllers: devices(), expected: { controller: "idle", controllerCount: 0 } },
  { controllers: devices("connecting"), expected: { controller: "idle", controllerCount: 0 } },
  { controllers: devices("connected", "connecting"), expected: { controller: "reconnecting", controllerCount: 1 } },
  { controllers: devices("connected", "connected"), expected: { controller: "connected", controllerCount: 2 } },
])("$expected.controllerCount connected controllers count as $expected.controller", ({ controllers, expected }) => {
  expect(deviceStatus({ trainer: null, heartRate: { state: "error" }, controllers })).toEqual({
    trainer: "idle",
    pulse: "error",
    ...expected,
  });
});

it("calls no pulse connected without a strap, whatever the trainer is", () => {
  expect(deviceStatus({ trainer: { state: "connected" }, heartRate: null, controllers: [] }).pulse).toBe("idle");
});

it("has a tile for settings only with a picture for it, and one for history only beside the events", () => {
  const ids = (tiles: ReturnType<typeof homeTiles>) => tiles.map(({ id }) => id);
  const drawn = homeTiles({ withHistory: true, illustration: () => undefined });
  const painted = homeTiles({ withHistory: false, illustration: (name) => `${name}.webp` });
  expect(ids(drawn)).toEqual(["groups", "history", "games", "devices"]);
  expect(ids(painted)).toEqual(["groups", "games", "devices", "settings"]);
  expect(painted[0].img).toBe("home/gruppenfahrten.webp");
  expect(drawn.every(({ img }) => img !== "")).toBe(true);
});
