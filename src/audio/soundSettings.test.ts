import { expect, it } from "vitest";
import { FakeStorage } from "../../tests/tools/fakeStorage";
import { TextStore } from "../core/storage";
import { SoundSettingsStore } from "./soundSettings";

const defaults = { ambient: 0.7, rideMusic: 0, cues: true, breath: true };

function open(storage: FakeStorage) {
  const warnings: string[] = [];
  return {
    warnings,
    store: new SoundSettingsStore(new TextStore(() => storage), (message) => {
      warnings.push(message);
    }),
  };
}

it("keeps sound values and puts defaults in the place of others", () => {
  const storage = new FakeStorage({ "tarnwell.klang.v1": '{"ambient":7,"rideMusic":"loud","cues":false}' });
  const { store, warnings } = open(storage);
  expect(store.value).toEqual({ ...defaults, ambient: 1, cues: false });
  store.set({ rideMusic: 0.4 });
  expect(open(storage).store.value).toEqual({ ...defaults, ambient: 1, rideMusic: 0.4, cues: false });
  expect(warnings).toEqual([]);
});

it("goes on when its record is broken or can't be written", () => {
  const { store, warnings } = open(new FakeStorage({ "tarnwell.klang.v1": "{" }, 20));
  expect(store.value).toEqual(defaults);
  store.set({ breath: false });
  expect(store.value.breath).toBe(false);
  expect(warnings).toEqual([
    "Klang: Einstellungen unlesbar, Vorgaben gelten",
    "Klang: Einstellungen nicht gespeichert",
  ]);
});
