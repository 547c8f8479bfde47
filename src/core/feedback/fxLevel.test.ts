import { expect, it } from "vitest";
import { FakeStorage } from "../../../tests/tools/fakeStorage";
import { FxLevelStore, type FxLevel } from "./fxLevel";
import { TextStore } from "../storage";

it("tells of a new level only, keeps it, and reads nonsense as full", () => {
  const storage = new FakeStorage({ "tarnwell.fx.level.v1": "loud" });
  const open = () => new FxLevelStore(new TextStore(() => storage));
  const store = open();
  const heard: FxLevel[] = [];
  store.onChange.on((level) => {
    heard.push(level);
  });
  for (const level of ["full", "calm", "calm", "loud"] as FxLevel[]) store.set(level);
  expect(heard).toEqual(["calm"]);
  expect(open().level).toBe("calm");
});
